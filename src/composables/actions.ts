/** Click handlers for requests: they prevent double submits, lock the screen while data is written, and handle errors. */
import { readonly, ref } from 'vue'
import { CancelledError, NoResponseError, showError } from '@/service/api'
import { notify } from '@/shell/dialogs'
import { blurInput, hasTypedSince, wasNumberReplaced } from '@/shell/keyboard'
import { withOverlay } from '@/shell/overlays'
import { until } from '@/shell/popups'
import { invalidateScreens, repeatLostReloads } from '@/shell/screen'
import { alive, stack, top } from '@/shell/stack'
import { blockDoubleTap } from '@/shell/taps'

/** Shows `message` until the work has finished. If the user goes back earlier, the code after the call doesn't run. */
export async function whileLoading<T>(message: string, work: Promise<T>): Promise<T> {
  const startStack = stack.value
  const result = await withOverlay(() => work, { message, canLeave: true })
  if (startStack !== stack.value) throw new CancelledError()
  return result
}

/**
 * Click handler that ignores clicks while it is running, and for 300 ms after it was started. The next click is not
 * ignored if the run ended immediately, for example because a field was empty. `busy` is for the button's loading
 * state.
 */
export function useThrottled<A extends unknown[]>(run: (...args: A) => Promise<unknown>) {
  const busy = ref(false)
  let lastStart = Number.NEGATIVE_INFINITY
  async function handler(...args: A) {
    const now = performance.now() // unlike Date.now(), never set back
    if (busy.value || now - lastStart <= 300) return
    const timer = setTimeout(() => (lastStart = now))
    busy.value = true
    try {
      await run(...args)
    } finally {
      clearTimeout(timer)
      busy.value = false
    }
  }
  return Object.assign(handler, { busy: readonly(busy) })
}

/**
 * Click handler that sends a request first and then navigates: `prepare` returns the function that opens the next
 * screen. That function isn't called if the user has gone on in the meantime: if the screen was left, even after coming
 * back to it, or if a number was typed. The next screen would cut it off, or open without it.
 */
export const useAsyncNavigation = <A extends unknown[]>(prepare: (...args: A) => Promise<unknown>) =>
  useThrottled(async (...args: A) => {
    blurInput() // on some phones, a tap doesn't close the keyboard, which would cover a scanner or sheet
    const startStack = stack.value
    const start = performance.now()
    const navigate = await prepare(...args)
    const isWaiting = startStack === stack.value && !hasTypedSince(start)
    if (typeof navigate === 'function' && isWaiting) navigate()
  })

/** Ends the input. If that replaces a typed number, the tap does nothing else: the user has to see the new one first. */
export function endInput() {
  blurInput() // on some phones, a tap doesn't do that
  if (!wasNumberReplaced()) return
  blockDoubleTap()
  throw new CancelledError()
}

function useWrite<A extends unknown[]>(
  write: (...args: A) => Promise<unknown>,
  reloadScreen?: () => unknown,
  listTitle = '',
) {
  return useThrottled(async (...args: A) => {
    endInput()
    const screen = top.value
    // After a lost response, submitting again is only possible when the screen shows the current data.
    const reload = screen.reloading ?? repeatLostReloads(screen)
    if (reload) {
      await withOverlay(() => reload, { canLeave: true })
      throw new CancelledError() // a sheet with this handler stays open, so that the user can tap again
    }
    try {
      await write(...args)
    } catch (error) {
      if (!(error instanceof NoResponseError)) {
        void invalidateScreens() // the reason may be that a colleague has changed the data
        throw error
      }
      notify(`网络异常，不确定操作是否已经生效。请先${listTitle && `到“${listTitle}”中`}核对，再决定是否重新提交。`)
      const shown = top.value // `write` may have gone back to the list with the result
      const reloadShown = screen === shown ? reloadScreen : undefined
      for (const other of alive.value)
        other.uncertainSince = other === shown && reloadShown ? undefined : performance.now()
      const reloading = invalidateScreens(reloadShown).finally(() => {
        if (shown.reloading === reloading) shown.reloading = undefined // another line may have reloaded the screen again
      })
      shown.reloading = reloading
    }
  })
}

const pendingLineActions = ref(0)

/** After a lost response the user is asked to check whether the change was made. */
interface ActionOptions {
  /** Replaces the reload of this screen. */
  reload?: () => unknown
  /** The list to check, if this screen doesn't show the result. */
  listTitle?: string
}

/**
 * Click handler for everything that creates, changes or books data. An overlay keeps the user on the screen until the
 * service has replied. If the request is refused or gets no response, all screens reload their data. A function instead
 * of `options` is the `reload`.
 */
export function useAction<A extends unknown[]>(
  write: (...args: A) => Promise<unknown>,
  options: ActionOptions | ActionOptions['reload'] = {},
) {
  const { reload, listTitle }: ActionOptions = typeof options === 'function' ? { reload: options } : options
  return useWrite(
    (...args: A) =>
      withOverlay(async () => {
        await until(() => !pendingLineActions.value)
        await write(...args)
      }),
    reload,
    listTitle,
  )
}

/**
 * For data that an action needs before it can submit. If it fails to load, nothing was submitted: the user must not be
 * asked to check that.
 */
export const loadBeforeSubmit = <T>(data: Promise<T>): Promise<T> =>
  data.catch((error) => {
    showError(error)
    throw new CancelledError()
  })

/** Like `useAction`, for one line of many: only its own button is `busy`, the user can go on with the other lines. */
export const useLineAction = <A extends unknown[]>(write: (...args: A) => Promise<unknown>, reload?: () => unknown) =>
  useWrite(async (...args: A) => {
    pendingLineActions.value++
    await write(...args).finally(() => pendingLineActions.value--)
  }, reload)

/** For the `act` of a dialog: it stays open after an error, so that the user can retry. A lost response closes it. */
export const keepOpenOnError =
  <A extends unknown[]>(work: (...args: A) => Promise<unknown>) =>
  async (...args: A) => {
    try {
      await work(...args)
      return true
    } catch (error) {
      if (error instanceof NoResponseError) throw error
      void invalidateScreens() // the reason may be that a colleague has changed the data
      showError(error)
      return false
    }
  }
