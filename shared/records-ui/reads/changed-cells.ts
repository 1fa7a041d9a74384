/*
 * Compares two answers of a read, row by row, and tells the page which fields differ. changedCells
 * does the comparison without side effects, and tellChangedCells passes its result on, loading the
 * listener only when there is something to tell.
 */
import { fieldOf, isRecord, jsonOf } from '@quendal/kit/unknown-value'

interface Row {
  readonly id: string
  readonly document?: unknown
}

const isRow = (row: unknown): row is Row => isRecord(row) && typeof row.id === 'string'

function rowsOf(answer: unknown): readonly Row[] {
  const rows = Array.isArray(answer) ? answer : fieldOf(answer, 'rows')
  // A single malformed row makes the whole answer count as empty.
  return Array.isArray(rows) && rows.every(isRow) ? rows : []
}

const isEqual = (one: unknown, other: unknown) => one === other || jsonOf(one) === jsonOf(other)

/** The keys of the fields that are not as they were, by record. */
export function changedCells(before: unknown, after: unknown): ReadonlyMap<string, readonly string[]> {
  const known = new Map(rowsOf(before).map((row) => [row.id, row]))
  const changed = new Map<string, readonly string[]>()
  for (const row of rowsOf(after)) {
    const old = known.get(row.id)
    // A row that wasn't there before has nothing to compare with, so it isn't reported.
    if (!old || old === row) continue
    const [was, is] = [old.document ?? {}, row.document ?? {}]
    if (!isRecord(was) || !isRecord(is)) continue
    // Keys of both sides count: {a: 1, b: 2} against {a: 1, c: 3} gives b and c.
    const keys = [...new Set([...Object.keys(was), ...Object.keys(is)])].filter((key) => !isEqual(was[key], is[key]))
    if (keys.length > 0) changed.set(row.id, keys)
  }
  return changed
}

/** Has the page tint the cells that somebody else has changed. */
export function tellChangedCells(changed: ReadonlyMap<string, readonly string[]>): void {
  if (changed.size === 0) return
  import('@quendal/data/changes/listener')
    .then(({ noteChangedFields }) => {
      for (const [id, keys] of changed) noteChangedFields(id, keys)
    })
    .catch((failure: unknown) =>
      console.error('records: the changed columns of a re-read row could not be told to the page', failure),
    )
}
