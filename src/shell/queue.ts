/** Returns a function that queues async work. Each call starts when the previous one has succeeded or failed. */
export function createQueue() {
  let last: Promise<unknown> = Promise.resolve()
  return function inTurn<T>(work: () => Promise<T>) {
    const result = last.then(work)
    last = result.catch(() => {})
    return result
  }
}
