/*
 * Checks how items are refused, filtered, grouped and measured in memory, and how numbers and
 * kinds are read through a scripted database. The first half calls plain functions with the
 * fields, rows and context set up here. The second half scripts the database's answers, so that
 * refusals and malformed documents can be tried as well. Items go through `readPortalItems`, so
 * they carry the same defaults as stored ones, such as 'count' for the measure.
 */
import { refusal, scriptedDb } from '@quendal/data/testing/scripted-db'
import { describe, expect, test } from 'vitest'
import type { ShownField } from '../record-words/shown-field'
import { chartFromRows } from './chart-from-rows'
import { chartItemRefusal, type ItemContext } from './item-context'
import { measureValue } from './measure-value'
import { readPortalCharts } from './portal-charts'
import { type PortalItem, readPortalItems } from './portal-item'
import { rowsAsKinds } from './rows-as-kinds'

/**
 * 'client' and 'cost' are left out on purpose: the refusals below need fields that the portal does
 * not show.
 */
const shown: ShownField[] = ['stage', 'hours', 'ready'].map((key) => ({
  key,
  label: key,
  type: key === 'ready' ? 'date' : 'text',
  editable: false,
  format: null,
  zone: null,
}))

const itemOf = (given: object) => {
  const [item] = readPortalItems([{ kind: 'bar', table_id: 't', ...given }])
  return item as PortalItem
}

// The refusals are checked in a fixed order, so each case must pass the checks before its own. The
// last one has a valid measure for that reason. A 'kpi' may name a hidden `group_by`, since only
// chart kinds group.
test.for<[object, string | null]>([
  [{}, null],
  [{ group_by: 'client' }, 'This chart groups by a field this portal does not show.'],
  [{ kind: 'kpi', group_by: 'client' }, null],
  [{ measure_op: 'sum' }, 'Pick the field to add up.'],
  [{ measure_op: 'sum', measure_key: 'cost' }, 'This item adds up a field this portal does not show.'],
  [
    { measure_op: 'sum', measure_key: 'hours', filter: { client: 1 } },
    'This item filters on a field this portal does not show.',
  ],
])('the item %j: %s', ([given, words]) => {
  expect(chartItemRefusal(itemOf(given), { shown })).toBe(words)
})

// The last column follows from `numbers` for ops such as 'sum', and from the four rows below for
// those that count values. 'loudest' is no known op and falls to the greatest number.
test.for<[string, number[], number | null]>([
  ['median', [8, 1, 9, 3], 5.5],
  ['median', [8, 1, 3], 3],
  ['range', [8, 1, 3], 7],
  ['sum', [8, 1, 3], 12],
  ['avg', [], null],
  ['avg', [1, 2], 1.5],
  ['min', [8, 1, 3], 1],
  ['loudest', [8, 1, 3], 8],
  ['count', [], 4],
  ['unique', [], 2],
  ['filled', [], 2],
  ['empty', [], 2],
  ['percent_filled', [], 50],
  ['percent_empty', [], 50],
])('the measure %s of %j is %j', ([op, numbers, value]) => {
  // Two of the four are filled, 'a' and the object, so the share is 100 * 2 / 4 = 50 both ways.
  const rows = ['a', '', { b: 1 }, null].map((held, n) => ({ id: `r${n}`, document: { held } }))
  expect(measureValue(op, numbers, 4, rows, 'held')).toBe(value)
})

// Null and not 0 or NaN: a share of zero rows would divide by zero.
test('without rows there is no share, and without a field nothing is unique', () => {
  expect([measureValue('percent_empty', [], 0, [], 'a'), measureValue('unique', [], 0, [], null)]).toEqual([null, null])
})

/**
 * The hours cover a number, a number written as text, a text that is no number, and a row without
 * a `ready` key.
 */
const rows = [
  { stage: 'todo', hours: 2, ready: '2026-03-04' },
  { stage: 'in_work', hours: '1,200', ready: '2026-03-09' },
  { stage: 'todo', hours: 'many', ready: null },
  { stage: null, hours: 5 },
].map((document, n) => ({ id: `r${n}`, document }))
const context: ItemContext = { shown, rows, stage: { field: 'stage', stages: [{ key: 'todo', label: 'To do' }] } }

