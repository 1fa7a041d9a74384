/*
 * Drives a comparison from two texts to the finished lists. `editLines` yields the steps, removed
 * and added lines are collected until an unchanged one ends the run, `pairChangedLines` decides
 * which belong together, and `DiffWriter` records the outcome. Likeness and marks come from one
 * remembered comparison, so pairing and writing agree.
 */
import { DiffWriter, type LineMarks } from './diff-writer'
import { editLines } from './line-edits'
import { pairChangedLines } from './line-pairs'
import { diffTokens, lineSimilarity, PAIR_SIMILARITY } from './tokens'
import type { DiffGranularity, DiffOptions, DiffStats, TextDiff } from './types'

/** 32 MB, as a table of lines takes 4 bytes a cell. */
const MAX_LCS_CELLS = 8_000_000

/** Compares two texts line by line, and marks within lines that resemble each other what differs. */
export function diffText(oldText: string, newText: string, options: DiffOptions = {}): TextDiff {
  const { ignoreTrailingWhitespace = false, wordLevel = true, granularity = 'word' } = options
  const oldLines = oldText.split('\n')
  const newLines = newText.split('\n')
  // The keys serve for comparing alone: the writer gets the lines as they were, so there must be
  // one key for each line, in the same order.
  const keysOf = (lines: string[]) => (ignoreTrailingWhitespace ? lines.map(withoutTrailingBlanks) : lines)
  const edits = editLines(keysOf(oldLines), keysOf(newLines), options.maxLcsCells ?? MAX_LCS_CELLS)
  const diff = new DiffWriter(oldLines, newLines)
  if (!edits) {
    for (const index of oldLines.keys()) diff.removed(index)
    for (const index of newLines.keys()) diff.added(index)
    return diff.finished()
  }

  const compare = wordLevel ? linesComparedOnce(oldLines, newLines, granularity) : undefined
  const similar = compare && ((oldIndex: number, newIndex: number) => compare(oldIndex, newIndex) !== undefined)
  let removed: number[] = []
  let added: number[] = []
  let isApart = false
  // Must run before an unchanged line is written, or the change would land below it, and once more
  // after the loop for a change at the very end.
  const writeChange = () => {
    if (isApart) {
      removed.forEach(diff.removed)
      added.forEach(diff.added)
    }
    const changed = isApart ? [] : pairChangedLines(removed, added, similar)
    for (const item of changed) {
      if (item.type === 'removed') diff.removed(item.oldIndex)
      else if (item.type === 'added') diff.added(item.newIndex)
      else diff.modified(item.oldIndex, item.newIndex, compare?.(item.oldIndex, item.newIndex))
    }
    removed = []
    added = []
  }
  for (const edit of edits) {
    // Steps without `apart` leave the flag as it is, so it holds until `writeChange` has read it
    // and is cleared after that.
    isApart = edit.apart ?? isApart
    if (edit.type === 'removed') removed.push(edit.oldIndex)
    else if (edit.type === 'added') added.push(edit.newIndex)
    else {
      writeChange()
      isApart = false
      diff.unchanged(edit.oldIndex, edit.newIndex)
    }
  }
  writeChange()
  const finished = diff.finished()
  return { ...finished, whitespaceOnly: finished.hasChanges && withoutBlanks(oldText) === withoutBlanks(newText) }
}

/** The counts in short, as "+2 -1 ~3": added, removed and modified lines. */
export function summarizeDiffStats({ additions, deletions, modifications }: DiffStats): string {
  const parts = [additions && `+${additions}`, deletions && `-${deletions}`, modifications && `~${modifications}`]
  return parts.filter(Boolean).join(' ') || 'No changes'
}

/** The marks of two lines; none when they don't resemble each other. Asked again for a pair, it knows the answer. */
function linesComparedOnce(oldLines: readonly string[], newLines: readonly string[], granularity: DiffGranularity) {
  const known = new Map<number, LineMarks | undefined>()
  return (oldIndex: number, newIndex: number): LineMarks | undefined => {
    const pair = oldIndex * newLines.length + newIndex
    // Asks `has` first, since undefined is a remembered answer too: these lines are not alike.
    if (known.has(pair)) return known.get(pair)
    const oldLine = oldLines[oldIndex] ?? ''
    const marks = diffTokens(oldLine, newLines[newIndex] ?? '', granularity)
    const answer = lineSimilarity(marks.left, oldLine.length) >= PAIR_SIMILARITY ? marks : undefined
    known.set(pair, answer)
    return answer
  }
}

/**
 * The lookbehind lets a match start only where a run of blanks starts, so a long run inside a line
 * isn't tried again from each of its blanks. A `\r` is no blank here and stays.
 */
const withoutTrailingBlanks = (line: string) => line.replace(/(?<![ \t])[ \t]+$/, '')
const withoutBlanks = (text: string) => text.replace(/\s+/g, '')
