/** When and how often a function runs. */

/** Ignores calls within 300 ms after the last accepted one. */
export function throttle<A extends unknown[], R>(handler: (...args: A) => R) {
  let lastCall = Number.NEGATIVE_INFINITY
  return (...args: A): R | undefined => {
    const now = performance.now()
    if (now - lastCall <= 300) return
    lastCall = now
    return handler(...args)
  }
}

/** Runs the handler once, `wait` ms after the last call. */
export function debounce<A extends unknown[]>(handler: (...args: A) => unknown, wait = 200) {
  let timer: ReturnType<typeof setTimeout> | undefined
  return (...args: A) => {
    clearTimeout(timer)
    timer = setTimeout(() => handler(...args), wait)
  }
}

/** Doesn't start the work again while it is running: further calls get the pending promise. */
export function shareRunning<A extends unknown[], R>(work: (...args: A) => Promise<R>) {
  let pending: Promise<R> | undefined
  return (...args: A) => {
    pending ??= work(...args).finally(() => (pending = undefined))
    return pending
  }
}

export const delay = (milliseconds = 0) => new Promise<undefined>((resolve) => setTimeout(resolve, milliseconds))
