import { readDateColumn } from '@quendal/design-system/written-dates'
import { blockStateHash } from '@quendal/rich-content/blocks/state/block-state-hash'
import { settings } from '@quendal/settings'
import type { TimelineRecord } from '../timeline-data'
import { parseExactDate } from './exact-date'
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

/** One event of half an hour, at nine in the morning local time, for each entry whose date names a day. */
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
      const start = new Date(day.year, day.month - 1, day.day, HOUR)
      const lines = [description, period && `Phase: ${period}`, category && `Category: ${category}`]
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
