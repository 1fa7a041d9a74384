import { fieldOf, isFiniteNumber, isRecord, stringOrEmpty, textFieldOf } from '@quendal/kit/unknown-value'
import { readFields } from '@quendal/rich-content/written-fields'
import { clockOf, parseTimecode, START, type Timecode } from './timecode'

/** A timed piece of a recording. */
export interface TranscriptSegment {
  readonly id: string
  /** A time or a range, as it is shown. */
  readonly timecode: string
  /** Where it begins. */
  readonly seconds: number
  readonly text: string
  readonly speaker?: string
}

export interface ParsedTranscript {
  readonly title: string | null
  readonly subtitle: string | null
  readonly segments: readonly TranscriptSegment[]
}

export const segmentId = (place: number): string => `segment-${place}`

/** Where only one of the two is given, the other is computed from it. */
function timeOf({ timecode, seconds }: Readonly<Record<string, unknown>>): Timecode {
  const known = isFiniteNumber(seconds) ? { seconds, timecode: clockOf(seconds) } : undefined
  if (typeof timecode !== 'string' || timecode === '') return known ?? START
  return { timecode, seconds: known?.seconds ?? parseTimecode(timecode.split(' - ', 1)[0] ?? '').seconds }
}

const SEGMENT_NAMES = {
  text: ['content', 'words', 'line'],
  speaker: ['name', 'who'],
  timecode: ['time', 'timestamp', 'start', 'start time'],
  seconds: [],
}

/**
 * The segments of a value that was made elsewhere. Missing ids and times are filled in. What else it says of them is left out: it
 * isn't shown, and would be saved with the transcript unseen.
 */
export function segmentsOf(value: unknown): readonly TranscriptSegment[] {
  const segments = fieldOf(value, 'segments')
  const taken = new Set<unknown>()
  return (Array.isArray(segments) ? segments : []).flatMap((segment: unknown, place) => {
    if (!isRecord(segment)) return []
    let id = textFieldOf(segment, 'id') || segmentId(place)
    while (taken.has(id)) id += '-2'
    taken.add(id)
    const { text, speaker, timecode, seconds } = readFields(segment, SEGMENT_NAMES).fields
    return {
      id,
      ...timeOf({ timecode, seconds: seconds ?? timecode }),
      text: stringOrEmpty(text),
      ...(typeof speaker === 'string' && { speaker }),
    }
  })
}

const wordsOf = (text: string): number => text.match(/\S+/g)?.length ?? 0

export const lastSecondOf = (segments: readonly TranscriptSegment[]): number => segments.at(-1)?.seconds || 0

export const wordCountOf = (segments: readonly TranscriptSegment[]): number =>
  segments.reduce((sum, { text }) => sum + wordsOf(text), 0)
