import { ownValue } from '@quendal/kit/own-value'
import { isRecord } from '@quendal/kit/unknown-value'
import type { TimelineEvent, TimelinePeriod, TimelineRecord } from './timeline-data'

/**
 * Whether an event is done, by its id. Only events that the person has marked are here; the others are as the answer
 * says.
 */
export type EventMarks = Readonly<Record<string, boolean>>

export function readMarks({ marks }: Readonly<Record<string, unknown>>): EventMarks {
  const entries = isRecord(marks) ? Object.entries(marks) : []
  return Object.fromEntries(entries.filter((entry): entry is [string, boolean] => typeof entry[1] === 'boolean'))
}

export const eventsOf = ({ periods }: TimelineRecord): TimelineEvent[] => periods.flatMap(({ events }) => events)

export const isDone = (event: TimelineEvent, marks: EventMarks): boolean =>
  ownValue(marks, event.id) ?? event.status === 'completed'

/** None of the events that are there is done. Those that still arrive begin as the answer says. */
export const noneDone = (timeline: TimelineRecord): EventMarks =>
  Object.fromEntries(eventsOf(timeline).map(({ id }) => [id, false]))

interface TimelineProgress {
  readonly total: number
  readonly done: number
  /** A whole number, which may be 100 before everything is done. */
  readonly percent: number
}

export function progressOf(timeline: TimelineRecord, marks: EventMarks): TimelineProgress {
  const events = eventsOf(timeline)
  const total = events.length
  const done = events.filter((event) => isDone(event, marks)).length
  return { total, done, percent: total === 0 ? 0 : Math.round((done / total) * 100) }
}

export const ALL = 'all'

export const categoriesOf = (timeline: TimelineRecord): string[] => [
  ...new Set([ALL, ...eventsOf(timeline).flatMap(({ category }) => category ?? [])]),
]

export function periodsShown({ periods }: TimelineRecord, category: string): readonly TimelinePeriod[] {
  if (category === ALL) return periods
  return periods.flatMap((period) => {
    const events = period.events.filter((event) => event.category === category)
    return events.length > 0 ? [{ ...period, events }] : []
  })
}

const FIRST_PHASE = /^phase\s*1\b/i

/** The name of the period that is open at the start. */
export function openPeriodOf({ periods }: TimelineRecord): string | undefined {
  return (periods.find(({ period }) => FIRST_PHASE.test(period.trim())) ?? periods[0])?.period
}
