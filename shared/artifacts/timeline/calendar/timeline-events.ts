import { readDateColumn, readTypedDate } from '@quendal/design-system/written-dates'
import { blockStateHash } from '@quendal/rich-content/blocks/state/block-state-hash'
import { settings } from '@quendal/settings'
import { namesTime, type TimelineRecord } from '../timeline-data'
import { type ExactDate, parseExactDate } from './exact-date'
import { type CalendarEvent, icsFileName } from './ics'

const HOUR = 9
const LENGTH_MS = 1_800_000
/** Which number is the month, the timeline's other dates and the person's country tell. */
const SLASHED = /^\s*\d{1,2}\/\d{1,2}\/\d{4}\s*$/

/**
 * A hash that is part of the events' ids. File names drop letters of other alphabets, so by the name alone two
 * timelines could look the same.
 */
const markOf = (...titles: string[]): string =>
  Number.parseInt(blockStateHash(titles.join('\n')), 36)
    .toString(16)
    .padStart(8, '0')

const MARKER = String.raw`(?:\s?([ap])\.?m\.?)?`
/** As in "2:30–4 PM". */
const FROM_TO = new RegExp(
  String.raw`(?<=[\s,(])(\d{1,2})(:\d{2})?${MARKER}\s?(?:[-–—]|to|bis)\s?(\d{1,2})(?::\d{2})?${MARKER}$`,
  'i',
)

/** The date with the time at which the event begins, and without that at which it ends. */
const untilStart = (date: string): string =>
  date.replace(FROM_TO, (_, hour, minutes = ':00', own, endHour, atEnd) => {
    const isSameHalf = Number(hour) % 12 <= Number(endHour) % 12
    const marker = own ?? (atEnd && (isSameHalf ? atEnd : /p/i.test(atEnd) ? 'a' : 'p'))
    return `${hour}${minutes}${marker ? ` ${marker}m` : ''}`
  })

/** Without a time, an event begins at nine in the morning, here. */
function startOf(date: string, { year, month, day }: ExactDate): Date {
  const moment = namesTime(date) ? readTypedDate(untilStart(date), { withTime: true }) : undefined
  return moment?.ok && moment.instant ? new Date(moment.instant) : new Date(year, month - 1, day, HOUR)
}

/** One event of half an hour for each entry whose date names a day. */
export function timelineCalendarEvents(timeline: TimelineRecord): { events: CalendarEvent[]; skipped: number } {
  const stem = icsFileName(timeline.title).slice(0, -'.ics'.length)
  const domain = new URL(settings.web).hostname
  const events: CalendarEvent[] = []
  let skipped = 0
  const dates = timeline.periods.flatMap((period) => period.events.map(({ date }) => date))
  const { readings } = readDateColumn(dates.filter((date) => SLASHED.test(date)))
  for (const { period, events: ofPeriod } of timeline.periods) {
    for (const { id, title, date, description, category } of ofPeriod) {
      const day = parseExactDate(readings.get(date) ?? date)
      if (!day) {
        skipped += 1
        continue
      }
      const start = startOf(date, day)
      // Not every way to write a time can be read.
      const lines = [
        namesTime(date) ? date : '',
        description,
        period && `Phase: ${period}`,
        category && `Category: ${category}`,
      ]
      events.push({
        uid: `${stem}-${id}-${markOf(timeline.title, title)}@${domain}`,
        title,
        start: start.toISOString(),
        end: new Date(start.getTime() + LENGTH_MS).toISOString(),
        description: lines.filter((line) => line?.trim()).join('\n'),
      })
    }
  }
  return { events, skipped }
}
