// A timeline, in whichever of many shapes its answer has written it.
import { listOf } from '@quendal/data/stored-values'
import { ownValue } from '@quendal/kit/own-value'
import { isFiniteNumber, isRecord } from '@quendal/kit/unknown-value'
import { wholeStart } from '@quendal/kit/whole-characters'
import { type Fields, readFields, withRestInLine } from '@quendal/rich-content/written-fields'

const STATUSES = ['completed', 'in-progress', 'pending'] as const
type Status = (typeof STATUSES)[number]
const OTHER_STATUSES: Readonly<Record<string, Status>> = {
  ...{ complete: 'completed', done: 'completed', finished: 'completed' },
  ...{ ongoing: 'in-progress', active: 'in-progress', current: 'in-progress', started: 'in-progress' },
  ...{ planned: 'pending', 'not-started': 'pending', 'to-do': 'pending', todo: 'pending', upcoming: 'pending' },
}

/** Nothing for a word that is none of them. */
function statusOf(written: unknown): Status | undefined {
  if (typeof written !== 'string') return undefined
  const word = written
    .trim()
    .toLowerCase()
    .replace(/[\s_]+/g, '-')
  return STATUSES.find((known) => known === word) ?? ownValue(OTHER_STATUSES, word)
}

export interface TimelineEvent {
  readonly status?: Status
  readonly category?: string
  /** No other event of the timeline has it. */
  readonly id: string
  readonly title: string
  readonly date: string
  readonly description: string
}

/** With all further fields that the answer has written. */
export interface TimelinePeriod extends Readonly<Record<string, unknown>> {
  readonly period: string
  /** What is said of it besides its events. */
  readonly description?: string
  readonly events: readonly TimelineEvent[]
}

export interface TimelineRecord {
  readonly title: string
  readonly description?: string
  readonly periods: readonly TimelinePeriod[]
}

type TimelineReading = { readonly timeline: TimelineRecord } | { readonly error: string }

const LONGEST_TITLE = 80

function textIn(record: Readonly<Record<string, unknown>>, ...names: string[]): string | undefined {
  for (const name of names) {
    const value = record[name]
    if (typeof value === 'string' && value.trim() !== '') return value
    if (isFiniteNumber(value)) return String(value)
  }
  return undefined
}

const EVENT_NAMES = {
  title: ['mission', 'name', 'event', 'headline', 'label'],
  description: ['details', 'summary', 'text'],
  date: ['when', 'time', 'year'],
  category: [],
}

const EVENTS = ['items', 'milestones', 'entries', 'steps', 'tasks', 'activities', 'actions', 'goals', 'deliverables']
const PERIOD_NAMES = {
  period: ['title', 'name', 'phase', 'era', 'stage', 'label', 'date'],
  description: ['details', 'summary', 'text'],
  events: EVENTS,
}
const TIMELINE_NAMES = {
  title: ['name', 'topic'],
  description: ['summary', 'subtitle'],
  periods: ['phases', 'eras', 'stages'],
  events: EVENTS,
  period: [],
}

/** As in "14:30", "2:30 PM" and "2 pm". */
export const namesTime = (text: string): boolean => /\d:\d{2}|\d\s?[ap]\.?m\b/i.test(text)

/** Its time of day may stand in a field of its own. */
function dateOf(entry: Fields): { readonly date: string; readonly time?: string } {
  const date = textIn(entry, 'date', ...EVENT_NAMES.date) ?? ''
  const time = textIn(entry, 'time')
  return time && time !== date && namesTime(time) && !namesTime(date) ? { date: `${date}, ${time}`, time } : { date }
}

/** An entry may be its title alone. */
const recordOf = (entry: unknown, name: 'title' | 'period'): Fields =>
  isRecord(entry) ? entry : typeof entry === 'string' ? { [name]: entry } : {}

/** Nothing for an entry that says nothing. */
function normalizeTimelineEvent(written: unknown, fallbackId: string): TimelineEvent | undefined {
  const entry = recordOf(written, 'title')
  const title = textIn(entry, 'title', ...EVENT_NAMES.title)
  const description = textIn(entry, 'description', ...EVENT_NAMES.description)
  const shownTitle = title ?? (description && wholeStart(description, LONGEST_TITLE))
  if (shownTitle === undefined) return undefined
  const status = statusOf(entry.status)
  const category = textIn(entry, 'category')
  const { date, time } = dateOf(entry)
  const said = { ...(status && { status: undefined }), ...(time && { time: undefined }) }
  const { rest } = readFields({ ...entry, ...said }, EVENT_NAMES)
  return {
    ...(status && { status }),
    ...(category && { category }),
    id: textIn(entry, 'id') ?? fallbackId,
    title: shownTitle,
    date,
    description: withRestInLine(title === undefined ? '' : (description ?? ''), rest),
  }
}

