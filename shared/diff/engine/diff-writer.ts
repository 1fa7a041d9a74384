/*
 * Turns line indexes into a unified list, side-by-side rows and counts. Calls append in the order
 * they come, so the caller must report lines from top to bottom and take `finished` last. A
 * modified pair adds two lines to the unified list, but one row and one to the counts.
 */
import type { DiffCell, DiffSegment, DiffStats, TextDiff } from './types'

/** The marks of two lines that resemble each other. */
export interface LineMarks {
  left: DiffSegment[]
  right: DiffSegment[]
}

/**
 * One object serves as the empty side of many rows, so changing it in one row would change it in
 * the others.
 */
const NO_CELL: DiffCell = { lineNumber: null, content: null }

/** Writes each change into both lists, and counts it. */
export class DiffWriter {
  readonly #inline: TextDiff['inline'] = []
  readonly #rows: TextDiff['rows'] = []
  readonly #stats: DiffStats = { additions: 0, deletions: 0, modifications: 0, unchanged: 0 }

  constructor(
    private readonly oldLines: readonly string[],
    private readonly newLines: readonly string[],
  ) {}

  /**
   * Both sides are read, since lines that count as equal may differ in blanks at their ends; the
   * unified list then shows the old one.
   */
  unchanged(oldIndex: number, newIndex: number) {
    const left = cell(this.oldLines, oldIndex)
    const right = cell(this.newLines, newIndex)
    this.#inline.push({
      type: 'unchanged',
      content: left.content,
      oldLineNumber: left.lineNumber,
      newLineNumber: right.lineNumber,
    })
    this.#rows.push({ type: 'unchanged', left, right })
    this.#stats.unchanged++
  }

  /**
   * An arrow field keeps its `this` when handed to `forEach` as a bare function, as `diffText`
   * does.
   */
  readonly removed = (oldIndex: number) => {
    const left = cell(this.oldLines, oldIndex)
    this.#removedLine(left)
    this.#rows.push({ type: 'removed', left, right: NO_CELL })
    this.#stats.deletions++
  }

  readonly added = (newIndex: number) => {
    const right = cell(this.newLines, newIndex)
    this.#addedLine(right)
    this.#rows.push({ type: 'added', left: NO_CELL, right })
    this.#stats.additions++
  }

  modified(oldIndex: number, newIndex: number, marks?: LineMarks) {
    const left = cell(this.oldLines, oldIndex, marks?.left)
    const right = cell(this.newLines, newIndex, marks?.right)
    this.#removedLine(left)
    this.#addedLine(right)
    this.#rows.push({ type: 'modified', left, right })
    this.#stats.modifications++
  }

  finished(): TextDiff {
    const inline = this.#inline
    const rows = this.#rows
    const stats = this.#stats
    const hasChanges = stats.additions + stats.deletions + stats.modifications > 0
    // The writer sees lines one by one and can't judge `whitespaceOnly`; `diffText` sets it where
    // the texts were compared.
    return { inline, rows, stats, hasChanges, whitespaceOnly: false }
  }

  #removedLine({ lineNumber, ...line }: FilledCell) {
    this.#inline.push({ type: 'removed', ...line, oldLineNumber: lineNumber, newLineNumber: null })
  }

  #addedLine({ lineNumber, ...line }: FilledCell) {
    this.#inline.push({ type: 'added', ...line, oldLineNumber: null, newLineNumber: lineNumber })
  }
}

type FilledCell = DiffCell & { lineNumber: number; content: string }

function cell(lines: readonly string[], index: number, segments?: DiffSegment[]): FilledCell {
  return { lineNumber: index + 1, content: lines[index] ?? '', ...(segments && { segments }) }
}
