/** Random numbers from a fixed seed: the sample data is the same after every start. */
export function createRandom(seed: number) {
  function next() {
    seed = (seed + 0x6d2b79f5) | 0
    let mixed = Math.imul(seed ^ (seed >>> 15), seed | 1)
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61)
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32
  }
  /** An integer, both limits included. */
  const between = (min: number, max: number) => min + Math.floor(next() * (max - min + 1))
  return {
    next,
    between,
    chance: (share: number) => next() < share,
    pick: <T>(list: readonly T[]) => list[between(0, list.length - 1)],
  }
}

export const words = (text: string) => text.split(' ')
export const cents = (amount: number) => Math.round(amount * 100) / 100
/** Quantities have up to three decimals. */
export const roundQuantity = (quantity: number) => Math.round(quantity * 1000) / 1000
