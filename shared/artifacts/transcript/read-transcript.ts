// Reads the text that transcriptions are written as: a title, then times, speakers and what was said.
import { parseTimecode, START, type Timecode } from './timecode'
import { type ParsedTranscript, segmentId, type TranscriptSegment } from './transcript-segment'

const TIME = String.raw`\d{1,2}:\d{2}(?::\d{2})?`
const TIME_ALONE = new RegExp(`^${TIME}$`)
/** Agents like to write a dash for the hyphen. */
const RANGE = new RegExp(`^(${TIME}) *[-–—] *(${TIME})$`)
const FRACTION = String.raw`(?:[.,]\d+)?`
const ANY_TIME = String.raw`(\d+:\d+(?::\d+)?)${FRACTION}`
/** Some write when the words end, too. */
const BRACKETS = String.raw`[[(]\s*${ANY_TIME}(?:\s*(?:-->|[-–—])\s*${ANY_TIME})?\s*[\])]`
/** The time may be bold, alone or together with the speaker. */
const BRACKETED = new RegExp(String.raw`^(?:\*\*)?${BRACKETS}`)
/** "Ann (0:05): Good morning" */
const NAMED_FIRST = new RegExp(
  String.raw`^(?:\*\*)?([^\s*:[(][^*:[(]{0,60}?)\s*(?:\*\*)?\s*${BRACKETS}(?=\s*(?:\*\*)?\s*(?::|$))`,
)
/** As captions write it. */
const CAPTION = new RegExp(String.raw`^(${TIME})${FRACTION}\s*-->\s*(${TIME})${FRACTION}(?:\s|$)`)
const CAPTION_SPEAKER = /^<v(?:\.[^\s>]*)?\s+([^>]+)>(.*?)(?:<\/v>)?$/
const TITLE = /^#\s+(?=\S)/
const SUBTITLE = /^#{2,3}\s+(?=\S)/
const TRANSCRIPTION = /^(?:audio|full) transcription$/i

/** The text of a line that is bold as a whole. */
const boldText = (line: string): string | undefined =>
  line.length > 4 && line.startsWith('**') && line.indexOf('**', 2) === line.length - 2 ? line.slice(2, -2) : undefined

function timeOf(from: string, to?: string): Timecode {
  const start = parseTimecode(from)
  return to ? { timecode: `${start.timecode} - ${parseTimecode(to).timecode}`, seconds: start.seconds } : start
}

function rangeIn(line: string): Timecode | undefined {
  const [, from, to] = CAPTION.exec(line) ?? RANGE.exec((boldText(line) ?? line).trim()) ?? []
  return from === undefined || to === undefined ? undefined : timeOf(from, to)
}

/** The text of a heading of the first level, or of a line that is bold as a whole. */
function titleIn(line: string): string | undefined {
  if (TITLE.test(line)) return line.replace(TITLE, '')
  const bold = boldText(line)
  return bold !== undefined && !bold.includes(':') && !rangeIn(line) ? bold : undefined
}

const subtitleIn = (line: string): string | undefined => (SUBTITLE.test(line) ? line.replace(SUBTITLE, '') : undefined)

/** Whether the line only says that this is a transcription. */
const isAnnouncement = (line: string): boolean => TRANSCRIPTION.test((titleIn(line) ?? subtitleIn(line) ?? '').trim())

function readHeader(lines: readonly string[]) {
  let title: string | null = null
  let start = 0
  for (const [index, line] of lines.entries()) {
    if (line === '' || isAnnouncement(line)) continue
    const found: string | undefined = title === null ? titleIn(line) : subtitleIn(line)
    if (found === undefined) break
    if (title !== null) return { title, subtitle: found.trim(), start: index + 1 }
    title = found.trim()
    start = index + 1
  }
  return { title, subtitle: null, start }
}

interface SpeakerWords {
  readonly speaker?: string
  readonly words: string
}

