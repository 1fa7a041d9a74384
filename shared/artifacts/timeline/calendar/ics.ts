// Writes iCalendar files (RFC 5545).
import { safeFileName } from '@quendal/kit/download'

export interface CalendarEvent {
  /** A calendar replaces an event when another one with the same id comes. */
  readonly uid: string
  readonly title: string
  /** Instants, as ISO texts. */
  readonly start: string
  readonly end: string
  readonly description?: string
}

const LINE_END = '\r\n'
const FIRST_PIECE_BYTES = 75
/** One byte less, since the line begins with a blank. */
const NEXT_PIECE_BYTES = 74

export const escapeIcsText = (text: string): string =>
  text
    .replaceAll('\\', '\\\\')
    .replaceAll(/\r\n|\r|\n/g, '\\n')
    .replaceAll(';', '\\;')
    .replaceAll(',', '\\,')

function bytesOf(character: string): number {
  const code = character.codePointAt(0) ?? 0
  if (code < 0x80) return 1
  if (code < 0x800) return 2
  return code < 0x10000 ? 3 : 4
}

export function foldIcsLine(line: string): string {
  const pieces: string[] = []
  let start = 0
  let end = 0
  let room = FIRST_PIECE_BYTES
  for (const character of line) {
    room -= bytesOf(character)
    if (room < 0) {
      pieces.push(line.slice(start, end))
      start = end
      room = NEXT_PIECE_BYTES - bytesOf(character)
    }
    end += character.length
  }
  return [...pieces, line.slice(start)].join(`${LINE_END} `)
}

export function utcIcsDateTime(instant: string): string {
  const date = new Date(instant)
  if (Number.isNaN(date.getTime())) throw new Error(`Calendar event time "${instant}" is not a valid date.`)
  return date.toISOString().replaceAll(/[-:]|\.\d+/g, '')
}

function icsEvent({ uid, title, start, end, description }: CalendarEvent, stamp: Date): string {
  const lines = [
    'BEGIN:VEVENT',
    `UID:${escapeIcsText(uid)}`,
    `DTSTAMP:${utcIcsDateTime(stamp.toISOString())}`,
    `DTSTART:${utcIcsDateTime(start)}`,
    `DTEND:${utcIcsDateTime(end)}`,
    `SUMMARY:${escapeIcsText(title)}`,
    ...(description ? [`DESCRIPTION:${escapeIcsText(description)}`] : []),
    'END:VEVENT',
  ]
  return lines.map(foldIcsLine).join(LINE_END)
}

export function icsCalendar(events: readonly CalendarEvent[], stamp = new Date()): string {
  const lines = [
    'BEGIN:VCALENDAR',
    'VERSION:2.0',
    'PRODID:-//Quendal//Timeline//EN',
    'CALSCALE:GREGORIAN',
    'METHOD:PUBLISH',
    ...events.map((event) => icsEvent(event, stamp)),
    'END:VCALENDAR',
  ]
  return lines.map((line) => line + LINE_END).join('')
}

export const icsFileName = (title: string): string => safeFileName(title, 'ics', 'event')
