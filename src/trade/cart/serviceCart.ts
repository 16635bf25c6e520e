/**
 * The state of the carts that the service stores. All screens that show a cart, fill it or submit it share one object.
 * It sends changes one after another and knows which loaded data is stale.
 */
import { ref } from 'vue'
import { CancelledError } from '@/service/api'
import { isUser, userInfo, userParams } from '@/store/user'
import { shareRunning } from '@/utils/timing'

export interface Totals {
  totalAmount: number | string
  totalNum: number | string
  typeCount: number
  /** The decimals of the quantities. 1: none, 2 to 4: one to three. */
  commodityUnit?: number
}

export function createServiceCart() {
  const owner = userInfo()
  /** Incremented by every change. Data loaded with an earlier version is stale. */
  const version = ref(0)
  const totals = ref<Totals>()
  /** Incremented when an order is submitted. */
  const orderCount = ref(0)
  /** Undefined until the first response. */
  const decimals = ref<number>()
  let totalsVersion = -1
  let pendingChanges = 0
  let lastChange: Promise<unknown> = Promise.resolve()
  /** The last error. `isLatest`: no later change was saved, whose message would have replaced that of the error. */
  let failure: { error: Error; time: number; isLatest: boolean } | undefined
  /** Goods whose input was refused, by goods, unit and field. The user may have missed the error while typing on. */
  const refusedInputs = new Map<string, string>()
  /** Goods of which a change got no response. Other inputs may depend on it, such as a price typed next. */
  const uncertainGoods = new Set<string>()

  const whenIdle = async () => {
    while (pendingChanges) await lastChange
  }

  /** Loads cart data immediately. `isCurrent` is false if the response may lack some changes. */
  async function loadNow<T>(load: () => Promise<T>) {
    const startVersion = version.value
    const wasIdle = !pendingChanges
    const data = await load()
    return { data, isCurrent: wasIdle && startVersion === version.value }
  }

  /** Loads cart data that contains all changes. Never await this within a change: it waits for all of them. */
  async function loadWhenSaved<T>(load: () => Promise<T>): Promise<T> {
    await whenIdle()
    const { data, isCurrent } = await loadNow(load)
    return isCurrent ? data : loadWhenSaved(load)
  }

  /** Stores the totals of a response that contains all changes. It may be null if the cart is empty. */
  function setTotals(response: Totals & { list?: unknown[] }) {
    const { totalAmount, totalNum, typeCount, list, commodityUnit } = response ?? {}
    // A cart page without decimals means whole numbers (mode 1). A response with totals only may leave them out.
    decimals.value = commodityUnit ?? decimals.value ?? (list ? 1 : undefined)
    totals.value = {
      totalAmount: totalAmount ?? 0,
      totalNum: totalNum ?? 0,
      typeCount: Number(typeCount ?? list?.length ?? 0),
    }
    totalsVersion = version.value
  }

  const reloadTotals = shareRunning(async (load: () => Promise<Totals>) => {
    try {
      setTotals(await loadWhenSaved(load))
    } catch (error) {
      if (totalsVersion !== version.value) totals.value = undefined // the old totals are wrong by now
      throw error
    }
  })

  return {
    version,
    totals,
    orderCount,
    decimals,
    refusedInputs,
    uncertainGoods,
    whenIdle,
    loadNow,
    loadWhenSaved,
    setTotals,
    /** Returns the current totals. Calls `load` only if the cart has changed since the last ones. */
    async loadTotals(load: () => Promise<Totals>): Promise<Totals> {
      if (totalsVersion !== version.value) await reloadTotals(load)
      return totals.value!
    },
    /** Marks everything loaded from the cart as stale. */
    invalidate: () => void version.value++,
    /** Call before submitting the order: the service empties the cart, so every screen that shows it has to reload. */
    startNextOrder() {
      version.value++
      orderCount.value++
      refusedInputs.clear()
      uncertainGoods.clear()
      totals.value = undefined
    },
    /** Runs a change after all earlier ones. Never rejects: the promise resolves with the error, if there was one. */
    enqueue(change: () => Promise<void>): Promise<unknown> {
      version.value++
      async function run() {
        if (!isUser(owner)) throw new CancelledError() // it would be saved in the name of the new user
        await change()
      }
      const done = pendingChanges++ ? lastChange.then(run) : run()
      lastChange = done
        .then(
          () => {
            if (failure) failure.isLatest = false
          },
          (error) => {
            if (!(error instanceof CancelledError)) failure = { error, time: performance.now(), isLatest: true }
            return error
          },
        )
        .finally(() => pendingChanges--)
      return lastChange
    },
    /**
     * Waits for `scans` and pending changes. Returns the failure if one of them fails, or has failed since `tapTime` or
     * just before it: the tap that submits may also have ended the input.
     */
    async settle(scans?: Promise<void>, tapTime = performance.now()) {
      const start = tapTime - 300
      await scans
      await whenIdle()
      return failure && failure.time > start ? failure : undefined
    },
  }
}

const carts = new Map<string, ReturnType<typeof createServiceCart>>()

/** Returns the shared cart object. Every user has a cart for each customer or supplier and `kind` of order. */
export function getServiceCart(kind: string, key: object) {
  const id = JSON.stringify([userParams(), kind, key])
  if (!carts.has(id)) carts.set(id, createServiceCart())
  return carts.get(id)!
}
