/*
 * Checks how a preset or a pair of given bounds becomes the `since` and `until` of a window, in
 * several time zones. The present moment is passed in wherever exact bounds are compared, so those
 * results don't hang on the clock of the machine.
 */
import { expect, test } from 'vitest'
import type { TimeWindowRequest } from './column-filter'
import { TIME_WINDOW_KEYS } from './time-window-keys'
import { resolveTimeWindow, zoneParts } from './time-windows'

/**
 * It serves as anchor and as the present moment.
 */
const NOON = '2024-05-01T12:00:00.000Z'

// An undefined bound in a row means that the window must not have it. Given bounds pass through
// unread, hence "soon".
test.for<[request: TimeWindowRequest, zone: string, since: string | undefined, until: string | undefined]>([
  [{ until: 'soon' }, 'UTC', undefined, 'soon'],
  [{ preset: 'all' }, 'UTC', undefined, undefined],
  [{ preset: '1h', anchor: NOON }, 'UTC', '2024-05-01T11:00:00.000Z', '2024-05-01T12:00:00.001Z'],
  [{ preset: 'older_24h', anchor: NOON }, 'UTC', undefined, '2024-04-30T12:00:00.000Z'],
  [{ preset: 'yesterday', anchor: NOON }, 'UTC', '2024-04-30T00:00:00.000Z', '2024-05-01T00:00:00.000Z'],
  // It is still April there.
  [
    { preset: 'this_month', anchor: '2024-05-01T03:00:00Z' },
    'America/New_York',
    '2024-04-01T04:00:00.000Z',
    '2024-05-01T04:00:00.000Z',
  ],
  // A Sunday, on which clocks go forward: weeks begin on Monday, and this day has 23 hours.
  [
    { preset: 'this_week', anchor: '2024-03-31T12:00:00Z' },
    'Europe/Berlin',
    '2024-03-24T23:00:00.000Z',
    '2024-03-31T22:00:00.000Z',
  ],
  [
    { preset: 'today', anchor: '2024-03-31T12:00:00Z' },
    'Europe/Berlin',
    '2024-03-30T23:00:00.000Z',
    '2024-03-31T22:00:00.000Z',
  ],
  [{ preset: 'older_this_year', anchor: NOON }, 'UTC', undefined, '2024-01-01T00:00:00.000Z'],
  // What no moment can be read from counts as now, and so does the end of all time.
  [{ preset: '1m', anchor: 'x' }, 'UTC', '2024-05-01T11:59:00.000Z', '2024-05-01T12:00:00.001Z'],
  [
    { preset: 'today', anchor: '+275760-09-13T00:00:00Z' },
    'UTC',
    '2024-05-01T00:00:00.000Z',
    '2024-05-02T00:00:00.000Z',
  ],
])('%o in %s', ([request, zone, since, until]) => {
  expect(resolveTimeWindow(request, new Date(NOON), zone)).toEqual({
    ...(since && { since }),
    ...(until && { until }),
  })
})

// Neither moment nor zone is given, so the real ones apply; that is harmless, since only the
// presence of bounds is tested.
test('every key but "all" has bounds', () => {
  const unbounded = TIME_WINDOW_KEYS.filter((preset) => Object.keys(resolveTimeWindow({ preset })).length === 0)
  expect([TIME_WINDOW_KEYS.length, unbounded]).toEqual([36, ['all']])
})

test('midnight is the hour 0', () => {
  // Tokyo is nine hours ahead of UTC, so 15:00 is midnight there, already in the next year. A
  // clock that wrote 24 for it would fail.
  const midnight = zoneParts('Asia/Tokyo', Date.parse('2024-12-31T15:00:00Z'))
  expect(midnight).toEqual({ y: 2025, m: 1, d: 1, h: 0, mi: 0, s: 0 })
})