/** "**Ann:** Good morning" or "**Ann**: Good morning" */
function speakerLine(line: string): SpeakerWords | undefined {
  const [, voice, said = ''] = CAPTION_SPEAKER.exec(line) ?? []
  if (voice !== undefined) return { speaker: voice.trim(), words: said.trim() }
  const end = line.startsWith('**') ? line.indexOf('**', 2) : -1
  if (end === -1) return undefined
  const [bold, rest] = [line.slice(2, end).trimEnd(), line.slice(end + 2)]
  const hasColon = bold.endsWith(':')
  if (!hasColon && (!rest.startsWith(':') || TIME_ALONE.test(bold.trim()))) return undefined
  const speaker = (hasColon ? bold.slice(0, -1) : bold).trim()
  return speaker && !speaker.includes('*') ? { speaker, words: rest.slice(hasColon ? 0 : 1).trim() } : undefined
}

/** Whether the colon belongs to a time of day or a web address, and doesn't end a speaker's name. */
const isInsideWords = (text: string, colon: number) => /^(?:\d:\d|.:\/\/)/.test(text.slice(colon - 1, colon + 3))

/** What follows a time in brackets: perhaps a speaker, then words. */
function afterTime(rest: string): SpeakerWords {
  const colon = rest.indexOf(':')
  if (colon > 0 && !isInsideWords(rest, colon))
    return {
      speaker: withoutBold(rest.slice(0, colon)),
      words: rest
        .slice(colon + 1)
        .replace(/^\*\*/, '')
        .trim(),
    }
  const end = rest.startsWith('**') ? rest.indexOf('**', 2) : -1
  const speaker = rest.slice(2, end).trim()
  return end > 2 && speaker && !speaker.includes('*') ? { speaker, words: rest.slice(end + 2).trim() } : { words: rest }
}

const withoutBold = (text: string): string => text.replaceAll('**', '').trim()

interface OpenSegment extends Timecode {
  readonly speaker?: string
  readonly words: string[]
}

/** Captions begin with a word of their own, and each has its number above its time. */
const isCaptionMark = (line: string, next = ''): boolean =>
  /^WEBVTT\b/.test(line) || (/^\d+$/.test(line) && CAPTION.test(next))

/** Words stay with whoever said them until a time or another speaker follows. */
function readSegments(lines: readonly string[]): TranscriptSegment[] {
  const segments: TranscriptSegment[] = []
  let time = START
  let open: OpenSegment = { ...START, words: [] }
  let isBeforeAll = true

  function begin(speaker: string | undefined, words: string[]): void {
    const text = open.words.filter(Boolean).join(' ').trim()
    if (text) {
      const { timecode, seconds } = open
      segments.push({
        id: segmentId(segments.length),
        ...{ timecode, seconds, text },
        ...(open.speaker && { speaker: open.speaker }),
      })
    }
    open = { ...time, ...(speaker && { speaker }), words }
    isBeforeAll = false
  }

  for (const [index, written] of lines.entries()) {
    if (written === '' || isCaptionMark(written, lines[index + 1])) continue
    const line = written.replace(NAMED_FIRST, (_, name: string, from: string, to?: string) =>
      to ? `[${from} - ${to}] ${name}` : `[${from}] ${name}`,
    )
    const range = rangeIn(line)
    const bracketed = BRACKETED.exec(line)
    const spoken = speakerLine(line)
    if (range) {
      time = range
      begin(undefined, [])
    } else if (bracketed?.[1]) {
      const behind = line.slice(bracketed[0].length).trim()
      const { speaker, words } = afterTime(line.startsWith('**') ? behind.replace(/^\*\*\s*/, '') : behind)
      time = timeOf(bracketed[1], bracketed[2])
      // Words before the first time belong to its segment, unless that names a speaker, who may not have said them.
      const earlier = isBeforeAll && !speaker ? open.words.splice(0) : []
      begin(speaker, [...earlier, words])
    } else if (spoken) begin(spoken.speaker, [spoken.words])
    else if (boldText(line) !== undefined) begin(titleIn(line)?.trim(), [])
    else if (!isAnnouncement(line)) open.words.push(titleIn(line) ?? subtitleIn(line) ?? line)
  }
  begin(undefined, [])
  return segments
}

export function parseTranscriptMarkdown(text: string): ParsedTranscript {
  const lines = text.split('\n').map((line) => line.trim())
  const { title, subtitle, start } = readHeader(lines)
  return { title, subtitle, segments: readSegments(lines.slice(start)) }
}
