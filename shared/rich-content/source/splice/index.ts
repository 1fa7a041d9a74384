/*
 * Turns a set of edits into a new text, together with a record of what moved where. Edits are
 * sorted and checked against the blocks and islands of the old text, then narrowed to the smallest
 * changes, which are spliced in one pass. The result is scanned afresh, and its islands are
 * compared with the old ones through the recorded positions. Nothing is returned until these
 * checks have run, so a failure leaves the caller with the old text.
 */
import { bisect } from '../code-ranges/positions'
import { blocksText, codePointMap, type SourceBlock, scanContentSource, sourceIslands } from '../scanner'
import { checkEdits, SourceSpliceError, type SpliceEdit } from './edits'
import { type DisturbedIsland, lostIslands } from './lost-islands'
import { type Change, changesOf } from './minimal-changes'
import type { SpliceChange } from './positions'

export { blockEdit, islandEdit, SourceSpliceError, type SpliceEdit, type SpliceErrorCode } from './edits'
export type { DisturbedIsland } from './lost-islands'
export { ISLAND_CONTEXT_CHARS } from './minimal-changes'
export { type MapPositionOptions, mapSplicedPosition, type SpliceChange } from './positions'

interface SpliceResult {
  readonly text: string
  readonly changed: boolean
  /** In the order of the text. They never overlap. */
  readonly changes: readonly SpliceChange[]
  /**
   * With `requireIntegrity` left on, a returned result has `ok` true, since the other case throws.
   */
  readonly integrity: {
    readonly ok: boolean
    readonly bytesOutsideEditsIdentical: boolean
    readonly disturbed: readonly DisturbedIsland[]
  }
  /** The cuts of the new text. */
  readonly blocks: readonly SourceBlock[]
}

interface SpliceOptions {
  /** The cuts of the old text, where the caller has them. */
  readonly blocks?: readonly SourceBlock[]
  /** False gives a result also when it harmed islands that no edit named. */
  readonly requireIntegrity?: boolean
}

/**
 * Applies all edits or none. What stands outside them, and each island that none of them names, is byte for byte the same
 * afterwards; where that can't be, this throws a `SourceSpliceError`.
 */
export function spliceSource(
  text: string,
  edits: readonly SpliceEdit[],
  { blocks = scanContentSource(text), requireIntegrity = true }: SpliceOptions = {},
): SpliceResult {
  // Offsets of edits and islands are only meaningful against this exact text, so blocks cut from
  // another state are refused before anything else uses them.
  if (blocksText(blocks) !== text) {
    throw new SourceSpliceError('stale_blocks', 'the blocks passed in were not cut from this original text')
  }
  const islands = sourceIslands(blocks)
  // The sort works on a copy. Ties go by end so that an insertion at 10 comes before an edit of 10
  // to 20; the other way round, `checkEdits` would see 10 < 20 and report an overlap.
  const sorted = edits.toSorted((one, other) => one.start - other.start || one.end - other.end)
  checkEdits(text, sorted, blocks, islands)

  const minimal = sorted.flatMap((edit) => changesOf(text, edit, islands))
  // Edits that repeat what already stands there leave no change, so the given text and blocks are
  // returned without a second scan.
  if (minimal.length === 0) {
    const integrity = { ok: true, bytesOutsideEditsIdentical: true, disturbed: [] }
    return { text, changed: false, changes: [], integrity, blocks }
  }
  const next = applied(text, minimal)
  const changes = placed(text, next, minimal, sorted)
  const newBlocks = scanContentSource(next)
  // This may throw `island_edit` itself when a block edit spoilt an island within its span, even
  // if `requireIntegrity` is false.
  const disturbed = lostIslands(islands, sourceIslands(newBlocks), changes, sorted)
  const bytesOutsideEditsIdentical = keepsTheRest(text, next, changes)
  const ok = bytesOutsideEditsIdentical && disturbed.length === 0
  if (requireIntegrity && !ok) throw integrityError(disturbed, bytesOutsideEditsIdentical)
  const integrity = { ok, bytesOutsideEditsIdentical, disturbed }
  return { text: next, changed: true, changes, integrity, blocks: newBlocks }
}

/**
 * Joins each untouched gap with the replacement behind it, then adds the tail. The changes must be
 * in ascending order. For `abcdef`, replacing 1 to 2 by `XYZ` and inserting `!` at 4 gives `aXYZ`,
 * `cd!` and `ef`.
 */
function applied(text: string, changes: readonly Change[]): string {
  const parts = changes.map(({ start, text: next }, index) => text.slice(changes[index - 1]?.end ?? 0, start) + next)
  return parts.join('') + text.slice(changes.at(-1)?.end)
}

function placed(text: string, next: string, changes: readonly Change[], edits: readonly SpliceEdit[]): SpliceChange[] {
  const oldPoints = codePointMap(text)
  const newPoints = codePointMap(next)
  let growth = 0
  return changes.map((change) => {
    // Sorted edits that don't overlap also have ascending ends, which the binary search relies on.
    const edit = edits[bisect(edits.length, (index) => (edits[index]?.end ?? 0) < change.end)] ?? change
    const newStart = change.start + growth
    const newEnd = newStart + change.text.length
    // This is the whole shift so far, not an addition to it, because `newStart` already contains
    // the earlier growth. Replacing 1 to 2 by three characters gives a new end of 4 and a growth
    // of 2, so a change at 4 then starts at 6.
    growth = newEnd - change.end
    return {
      blockStart: edit.start,
      blockEnd: edit.end,
      oldStart: change.start,
      oldEnd: change.end,
      newStart,
      newEnd,
      oldStartCp: oldPoints.toCodePoint(change.start),
      oldEndCp: oldPoints.toCodePoint(change.end),
      newStartCp: newPoints.toCodePoint(newStart),
      newEndCp: newPoints.toCodePoint(newEnd),
    }
  })
}

/**
 * Compares the tail and the gap in front of each change by the recorded positions, so it tests
 * both the spliced text and the offsets from `placed`.
 */
function keepsTheRest(text: string, next: string, changes: readonly SpliceChange[]): boolean {
  const last = changes.at(-1)
  return (
    text.slice(last?.oldEnd) === next.slice(last?.newEnd) &&
    changes.every(({ oldStart, newStart }, index) => {
      const above = changes[index - 1]
      return text.slice(above?.oldEnd ?? 0, oldStart) === next.slice(above?.newEnd ?? 0, newStart)
    })
  )
}

const MOST_LISTED = 5

/**
 * Names at most `MOST_LISTED` islands, but the count covers them all: seven give five names and an
 * ellipsis.
 */
function integrityError(disturbed: readonly DisturbedIsland[], keepsBytes: boolean): SourceSpliceError {
  const names = disturbed.slice(0, MOST_LISTED).map(({ islandType, start }) => `${islandType}@${start}`)
  const list = names.length > 0 ? ` (${names.join(', ')}${disturbed.length > MOST_LISTED ? ', …' : ''})` : ''
  const bytes = keepsBytes ? '' : '; bytes outside the edits changed'
  return new SourceSpliceError(
    'integrity',
    `integrity: the save disturbed ${disturbed.length} protected island(s) it did not replace${list}${bytes}`,
  )
}
