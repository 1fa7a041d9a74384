import type { CellPatch } from '@quendal/data-table/rules/cells/cell-patch'

/** A write that can be taken back. */
export interface UndoEntry {
  /** What the cells held before. */
  readonly undo: readonly CellPatch[]
  readonly redo: readonly CellPatch[]
  /** What was done, in a word. */
  readonly label: string
}

interface UndoHistory {
  push(entry: UndoEntry): void
  /** The newest entry, which can then be redone. */
  back(): UndoEntry | undefined
  forth(): UndoEntry | undefined
  /** All that some entry tells of, each once. */
  cells(): readonly CellPatch[]
  /**
   * The cells hold other values than before, which no entry tells of. The changes of each that can't have led there are
   * forgotten.
   */
  forget(cells: readonly CellPatch[], isSameValue: (one: unknown, other: unknown) => boolean): void
}

const cellKey = ({ rowId, columnId }: CellPatch) => JSON.stringify([rowId, columnId])

/** A depth of 0 keeps nothing. */
export function createUndoHistory(depth: number): UndoHistory {
  const past: UndoEntry[] = []
  const future: UndoEntry[] = []
  const step = (from: UndoEntry[], to: UndoEntry[]) => {
    const entry = from.pop()
    if (entry) to.push(entry)
    return entry
  }
  return {
    push(entry) {
      if (depth <= 0) return
      past.push(entry)
      if (past.length > depth) past.shift()
      future.length = 0
    },
    back: () => step(past, future),
    forth: () => step(future, past),
    cells: () => [
      ...new Map([...past, ...future].flatMap(({ redo }) => redo.map((cell) => [cellKey(cell), cell]))).values(),
    ],
    forget(cells, isSameValue) {
      const sides = [
        [past, 'redo'],
        [future, 'undo'],
      ] as const
      for (const [entries, side] of sides) {
        const changed = new Map(cells.map((cell) => [cellKey(cell), cell.value]))
        const isKept = (patch: CellPatch) => {
          const key = cellKey(patch)
          if (changed.has(key) && !isSameValue(patch.value, changed.get(key))) return false
          // All older changes of the cell led to this one.
          changed.delete(key)
          return true
        }
        const kept = entries.toReversed().flatMap((entry) => {
          const places = entry[side].map(isKept)
          const [undo, redo] = [entry.undo, entry.redo].map((patches) => patches.filter((_, at) => places[at]))
          return undo?.length && redo ? { ...entry, undo, redo } : []
        })
        entries.splice(0, entries.length, ...kept.toReversed())
      }
    },
  }
}
