import { nullIfThrown } from '../../values/null-if-thrown'
import { stringOrEmpty } from '../../values/unknown-value'
import { displayLocale } from './display-settings'
import { cachedDateFormat, DEFAULT_LOCALE } from './formatters'
import { toDate } from './instants'

export const ZONE_STYLES = {
  clock: { hour: 'numeric', minute: '2-digit' },
  when: { weekday: 'long', month: 'long', day: 'numeric', hour: 'numeric', minute: '2-digit' },
  dateTime: { dateStyle: 'medium', timeStyle: 'short' },
} as const satisfies Record<string, Intl.DateTimeFormatOptions>

type ZoneStyle = keyof typeof ZONE_STYLES
type DateStyle = Intl.DateTimeFormatOptions['dateStyle']

export function zoneOrUtc(zone: unknown): string {
  return stringOrEmpty(zone).trim() || 'UTC'
}

/** The moment as clocks in that zone show it, with the zone's short name; null for a wrong date or zone. */
export function zoneText(
  value: unknown,
  zone: unknown,
  style: ZoneStyle,
  locale = displayLocale(),
  dateStyle?: DateStyle,
): string | null {
  const date = toDate(value)
  if (!date) return null
  const timeZone = zoneOrUtc(zone)
  const options = { ...ZONE_STYLES[style], ...(style === 'dateTime' && dateStyle && { dateStyle }), timeZone }
  const text = nullIfThrown(() => cachedDateFormat(locale, options).format(date))
  if (text === null) return null
  const name = shortZoneName(date, timeZone, locale)
  return name ? `${text} ${name}` : text
}

export function zoneDateTimeText(value: unknown, zone: unknown, dateStyle?: DateStyle): string | null {
  return zoneText(value, zone, 'dateTime', displayLocale(), dateStyle)
}

/** The zone's short name at that moment: "EST" in winter, "EDT" in summer. */
export function zoneAbbreviation(zone: unknown, moment: unknown = Date.now()): string | null {
  const date = toDate(moment)
  return date && shortZoneName(date, zoneOrUtc(zone), DEFAULT_LOCALE)
}

// A formatter of its own, because the platform refuses a zone name beside a date style.
function shortZoneName(date: Date, timeZone: string, locale: string): string | null {
  const parts = nullIfThrown(() => cachedDateFormat(locale, { timeZone, timeZoneName: 'short' }).formatToParts(date))
  return parts?.find(({ type }) => type === 'timeZoneName')?.value ?? null
}
