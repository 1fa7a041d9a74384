// A transcript that comes as a value.
import { additionalDetailsOf, additionalDetailsSection, detailsBulletList } from '@quendal/content-ir/readable/details'
import { isRecord, textFieldOf } from '@quendal/kit/unknown-value'
import { type ArtifactProps, artifactSourceText, resolveArtifactData } from '@quendal/rich-content/artifacts/data'
import { storedKindValue } from '@quendal/rich-content/artifacts/stored-kind-value'
import { KIND_KEY } from '@quendal/rich-content/kind-key'
import { parseTranscriptMarkdown } from './read-transcript'
import { type ParsedTranscript, segmentsOf, type TranscriptSegment } from './transcript-segment'

type Fields = Readonly<Record<string, unknown>>

/**
 * Names that don't go into the list of further details. The time, the speaker and the text are
 * written in the segment's own line; the rest of these are left out of the Markdown.
 */
const SEGMENT_FIELDS = ['id', 'timecode', 'seconds', 'text', 'speaker', 'isHighlighted', KIND_KEY]

/**
 * A segment with the timecode 0:05, the speaker Ann and the text Hi becomes "- **[0:05] Ann:**
 * Hi"; without time and speaker it is "- Hi". One without text gives no line, whatever else it
 * holds. Details are indented by two spaces, so that Markdown nests them under their segment.
 */
function segmentLine(segment: unknown): string[] {
  const text = textFieldOf(segment, 'text').trim()
  if (!isRecord(segment) || !text) return []
  const timecode = textFieldOf(segment, 'timecode')
  const speaker = textFieldOf(segment, 'speaker').trim()
  const parts = [timecode && `[${timecode}]`, speaker && `${speaker}:`].filter(Boolean).join(' ')
  const others = Object.entries(segment).filter(([name]) => !SEGMENT_FIELDS.includes(name))
  const details = detailsBulletList(Object.fromEntries(others))
  return [
    parts ? `- **${parts}** ${text}` : `- ${text}`,
    ...(details ? details.split('\n').map((line) => `  ${line}`) : []),
  ]
}

/**
 * Empty pieces are filtered out before joining, so a missing subtitle leaves no extra blank lines.
 */
export function transcriptToMarkdown(value: Fields): string {
  const subtitle = textFieldOf(value, 'subtitle').trim()
  const segments = Array.isArray(value.segments) ? value.segments : []
  return [
    `# ${textFieldOf(value, 'title').trim() || 'Transcript'}`,
    subtitle && `## ${subtitle}`,
    segments.flatMap(segmentLine).join('\n'),
    additionalDetailsSection(additionalDetailsOf(value, ['title', 'subtitle', 'segments'])) ?? '',
  ]
    .map((piece) => piece.trim())
    .filter(Boolean)
    .join('\n\n')
}

/** The transcript in the form in which `source` has it. */
export const writtenTranscript = (source: string, transcript: ParsedTranscript): string =>
  /^\s*\{/.test(source)
    ? JSON.stringify({ [KIND_KEY]: 'transcript', ...transcript })
    : transcriptToMarkdown({ ...transcript })

/**
 * An empty array is enough: a transcript without segments is still a transcript.
 */
const hasSegments = (value: unknown): value is Fields => isRecord(value) && Array.isArray(value.segments)

const ofValue = (value: Fields): ParsedTranscript => ({
  title: textFieldOf(value, 'title').trim() || null,
  subtitle: textFieldOf(value, 'subtitle').trim() || null,
  segments: segmentsOf(value),
})

/** The transcript, from wherever it came. Nothing when there is neither a text nor a value. */
export function transcriptOf({ serverData, data, raw }: ArtifactProps): ParsedTranscript | undefined {
  const stored = storedKindValue(data ?? raw)
  // The first candidate with a segments array wins, so the server's value goes before the stored
  // one. An empty array ends the search as well.
  const value = [serverData, stored, resolveArtifactData({ data, raw })].find(hasSegments)
  if (value) return ofValue(value)
  const text = artifactSourceText({
    data: stored ?? data,
    raw,
    form: 'text',
    // Reached when no candidate had a segments array. A record of another kind gives undefined
    // here and isn't written out as a transcript.
    fromObject: (record) => (record[KIND_KEY] === 'transcript' ? transcriptToMarkdown(record) : undefined),
  })
  // An empty text is still parsed; undefined alone means that there is nothing.
  return text === undefined ? undefined : parseTranscriptMarkdown(text)
}

/** The segments as rows of a data table. */
export const transcriptRowsForTable = (segments: readonly TranscriptSegment[]) =>
  segments.map(({ timecode, seconds, speaker, text }) => ({
    time: timecode,
    seconds,
    speaker: speaker?.trim() || null,
    text,
  }))
