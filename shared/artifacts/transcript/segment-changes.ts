// The changes that a person has made in a transcript. Only these are stored, since a transcript may be long; they are
// applied again whenever it is read.
import { isFiniteNumber, isRecord } from '@quendal/kit/unknown-value'
import { blockStateHash } from '@quendal/rich-content/blocks/state/block-state-hash'
import type { TranscriptSegment } from './transcript-segment'

/** A segment as it was when it was changed. */
interface SegmentMark {
  readonly id: string
  /** The hash of the segment's time and text. */
  readonly hash: string
}

export type SegmentChange = {
  readonly of: SegmentMark
  /** Given when the change is stored. No other change has the same. */
  readonly key?: string
} & (
  | { readonly type: 'edit'; readonly text: string; readonly speaker?: string }
  | { readonly type: 'split'; readonly cut: number; readonly newId: string }
  | { readonly type: 'merge' | 'delete' }
)

const hashOf = ({ seconds, text }: TranscriptSegment): string => blockStateHash(`${seconds} ${text}`)

export const markOf = (segment: TranscriptSegment): SegmentMark => ({ id: segment.id, hash: hashOf(segment) })

/** The place of the segment; -1 when it is no longer there as it was. */
export function placeOf(segments: readonly TranscriptSegment[], { id, hash }: SegmentMark): number {
  const place = segments.findIndex((segment) => segment.id === id)
  const segment = segments[place]
  return segment && hashOf(segment) === hash ? place : -1
}

function replacementOf(
  change: SegmentChange,
  segment: TranscriptSegment,
  next: TranscriptSegment | undefined,
): readonly TranscriptSegment[] {
  switch (change.type) {
    case 'edit': {
      const { speaker: _, ...others } = segment
      return [{ ...others, text: change.text, ...(change.speaker && { speaker: change.speaker }) }]
    }
    case 'split': {
      const [before, after] = [segment.text.slice(0, change.cut), segment.text.slice(change.cut)]
      return [
        { ...segment, text: before.trim() },
        { ...segment, id: change.newId, text: after.trim() },
      ]
    }
    case 'merge':
      return next ? [{ ...segment, text: `${segment.text} ${next.text}` }] : [segment]
    case 'delete':
      return []
  }
}

/** Where the segment is no longer as it was, the change does nothing. */
export function withChange(
  segments: readonly TranscriptSegment[],
  change: SegmentChange,
): readonly TranscriptSegment[] {
  const place = placeOf(segments, change.of)
  const segment = segments[place]
  if (!segment) return segments
  const next = segments[place + 1]
  const replaced = change.type === 'merge' && next ? 2 : 1
  return segments.toSpliced(place, replaced, ...replacementOf(change, segment, next))
}

function isChange(value: unknown): value is SegmentChange {
  if (!isRecord(value) || !isRecord(value.of)) return false
  const { type, of, text, speaker, cut, newId } = value
  if (typeof of.id !== 'string' || typeof of.hash !== 'string') return false
  if (type === 'edit') return typeof text === 'string' && (speaker === undefined || typeof speaker === 'string')
  if (type === 'split') return isFiniteNumber(cut) && typeof newId === 'string'
  return type === 'merge' || type === 'delete'
}

export const readChanges = ({ changes }: Readonly<Record<string, unknown>>): readonly SegmentChange[] =>
  (Array.isArray(changes) ? changes : []).filter(isChange)
