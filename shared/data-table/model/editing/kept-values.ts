import { createStore } from '@quendal/kit/listeners'
import { isRecord } from '@quendal/kit/unknown-value'
import type { EditedTable } from './edited-table'
import { COMPLAINT, type EditedValues, NOTHING_EDITED } from './edited-values'

/** A value that was sent, and what its cell held at that time. */
export interface SentField {
  readonly rowId: string
  readonly fieldKey: string
  readonly value: unknown
  readonly isTold: boolean
  readonly revision: number
  readonly stored: unknown
}

/** Hosts often copy rows that nobody has changed. */
export function isSameRow(one: unknown, other: unknown): boolean {
  if (Object.is(one, other)) return true
  if (!isRecord(one) || !isRecord(other)) return false
  const keys = Object.keys(one)
  return keys.length === Object.keys(other).length && keys.every((key) => Object.is(one[key], other[key]))
}

/** Saved values stay on show until their rows come anew: else a cell would go back to what it held before. */
export function createKeptValues<Row>(table: () => EditedTable<Row>) {
  const store = createStore<EditedValues>(NOTHING_EDITED, COMPLAINT)
  /** The rows over which the values are laid. */
  const seenRows = new Map<string, Row>()
  return {
    store,
    keep(sent: readonly SentField[]) {
      const { rowOf, storedValue } = table()
      const next = new Map(store.get())
      for (const { rowId, fieldKey, value, stored } of sent) {
        const row = rowOf(rowId)
        // The row has come with the save, and knows better.
        if (row === undefined || !Object.is(storedValue(row, fieldKey), stored)) continue
        next.set(rowId, { ...next.get(rowId), [fieldKey]: value })
        seenRows.set(rowId, row)
      }
      store.set(next)
    },
    /** The table has other rows, which may bring the values themselves. */
    rowsCame() {
      if (store.get().size === 0) return
      const { rowOf } = table()
      const next = new Map(store.get())
      for (const [id, seen] of seenRows) {
        const row = rowOf(id)
        if (row !== undefined && isSameRow(row, seen)) {
          seenRows.set(id, row)
          continue
        }
        seenRows.delete(id)
        next.delete(id)
      }
      if (next.size < store.get().size) store.set(next)
    },
  }
}
