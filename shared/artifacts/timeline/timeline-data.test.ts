import { describe, expect, test } from 'vitest'
import { normalizeTimeline, type TimelineEvent, type TimelineRecord } from './timeline-data'
import { categoriesOf, noneDone, openPeriodOf, periodsShown, progressOf, readMarks } from './timeline-progress'

const NO_EVENT = 'No event with a title (or `mission`) and a description was found in `periods` or `events`.'
const event = (more: Partial<TimelineEvent>): TimelineEvent => ({
  id: 'p0-e0',
  title: 'A',
  date: '',
  description: '',
  ...more,
})

function read(source: unknown, unifiedBlocks = false): TimelineRecord {
  const reading = normalizeTimeline(source, { unifiedBlocks })
  if ('error' in reading) throw new Error(reading.error)
  return reading.timeline
}

test.each<[string, unknown, TimelineEvent]>([
  ['other names of the fields', { mission: 'A', details: 'B', year: 1969 }, event({ description: 'B', date: '1969' })],
  ['a description alone', { text: `${'a'.repeat(79)}😀 b` }, event({ title: 'a'.repeat(79) })],
  [
    'a blank name before a filled one',
    { title: ' ', name: 'A', status: 'late' },
    event({ description: 'Status: late' }),
  ],
  [
    'a status and a category',
    { title: 'A', status: 'pending', category: 3 },
    event({ status: 'pending', category: '3' }),
  ],
  ['a status in other words', { title: 'A', status: 'In Progress' }, event({ status: 'in-progress' })],
  ['its title alone', 'A', event({})],
])('an event with %s', (_, entry, expected) => {
  expect(read([entry]).periods[0]?.events).toEqual([expected])
})

test.each<[string, unknown, object]>([
  ['a list', [{ title: 'A' }], { title: 'Timeline', periods: [{ period: 'Timeline', events: [event({})] }] }],
  [
    'a timeline in a record',
    { timeline: { title: 'T', description: 'D', period: 'P', events: [{ title: 'A' }, {}, 4] } },
    { title: 'T', description: 'D', periods: [{ period: 'P', events: [event({})] }] },
  ],
  [
    'periods, of which some are empty',
    { periods: [4, { period: 'None', events: [{}] }, { title: 'Q', note: 1, events: [{ title: 'A' }] }] },
    {
      title: 'Timeline',
      periods: [{ title: 'Q', note: 1, period: 'Q', description: 'Note: 1', events: [event({ id: 'p2-e0' })] }],
    },
  ],
  [
    'phases with milestones, and a remark beside them',
    { name: 'T', notes: 'May move', phases: [{ name: 'P', summary: 'Short', milestones: [{ title: 'A' }] }] },
    {
      title: 'T',
      description: 'Notes: May move',
      periods: [{ period: 'P', description: 'Short', events: [event({})] }],
    },
  ],
  [
    'phases of which one lists no events',
    {
      phases: [
        { name: 'P', goals: ['A'] },
        { name: 'Q', duration: '2 weeks', details: 'Quiet', goals: 'Rest' },
        { name: 'R', events: [] },
      ],
    },
    {
      title: 'Timeline',
      periods: [
        { period: 'P', events: [event({})] },
        {
          period: 'Q',
          events: [event({ id: 'p1-e0', title: 'Q', description: 'Quiet · Duration: 2 weeks · Goals: Rest' })],
        },
        { period: 'R', events: [event({ id: 'p2-e0', title: 'R' })] },
      ],
    },
  ],
  [
    'phases that are events themselves',
    { title: 'T', phases: ['A', { date: '1969', text: 'The moon' }] },
    {
      title: 'T',
      periods: [{ period: 'T', events: [event({}), event({ id: 'p0-e1', title: '1969', description: 'The moon' })] }],
    },
  ],
])('it is read from %s', (_, source, expected) => {
  const timeline = read(source)
  expect(timeline).toMatchObject(expected)
  expect(read(timeline)).toEqual(timeline)
})

test.each<[unknown, boolean, string | undefined]>([
  ['text', true, 'A timeline is a JSON object with `periods` or `events`.'],
  [{ periods: [{ events: [{}] }] }, true, NO_EVENT],
  [{ periods: [{ events: [] }] }, false, NO_EVENT],
  [{}, true, NO_EVENT],
  [{ periods: [{ events: [] }] }, true, undefined],
])('%j, with unified blocks %j, is refused with %j', (source, unifiedBlocks, error) => {
  expect(normalizeTimeline(source, { unifiedBlocks })).toEqual(
    error ? { error } : { timeline: { title: 'Timeline', periods: [] } },
  )
})

test('no two events share an id, whatever the answer has written', () => {
  const events = [
    { id: 1, title: 'A' },
    { id: 'p1-e0', title: 'B' },
  ]
  const { periods } = read({ periods: [{ events }, { events }, { events: [{ id: '__proto__', title: 'C' }] }] })
  expect(periods.flatMap((period) => period.events.map(({ id }) => id))).toEqual([
    '1',
    'p1-e0',
    'p1-e0-2',
    'p1-e1',
    '__proto__',
  ])
})

describe('progress', () => {
  const plan = read({
    periods: [
      {
        period: 'Setup',
        events: [
          { id: 'a', title: 'A', status: 'completed', category: 'x' },
          { id: 'b', title: 'B' },
        ],
      },
      { period: 'Phase 1: build', events: [{ id: '__proto__', title: 'C', category: 'y' }] },
    ],
  })

  test.each([
    ['as the answer says', {}, { done: 1, percent: 33 }],
    ['once a person has pressed', { a: false, b: true }, { done: 1, percent: 33 }],
    ['with marks of events that are gone', { gone: true }, { done: 1, percent: 33 }],
    ['whatever an event is called', JSON.parse('{"__proto__": true, "b": true}'), { done: 3, percent: 100 }],
    ['after a reset', noneDone(plan), { done: 0, percent: 0 }],
  ])('counts the events that are there, %s', (_, marks, expected) => {
    expect(progressOf(plan, readMarks({ marks }))).toEqual({ total: 3, ...expected })
  })

  test('an event that comes after a reset begins as the answer says', () => {
    const grown = {
      ...plan,
      periods: [...plan.periods, ...read([{ id: 'late', title: 'D', status: 'completed' }]).periods],
    }
    expect(progressOf(grown, noneDone(plan)).done).toBe(1)
  })

  test('what a category shows, and what is open at the start', () => {
    expect(categoriesOf(plan)).toEqual(['all', 'x', 'y'])
    expect(periodsShown(plan, 'y').map(({ period }) => period)).toEqual(['Phase 1: build'])
    expect(openPeriodOf(plan)).toBe('Phase 1: build')
    expect(
      openPeriodOf(read({ periods: [{ period: 'Phase 10', events: [{ title: 'A' }] }, ...plan.periods.slice(0, 1)] })),
    ).toBe('Phase 10')
  })
})
