import { onShow } from '@/shell/screen'

/**
 * Updates the row that the user has changed on another screen, when the list is shown again. `take` returns and clears
 * what the other screen has left, such as the id of the row.
 */
export function useChangedRows<Change>(take: () => Change | undefined, update: (change: Change) => unknown) {
  onShow(() => {
    const change = take()
    if (change) update(change)
  })
}
