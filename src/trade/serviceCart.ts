/**
 * The carts that the service keeps: one object for each, shared by all screens that show it, fill it or make an order of it.
 * Changes go out one after another. Whoever reads a cart waits for them, and what comes for one can't reach another.
 */
import { computed, ref } from 'vue'

export interface Totals {
  totalAmount: number | string
  totalNum: number | string
  typeCount: number
  /** The decimals of the cart's quantities, as a mode of changeNum. */
  commodityUnit?: number
}

export function createCart() {
  const underWay = ref(0)
  const totals = ref<Totals>()
  const decimals = ref<number>()
  let last: Promise<unknown> = Promise.resolve()
  let changes = 0
  let counted = 0 // the changes that the totals know
  let counting: Promise<Totals> | undefined
  let failed = Number.NEGATIVE_INFINITY

  const idle = async () => {
    while (underWay.value) await last
  }

  /** Begins a question. What it gives tells whether the answer may lack a change. */
  function begin() {
    const before = changes
    const isEarly = underWay.value > 0
    return () => isEarly || changes !== before
  }

  /** What it holds after every change, also one that comes meanwhile. Not to be awaited within a change. */
  async function read<T>(ask: () => Promise<T>): Promise<T> {
    await idle()
    const isOld = begin()
    const found = await ask()
    return isOld() ? read(ask) : found
  }

  /** Takes the totals that come with an answer, unless they are old. Of an empty cart nothing may come. */
  async function count<T extends Totals & { list?: unknown[] }>(ask: () => Promise<T>) {
    const isOld = begin()
    const found = await ask()
    const { totalAmount, totalNum, typeCount, list, commodityUnit } = found ?? {}
    // The pages of a cart tell its decimals: there are none if they don't. Sums may say nothing of them.
    decimals.value = commodityUnit ?? decimals.value ?? (list ? 1 : undefined)
    if (isOld()) return found
    totals.value = {
      totalAmount: totalAmount ?? 0,
      totalNum: totalNum ?? 0,
      typeCount: Number(typeCount ?? list?.length ?? 0),
    }
    counted = changes
    return found
  }

  return {
    busy: computed(() => underWay.value > 0),
    totals,
    /** Unknown until the first answer. */
    decimals,
    read,
    count,
    /** For a screen, which shows at once what there is. `again` follows on the changes that it may lack. */
    async peek<T>(ask: () => Promise<T>, again: () => unknown): Promise<T> {
      const isOld = begin()
      const found = await ask()
      if (isOld()) void idle().then(again)
      return found
    },
    /** What it comes to now: `ask` is needed only if nobody has asked since the last change. */
    async sum(ask: () => Promise<Totals>): Promise<Totals> {
      if (totals.value && counted === changes) return totals.value
      counting ??= read(() => count(ask))
        .then(() => totals.value!)
        .finally(() => (counting = undefined))
      return counting
    },
    /** Others may have changed it. */
    forget() {
      counted = -1
    },
    /** Does some work on it after all that was begun before, at once if there is none. Gives what went wrong. */
    change(work: () => Promise<void>): Promise<unknown> {
      changes++
      const done = underWay.value++ ? last.then(work) : work()
      last = done
        .then(
          () => undefined,
          (error) => {
            failed = performance.now()
            return error
          },
        )
        .finally(() => underWay.value--)
      return last
    },
    /** Waits for the changes under way. False: the user has just read that one failed, and may not know yet. */
    async settled() {
      await idle()
      return performance.now() - failed > 300
    },
  }
}

const carts = new Map<string, ReturnType<typeof createCart>>()

/** `kind` parts the carts that different kinds of order have for the same customer or supplier. */
export function cartOf(kind: string, key: object) {
  const name = JSON.stringify([kind, key])
  if (!carts.has(name)) carts.set(name, createCart())
  return carts.get(name)!
}