/**
 * Gives each event an id of its own, since ticks are stored by ids. Many answers count the events of each period from 1
 * on.
 */
function createEventReader() {
  const taken = new Set<string>()
  return (entries: readonly unknown[], period: number): TimelineEvent[] =>
    entries.flatMap((entry, index) => {
      const fallbackId = `p${period}-e${index}`
      const event = normalizeTimelineEvent(entry, fallbackId)
      if (!event) return []
      let id = taken.has(event.id) ? fallbackId : event.id
      for (let count = 2; taken.has(id); count++) id = `${fallbackId}-${count}`
      taken.add(id)
      return [{ ...event, id }]
    })
}

/** An empty list counts only where the phase has no name either. */
function listsEvents(group: Fields): boolean {
  const { period, events } = readFields(group, PERIOD_NAMES).fields
  return Array.isArray(events) && (events.length > 0 || period === undefined)
}

/** A phase that lists no events is one itself. */
function asEvent(group: Fields): Fields {
  const { events: _events, ...names } = PERIOD_NAMES
  const { fields, rest } = readFields(group, names)
  // A date that is all that it is called by isn't said twice.
  const date = group.date === fields.period ? undefined : group.date
  return { ...rest, id: group.id, date, title: fields.period, description: fields.description }
}

/** Phases that list no events at all stand in one period, under the timeline's own name. */
function periodsIn(written: readonly unknown[], title: string): readonly Fields[] {
  const groups = written.map((group) => recordOf(group, 'period'))
  if (!groups.some(listsEvents)) return [{ period: title, events: groups.map(asEvent) }]
  return groups.map((group) =>
    listsEvents(group) ? group : { period: readFields(group, PERIOD_NAMES).fields.period, events: [asEvent(group)] },
  )
}

export function normalizeTimeline(source: unknown, { unifiedBlocks = false } = {}): TimelineReading {
  const whole = Array.isArray(source) ? { events: source } : source
  if (!isRecord(whole)) return { error: 'A timeline is a JSON object with `periods` or `events`.' }
  const record = isRecord(whole.timeline) ? whole.timeline : whole
  const { fields, rest } = readFields(record, TIMELINE_NAMES)
  const title = textIn(fields, 'title') ?? 'Timeline'
  const description = withRestInLine(textIn(fields, 'description') ?? '', rest)

  const isGrouped = Array.isArray(fields.periods)
  const groups = isGrouped
    ? periodsIn(listOf(fields.periods), title)
    : [{ period: textIn(fields, 'period') ?? title, events: fields.events }]
  const readEvents = createEventReader()
  const periods = groups.flatMap((group: Fields, index) => {
    const { fields: written, rest } = readFields(group, PERIOD_NAMES)
    const period = textIn(written, 'period') ?? `Period ${index + 1}`
    const events = readEvents(listOf(written.events), index)
    const own = Object.entries(group).filter(([, value]) => value !== written.events && value !== written.description)
    const others = Object.fromEntries(Object.entries(rest).filter(([, value]) => value !== written.period))
    const [said, more] = [textIn(written, 'description') ?? '', withRestInLine('', others)]
    // A timeline that was saved as a file has the rest there already.
    const description = said.toLowerCase().includes(more.toLowerCase()) ? said : withRestInLine(said, others)
    return events.length > 0
      ? [{ ...Object.fromEntries(own), period, ...(description && { description }), events }]
      : []
  })

  const hasList = isGrouped || Array.isArray(fields.events)
  const isEmpty = hasList && groups.every((group) => listOf(readFields(group, PERIOD_NAMES).fields.events).length === 0)
  if (periods.length === 0 && !(unifiedBlocks && isEmpty)) {
    return { error: 'No event with a title (or `mission`) and a description was found in `periods` or `events`.' }
  }
  return { timeline: { title, ...(description && { description }), periods } }
}
