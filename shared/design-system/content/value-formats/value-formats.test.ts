/*
 * Pins the texts that formatFieldValue gives for stored values under many formats, and what it
 * answers for refused, empty and unknown input. The setup fixes the process zone, the display zone
 * and the locale before each test, since date and number texts depend on them; some tests then
 * replace one of these for their own case. The last tests call the smaller helpers directly.
 */
import { displayZoneSlot, intlCache, setDisplaySettings } from '@quendal/kit/format-time'
import { UNREADABLE_VALUES } from '@quendal/kit/testing/unreadable-values'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import {
  durationSecondsText,
  type FormatOptions,
  fieldFormatOf,
  findChoice,
  formatFieldValue,
  objectSummary,
  readList,
} from '.'

/**
 * This is 3:00 PM on Mar 5 in New York and 1:30 AM on Mar 6 in Kolkata, so a text made in the
 * wrong zone differs in both day and hour.
 */
const MOMENT = '2025-03-05T20:00:00Z'

// The process zone and the display zone differ, so a format that falls back to the process zone by
// mistake fails the table below.
beforeEach(() => {
  vi.stubEnv('TZ', 'Asia/Kolkata')
  setDisplaySettings({ zone: 'America/New_York', locale: null })
})

afterEach(() => {
  // The settings of the first paint sit in a shared slot that the unstub calls do not reach.
  // Without this reset they would carry over into later tests.
  displayZoneSlot().rendered = undefined
  vi.unstubAllEnvs()
  vi.unstubAllGlobals()
})

