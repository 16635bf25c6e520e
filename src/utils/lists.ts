import { isReactive, onScopeDispose, reactive, ref, shallowReactive, shallowRef } from 'vue'
import { onOutdated, onShow } from '@/shell/screen'
import { type FilterKey, type Records, read, remove, type StorageKey, take, write } from '@/store/storage'
import { Denied, Refusal, rowsOf, tell } from './ask'

export type LoadState = 'loading' | 'failed' | 'denied' | 'done'

export const isDenied = (error: unknown) =>
  error instanceof Denied || (error instanceof Refusal && error.status === 100)

/** What a list is asked: what stood above it when it began, and which page. */
export type Asked<Choice = object, K extends FilterKey = FilterKey> = Readonly<Choice> & {
  readonly keyWord: string
  /** Empty when the user has chosen none. */
  readonly filter: Partial<Records[K]>
  readonly pageNum: number
  readonly pageSize: number
}

/** A page is its rows, or a record that has them as its `list`. */
type RowOf<Page> = Page extends (infer Row)[] ? Row : Page extends { list?: (infer Row)[] | null } ? Row : never

interface ListFlow<Page, Choice, K extends FilterKey, C extends StorageKey> {
  /** What the user chooses above the list besides text and filter, such as a tab or a period, as it is at first. */
  choice?: Choice
  keyWord?: string
  page(asked: Asked<Choice, K>): Promise<Page>
  /** Asks for the pages with which the list begins, or is renewed, where that has to wait for something. */
  read?<T>(ask: () => Promise<T>): Promise<T>
  /** Without one the list comes whole. */
  pageSize?: number
  /** Tells rows apart: a field, or what a function makes of a row. */
  by?: string | ((row: RowOf<Page>) => unknown)
  /** Where the list and the screen of its filter hand each other the filter. */
  keep?: K
  /** Whether the list begins anew when another screen says so in `refreshList`. With a filter it does. */
  follows?: boolean
  /** Where other screens leave the key of a row that they have changed, and how the row is read again. */
  changed?: C
  row?(key: Records[C], asked: Asked<Choice, K>): Promise<RowOf<Page> | null | undefined>
}

/**
 * A list that loads page by page, and the only one who knows what it is asked. `wanted` is what stands above it, the text that
 * is being typed included. Each `find` begins with all of that; the rows, `first` and every later page belong to it.
 * The screen owns the list, <PagedList> draws it.
 */
export function useList<
  Page,
  Choice extends object = object,
  K extends FilterKey = FilterKey,
  C extends StorageKey = StorageKey,
