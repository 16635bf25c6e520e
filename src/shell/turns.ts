/** Gives a function that does one piece of work after the other, whatever became of those before. */
export function createTurns() {
  let last: Promise<unknown> = Promise.resolve()
  return function inTurn<T>(work: () => Promise<T>) {
    const turn = last.then(work)
    last = turn.catch(() => {})
    return turn
  }
}