test.for<[object, unknown[]]>([
  [
    { group_by: 'stage', measure_op: 'sum', measure_key: 'hours' },
    [
      ['To do', 2, 2],
      ['in_work', 1200, 1],
      [null, 5, 1],
    ],
  ],
  [{ filter: { stage: ['TODO', 'in_work'] } }, [[undefined, undefined, 3]]],
  [{ filter: { ready: { from: '2026-03-04', to: '2026-03-09' } } }, [[undefined, undefined, 1]]],
  [{ filter: { hours: { gte: 5 } } }, [[undefined, undefined, 1]]],
  [{ filter: { ready: { relative: 'the_ice_age' } } }, []],
])('the chart %j over a client’s rows', ([given, groups]) => {
  const chart = chartFromRows(itemOf(given), context)
  expect(chart.rows.map((row) => [row.groups.stage, row.measures.sum_hours, row.row_count])).toEqual(groups)
})

test('a chart has 200 groups at most, in the order in which they come', () => {
  // The values all differ, so there are 250 groups before the cut.
  const many = Array.from({ length: 250 }, (_, n) => ({ id: `${n}`, document: { hours: `h${n}` } }))
  const groups = chartFromRows(itemOf({ group_by: 'hours' }), { ...context, rows: many }).rows.map(
    (row) => row.groups.hours,
  )
  expect([groups.length, groups[0], groups.at(-1)]).toEqual([200, 'h0', 'h199'])
})

// The table at index 1 asks for no number, so the answers are keyed 0, 2 and 3, by place among all
// items and not by request.
test('numbers are asked for with the whole item, and each fails alone', async () => {
  const items = readPortalItems([
    { kind: 'kpi', title: 'A', tone: 'loud' },
    { kind: 'table' },
    { kind: 'bar', title: 'B' },
    { kind: 'donut', title: 'C' },
  ])
  // One for each request in turn: a proper document, a refusal with its own words and code, and a
  // list, which is no document and ends in the general sentence.
  const answers = [{ rows: [] }, refusal(403, '42501', 'Not shown here.'), [7]]
  const { db, sent } = scriptedDb((_request, index) => answers[index])
  expect([...(await readPortalCharts(db, 'p', items))]).toEqual([
    [0, { rows: [] }],
    [2, { title: 'B', kind: 'bar', refused: 'Not shown here.', sqlstate: '42501' }],
    [3, { title: 'C', kind: 'donut', refused: 'This number could not be worked out.' }],
  ])
  // 'tone' is no named member of an item. It arrives because reading an item keeps unknown members
  // and the request sends the item whole.
  expect(sent[0]?.body).toMatchObject({ p_portal_id: 'p', p_block: { kind: 'kpi', title: 'A', tone: 'loud' } })
})

describe('rows as their kind', () => {
  // 'notes' is in the document and among the fields but not visible, so its text must not turn up
  // in a result.
  const TABLE = { table_id: 't', visible_fields: ['name', 'boat'] }
  const document = { name: 'Ada', boat: 'b1', notes: 'secret', _created_at: '2026' }
  const fields = [
    { id: 'f1', key: 'name' },
    { id: 'f2', key: 'boat', label: 'Boat', type: 'relation', relation_target: 'boats' },
    { id: 'f3', key: 'notes' },
  ]
  // `title` is bound to a relation and `text` to the withheld field, so one card shows both the
  // words of a link and a missing value.
  const kind_binding = { kind: 'card', required: ['title', 'text'], fields: { title: 'boat', text: 'notes' } }
  // `facts` are laid over the table's fields. Calls other than the one for the facts are answered
  // with `words`, by default the name of boat 'b1'.
  const read = (facts: object, words: unknown = [{ record_id: 'b1', words: 'Marigold' }]) => {
    const { db } = scriptedDb(({ path }) => (path.endsWith('table_kind_facts') ? { fields, ...facts } : words))
    return rowsAsKinds(db, 'o', TABLE, [{ id: 'r', document }])
  }

  // The boat stays 'b1' here, as words for links are read only for a bound kind.
  test('without a kind, the table’s own', async () => {
    expect(await read({})).toEqual([
      { recordId: 'r', kind: 'table:t', value: { __kind: 'table:t', name: 'Ada', boat: 'b1' } },
    ])
  })

  // 'notes' serves as its own label because that field has none. `title` is given only because
  // something is missing.
  test('of the kind that the table is bound to, without what is withheld', async () => {
    expect(await read({ kind_binding, title_field: 'name' })).toEqual([
      {
        recordId: 'r',
        kind: 'card',
        value: { __kind: 'card', title: 'Marigold' },
        missing: ['text'],
        missingLabels: ['notes'],
        title: 'Ada',
      },
    ])
  })

  // The refusal has to reach the caller as a rejection, not as cards without the names of their
  // links.
  test('none where the words of their links are refused', async () => {
    await expect(read({ kind_binding }, refusal(403, '42501', 'shut'))).rejects.toThrow('shut')
  })
})
