/**
 * The carts that the service keeps: one object for each, shared by all screens that show it, fill it or make an order of it.
 * Changes go out one after another. Whoever reads a cart waits for them, and what comes for one can't reach another.
 */
import { ref } from 'vue'
import { joined } from '@/utils/util'

export interface Totals {
  totalAmount: number | string
  totalNum: number | string
  typeCount: number
  /** The decimals of the cart's quantities, as a mode of changeNum. */
  commodityUnit?: number
}

export function createCart() {
  /** Another one with every change: whoever has read the cart before shows old figures. */
  const version = ref(0)
  const totals = ref<Totals>()
  const decimals = ref<number>()
  let counted = -1 // the version that the totals are of
  let underWay = 0
  let last: Promise<unknown> = Promise.resolve()
  let failed = Number.NEGATIVE_INFINITY

  const idle = async () => {
    while (underWay) await last
  }

  /** Asks at once what it holds. The answer is sure when no change can be missing in it. */
  async function look<T>(ask: () => Promise<T>) {
    const before = version.value
    const isIdle = !underWay
    const found = await ask()
    return { found, isSure: isIdle && before === version.value }
  }

  /** Asks what it holds after every change, also one that comes meanwhile. Not to be awaited within a change. */
  async function read<T>(ask: () => Promise<T>): Promise<T> {
    await idle()
    const { found, isSure } = await look(ask)
    return isSure ? found : read(ask)
  }

  /** Takes the totals that come with an answer. Of an empty cart nothing may come. */
  function takeTotals<T extends Totals & { list?: unknown[] }>(found: T) {
    const { totalAmount, totalNum, typeCount, list, commodityUnit } = found ?? {}
    // The pages of a cart tell its decimals: there are none if they don't. Sums may say nothing of them.
    decimals.value = commodityUnit ?? decimals.value ?? (list ? 1 : undefined)
    totals.value = {
      totalAmount: totalAmount ?? 0,
      totalNum: totalNum ?? 0,
      typeCount: Number(typeCount ?? list?.length ?? 0),
    }
    counted = underWay ? -1 : version.value
    return found
  }

  const recount = joined(async (ask: () => Promise<Totals>) => takeTotals(await read(ask)))

  return {
    version,
    totals,
    /** Unknown until the first answer. */
    decimals,
    idle,
    look,
    read,
    takeTotals,
    /** What it comes to now. `ask` is needed only if nobody has asked since the last change. */
    async sum(ask: () => Promise<Totals>): Promise<Totals> {
      if (counted !== version.value) await recount(ask)
      return totals.value!
    },
    /** Nobody knows any more what it holds. */
    forget: () => void version.value++,
    /** Does some work on it after all that was begun before, at once if there is none. Gives what went wrong. */
    change(work: () => Promise<void>): Promise<unknown> {
      version.value++
      const done = underWay++ ? last.then(work) : work()
      last = done
        .then(
          () => undefined,
          (error) => {
            failed = performance.now()
            return error
          },
        )
        .finally(() => underWay--)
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
