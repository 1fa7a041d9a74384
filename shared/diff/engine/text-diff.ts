import { editLines } from './line-edits'
import { pairChangedLines } from './line-pairs'
import { diffTokens, lineSimilarity, PAIR_SIMILARITY } from './tokens'
import type { DiffCell, DiffGranularity, DiffOptions, DiffSegment, DiffStats, TextDiff } from './types'

/** 32 MB, as a table of lines takes 4 bytes a cell. */
const MAX_LCS_CELLS = 8_000_000

/** Compares two texts line by line, and marks within lines that resemble each other what differs. */
export function diffText(oldText: string, newText: string, options: DiffOptions = {}): TextDiff {
  const { ignoreTrailingWhitespace = false, wordLevel = true, granularity = 'word' } = options
  const oldLines = oldText.split('\n')
  const newLines = newText.split('\n')
  const keysOf = (lines: string[]) => (ignoreTrailingWhitespace ? lines.map(withoutTrailingBlanks) : lines)
  const edits = editLines(keysOf(oldLines), keysOf(newLines), options.maxLcsCells ?? MAX_LCS_CELLS)
  const diff = new DiffWriter(oldLines, newLines)
  if (!edits) {
    oldLines.forEach((_, index) => {
      diff.removed(index)
    })
    newLines.forEach((_, index) => {
      diff.added(index)
    })
    return diff.finished()
  }

  const compare = wordLevel ? linesComparedOnce(oldLines, newLines, granularity) : undefined
  const similar = compare && ((oldIndex: number, newIndex: number) => compare(oldIndex, newIndex) !== undefined)
  let index = 0
  for (let edit = edits[0]; edit; edit = edits[index]) {
    if (edit.type === 'unchanged') {
      diff.unchanged(edit.oldIndex, edit.newIndex)
      index++
      continue
    }
    const { apart } = edit
    const removed: number[] = []
    const added: number[] = []
    for (; edit && edit.type !== 'unchanged'; edit = edits[++index]) {
      if (edit.type === 'removed') removed.push(edit.oldIndex)
      else added.push(edit.newIndex)
    }
    if (apart) {
      removed.forEach(diff.removed)
      added.forEach(diff.added)
      continue
    }
    for (const item of pairChangedLines(removed, added, similar)) {
      if (item.type === 'removed') diff.removed(item.oldIndex)
      else if (item.type === 'added') diff.added(item.newIndex)
      else diff.modified(item.oldIndex, item.newIndex, compare?.(item.oldIndex, item.newIndex))
    }
  }
  const finished = diff.finished()
  return { ...finished, whitespaceOnly: finished.hasChanges && withoutBlanks(oldText) === withoutBlanks(newText) }
}

/** The counts in short, as "+2 -1 ~3": added, removed and modified lines. */
export function summarizeDiffStats({ additions, deletions, modifications }: DiffStats): string {
  const parts = [additions && `+${additions}`, deletions && `-${deletions}`, modifications && `~${modifications}`]
  return parts.filter(Boolean).join(' ') || 'No changes'
}

interface LineMarks {
  left: DiffSegment[]
  right: DiffSegment[]
}

/** The marks of two lines; none when they don't resemble each other. Asked again for a pair, it knows the answer. */
function linesComparedOnce(oldLines: readonly string[], newLines: readonly string[], granularity: DiffGranularity) {
  const known = new Map<number, LineMarks | undefined>()
  return (oldIndex: number, newIndex: number): LineMarks | undefined => {
    const pair = oldIndex * newLines.length + newIndex
    if (known.has(pair)) return known.get(pair)
    const oldLine = oldLines[oldIndex] ?? ''
    const marks = diffTokens(oldLine, newLines[newIndex] ?? '', granularity)
    const answer = lineSimilarity(marks.left, oldLine.length) >= PAIR_SIMILARITY ? marks : undefined
    known.set(pair, answer)
    return answer
  }
}

const withoutTrailingBlanks = (line: string) => line.replace(/[ \t]+$/, '')
const withoutBlanks = (text: string) => text.replace(/\s+/g, '')

const NO_CELL: DiffCell = { lineNumber: null, content: null }

/** Writes each change into both lists, and counts it. */
class DiffWriter {
  private readonly inline: TextDiff['inline'] = []
  private readonly rows: TextDiff['rows'] = []
  private readonly stats: DiffStats = { additions: 0, deletions: 0, modifications: 0, unchanged: 0 }

  constructor(
    private readonly oldLines: readonly string[],
    private readonly newLines: readonly string[],
  ) {}

  unchanged(oldIndex: number, newIndex: number) {
    const left = cell(this.oldLines, oldIndex)
    const right = cell(this.newLines, newIndex)
    this.inline.push({
      type: 'unchanged',
      content: left.content,
      oldLineNumber: left.lineNumber,
      newLineNumber: right.lineNumber,
    })
    this.rows.push({ type: 'unchanged', left, right })
    this.stats.unchanged++
  }

  readonly removed = (oldIndex: number) => {
    const left = cell(this.oldLines, oldIndex)
    this.removedLine(left)
    this.rows.push({ type: 'removed', left, right: NO_CELL })
    this.stats.deletions++
  }

  readonly added = (newIndex: number) => {
    const right = cell(this.newLines, newIndex)
    this.addedLine(right)
    this.rows.push({ type: 'added', left: NO_CELL, right })
    this.stats.additions++
  }

  modified(oldIndex: number, newIndex: number, marks?: LineMarks) {
    const left = cell(this.oldLines, oldIndex, marks?.left)
    const right = cell(this.newLines, newIndex, marks?.right)
    this.removedLine(left)
    this.addedLine(right)
    this.rows.push({ type: 'modified', left, right })
    this.stats.modifications++
  }

  finished(): TextDiff {
    const { inline, rows, stats } = this
    const hasChanges = stats.additions + stats.deletions + stats.modifications > 0
    return { inline, rows, stats, hasChanges, whitespaceOnly: false }
  }

  private removedLine({ lineNumber, ...line }: FilledCell) {
    this.inline.push({ type: 'removed', ...line, oldLineNumber: lineNumber, newLineNumber: null })
  }

  private addedLine({ lineNumber, ...line }: FilledCell) {
    this.inline.push({ type: 'added', ...line, oldLineNumber: null, newLineNumber: lineNumber })
  }
}

type FilledCell = DiffCell & { lineNumber: number; content: string }

function cell(lines: readonly string[], index: number, segments?: DiffSegment[]): FilledCell {
  return { lineNumber: index + 1, content: lines[index] ?? '', ...(segments && { segments }) }
}
