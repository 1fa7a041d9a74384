/*
 * Pins how the text of a window becomes a span, a label, a short label and a title, and how typed
 * ends become such a text. The current time and the zone are passed in where a result depends on
 * them, so the cases don't vary with the clock of the machine.
 */
import { expect, test } from 'vitest'
import { textsOfWindow, windowOfTexts } from './custom-window'
import { customWindowEnd, isCustomWindow, shortWindowLabel, windowLabel, windowRange, windowTitle } from './windows'

/**
 * The Sunday on which Berlin goes from +01:00 to +02:00. Its midnight was therefore 23:00 UTC the
 * day before.
 */
const NOW = Date.parse('2024-03-31T12:00:00Z')
const BERLIN = 'Europe/Berlin'

test.for<[window: string, from: string, to: string]>([
  // Clocks skip an hour on this day, so it began an hour later in UTC than the next one will.
  ['today', '2024-03-30T23:00:00.000Z', '2024-03-31T12:00:00.000Z'],
  ['yesterday', '2024-03-29T23:00:00.000Z', '2024-03-30T23:00:00.000Z'],
  ['24h', '2024-03-30T12:00:00.000Z', '2024-03-31T12:00:00.000Z'],
  ['7d', '2024-03-24T12:00:00.000Z', '2024-03-31T12:00:00.000Z'],
  ['2024-05-01T08:00 02:00..2024-05-02', '2024-05-01T08:00+02:00', '2024-05-02'],
])('"%s" spans %s to %s', ([window, from, to]) => {
  // Custom ends come back as texts and aren't converted to UTC; only the blank before an offset
  // becomes a plus again.
  expect(windowRange(window, NOW, BERLIN)).toEqual({ from, to })
})

// A span has at most four digits, so "12345d" is shown as it stands. "constructor" must not find
// the property that every object inherits.
test.for<[window: string | null, label: string]>([
  [null, 'All time'],
  ['today', 'Today'],
  ['24h', 'Last 24 hours'],
  ['1d', 'Last 1 day'],
  ['12345d', '12345d'],
  ['constructor', 'constructor'],
  ['2024-05-01T08:00Z..2024-05-01T17:30Z', 'May 1, 2024 08:00 – 17:30 UTC'],
  ['2024-05-01T08:00+02:00..2024-05-03', 'May 1, 2024 08:00 – May 3, 2024 00:00 UTC+02:00'],
  ['2024-05-01..2024-06-01', '2024-05-01 – 2024-06-01'],
  ['a..b', 'a – b'],
])('the window %s reads "%s"', ([window, label]) => {
  expect(windowLabel(window)).toBe(label)
})

// The end is not included, so a range up to June 1 names May 31. In Berlin's summer 22:00Z is
// midnight, which makes the fourth case the whole of May 2.
test.for<[window: string, short: string]>([
  ['7d', 'Last 7 days'],
  ['2024-05-01..2024-06-01', 'May 1 – May 31, 2024'],
  ['2023-12-01..2024-02-01', 'Dec 1, 2023 – Jan 31, 2024'],
  ['2024-05-01T22:00Z..2024-05-02T22:00Z', 'May 2, 2024'],
  ['2024-05-01T07:00Z..2024-05-01T15:30Z', 'May 1, 2024, 9 AM – 5:30 PM'],
])('on a button, %s reads "%s"', ([window, short]) => {
  expect(shortWindowLabel(window, BERLIN)).toBe(short)
})

test('a range in full names its zone; one that ends on no day is no range', () => {
  const window = `${customWindowEnd(new Date(NOW))}..2024-04-01T12:00Z`
  const title = windowTitle(window, { timeZone: 'America/New_York' })
  // The formatter may put a narrow no-break space before AM and PM, so it is made a plain one
  // before comparing.
  expect(title.replaceAll('\u202f', ' ')).toBe('Mar 31, 2024, 8:00 AM – Apr 1, 2024, 8:00 AM EDT')
  // These ends have the form of dates but no such month exists, so the title falls back to the
  // digits.
  expect(windowTitle('2024-13-41..2024-14-01')).toBe('2024-13-41 – 2024-14-01')
  expect(['7d', 'a..b', '2024-05-01..2024-05-02..2024-05-03', null].map(isCustomWindow)).toEqual(Array(4).fill(false))
})

// A date alone means its midnight, so both ends of the second case are the same moment and the
// window would be empty.
test.for([
  ['2024-05-01T00:00', '', 'Pick both ends.'],
  ['2024-05-01T00:00', '2024-05-01', 'The end must come after the start.'],
] as const)('from "%s" to "%s" is no window: %s', ([from, to, refusal]) => {
  expect(windowOfTexts({ from, to }, BERLIN)).toEqual({ refusal })
})

test('a window that somebody writes is what the clocks of the zone show', () => {
  // Midnight in Berlin is 22:00 UTC of the day before at both ends, and reading the window back
  // must restore the same texts.
  const texts = { from: '2024-05-01T00:00', to: '2024-06-01T00:00' }
  const written = windowOfTexts(texts, BERLIN)
  expect(written).toEqual({ window: '2024-04-30T22:00Z..2024-05-31T22:00Z' })
  expect(textsOfWindow('window' in written ? written.window : '', BERLIN)).toEqual(texts)
  expect(textsOfWindow(null)).toEqual({ from: '', to: '' })
})