// A row holds the format id, the stored value, the expected text and perhaps options. Midnight at
// offset zero stands for a day: '2025-03-05T00:00:00+00:00' stays Mar 5, although that instant is
// 7 PM on Mar 4 in New York. '2025-03-06T01:00:00Z' is a true moment and becomes Mar 5, 8 PM
// there.
test.for<[string, unknown, string, FormatOptions?]>([
  ['text', 0, '0'],
  ['text', { from: '2025-03-05', to: '2025-03-07', note: 'x' }, 'from: 2025-03-05, to: 2025-03-07, note: x'],
  ['number', '$1,234.50', '1,234.5'],
  ['number', 2025, '~2025.00 kg', { useGrouping: false, precision: 2, prefix: '~', suffix: ' kg' }],
  ['number', 0.12345, '0.12345', { precision: -1 }],
  ['integer', 1234.6, '1,235'],
  ['boolean', false, 'No'],
  ['boolean', 'TRUE', 'Yes'],
  ['date', '2025-03-05', 'Mar 5, 2025'],
  ['date', '2025-03-05T00:00:00+00:00', 'Mar 5, 2025'],
  ['date', '2025-03-06T01:00:00Z', 'Mar 5, 2025'],
  ['date', '3/5/2025', 'Mar 5, 2025'],
  ['date', 'March 5, 2025', 'Mar 5, 2025'],
  ['datetime', MOMENT, 'Mar 5, 2025, 3:00 PM'],
  ['datetime', '2025-03-05 15:00', 'Mar 5, 2025, 3:00 PM'],
  ['datetime', MOMENT, 'Mar 5, 2025, 12:00 PM PST', { businessZone: 'America/Los_Angeles' }],
  ['datetime', '2025-03-05T15:00', 'Mar 5, 2025, 3:00 PM', { businessZone: 'America/Los_Angeles' }],
  ['datetime', MOMENT, 'Mar 5, 2025, 3:00 PM', { businessZone: 'Mars/Base' }],
  ['datetime', '3/5/2025 3:00 PM', 'Mar 5, 2025, 3:00 PM', { businessZone: 'America/Los_Angeles' }],
  ['time', '14:30:05', '2:30:05 PM', { timeSeconds: true }],
  ['json', { from: '2025-03-05', to: '2025-03-07' }, '{"from":"2025-03-05","to":"2025-03-07"}'],
  ['array', ['a', 1, { b: 2 }], 'a, 1, b: 2'],
  ['currency', '1234.5', '$1,234.50'],
  ['currency', 12, '€12.00', { currency: 'eur' }],
  ['currency', '$5', 'CA$5.00', { currency: 'CAD' }],
  // A decimal comma never makes a hundred times as much.
  ['currency', '12 345,67 €', '€12,345.67', { currency: 'EUR' }],
  ['number', '3,5', '3.5'],
  ['percent', '45 %', '45%'],
  ['rating', 3, '3 / 5'],
  ['rating', '7', '7 / 10', { ratingMax: 10 }],
  ['email', 'ada@x.example', 'ada@x.example'],
  ['url', 'https://x.example', 'https://x.example'],
  ['phone', 5550100, '5550100'],
  ['color_pair', '{"light":"#ABC","dark":"#001122"}', '#aabbcc / #001122'],
  [
    'type_style',
    { font: 'Inter', weight: 600, size: 14, lineHeight: 20, letterSpacing: 0.02 },
    'Inter · Semibold · 14/20 · +0.02em',
  ],
  ['type_style', { font: 'Inter', size: '16', letterSpacing: 0 }, 'Inter · 16'],
  ['shadow', { y: 2, blur: 8, color: '#0000001a' }, '2px · 8px blur'],
  ['shadow', { layers: Array(3).fill({ color: '#000' }) }, '3 layers'],
  ['opacity', 0.07, '7%'],
  ['opacity', '50%', '50%'],
  ['motion', { duration: 200, easing: 'cubic-bezier(0.2, 0, 0, 1)' }, '200 ms · Emphasized'],
  ['motion', { duration: 0, easing: 'cubic-bezier(.1,-1, 1,1)' }, '0 ms · cubic-bezier(.1,-1, 1,1)'],
  ['measure', 1.5, '1.5 rem', { unit: 'rem' }],
  // A range is one under any format but "json".
  ['number', { from: '2025-03-05', to: '2025-03-07' }, 'Mar 5, 2025 – Mar 7, 2025'],
  ['date', { start: '2025-03-05', end: '2025-03-05' }, 'Mar 5, 2025'],
  ['date', { from: MOMENT, to: '2025-03-05T17:00' }, 'Mar 5, 2025, 3:00 PM – Mar 5, 2025, 5:00 PM'],
  ['date', { from: '2025-02-30', to: '2025-03-07' }, 'from: 2025-02-30, to: 2025-03-07'],
])('%s of %j reads %s', ([id, value, text, options]) => {
  expect(formatFieldValue(value, { id, options })).toEqual({ ok: true, text, empty: false })
})

// The third column is the label used in the sentence, which can differ from the id: "currency"
// says "amount". 9007199254740993 is 2^53 + 1, which a JavaScript number cannot hold, so showing
// it as a number would change its last digit.
test.for<[string, unknown, string, string]>([
  ['date', 'soon', 'date', 'soon'],
  ['number', ' ', 'number', ' '],
  ['number', [1], 'number', '[1]'],
  ['number', '1,2,3', 'number', '1,2,3'],
  ['number', '0x10', 'number', '0x10'],
  ['number', '9007199254740993', 'number', '9007199254740993'],
  ['currency', '€5', 'amount', '€5'],
  ['boolean', {}, 'yes or no', '{}'],
  ['opacity', 1.5, 'opacity', '1.5'],
  ['motion', { duration: 200, easing: 'toString' }, 'motion', 'duration: 200, easing: toString'],
])('%s refuses %j, which stays visible', ([id, value, label, text]) => {
  const reason = `This value is not a valid ${label} — showing the stored value instead.`
  expect(formatFieldValue(value, { id })).toEqual({ ok: false, text, empty: false, reason })
})

// Empty is not a refusal: `ok` stays true and no reason is given.
test.for([null, undefined, ''])('%j is empty', (value) => {
  expect(formatFieldValue(value, { id: 'date' })).toEqual({ ok: true, text: '', empty: true })
})

