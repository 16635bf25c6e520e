/** The rows of a list. They are compared by their keys, because every response contains new objects. */
import { isReactive, shallowRef, watch } from 'vue'

/** `rowKey` identifies a row: a field name or a function. */
export function createRows<Row>(rowKey: string | ((row: Row) => unknown)) {
  const rows = shallowRef<Row[]>([])
  const removedKeys = new Set<unknown>()
  const keyOf = typeof rowKey === 'function' ? rowKey : (row: Row) => (row as Record<string, unknown>)[rowKey]
  /** Rows without a key, such as the sums of a report, are only equal to themselves. */
  const identityOf = (row: Row) => keyOf(row) ?? row

  /** The position of the row with the same key, or -1. */
  const positionOf = (row: Row, all = rows.value) => all.findIndex((other) => identityOf(other) === identityOf(row))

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
    setAll(loaded: Row[]) {
      removedKeys.clear()
      rows.value = withoutDuplicates(loaded).map(reuse)
    },
    /** Adds the rows that aren't known yet. Returns false if there are none. */
    add(loaded: Row[]) {
      const all = withoutDuplicates([...rows.value, ...loaded])
      const { length } = rows.value
      // Rows without a key are known if the previous page was the same.
      if (all.length === length || JSON.stringify(loaded) === JSON.stringify(rows.value.slice(-loaded.length)))
        return false
      rows.value = [...rows.value, ...all.slice(length).map(reuse)]
      return true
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
