/** The rows of a list. They are compared by their keys, because every response contains new objects. */
import { isReactive, shallowRef, watch } from 'vue'

/** `rowKey` identifies a row: a field name or a function. */
export function createRows<Row>(rowKey: string | ((row: Row) => unknown)) {
  const rows = shallowRef<Row[]>([])
  const removedKeys = new Set<unknown>()
  const keyOf = typeof rowKey === 'function' ? rowKey : (row: Row) => (row as Record<string, unknown>)[rowKey]
  /** Rows without a key, such as the sums of a report, are only equal to themselves. */
  const identityOf = (row: Row) => keyOf(row) ?? row

  /** The position of the first loaded row in the list, or -1. */
  const positionOf = ([first]: Row[], all = rows.value) =>
    all.findIndex((row) => first && identityOf(row) === identityOf(first))

  /**
   * Reactive rows stay the same objects as long as the list exists: the user may be typing in one, a dialog may show it,
   * or a change may be pending.
   */
  const reactiveRows = new Map<unknown, Row>()
  const remember = (all: Row[]) => {
    for (const row of all) if (isReactive(row)) reactiveRows.set(identityOf(row), row)
  }
  watch(rows, remember, { flush: 'sync' })
  function reuse(row: Row) {
    const known = isReactive(row) && reactiveRows.get(identityOf(row))
    if (!known) return row
    // Fields that the screen has added, or that the service now leaves out.
    for (const field in known) if (!(field in (row as object))) delete known[field]
    return Object.assign(known, row)
  }

  /** Rows that were added or deleted at the service shift others to the next page, which then contains them again. */
  function withoutDuplicates(all: Row[]) {
    const seen = new Set(removedKeys)
    return all.filter((row) => {
      const identity = identityOf(row)
      return !seen.has(identity) && seen.add(identity)
    })
  }

  return {
    rows,
    keyOf,
    positionOf,
    /**
     * Replaces all rows from `index` on. If others were deleted at the service, the next ones have moved up to a page that
     * wasn't loaded: these stay.
     */
    setFrom(index: number, loaded: Row[]) {
      if (!index) removedKeys.clear()
      const position = positionOf(loaded)
      const start = index && (position < 0 ? rows.value.length : Math.max(index, position))
      const all = withoutDuplicates([...rows.value.slice(0, start), ...loaded])
      rows.value = [...all.slice(0, start), ...all.slice(start).map(reuse)]
    },
    /** Replaces the row that has the same key. */
    replace(changed: Row) {
      rows.value = rows.value.map((row) => (identityOf(row) === identityOf(changed) ? changed : row))
    },
    remove(removed: Row) {
      removedKeys.add(identityOf(removed))
      rows.value = rows.value.filter((row) => identityOf(row) !== identityOf(removed))
    },
  }
}
