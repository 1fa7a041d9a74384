// A timeline, in whichever of many shapes its answer has written it.
import { listOf } from '@quendal/data/stored-values'
import { isFiniteNumber, isRecord } from '@quendal/kit/unknown-value'
import { wholeStart } from '@quendal/kit/whole-characters'
import { readFields, withRestInLine } from '@quendal/rich-content/written-fields'

const STATUSES = ['completed', 'in-progress', 'pending'] as const

export interface TimelineEvent {
  readonly status?: (typeof STATUSES)[number]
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

const EVENTS = ['items', 'milestones', 'entries', 'steps']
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

/** Nothing for an entry that says nothing. */
function normalizeTimelineEvent(entry: unknown, fallbackId: string): TimelineEvent | undefined {
  if (!isRecord(entry)) return undefined
  const title = textIn(entry, 'title', ...EVENT_NAMES.title)
  const description = textIn(entry, 'description', ...EVENT_NAMES.description)
  const shownTitle = title ?? (description && wholeStart(description, LONGEST_TITLE))
  if (shownTitle === undefined) return undefined
  const status = STATUSES.find((known) => known === entry.status)
  const category = textIn(entry, 'category')
  const { rest } = readFields(status ? { ...entry, status: undefined } : entry, EVENT_NAMES)
  return {
    ...(status && { status }),
    ...(category && { category }),
    id: textIn(entry, 'id') ?? fallbackId,
    title: shownTitle,
    date: textIn(entry, 'date', ...EVENT_NAMES.date) ?? '',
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

export function normalizeTimeline(source: unknown, { unifiedBlocks = false } = {}): TimelineReading {
  const whole = Array.isArray(source) ? { events: source } : source
  if (!isRecord(whole)) return { error: 'A timeline is a JSON object with `periods` or `events`.' }
  const record = isRecord(whole.timeline) ? whole.timeline : whole
  const { fields, rest } = readFields(record, TIMELINE_NAMES)
  const title = textIn(fields, 'title') ?? 'Timeline'
  const description = withRestInLine(textIn(fields, 'description') ?? '', rest)

  const isGrouped = Array.isArray(fields.periods)
  const groups = isGrouped
    ? listOf(fields.periods).map((group) => (isRecord(group) ? group : {}))
    : [{ period: textIn(fields, 'period') ?? title, events: fields.events }]
  const readEvents = createEventReader()
  const periods = groups.flatMap((group: Readonly<Record<string, unknown>>, index) => {
    const { fields: written, rest } = readFields(group, PERIOD_NAMES)
    const events = readEvents(listOf(written.events), index)
    const period = textIn(written, 'period') ?? `Period ${index + 1}`
    const own = Object.entries(group).filter(([, value]) => value !== written.events && value !== written.description)
    const others = Object.fromEntries(Object.entries(rest).filter(([, value]) => value !== written.period))
    const [said, more] = [textIn(written, 'description') ?? '', withRestInLine('', others)]
    // A timeline that was saved as a file has the rest there already.
    const description = said.includes(more) ? said : withRestInLine(said, others)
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
