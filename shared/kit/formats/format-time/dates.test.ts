import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import {
  cachedIntl,
  displayLocale,
  displayTimeZone,
  displayZoneOptions,
  displayZoneRevision,
  displayZoneSlot,
  fixedOffsetZone,
  formatDateTime,
  kitDateText,
  listenDisplayZone,
  parseInstant,
  readDateValue,
  readDateValueText,
  readTimeOfDay,
  setDisplaySettings,
  settingsDifferFromRendered,
  shortUtcDate,
  timeOfDayFormat,
  valueDateText,
  withRenderedSettings,
  zoneAbbreviation,
  zoneDateTimeText,
  zoneText,
} from '.'

const MOMENT = '2025-03-05T20:00:00Z'
const NEW_YORK = 'America/New_York'

beforeEach(() => {
  // Neither UTC nor the display zone, so that mixing any two of them up shows.
  vi.stubEnv('TZ', 'Asia/Kolkata')
  setDisplaySettings({ zone: NEW_YORK, locale: null })
})

afterEach(() => {
  Reflect.deleteProperty(globalThis, Symbol.for('quendal.design-system.display-time-zone'))
  vi.unstubAllEnvs()
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

test.for<[unknown, string | undefined]>([
  [' 2025-03-05 14:30 ', '2025-03-05T14:30:00.000Z'],
  ['2025-03-05T14:30:00+02:00', '2025-03-05T12:30:00.000Z'],
  ['2025-03-05 14:30:00.5+02', '2025-03-05T12:30:00.500Z'],
  ['2025-03-05 14:30 GMT', '2025-03-05T14:30:00.000Z'],
  ['3/5/2025 2:30 PM', '2025-03-05T14:30:00.000Z'],
  ['3/5/2025 2:30 PM EST', '2025-03-05T19:30:00.000Z'],
  ['2025-03-05', '2025-03-05T00:00:00.000Z'],
  [0, '1970-01-01T00:00:00.000Z'],
  [' ', undefined],
  ['soon', undefined],
  [1e20, undefined],
  [new Date(Number.NaN), undefined],
  [true, undefined],
])('instant of %j', ([value, instant]) => {
  expect(parseInstant(value)?.toISOString()).toBe(instant)
})

test('a stored day is that day here', () => {
  expect(readDateValue('2025-03-05')).toEqual(new Date(2025, 2, 5))
  expect(readDateValue('0099-03-05')?.getFullYear()).toBe(99)
  expect(readDateValue('2025-02-30')).toBeNull()
  expect(readDateValueText('2025-03-05T00:00:00.000Z')).toEqual(new Date(2025, 2, 5))
  expect(readDateValueText(MOMENT)).toEqual(new Date(MOMENT))
})

test('a text without a zone is never moved into the display zone', () => {
  const zones = ['2025-03-05', '2025-03-05 10:00', '3/5/2025', MOMENT, new Date()].map(
    (value) => displayZoneOptions(value).timeZone,
  )
  expect(zones).toEqual([undefined, undefined, undefined, NEW_YORK, NEW_YORK])
})

test('date and time', () => {
  expect(formatDateTime(MOMENT)).toBe('Mar 5, 2025, 3:00 PM')
  expect(formatDateTime(MOMENT, { hour: 'numeric', timeZone: 'UTC' })).toBe('8 PM')
  expect(formatDateTime(MOMENT, { timeZone: 'Mars/Base' }, '?')).toBe('?')
  expect([0, '1970-01-01T00:00:00Z', null].map((value) => formatDateTime(value))).toEqual(['—', '—', '—'])
  setDisplaySettings({ zone: 'Asia/Tokyo', locale: 'de-DE' })
  expect(formatDateTime(MOMENT)).toBe('6. März 2025, 5:00')
})

test('kept formatters follow the computer into another zone', () => {
  setDisplaySettings({ zone: null })
  expect([fixedOffsetZone(new Date(MOMENT)), formatDateTime(MOMENT)]).toEqual(['+05:30', 'Mar 6, 2025, 1:30 AM'])
  vi.stubEnv('TZ', 'America/Los_Angeles')
  expect([fixedOffsetZone(new Date(MOMENT)), formatDateTime(MOMENT)]).toEqual(['-08:00', 'Mar 5, 2025, 12:00 PM'])
})

test.for<Intl.DateTimeFormatOptions>([
  {},
  { hour: 'numeric' },
  { month: 'long' },
  { dateStyle: 'full' },
  { timeZoneName: 'short' },
  { timeZone: 'UTC' },
])("the kit's texts are the platform's own for %j", (options) => {
  for (const date of [new Date(MOMENT), new Date('1890-01-01T00:00:00Z')]) {
    expect(kitDateText(date, 'datetime', 'de-DE', options)).toBe(date.toLocaleString('de-DE', options))
    expect(kitDateText(date, 'date', 'de-DE', options)).toBe(date.toLocaleDateString('de-DE', options))
    expect(valueDateText(date, 'date', 'de-DE', options)).toBe(date.toLocaleDateString('de-DE', options))
  }
})

test('the date texts fill in missing halves, and throw for nothing', () => {
  const date = new Date(MOMENT)
  expect(valueDateText(date, 'datetime', 'en-US', { timeZone: 'UTC', hour: 'numeric' })).toBe('3/5/2025, 8 PM')
  expect(valueDateText(date, 'time', 'en-US', { timeZone: 'UTC' })).toBe('8:00:00 PM')
  expect(kitDateText(new Date(Number.NaN), 'date', 'en-US', { timeZone: 'UTC' })).toBe('Invalid Date')
  expect(kitDateText(date, 'date', 'en-US', { timeStyle: 'short' })).toBe('Invalid Date')
})

test('the short UTC date names the year unless it is this one', () => {
  vi.setSystemTime(MOMENT)
  const texts = [0, '2023-03-05T12:00:00Z', '2025-12-31T23:00:00Z', ''].map((value) => shortUtcDate(value))
  expect(texts).toEqual(['Jan 1, 1970', 'Mar 5, 2023', 'Dec 31', '—'])
})

test('texts in a named zone', () => {
  expect(zoneDateTimeText(MOMENT, NEW_YORK)).toBe('Mar 5, 2025, 3:00 PM EST')
  expect(zoneDateTimeText(MOMENT, NEW_YORK, 'short')).toBe('3/5/25, 3:00 PM EST')
  expect(zoneText(MOMENT, ' ', 'clock', 'en-US')).toBe('8:00 PM UTC')
  expect(zoneAbbreviation(NEW_YORK, '2025-07-01T00:00:00Z')).toBe('EDT')
  const refused = [zoneText(MOMENT, 'Mars/Base', 'when'), zoneText(null, 'UTC', 'when'), zoneAbbreviation('Mars/Base')]
  expect(refused).toEqual([null, null, null])
})

test.for<[unknown, number[] | null, string | null]>([
  ['12am', [0, 0, 0], '12:00 AM'],
  ['12:30 p.m.', [12, 30, 0], '12:30 PM'],
  ['7', [7, 0, 0], '7:00 AM'],
  ['19:05:09', [19, 5, 9], '7:05 PM'],
  ['2025-03-05T10:00', [10, 0, 0], '10:00 AM'],
  [MOMENT, [1, 30, 0], '3:00 PM'],
  ['13pm', null, null],
  ['24:00', null, null],
  [7, null, null],
])('time of day %j', ([value, reading, text]) => {
  const time = readTimeOfDay(value)
  expect([time && [time.h, time.m, time.s], timeOfDayFormat.format(value)]).toEqual([reading, text])
})

test('a time in the hour that is skipped in spring stays as it reads', () => {
  vi.stubEnv('TZ', NEW_YORK)
  expect([readTimeOfDay('2025-03-09T02:30'), timeOfDayFormat.format('2025-03-09T02:30')]).toEqual([
    { h: 2, m: 30, s: 0 },
    '2:30 AM',
  ])
})

test('a change of the settings is counted and told; what the platform refuses is not kept', () => {
  const heard: unknown[] = []
  const before = displayZoneRevision()
  const stop = listenDisplayZone(() => heard.push([displayTimeZone(), displayLocale(), displayZoneRevision() - before]))
  setDisplaySettings({ locale: 'de-DE' })
  setDisplaySettings({ zone: 'Mars/Base', locale: 'not a locale' })
  stop()
  setDisplaySettings({ zone: 'UTC' })
  expect(heard).toEqual([
    [NEW_YORK, 'de-DE', 1],
    [null, 'en-US', 2],
  ])
})

const inForce = () => [displayLocale(), displayZoneOptions(new Date()).timeZone]

test("the first paint's settings are in force only inside withRenderedSettings", () => {
  displayZoneSlot().rendered = { zone: 'UTC', locale: 'de-DE' }
  expect(settingsDifferFromRendered()).toBe(false)
  vi.stubGlobal('document', {})
  expect(settingsDifferFromRendered()).toBe(true)
  const afterNestedCall = () => withRenderedSettings(inForce) && inForce()
  expect(withRenderedSettings(afterNestedCall)).toEqual(['de-DE', 'UTC'])
  expect(() => withRenderedSettings(() => JSON.parse('{'))).toThrow(SyntaxError)
  expect(inForce()).toEqual(['en-US', NEW_YORK])
})

test('the readers for drawing outside the browser count only there', () => {
  Object.assign(displayZoneSlot(), { readRenderZone: () => 'UTC', readRenderLocale: () => 'fr' })
  expect(inForce()).toEqual(['fr', 'UTC'])
  vi.stubGlobal('document', {})
  expect(inForce()).toEqual(['en-US', NEW_YORK])
})

test('a cache holds 64 formatters, and the 65th empties it', () => {
  const cache = new Map<string, number>()
  for (let n = 1; n <= 64; n++) cachedIntl(cache, `${n}`, () => n)
  expect(cachedIntl(cache, '1', () => -1)).toBe(1)
  cachedIntl(cache, '65', () => 65)
  expect([...cache.values()]).toEqual([65])
})
