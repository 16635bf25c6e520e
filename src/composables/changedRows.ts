import { onShow } from '@/shell/screen'

/**
 * Updates rows that the user has changed on other screens, when the list is shown again. `take` returns and clears what
 * the other screen has left, such as the id of the row. If `update` fails, it is repeated the next time.
 */
export function useChangedRows<Change>(take: () => Change | undefined, update: (change: Change) => unknown) {
  const changes = new Set<Change>()
  onShow(async () => {
    const latest = take()
    if (latest) changes.add(latest)
    for (const change of changes) {
      try {
        await update(change)
        changes.delete(change)
      } catch {}
    }
  })
}
