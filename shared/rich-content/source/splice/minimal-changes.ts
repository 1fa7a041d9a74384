/*
 * Narrows an edit to the stretches that differ, so that positions and islands outside them need
 * only be shifted. For a block edit, `changesOf` walks the islands in its span, finds each again
 * in the new text through `placeOf`, and passes the stretches between them to `minimalChange`. An
 * island that can't be found ends the walk with an error. Offsets into the old text are absolute,
 * while those into the edit's text start at 0.
 */
import { splitsPair } from '@quendal/kit/whole-characters'
import { bisect } from '../code-ranges/positions'
import type { SourceIsland } from '../scanner'
import { inWords, nameOf, SourceSpliceError, type Span, type SpliceEdit } from './edits'

export interface Change extends Span {
  readonly text: string
}

/** What the edit really changes. The islands that it only moves are no part of that. */
export function changesOf(text: string, edit: SpliceEdit, islands: readonly SourceIsland[]): Change[] {
  if (edit.island) return minimalChange(text, edit)
  if (text.slice(edit.start, edit.end) === edit.text) return []
  const changes: Change[] = []
  let oldCursor = edit.start
  let newCursor = 0
  // The search and the loop's early exit need islands in the order of the text.
  const first = bisect(islands.length, (index) => (islands[index]?.start ?? 0) < edit.start)
  for (let index = first; index < islands.length; index++) {
    const island = islands[index]
    if (!island || island.end > edit.end) break
    const found = placeOf(text, edit, island, oldCursor, newCursor)
    // Only the stretch in front of the island is compared. With `a<I>b` edited to `cc<I>b`, `a`
    // becomes `cc`, the cursors move to 4 and 5, and the remaining `b` gives no change.
    const before = { start: oldCursor, end: island.start, text: edit.text.slice(newCursor, found) }
    changes.push(...minimalChange(text, before))
    oldCursor = island.end
    newCursor = found + island.raw.length
  }
  return [...changes, ...minimalChange(text, { start: oldCursor, end: edit.end, text: edit.text.slice(newCursor) })]
}

/** How many characters around an island tell its copies in an edit apart. */
export const ISLAND_CONTEXT_CHARS = 64

/** Where the edit's text holds the island that stood in its span. */
function placeOf(text: string, edit: SpliceEdit, island: SourceIsland, oldCursor: number, newCursor: number): number {
  const { raw, start, end } = island
  // The first guess assumes that nothing changed in front of the island, the second that nothing
  // changed behind it. For an edit of 100 to 130 with 35 new characters and an island at 110, they
  // are 10 and 15 when both cursors are at the start.
  const fromStart = newCursor + start - oldCursor
  const fromEnd = edit.text.length - (edit.end - start)
  const candidates = [fromStart, fromEnd].filter((at) => at >= newCursor && edit.text.startsWith(raw, at))
  candidates.push(edit.text.indexOf(raw, fromStart))
  if (fromStart > newCursor) candidates.push(edit.text.lastIndexOf(raw, fromStart))

  const before = text.slice(Math.max(edit.start, start - ISLAND_CONTEXT_CHARS), start)
  const after = text.slice(end, Math.min(edit.end, end + ISLAND_CONTEXT_CHARS))
  let best = { at: -1, score: -1 }
  for (const at of candidates) {
    // Skips failed searches, which give -1, and copies that lie before the end of the previous
    // island, so islands keep their order.
    if (at < newCursor) continue
    const scored = commonSuffix(before, edit.text.slice(0, at)) + commonPrefix(after, edit.text.slice(at + raw.length))
    // On a tie the earlier candidate stays, which favours the unmoved place. Starting from -1 lets
    // a copy without any matching surroundings win too.
    if (scored > best.score) best = { at, score: scored }
  }
  if (best.at !== -1) return best.at
  throw new SourceSpliceError(
    'island_edit',
    `edit ${inWords(edit)} changes or removes the protected ${nameOf(island)} island at ${inWords(island)}; islands change only through islandEdit()`,
  )
}

function commonPrefix(one: string, other: string): number {
  const most = Math.min(one.length, other.length)
  let length = 0
  while (length < most && one.charCodeAt(length) === other.charCodeAt(length)) length++
  return length
}

function commonSuffix(one: string, other: string, most = Math.min(one.length, other.length)): number {
  const charFromEnd = (text: string, back: number) => text.charCodeAt(text.length - 1 - back)
  let length = 0
  while (length < most && charFromEnd(one, length) === charFromEnd(other, length)) length++
  return length
}

/** The least that turns the stretch of the old text into the new one, without a cut inside a character. */
function minimalChange(text: string, { start, end, text: next }: Change): Change[] {
  const old = text.slice(start, end)
  if (old === next) return []
  let prefix = commonPrefix(old, next)
  // Two characters can share the first half of a surrogate pair; stepping back one unit keeps the
  // pair whole.
  if (splitsPair(old, prefix) || splitsPair(next, prefix)) prefix--
  // The suffix may not reach into the prefix. From `aa` to `aaa` the prefix is 2, which leaves 0
  // for the suffix and yields an insertion at 2; without the limit, the end would fall before the
  // start.
  let suffix = commonSuffix(old, next, Math.min(old.length, next.length) - prefix)
  if (splitsPair(old, old.length - suffix) || splitsPair(next, next.length - suffix)) suffix--
  return [{ start: start + prefix, end: end - suffix, text: next.slice(prefix, next.length - suffix) }]
}
