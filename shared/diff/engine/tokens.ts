import { diffSequences } from './sequences'
import type { DiffGranularity, DiffSegment } from './types'

/** The largest table of words, or characters, that is built for the marks of one pair of lines. */
const MAX_TOKEN_CELLS = 1_000_000
/** How much of the old line must stand in the new one for the two to count as similar. */
export const PAIR_SIMILARITY = 0.25

/** Runs of blanks and of all else; or characters, of which none is cut in half. Joined, they are the text again. */
function tokenize(text: string, granularity: DiffGranularity): string[] {
  return granularity === 'character' ? [...text] : (text.match(/\s+|\S+/g) ?? [])
}

/** What is removed from the old line, and what is added in the new one. */
export function diffTokens(oldText: string, newText: string, granularity: DiffGranularity = 'word') {
  const olds = tokenize(oldText, granularity)
  const news = tokenize(newText, granularity)
  const left = new SegmentList()
  const right = new SegmentList()
  if (olds.length * news.length > MAX_TOKEN_CELLS) {
    left.add('removed', oldText)
    right.add('added', newText)
    return { left: left.segments, right: right.segments }
  }
  for (const step of diffSequences(olds, news)) {
    if (step.type !== 'added') left.add(step.type, olds[step.oldIndex])
    if (step.type !== 'removed') right.add(step.type, news[step.newIndex])
  }
  return { left: left.segments, right: right.segments }
}

/** Which part of the old line is kept, from 0 to 1. An empty line is like any other. */
export function lineSimilarity(leftSegments: readonly DiffSegment[], oldLength: number): number {
  if (oldLength === 0) return 1
  let kept = 0
  for (const { type, value } of leftSegments) if (type === 'unchanged') kept += value.length
  return kept / oldLength
}

/** Neighbours of one type become one segment. */
class SegmentList {
  readonly segments: DiffSegment[] = []

  add(type: DiffSegment['type'], value = '') {
    const last = this.segments.at(-1)
    if (last?.type === type) last.value += value
    else if (value) this.segments.push({ type, value })
  }
}
