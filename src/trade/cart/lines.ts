/** Editing of quantities and prices, the same for all carts and for orders that are edited on the phone. */
import { showSuccessToast, showToast } from 'vant'
import { computed, reactive, ref, shallowReactive } from 'vue'
import { AlreadyShownError, CancelledError, NoResponseError, requestReply, showError } from '@/service/api'
import { hasNotices, notify } from '@/shell/dialogs'
import { noteReplacedNumber, wasNumberReplaced } from '@/shell/keyboard'
import { blockDoubleTap } from '@/shell/taps'
import { shareRunning } from '@/utils/timing'
import { type Change, type Field, type LineFlow, RefusedChange } from './lineFlow'
import type { Move } from './quantity'
import { createServiceCart, getServiceCart, type Totals } from './serviceCart'

/** What the user has entered: a tap on "+" or "-", or a typed value. */
interface Edit<Goods, Line> {
  goods: Goods
  line: Line
  field: Field<Line>
  move: Move
  typed?: number | string
  isPrice?: boolean
}

/** Identifies an entered value, for `refusedInputs`. `isStep`: it was "+" or "-". */
interface Input {
  id: string
  goodsName: string
  isStep?: boolean
}

/** An optimistic update: already shown, but not saved yet. */
interface PendingChange<Line> {
  line(): Line
  field: Field<Line>
  move: Move
  value: string
  /** While the change is queued, further taps on the same button are added to it and sent in one request. */
  taps: number
  isQueued: boolean
  saved?: Promise<boolean>
}

