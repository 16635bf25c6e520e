import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { usePages } from '@/composables/pages'

vi.mock('@/service/api', () => ({
  isAccessDenied: () => false,
  NoResponseError: class {},
  rowsOf: (rows: unknown) => rows,
  showError() {},
}))
vi.mock('@/shell/screen', () => ({ onInvalidate() {} }))

interface Row {
  id: number
  version: number
}

/** Uses a list at random, while responses are late, fail and overtake each other. */
async function useAtRandom(seed: number, othersChange: boolean) {
  let random = seed
  const pick = (count: number) => {
    random = (random * 48271) % 2147483647
    return random % count
  }
  let nextId = 1
  const createRow = (): Row => ({ id: nextId++, version: 0 })
  let stored = Array.from({ length: pick(40) }, createRow)
  const pending: (() => void)[] = []
  const loadPage = (pageNum: number, pageSize: number) =>
    new Promise<Row[]>((resolve, reject) => {
      const read = () => stored.slice((pageNum - 1) * pageSize, pageNum * pageSize).map((row) => ({ ...row }))
      const early = pick(3) ? undefined : read()
      const fails = !pick(10)
      pending.push(() => (fails ? reject(new Error()) : resolve(early ?? read())))
    })
  async function respond(index: number) {
    for (const send of pending.splice(index, 1)) send()
    await new Promise(setImmediate)
  }
  async function finish(load: Promise<unknown>) {
    while (pending.length) await respond(0)
    await load
  }

  const list = effectScope().run(() => usePages(loadPage, { pageSize: 5 }))!
  const { rows, state } = list
  const selected = new Set<number>()
  list.keepRowsWhile(() => rows.value.some(({ id }) => selected.has(id)))
  const remove = (id: number) => (stored = stored.filter((row) => row.id !== id))
  const steps: ((row: Row) => unknown)[] = [
    () => respond(pick(pending.length + 1)),
    () => respond(pick(pending.length + 1)),
    () => void list.loadMore(),
    () => void list.loadMore(),
    () => void list.reload(),
    () => void list.refresh(),
    () => selected.clear(),
    ({ id }) => selected.add(id),
    (row) => {
      remove(row.id)
      list.removeRow(row)
    },
    (row) => {
      if (pick(2)) remove(row.id) // it no longer matches the filter of the list, but is still shown
      const changed = { ...row, version: row.version + 1 }
      stored = stored.map((other) => (other.id === row.id ? changed : other))
      list.replaceRow(changed)
    },
  ]
  const newRows = Array.from({ length: 5 }, createRow) // more than a page could push selected rows out
  if (othersChange) {
    steps.push(
      () => stored.unshift(...newRows.splice(0, 1)),
      () => stored.splice(pick(stored.length + 1), 1),
    )
  }

  void list.restart()
  for (let count = 0; count < 30; count++) {
    const shownBefore = rows.value.map(({ id }) => id)
    const step = steps[pick(steps.length)]
    if (rows.value.length || !step.length) await step(rows.value[pick(rows.value.length || 1)])
    const shown = rows.value.map(({ id }) => id)
    expect(new Set(shown).size, 'no row appears twice').toBe(shown.length)
    const kept = stored.filter(({ id }) => selected.has(id) && shownBefore.includes(id)).map(({ id }) => id)
    expect(shown, 'selected rows stay').toEqual(expect.arrayContaining(kept))
  }
  await finish(Promise.resolve())
  if (othersChange) await finish(list.reload())
  for (let count = 0; state.value !== 'done' && count < 100; count++) {
    const shown = state.value === 'idle' ? rows.value : []
    await finish(list.loadMore())
    expect(rows.value.slice(0, shown.length), 'rows stay while later ones load').toEqual(shown)
  }
  expect(rows.value, 'all rows are shown').toEqual(expect.arrayContaining(stored))
  if (othersChange) expect(rows.value.length).toBe(stored.length)
}

test.each([
  ['only the user changes it', false],
  ['others change it, too', true],
])('a list shows every row once, whatever the user does: %s', async (_title, othersChange) => {
  for (let seed = 1; seed <= 300; seed++) {
    await useAtRandom(seed, othersChange).catch((error) => {
      error.message = `seed ${seed}: ${error.message}`
      throw error
    })
  }
})