>(flow: ListFlow<Page, Choice, K, C>) {
  type Row = RowOf<Page>
  const { pageSize = Number.POSITIVE_INFINITY, by = 'id', keep, follows = !!keep, changed } = flow
  const keyOf = typeof by === 'function' ? by : (row: Row) => (row as Record<string, unknown>)[by]
  /** Rows without a key, such as those of reports, are never taken for each other. */
  const nameOf = (row: Row) => keyOf(row) ?? row

  type Wanted = Choice & { keyWord: string; filter?: Records[K] }
  const wanted = shallowReactive({ ...flow.choice, keyWord: flow.keyWord ?? '', filter: keep && read(keep) } as Wanted)
  const asked = shallowRef({ ...wanted })
  const ask = (pageNum: number): Asked<Choice, K> => {
    const { filter = {}, ...rest } = asked.value
    return { ...rest, filter, pageNum, pageSize } as Asked<Choice, K>
  }

  const rows = shallowRef<Row[]>([])
  const state = ref<LoadState | 'idle'>('idle')
  const first = shallowReactive({
    data: undefined as Page | undefined,
    isOld: true,
    get state() {
      if (!this.isOld) return 'done'
      return state.value === 'idle' ? 'loading' : state.value
    },
    reload: next,
  })
  let run = 0 // only what the newest one brings is taken
  onScopeDispose(() => run++, true) // who has left hears no more of it
  let pages = 0 // how many the rows are of
  let begun = 0 // when they were asked for
  let head = '' // the first page, as it came
  let again = () => get(1, 1, true)
  const dropped = new Set<unknown>()

  function empty() {
    rows.value = []
    pages = 0
  }

  /** Rows that came or went at the service have moved others from page to page. */
  function unique(all: Row[]) {
    const seen = new Set(dropped)
    return all.filter((row) => {
      const name = nameOf(row)
      return !seen.has(name) && seen.add(name)
    })
  }

  /** A row that changes in place stays the same object: a figure may be typed there, a sheet may show it. */
  function renewed(found: Row[]) {
    const old = new Map(rows.value.map((row) => [nameOf(row), row]))
    return found.map((row) => {
      const shown = old.get(nameOf(row))
      return isReactive(shown) ? Object.assign(shown as object, row) : row
    })
  }

  /** Reads a page, or several at once. They follow on the rows that are shown, or replace them. */
  async function get(from: number, to: number, isAnew: boolean) {
    const mine = ++run
    begun = performance.now()
    again = () => get(from, to, isAnew)
    state.value = 'loading'
    try {
      const numbers = Array.from({ length: to - from + 1 }, (_, index) => from + index)
      const all = () => Promise.all(numbers.map((pageNum) => flow.page(ask(pageNum))))
      const answers = await (isAnew && flow.read ? flow.read(all) : all())
      if (mine !== run) return
      const found = answers.map((answer) => rowsOf(answer as Row[]))
      const end = found[found.length - 1]
      if (from === 1) {
        first.data = answers[0] ?? undefined
        first.isOld = false
        head = JSON.stringify(found[0])
      }
      const isWhole = to > 1 && JSON.stringify(end) === head // the service knows no pages
      if (isWhole) found.pop()
      if (isAnew) dropped.clear()
      rows.value = unique(isAnew ? renewed(found.flat()) : [...rows.value, ...found.flat()])
      pages = isWhole ? 1 : to
      state.value = isWhole || end.length < pageSize ? 'done' : 'idle'
    } catch (error) {
      if (mine !== run) return
      tell(error)
      if (isDenied(error)) deny()
      else state.value = 'failed'
    }
  }

  /** Asks anew, for what stands above the list and what is given. */
  function find(changes: Partial<Wanted> = {}) {
    Object.assign(wanted, changes)
    asked.value = { ...wanted }
    empty()
    first.isOld = true
    return get(1, 1, true)
  }

  /** The next page, or once more what failed. */
  async function next() {
    if (state.value === 'failed') await (pages ? again() : find())
    else if (state.value === 'idle') await get(pages + 1, pages + 1, false)
  }

  /** Reads again what is shown, for the app's own reasons: as many rows, which stay until the new ones have come. */
  const renew = () => get(1, Math.max(pages, Math.ceil(rows.value.length / pageSize), 1), true)

  /** The user has lost the right to see the rows. */
  function deny() {
    run++
    empty()
    first.data = undefined
    first.isOld = true
    state.value = 'denied'
  }

  /** Puts a changed row in the place of the one that it was. */
  function update(row?: Row | null) {
    if (!row) return
    rows.value = rows.value.map((one) => (nameOf(one) === nameOf(row) ? row : one))
    if (state.value === 'loading') void again() // what is on its way may be older
  }

  /** Rows that others have changed, until they have been read again. */
  const changes = new Set<Records[C]>()
  async function renewRow(key?: Records[C]) {
    if (key) changes.add(key)
    if (changes.size && state.value === 'loading') await again() // what is on its way may be older
    for (const one of changes) {
      try {
        update(await flow.row!(one, ask(1)))
        changes.delete(one)
      } catch {} // the row stays as it was until the list is shown again
    }
  }

  if (follows) write('refreshList', false)
  if (follows || changed) {
    onShow(async () => {
      const key = changed && take(changed)
      const filter = keep && read(keep)
      // Who has changed a row keeps his place, unless there is a new filter: the list begins anew the next time.
      const isNext = key && JSON.stringify(filter) === JSON.stringify(wanted.filter)
      if (follows && !isNext && read('refreshList')) {
        write('refreshList', false)
        await find(keep && ({ filter } as Partial<Wanted>))
      } else if (keep) {
        // Another list may have left its own filter there.
        if (wanted.filter) write(keep, wanted.filter)
        else remove(keep)
      }
      void renewRow(key)
    })
  }
  onOutdated((since) => begun && begun < since && renew())

  return reactive({
    /** Only the text is to be written, by the search box. What else the user chooses goes through `find`. */
    wanted: wanted as { keyWord: string } & Readonly<Wanted>,
    /** What the rows belong to. */
    asked: asked as Readonly<typeof asked>,
    rows,
    /** What came with the first page besides its rows, such as totals, for a <ReportCard>. It stays while another is awaited. */
    first: first as Loaded<Page>,
    state,
    keyOf: (row: Row) => keyOf(row),
    find,
    renew,
    /** The user pulls the list down: the same, from the top, unless he has typed something else. */
    pull: () => (wanted.keyWord === asked.value.keyWord ? get(1, 1, true) : find()),
    next,
    update,
    deny,
    /** Takes a row away. If it has left the service's list, too, those behind it have moved up, onto pages that were read. */
    drop(old: Row) {
      dropped.add(nameOf(old))
      rows.value = rows.value.filter((one) => one !== old)
      if (!pages) return
      pages = Math.floor(rows.value.length / pageSize)
      if (state.value === 'loading') void renew()
    },
  })
}

export type PagedList<Row> = Pick<ReturnType<typeof useList<Row[]>>, 'rows' | 'state' | 'keyOf' | 'next' | 'pull'>

/** What `useLoaded` gives. */
export interface Loaded<T = unknown> {
  data?: T
  state: LoadState
  isOld: boolean
  reload(): unknown
}

/**
 * One record, or all the rows of a short list, with the state of its loading for <ListState>. A missing record is a failure.
 * `find` asks for something else than what is shown: that stays, but is old until the answer comes.
 */
export function useLoaded<T>(load: () => Promise<T>) {
  const data = ref<T>()
  const state = ref<LoadState>('loading')
  const isOld = ref(false)
  let run = 0
  onScopeDispose(() => run++, true)
  let begun = 0
  async function reload() {
    const mine = ++run
    begun = performance.now()
    state.value = 'loading'
    try {
      const got = await load()
      if (mine !== run) return
      state.value = got == null ? 'failed' : 'done'
      if (got == null) return
      data.value = got
      isOld.value = false
    } catch (error) {
      if (mine !== run) return
      tell(error)
      state.value = isDenied(error) ? 'denied' : 'failed'
      if (state.value === 'denied') data.value = undefined
    }
  }
  function find() {
    isOld.value = true
    return reload()
  }
  onOutdated((since, form) => begun < since && data.value && data.value !== form && reload()) // what the user has typed holds
  return reactive({ data, state, isOld, reload, find })
}