/** `onChange` gets the goods that have changed, or none if the cart's contents are unknown after a lost response. */
export function useLines<Goods extends { goodsName: string }, Line extends object>(
  flow: LineFlow<Goods, Line>,
  onChange: (goods?: Goods) => void = () => {},
) {
  const key = flow.key()
  const cart = flow.kind ? getServiceCart(flow.kind, key) : createServiceCart()
  const canChangePrices = ref(false)
  const lastTap = { up: Number.NEGATIVE_INFINITY, down: Number.NEGATIVE_INFINITY }

  /** The cart version of the data on this screen. Undefined until it is loaded. */
  const shownVersion = ref(flow.kind ? undefined : cart.version.value)
  const isStale = computed(() => shownVersion.value !== cart.version.value)
  /** Only the latest load can mark the data on this screen as current. */
  let latestLoad = { isPending: false, reload: (): unknown => undefined }

  const pendingChanges = shallowReactive<PendingChange<Line>[]>([])
  const findPending = (line: Line, field: Field<Line>) =>
    pendingChanges.filter((pending) => pending.field === field && pending.line() === line).pop()
  /** The value to display: that of a pending change, otherwise the saved one. */
  const shown = (line: Line, field: Field<Line>) => findPending(line, field)?.value ?? line[field]

  /** Runs a change after all earlier ones. Returns the error if it failed, after showing it. */
  async function run(work: () => Promise<void>, input?: Input) {
    const wasStale = isStale.value
    const start = performance.now()
    const done = cart.enqueue(work)
    if (!wasStale) shownVersion.value = cart.version.value // the screen's own change doesn't make its data stale
    const error = await done
    if (!error) {
      if (input && !input.isStep) cart.refusedInputs.delete(input.id) // "+" may have been counted from the old number
      return
    }
    const isLost = error instanceof NoResponseError
    if (isLost) {
      if (input) cart.uncertainGoods.add(input.goodsName)
      cart.invalidate()
      onChange()
    }
    const end = performance.now()
    // The user has confirmed a dialog, or is still looking at the number whose "+" is refused at once.
    const isSeen = error instanceof AlreadyShownError || (input?.isStep && end - start < 300)
    const canBeMissed = input && flow.kind && !isLost && !isSeen && !(error instanceof CancelledError)
    if (canBeMissed) cart.refusedInputs.set(input.id, input.goodsName)
    /** Not called if the next message replaces this one. The back key closes it before the user has read it. */
    const onClose = () => canBeMissed && performance.now() - end > 1900 && cart.refusedInputs.delete(input.id)
    if (error instanceof RefusedChange) error.message && showToast({ message: error.message, onClose })
    else showError(error, onClose)
    return error
  }

  const reloadWhenIdle = shareRunning(async (reload: () => unknown) => {
    await cart.whenIdle()
    void reload()
  })

  const updateTotals = () => flow.totals && void cart.loadTotals(() => flow.totals!(key)).catch(() => {})

  function toChange(edit: Edit<Goods, Line>, was: Line, value: unknown, taps = 1): Change<Goods, Line> {
    const { goods, field, move, isPrice = false } = edit
    const change = { key, goods, field, isPrice, move, was, line: { ...was, [field]: value } }
    for (let tap = 0; tap < taps && !isPrice; tap++) flow.fit(change)
    return change
  }

  /** Returns false if the service doesn't know the change yet: a price typed before the first quantity is sent with that. */
  async function save(change: Change<Goods, Line>, currentLine: () => Line) {
    const { field, isPrice, line } = change
    const check = flow.check?.(change)
    if (check) await check // otherwise synchronous: a user who leaves right after the change must be asked to save it
    const [api, params] = flow.write?.(change) ?? []
    const reply = api && (await requestReply(api, { ...key, ...params }))
    // StepInput hides "-" for the number 0, but not for the text "0.00".
    if (!isPrice && !Number(line[field])) Object.assign(line, { [field]: 0 })
    Object.assign(currentLine(), line)
    if (reply) {
      showSuccessToast(reply.msg)
      flow.answer?.(change, reply.data)
    }
    return !!api || !flow.kind
  }

  /** Shows the new value and saves it. Returns false if that fails. */
  function change(edit: Edit<Goods, Line>): Promise<boolean> {
    const { goods, line, field, move, typed } = edit
    const { goodsName } = goods
    const id = flow.units?.(goods).find((unit) => unit.line === line)?.id
    /** A reload may have replaced the line. */
    const currentLine = () => flow.units?.(goods).find((unit) => unit.id === id)?.line ?? line
    const isStep = move !== 'typed'

    const value = String(typed ?? toChange(edit, currentLine(), shown(line, field)).line[field])
    const previous = findPending(line, field)
    if (previous?.isQueued && previous.move === move && isStep) {
      previous.taps++
      previous.value = value
      return previous.saved!
    }

    const pending = shallowReactive<PendingChange<Line>>({
      line: currentLine,
      field,
      move,
      value,
      taps: 1,
      isQueued: true,
    })
    pendingChanges.push(pending)
    let hasCartChanged = false
    async function work() {
      pending.isQueued = false
      // "+" and "-" count from what the user saw, so they fail with the change before them.
      if (isStep && previous && !(await previous.saved)) throw new CancelledError()
      const change = toChange(edit, currentLine(), typed ?? currentLine()[field], pending.taps)
      pending.value = String(change.line[field]) // an earlier change may have failed
      if (!isStep && Number(pending.value) !== Number(typed)) noteReplacedNumber() // by the order rule of the goods
      hasCartChanged = await save(change, currentLine)
    }
    pending.saved = run(work, { id: [goodsName, id, field].join(), goodsName, isStep }).then((error) => {
      pendingChanges.splice(pendingChanges.indexOf(pending), 1)
      if (!error && hasCartChanged) {
        onChange(goods)
        updateTotals()
      }
      return !error
    })
    return pending.saved
  }

  function setTyped(edit: Omit<Edit<Goods, Line>, 'move'>) {
    const { line, field, isPrice } = edit
    const value = edit.typed === '' ? flow.emptied?.(field) : Number(edit.typed)
    if (value === undefined || value === Number(shown(line, field) ?? 0)) return // typed, but unchanged
    change({ ...edit, move: 'typed', typed: isPrice ? value.toFixed(2) : value })
  }

  return reactive({
    ...cart,
    /** The cart isn't loaded yet, or another screen has changed it: inputs are disabled until the reload is done. */
    isStale,
    /** The decimals of quantities, for the `mode` of an input. */
    mode: computed(() => flow.commodityUnit ?? cart.decimals.value),
    canChangePrices,
    shown,
    /**
     * Runs a change after all earlier ones. Returns false if it failed, after showing the error. `goodsName`: the goods
     * that it changes, or their scanned code.
     */
    inTurn: async (work: () => Promise<void>, goodsName?: string) =>
      !(await run(work, goodsName ? { id: goodsName, goodsName } : undefined)),
    updateTotals,
    /**
     * Call before the order is placed. Waits for `scans` and pending changes; returns false if one of them fails or the
     * order rule has replaced a typed quantity. Also returns false once after other inputs weren't saved, and names their
     * goods. `tapTime` (`performance.now()`): needed if the caller has awaited something else since the tap.
     */
    async waitUntilSaved(scans?: Promise<void>, tapTime = performance.now()) {
      if (hasNotices()) return false // an error that appears when the user stops typing
      const failure = await cart.settle(scans, tapTime)
      const names = new Set([...cart.uncertainGoods, ...cart.refusedInputs.values()])
      if (failure?.isLatest && failure.error.message)
        names.clear() // the dialog would hide the reason
      else {
        cart.uncertainGoods.clear()
        cart.refusedInputs.clear()
      }
      if (names.size) notify(`${[...names].join('、')}：输入可能未生效，请核对`)
      else if (!failure && !wasNumberReplaced(tapTime)) return true
      blockDoubleTap() // it would skip the message or the new number
      return false
    },
    /** Shows the totals of a response to `load`, unless it may lack some changes: then a reload follows. */
    setTotals(response: Totals) {
      if (!isStale.value) cart.setTotals(response)
    },
    /**
     * Loads the data of this screen. If the current data isn't stale, it waits for pending changes first. Otherwise it
     * loads at once, since a change may hang, and calls `reload` after the pending changes. Returns undefined if a newer
     * load has started in the meantime.
     */
    async load<T>(request: () => Promise<T>, reload: () => unknown): Promise<T | undefined> {
      const thisLoad = { isPending: true, reload }
      latestLoad = thisLoad
      try {
        const { data, isCurrent } = isStale.value
          ? await cart.loadNow(request)
          : { data: await cart.loadWhenSaved(request), isCurrent: true }
        if (thisLoad !== latestLoad) return
        if (isCurrent) shownVersion.value = cart.version.value
        else void reloadWhenIdle(reload)
        return data
      } finally {
        thisLoad.isPending = false
      }
    },
    /** Call if the cart can't be loaded, but other data on this screen contains its quantities. */
    enableWithoutCart() {
      shownVersion.value ??= cart.version.value
    },
    /** Retries a failed reload when the user taps the stale data. */
    reloadIfStale: () => isStale.value && !latestLoad.isPending && void latestLoad.reload(),
    async loadRights() {
      canChangePrices.value = await flow.canChangePrices()
    },
    /** For "+" and "-". A double tap isn't accepted. */
    step(goods: Goods, line: Line, field: Field<Line>, move: 'up' | 'down') {
      const now = performance.now()
      const accepted = now - lastTap[move] > 300
      if (accepted) lastTap[move] = now
      return { accepted, saved: accepted ? change({ goods, line, field, move }) : Promise.resolve(false) }
    },
    setCount: (goods: Goods, line: Line, field: Field<Line>, typed?: number | string) =>
      setTyped({ goods, line, field, typed }),
    setPrice: (goods: Goods, line: Line, field: Field<Line>, typed?: number | string) =>
      setTyped({ goods, line, field, typed, isPrice: true }),
  })
}

export type Lines<Goods extends { goodsName: string }, Line extends object> = ReturnType<typeof useLines<Goods, Line>>
