import { onComputerIn } from '@quendal/kit/testing/on-computer-in'
import { expect, test } from 'vitest'
import { normalizeTimeline, type TimelineRecord } from '../timeline-data'
import { parseExactDate } from './exact-date'
import { escapeIcsText, foldIcsLine, icsCalendar, icsFileName, utcIcsDateTime } from './ics'
import { timelineCalendarEvents } from './timeline-events'

test.each([
  ['2024-03-15', true],
  [' 2024-03-15T22:00:00Z', true],
  ['2024-03-151', false],
  ['3/15/2024', true],
  ['15/03/2024', false],
  ['2/30/2024', false],
  ['from March 15, 2024 on', true],
  ['Mar. 15th 2024', true],
  ['15 march 2024', true],
  ['15th Mar, 2024', true],
  ['2024', false],
  ['Q3 2024', false],
  ['1850s', false],
  ['0050-03-15', false],
  ['summary 15 2024', false],
])('the date %j names a day: %j', (text, isExact) => {
  expect(parseExactDate(text)).toEqual(isExact ? { year: 2024, month: 3, day: 15 } : undefined)
})

const planOf = (title: string, ...events: { id: string; title: string; date: string }[]): TimelineRecord => ({
  title,
  periods: [
    { period: 'Phase 2', events: events.map((event) => ({ category: 'Research', description: 'Kick-off', ...event })) },
  ],
})

test('an event lasts half an hour from nine in the morning, here', () => {
  const plan = planOf(
    'Harbour plan',
    { id: '1', title: 'Survey', date: '3/15/2024' },
    { id: '2', title: 'Dig', date: '2024' },
  )
  const start = new Date(2024, 2, 15, 9)
  expect(timelineCalendarEvents(plan)).toEqual({
    events: [
      {
        uid: expect.stringMatching(/^harbour-plan-1-[0-9a-f]{8}@www\.orvek\.localhost$/),
        title: 'Survey',
        start: start.toISOString(),
        end: new Date(start.getTime() + 1_800_000).toISOString(),
        description: 'Kick-off\nPhase: Phase 2\nCategory: Research',
      },
    ],
    skipped: 1,
  })
})

test.for([
  [{ date: 'March 15, 2024 at 2:30 PM' }, 14, 30],
  [{ date: '2024-03-15 14:30–16:00' }, 14, 30],
  [{ date: '2024-03-15', time: '14:30' }, 14, 30],
  [{ date: '15 March 2024, 2–4 pm' }, 14, 0],
  [{ date: '15 March 2024, 11 – 1:30 PM' }, 11, 0],
  [{ date: '2024-03-15' }, 9, 0],
] as const)('an event of %j begins at %i:%i', ([written, hour, minute]) => {
  const reading = normalizeTimeline({ title: 'Closing', events: [{ title: 'Signing', ...written }] })
  const [event] = 'timeline' in reading ? timelineCalendarEvents(reading.timeline).events : []
  expect(event?.start).toBe(new Date(2024, 2, 15, hour, minute).toISOString())
})

test.for([
  ['en-IN', ['05/03/2024', '7/3/2024'], [5, 7]],
  ['en-IN', ['03/05/2024', '03/17/2024'], [5, 17]],
  ['en-US', ['03/05/2024', '3/7/2024'], [5, 7]],
] as const)('on a computer in %s, %j are days in March', ([language, dates, days]) => {
  onComputerIn(language)
  const { events } = timelineCalendarEvents(planOf('Plan', ...dates.map((date) => ({ id: date, title: 'Dig', date }))))
  expect(events.map(({ start }) => start)).toEqual(days.map((day) => new Date(2024, 2, day, 9).toISOString()))
})

test('plans in other alphabets keep events of their own in the calendar', () => {
  const day = { id: 'p0-e0', date: '2024-03-15' }
  const plans = [
    planOf('خطة الميناء', { ...day, title: 'أ' }),
    planOf('План', { ...day, title: 'أ' }),
    planOf('План', { ...day, title: 'ب' }),
  ]
  const ids = plans.flatMap((plan) => timelineCalendarEvents(plan).events.map(({ uid }) => uid))
  expect(new Set(ids).size).toBe(3)
})

test('the file', () => {
  const stamp = new Date('2024-01-02T03:04:05.678Z')
  const event = { uid: 'a@b', title: 'Nets, ropes; \\', start: '2024-03-15T08:00:00Z', end: '2024-03-15T08:30:00Z' }
  const lines = icsCalendar([event, { ...event, description: 'One\rTwo' }], stamp).split('\r\n')
  expect(lines.slice(0, 12)).toEqual([
    'BEGIN:VCALENDAR',
    'VERSION:2.0',
    'PRODID:-//Quendal//Timeline//EN',
    'CALSCALE:GREGORIAN',
    'METHOD:PUBLISH',
    'BEGIN:VEVENT',
    'UID:a@b',
    'DTSTAMP:20240102T030405Z',
    'DTSTART:20240315T080000Z',
    'DTEND:20240315T083000Z',
    'SUMMARY:Nets\\, ropes\\; \\\\',
    'END:VEVENT',
  ])
  expect(lines.slice(-4)).toEqual(['DESCRIPTION:One\\nTwo', 'END:VEVENT', 'END:VCALENDAR', ''])
  expect(() => utcIcsDateTime('soon')).toThrow('Calendar event time "soon" is not a valid date.')
})

test('every kind of line break is written', () => expect(escapeIcsText('a\r\nb\nc\rd')).toBe('a\\nb\\nc\\nd'))

test.each([
  ['a'.repeat(75), [75]],
  ['a'.repeat(76), [75, 1]],
  [`${'a'.repeat(74)}é${'b'.repeat(73)}`, [74, 74, 1]],
  ['😀'.repeat(40), [72, 72, 16]],
])('a long line is folded between characters', (line, sizes) => {
  const pieces = foldIcsLine(line).split('\r\n ')
  expect(pieces.join('')).toBe(line)
  expect(pieces.map((piece) => new TextEncoder().encode(piece).length)).toEqual(sizes)
})

test.each([
  ['Harbour: plan!', 'harbour-plan.ics'],
  ['…', 'event.ics'],
])('the file of %j is %s', (title, name) => expect(icsFileName(title)).toBe(name))