test.for(['formula', 'toString', '__proto__', ''])('the unknown format %j gives way to the data type', (id) => {
  // As a format id the unknown name yields to "number", which groups the digits. As a data type,
  // in the next line, it yields to text, which does not.
  expect(formatFieldValue(1234, { id }, 'number').text).toBe('1,234')
  expect(formatFieldValue(1234, null, id).text).toBe('1234')
  expect(fieldFormatOf({ format: { id } })).toBeNull()
})

test("a field's format keeps its options only when they are a record", () => {
  const format = { id: 'rating', options: { ratingMax: 3 } }
  expect(fieldFormatOf({ format })).toEqual(format)
  expect(fieldFormatOf({ format: { ...format, options: [3] } })).toEqual({ id: 'rating' })
})

test.for(UNREADABLE_VALUES)('$what still gives a text', ({ value }) => {
  // "number" may refuse such a value, but the stored value's text must then still say something.
  for (const id of ['text', 'json', 'number']) expect(formatFieldValue(value, { id }).text).not.toBe('')
})

test("the first paint's text comes along where it differs", () => {
  vi.stubGlobal('document', {})
  // The first paint was in UTC and the display zone is New York, so the moment reads 8:00 PM and
  // then 3:00 PM. Both fall on Mar 5, so the "date" format has no second text to report.
  displayZoneSlot().rendered = { zone: 'UTC' }
  expect(formatFieldValue(MOMENT, null, 'datetime').hydrationText).toBe('Mar 5, 2025, 8:00 PM')
  expect(formatFieldValue({ from: MOMENT, to: MOMENT }).hydrationText).toBe('Mar 5, 2025, 8:00 PM')
  expect(formatFieldValue(MOMENT, null, 'date')).not.toHaveProperty('hydrationText')
})

test('a column of dates makes one formatter for days and one for moments, also without a display zone', () => {
  setDisplaySettings({ zone: null, locale: 'de-DE' })
  // The count of built formatters runs on across tests, so only the difference tells what this
  // column made. Without a display zone the process zone applies, and 20:00 UTC is already the
  // next day in Kolkata.
  const before = intlCache().built
  const texts = ['2025-03-05', '2025-03-06', MOMENT, '2025-03-06T20:00:00Z'].map(
    (value) => formatFieldValue(value, null, 'date').text,
  )
  expect([texts, intlCache().built - before]).toEqual([
    ['5. März 2025', '6. März 2025', '6. März 2025', '7. März 2025'],
    2,
  ])
})

test('a time in the hour that is skipped in spring stays as it reads', () => {
  // Clocks in New York jump from 2:00 to 3:00 on this day, so a local Date made from 2:30 would
  // come out as 3:30.
  vi.stubEnv('TZ', 'America/New_York')
  expect(formatFieldValue('2025-03-09 02:30', null, 'datetime').text).toBe('Mar 9, 2025, 2:30 AM')
})

test('a summary spells out two levels of records', () => {
  const record = { first_name: 'Ada', tags: ['a', null], address: { city: 'X', geo: { lat: 1, datum: { year: 84 } } } }
  // `address` and `geo` are the two levels spelled out, and `datum` lies one deeper, so it shrinks
  // to an ellipsis. A null inside a list shows as a dash.
  expect(objectSummary(record)).toBe('first name: Ada, tags: a, —, address: (city: X, geo: (lat: 1, datum: …))')
})

test('small readers', () => {
  // "[1," is not valid JSON, so it is split at its comma like plain text. A number is no list and
  // gives null.
  expect(['a, b ,c', ' [1,2]', '[1,', '', 5].map(readList)).toEqual([['a', 'b', 'c'], [1, 2], ['[1', ''], [], null])
  const choices = [{ value: 'open' }, { value: 'Open' }]
  // An exact match wins over one that ignores case: "Open" finds the second choice, while "OPEN"
  // matches neither exactly and takes the first.
  expect(['Open', 'OPEN', 'shut'].map((value) => findChoice(choices, value)?.value)).toEqual([
    'Open',
    'open',
    undefined,
  ])
  expect(durationSecondsText(-90)).toBe('-1:30')
})
