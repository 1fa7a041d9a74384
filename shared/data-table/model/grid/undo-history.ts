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
}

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
  }
}
