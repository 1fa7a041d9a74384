import { tableZone } from '@quendal/data-table/rules/columns/moments'
import { calendarPartsInZone } from '@quendal/kit/format-time/wall-clock'
import { relativeWindow } from '@quendal/records/date-windows/window'
import type { TimeWindowRequest } from './column-filter'

const MINUTE = 60_000
const HOUR = 60 * MINUTE
const DAY = 24 * HOUR

/** Windows of a fixed length. A day of theirs has 24 hours, whatever the clocks do. */
const SPANS: ReadonlyMap<string, number> = new Map([
  ['1m', MINUTE],
  ['15m', 15 * MINUTE],
  ['30m', 30 * MINUTE],
  ['1h', HOUR],
  ['2h', 2 * HOUR],
  ['6h', 6 * HOUR],
  ['12h', 12 * HOUR],
  ['24h', DAY],
  ['7d', 7 * DAY],
  ['30d', 30 * DAY],
  ['60d', 60 * DAY],
  ['90d', 90 * DAY],
  ['365d', 365 * DAY],
])

const CALENDAR_WINDOWS = ['today', 'yesterday', 'this_week', 'this_month', 'this_year']
const OLDER = 'older_'

/** `since` is inside the window, `until` is not. */
interface TimeWindow {
  readonly since?: string
  readonly until?: string
}

interface ZoneParts {
  readonly y: number
  readonly m: number
  readonly d: number
  readonly h: number
  readonly mi: number
  readonly s: number
}

/** What calendar and clock of the zone show at that moment. */
export function zoneParts(zone: string, moment: Date | number): ZoneParts {
  const { year, month, day, hour, minute, second } = calendarPartsInZone(moment, zone)
  return { y: year, m: month, d: day, h: hour, mi: minute, s: second }
}

const textOf = (moment: number | string) => new Date(moment).toISOString()

function presetWindow(preset: string, anchor: number, zone: string): TimeWindow {
  const isOlder = preset.startsWith(OLDER)
  const name = isOlder ? preset.slice(OLDER.length) : preset
  const span = SPANS.get(name)
  if (span !== undefined) {
    // The anchor itself is inside.
    return isOlder ? { until: textOf(anchor - span) } : { since: textOf(anchor - span), until: textOf(anchor + 1) }
  }
  const bounds = CALENDAR_WINDOWS.includes(name)
    ? relativeWindow({ relative: name }, { zone, now: anchor, instants: true })
    : undefined
  if (!bounds?.from) return {}
  return isOlder ? { until: textOf(bounds.from) } : { since: textOf(bounds.from), until: textOf(bounds.to) }
}

/** Anchors come in addresses. Of one near the end of all time, no window could be written. */
const FARTHEST_ANCHOR = 8e15

/** The span that a filter means. */
export function resolveTimeWindow(
  request: TimeWindowRequest,
  now: Date | number = Date.now(),
  zone = tableZone(),
): TimeWindow {
  const { preset, since, until, anchor } = request
  if (!preset) return { ...(since !== undefined && { since }), ...(until !== undefined && { until }) }
  const anchored = Date.parse(anchor ?? '')
  return presetWindow(preset, Math.abs(anchored) < FARTHEST_ANCHOR ? anchored : Number(now), zone)
}
