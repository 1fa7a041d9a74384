import { afterEach, describe, expect, test, vi } from 'vitest'
import {
  BusinessZones,
  businessZoneOf,
  dateFieldsOf,
  readBusinessZones,
  relativeWindow,
  resolveRelativeWindows,
  setPageZone,
  shareBusinessZones,
  stampWindowZones,
  zonedInstantText,
} from '.'

/** Wednesday 12 February in New York, already Thursday in UTC. */
const now = Date.parse('2025-02-13T03:00:00Z')
const zone = 'America/New_York'

afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
  setPageZone(undefined)
})

test.each<[string, number | undefined, string | undefined, string]>([
  ['today', undefined, '2025-02-12', '2025-02-13'],
  ['yesterday', undefined, '2025-02-11', '2025-02-12'],
  ['this_week', undefined, '2025-02-10', '2025-02-17'],
  ['last_week', undefined, '2025-02-03', '2025-02-10'],
  ['next_month', undefined, '2025-03-01', '2025-04-01'],
  ['last_quarter', undefined, '2024-10-01', '2025-01-01'],
  ['last_year', undefined, '2024-01-01', '2025-01-01'],
  ['year_to_date', undefined, '2025-01-01', '2025-02-13'],
  ['before_today', undefined, undefined, '2025-02-12'],
  ['last_days', 7.9, '2025-02-06', '2025-02-13'],
  ['past_7_days', 99, '2025-02-05', '2025-02-12'],
  ['next_days', 5000, '2025-02-12', '2035-02-20'],
  ['next_5000_days', undefined, '2025-02-12', '2035-02-20'],
])('%s (%s) runs from %s to %s', (relative, n, from, to) => {
  expect(relativeWindow({ relative, n }, { zone, now })).toEqual({ from, to })
})

test.each([null, 'today', { relative: 'constructor' }, { relative: 'past_days' }, { relative: 'last_0_days' }])(
  '%j has no bounds',
  (window) => expect(relativeWindow(window, { zone, now })).toBeUndefined(),
)

test.each([
  [0, '2025-02-09'],
  [8, '2025-02-10'],
  [-1, '2025-02-08'],
])('a week that starts on day %i began on %s', (weekStart, from) => {
  expect(relativeWindow({ relative: 'this_week' }, { zone, now, weekStart })?.from).toBe(from)
})

test.each([
  [zone, '2025-03-09', '2025-03-09T00:00:00-05:00', '2025-03-10T00:00:00-04:00'],
  ['Asia/Kathmandu', '2025-03-09', '2025-03-09T00:00:00+05:45', '2025-03-10T00:00:00+05:45'],
  // Clocks that skip midnight, go back at midnight, and show midnight twice.
  ['America/Sao_Paulo', '2018-11-04', '2018-11-04T01:00:00-02:00', '2018-11-05T00:00:00-02:00'],
  ['America/Sao_Paulo', '2019-02-16', '2019-02-16T00:00:00-02:00', '2019-02-17T00:00:00-03:00'],
  ['America/Havana', '2023-11-05', '2023-11-05T00:00:00-04:00', '2023-11-06T00:00:00-05:00'],
])('in %s, %s runs from %s to %s', (zone, day, from, to) => {
  expect(relativeWindow({ relative: 'today' }, { zone, now: new Date(`${day}T12:00Z`), instants: true })).toEqual({
    from,
    to,
  })
})

test('an instant is written in whole seconds', () => {
  expect(zonedInstantText('UTC', now + 999)).toBe('2025-02-13T03:00:00+00:00')
})

describe('in a filter', () => {
  const today = { relative: 'today' }
  const within = (field: string, window: object) => ({ op: 'within', args: [{ field }, { const: window }] })
  const fields = dateFieldsOf([
    { id: 'f1', key: 'due', config: { kind: 'date' } },
    {
      id: 'f2',
      key: 'seen',
      config: { kind: 'datetime' },
      display_format: { options: { businessZone: 'Asia/Tokyo' } },
    },
  ])
  const dates = { from: '2025-02-12', to: '2025-02-13' }
  const instants = { from: '2025-02-13T00:00:00+09:00', to: '2025-02-14T00:00:00+09:00' }

  test.each([
    [
      { due: today, seen: today, gone: today, n: 1 },
      { due: dates, seen: instants, gone: today, n: 1 },
    ],
    [
      { op: 'or', args: [within('f2', today), within('due', today), within('f1', { relative: 'someday' })] },
      { op: 'or', args: [within('f2', instants), within('due', today), within('f1', { relative: 'someday' })] },
    ],
  ])('windows are resolved as their own field stores dates (%#)', (filter, resolved) => {
    expect(resolveRelativeWindows(filter, fields, { zone, now })).toEqual(resolved)
  })

  test('windows without a zone are stamped with the given one, else the page’s', () => {
    const filter = { op: 'or', args: [within('f1', today), within('f2', { ...today, tz: 'UTC' })] }
    const stamped = (tz: string) => ({ op: 'or', args: [within('f1', { ...today, tz }), filter.args[1]] })
    expect(stampWindowZones(filter, zone)).toEqual(stamped(zone))
    expect(stampWindowZones(filter, 'Mars/Olympus')).toBe(filter)
    setPageZone('Europe/Oslo')
    expect(stampWindowZones(filter, 'Mars/Olympus')).toEqual(stamped('Europe/Oslo'))
  })

  test('a condition on a field whose key is "relative" is no window', () => {
    const aunts = { relative: 'Aunt' }
    expect(stampWindowZones(aunts, zone)).toBe(aunts)
    expect(stampWindowZones({ ...aunts, due: today }, zone)).toEqual({ ...aunts, due: { ...today, tz: zone } })
  })
})

test('a business zone is read once; after a failure, again only after a pause', async () => {
  vi.useFakeTimers()
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
  const organization = 'aaaaaaaa-0000-4000-8000-000000000001'
  const reader = vi.fn().mockRejectedValueOnce(new Error('down')).mockResolvedValue(zone)
  readBusinessZones([organization, '', 'personal'])
  const zones = new BusinessZones(reader)
  shareBusinessZones(zones)
  expect([await businessZoneOf(organization), await businessZoneOf(organization)]).toEqual([undefined, undefined])
  expect(logged.mock.calls).toEqual([[expect.stringContaining('business zone not read:'), 'down']])
  vi.advanceTimersByTime(30_000)
  expect([await businessZoneOf(organization), await businessZoneOf(organization)]).toEqual([zone, zone])
  expect(reader.mock.calls).toEqual([[organization], [organization]])
})

test('a business zone that could not be read is read again also after the clock was set back', async () => {
  vi.useFakeTimers()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const organization = 'aaaaaaaa-0000-4000-8000-000000000002'
  const zones = new BusinessZones(vi.fn().mockRejectedValueOnce(new Error('down')).mockResolvedValue(zone))
  expect(await zones.zoneOf(organization)).toBeUndefined()
  vi.setSystemTime(Date.now() - 3_600_000)
  expect(await zones.zoneOf(organization)).toBe(zone)
})
