import { formatDateTime, isIsoDay, isoDayOf, parseInstant, todayInZone } from '@quendal/kit/format-time'

type Options = Intl.DateTimeFormatOptions

/** `unset`: the organization has not said where it is. */
export type BusinessTimeStatus = 'set' | 'unset' | 'failed' | 'reading'

export interface BusinessTime {
  readonly status: BusinessTimeStatus
  /** None while the times are those of this device's clock. */
  readonly zone: string | undefined
  /** What people should know about the times that they see. */
  readonly notice: string | undefined
  /** A calendar day, such as "2026-03-05". */
  readonly today: string
  /** Nothing for what is neither a moment nor a day. */
  day(moment: unknown): string | undefined
  isToday(moment: unknown): boolean
  /** `extra` changes single options, where `options` replace the usual ones. */
  formatDate(moment: unknown, options?: Options, extra?: Options): string
  formatTime(moment: unknown, options?: Options, extra?: Options): string
}

const DATE: Options = { year: 'numeric', month: 'short', day: 'numeric' }
const TIME: Options = { hour: 'numeric', minute: '2-digit' }

/** Where an organization is taken to be that has not said so. */
const DEFAULT_ZONE = 'UTC'

const NOTICES: Partial<Record<BusinessTimeStatus, string>> = {
  unset: 'Times are in UTC until the business sets where it is',
  failed: "Times and today are on this device's clock; the business time zone could not be read",
}

/** A day has no time, so it is the same everywhere. */
const isDay = (moment: unknown): moment is string => typeof moment === 'string' && isIsoDay(moment)

/** Days and times as the organization's own calendar shows them. */
export function businessTimeIn(status: BusinessTimeStatus, namedZone?: string | null, now = Date.now()): BusinessTime {
  const zone = { set: namedZone ?? DEFAULT_ZONE, unset: DEFAULT_ZONE, failed: undefined, reading: undefined }[status]
  const dayAt = (instant: Date) => (zone ? todayInZone(zone, instant) : isoDayOf(instant))
  const today = dayAt(new Date(now))

  function day(moment: unknown): string | undefined {
    if (isDay(moment)) return moment
    const instant = parseInstant(moment)
    return instant ? dayAt(instant) : undefined
  }
  function format(moment: unknown, options: Options): string {
    const timeZone = isDay(moment) ? DEFAULT_ZONE : zone
    return formatDateTime(moment, { ...(timeZone && { timeZone }), ...options })
  }
  return {
    status,
    zone,
    notice: NOTICES[status],
    today,
    day,
    isToday: (moment) => day(moment) === today,
    formatDate: (moment, options = DATE, extra) => format(moment, { ...options, ...extra }),
    formatTime(moment, options = TIME, extra) {
      const text = format(moment, { ...options, ...extra })
      return status === 'unset' && parseInstant(moment) ? `${text} ${DEFAULT_ZONE}` : text
    },
  }
}
