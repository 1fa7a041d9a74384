import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { expect, test } from 'vitest'
import { answerGroupingSet, answerQuestion } from './answer-groups'
import { answerTree, type DrillTree } from './answer-tree'
import { emptyQuestion } from './change-question'
import { chartAnswers } from './chart-answers'
import { coverageNote } from './coverage-note'
import { attributeCandidates } from './group-attributes'
import { measureValues } from './measures'
import { pivotCell, pivotColumns } from './pivot'
import type { DrillMeasure, DrillQuestion } from './question'
import { type DrillModel, readRows } from './row-values'
import { drillVocabulary, type VocabularyOptions } from './vocabulary'

interface Sale {
  readonly at: string
  readonly client: string | null
  readonly price: number | null
}
const sale = (at: string, client: string | null = 'Acme', price: number | null = 1): Sale => ({ at, client, price })

const COLUMNS: readonly TableColumn<Sale>[] = [
  { accessorKey: 'at', format: { id: 'datetime' } },
  { accessorKey: 'client' },
  { accessorKey: 'price', format: { id: 'number' } },
]
const BERLIN = 'Europe/Berlin'
const NOW = Date.parse('2025-03-31T12:00:00Z')

const modelOf = (rows: readonly Sale[], options?: VocabularyOptions): DrillModel<Sale> => ({
  ...drillVocabulary(COLUMNS, rows, {
    extraDimensions: [{ key: 'client', label: 'Client', kind: 'choice' }],
    ...options,
  }),
  timeZone: BERLIN,
})
const ask = (change: Partial<DrillQuestion>): DrillQuestion => ({ ...emptyQuestion(), ...change })
const answer = (rows: readonly Sale[], change: Partial<DrillQuestion>, options?: VocabularyOptions) =>
  answerGroupingSet(rows, ask(change), modelOf(rows, options), NOW)
const groupsOf = (rows: readonly Sale[], ref: string, change: Partial<DrillQuestion> = {}) =>
  answer(rows, { by: [ref], ...change })
    .filter(({ kind }) => kind === 'group')
    .map(({ groups, row_count }) => [groups[ref], row_count])

test('times are grouped by what the clocks of the zone showed, also where these change', () => {
  const rows = [
    sale('2024-12-31T23:30:00Z'),
    sale('2024-12-31T22:30:00Z'),
    // 02:30 in summer time, and again an hour later.
    sale('2024-10-27T00:30:00Z'),
    sale('2024-10-27T01:30:00Z'),
    // The hour from 02:00 was skipped.
    sale('2025-03-30T01:10:00Z'),
    sale(''),
  ]
  expect(groupsOf(rows, 'at:month')).toEqual([
    ['2025-03-01', 1],
    ['2025-01-01', 1],
    ['2024-12-01', 1],
    ['2024-10-01', 2],
    [null, 1],
  ])
  expect(groupsOf(rows, 'at:hour').map(([hour]) => hour)).toContain('2025-03-30T03:00')
  expect(groupsOf(rows, 'at:hour')).toContainEqual(['2024-10-27T02:00', 2])
  // The second 02:00 of that night begins the window.
  expect(groupsOf(rows, 'at:hour', { window: '2024-10-27T01:00Z..2024-10-27T02:00Z' })).toEqual([
    ['2024-10-27T02:00', 1],
  ])
})

test('a day without a time is that day in every zone', () => {
  for (const timeZone of ['America/Los_Angeles', 'Pacific/Kiritimati']) {
    const rows = [sale('2025-03-31')]
    const model = { ...modelOf(rows), timeZone }
    const noon = Date.parse(timeZone.startsWith('America') ? '2025-03-31T20:00Z' : '2025-03-30T22:00Z')
    const [first] = answerGroupingSet(rows, ask({ by: ['at:day'], window: 'today' }), model, noon)
    expect(first).toMatchObject({ kind: 'group', groups: { 'at:day': '2025-03-31' } })
  }
})

test.for<[compare: DrillQuestion['compare'], window: string, before: string, key: string]>([
  // 2024 was a leap year: 365 days after January 31, 2024 came January 30.
  ['same_period_last_year', '2025-01-01..2025-04-01', '2024-01-31T12:00:00Z', '2025-01-31'],
  ['same_period_last_year', '2025-01-01..2025-04-01', '2024-02-29T12:00:00Z', '2025-02-28'],
  ['same_period_last_year', '2025-01-01..2025-04-01', '2024-03-31T21:30:00Z', '2025-03-31'],
  // Clocks went forward within the last seven days. What came shortly before midnight stays on its day.
  ['previous_period', '7d', '2025-03-23T22:30:00Z', '2025-03-30'],
  ['previous_period', '2025-03-24..2025-03-31', '2025-03-23T22:30:00Z', '2025-03-30'],
])('compared with %s of %s, a row of %s counts for %s', ([compare, window, before, key]) => {
  const rows = [sale(before), sale(`${key}T06:00:00Z`)]
  const found = answer(rows, { by: ['at:day'], window, compare }).find(({ groups }) => groups['at:day'] === key)
  expect(found).toMatchObject({ row_count: 1, prior_measures: { count: 1 } })
})

test('a month that somebody went into is compared with the same month before', () => {
  const rows = [sale('2024-02-10'), sale('2025-02-10'), sale('2025-03-10')]
  const where = [{ dim: 'at:month', value: '2025-02-01' }]
  const [, total] = answer(rows, {
    by: ['client'],
    where,
    window: '2025-01-01..2025-04-01',
    compare: 'same_period_last_year',
  })
  expect(total).toMatchObject({ kind: 'total', row_count: 1, prior_measures: { count: 1 } })
})

test('groups past the limit are added together', () => {
  const rows = Array.from({ length: 120 }, (_, at) => sale('2025-01-01', `Client ${at}`, at))
  const found = answer(rows, { by: ['client'], show: ['sum_price'] })
  expect(found.map(({ kind }) => kind)).toEqual([...Array(100).fill('group'), 'other', 'total'])
  expect(found.slice(-2)).toMatchObject([
    { measures: { sum_price: 190 }, row_count: 20, distinct_groups: 120 },
    { measures: { sum_price: 7140 }, row_count: 120 },
  ])
})

const MEASURES: readonly DrillMeasure[] = [
  { key: 'price', label: 'Price' },
  { key: 'known', label: 'Known', of: 'price', op: 'avg', nulls: 'unknown' },
  { key: 'mean', label: 'Mean', of: 'price', op: 'avg' },
  { key: 'clients', label: 'Clients', of: 'client', op: 'count_distinct' },
  { key: 'span', label: 'Span', of: 'at', op: 'span' },
]

test('rows without a value are left out, or make the whole unknown', () => {
  const rows = [sale('2025-01-01', 'A', 10), sale('2025-01-03', 'A', null), sale('', null, 30)]
  const keys = [...MEASURES.map(({ key }) => key), 'gone']
  const model = modelOf(rows, { extraMeasures: MEASURES })
  expect(measureValues(rows, keys, model)).toEqual({
    price: 40,
    known: null,
    mean: 20,
    clients: 1,
    span: 2 * 86_400_000,
  })
  expect(measureValues([], keys, model)).toEqual({ price: null, known: null, mean: null, clients: 0, span: null })
  const [total] = answerGroupingSet(rows, ask({ show: keys }), model)
  expect(total?.unknown).toMatchObject({ price: 1, known: 1, clients: 1, span: 1 })
})

test('the greatest of very many values overflows nothing', () => {
  const rows = Array.from({ length: 200_000 }, (_, at) => sale('', 'A', at))
  const model = modelOf(rows.slice(0, 1))
  expect(measureValues(rows, ['max_price', 'min_price'], model)).toEqual({ max_price: 199_999, min_price: 0 })
})

function treeOf(rows: readonly Sale[], change: Partial<DrillQuestion>) {
  const model = { ...modelOf(rows), limit: 2 }
  const question = ask(change)
  const answers = answerQuestion(readRows(rows, model), question, model, NOW)
  const tree = answerTree(question, answers, model.measures) as DrillTree
  return { model, question, answers, tree }
}

test('each group has its groups, and what these leave', () => {
  const rows = ['A', 'A', 'A', 'B', 'B', 'C'].map((client, at) => sale(`2025-0${(at % 3) + 1}-05`, client, at + 0.1))
  const { tree } = treeOf(rows, { by: ['client', 'at:month'], show: ['sum_price', 'avg_price', 'count'] })
  expect(tree.nodes.map(({ key, children, other }) => [key, children.length, other?.row_count])).toEqual([
    ['/v:B', 1, 1],
    ['/v:C', 1, undefined],
  ])
  expect(tree.other).toMatchObject({ row_count: 3, measures: { avg_price: null, count: 3 } })
  expect(tree.other?.measures.sum_price).toBeCloseTo(3.3)
})

test('by time, the tree begins with the oldest; a sort puts what has no value last, both ways', () => {
  const rows = [sale('2025-02-01'), sale('2025-01-01', 'B', null), sale('', 'C', 5)]
  const order = (change: Partial<DrillQuestion>) =>
    treeOf(rows, { by: ['at:month'], ...change }).tree.nodes.map(({ groups }) => groups['at:month'])
  expect(order({})).toEqual(['2025-01-01', '2025-02-01'])
  const byClient = (direction: 'asc' | 'desc') =>
    treeOf(rows.slice(0, 2), {
      by: ['client'],
      show: ['sum_price'],
      sort: { key: 'sum_price', direction },
    }).tree.nodes.map(({ groups }) => groups.client)
  expect([byClient('asc'), byClient('desc')]).toEqual([
    ['Acme', 'B'],
    ['Acme', 'B'],
  ])
})

test('every group that is shown has its value in every column, and the rest in the folded one', () => {
  const months = ['01', '02', '03', '04']
  const rows = months.flatMap((month, at) => ['A', 'B'].map((client) => sale(`2025-${month}-05`, client, 10 * at + 1)))
  const { question, answers, model, tree } = treeOf(rows, { by: ['client'], across: 'at:month', show: ['sum_price'] })
  const all = answerQuestion(readRows(rows, model), { ...question, limit: 50 }, model)
  const columns = pivotColumns(question, all, model.dimensions, model.measures, 2) ?? []
  expect(columns.map(({ label }) => label)).toEqual(['2 earlier', 'Mar 2025', 'Apr 2025'])
  const sum = model.measures.find(({ key }) => key === 'sum_price') as DrillMeasure
  const cells = tree.nodes.map((node) =>
    columns.map((column) => pivotCell(question, answers, node, column, columns, sum)),
  )
  expect(cells).toEqual([
    [12, 21, 31],
    [12, 21, 31],
  ])
})

test('a chart draws the largest series, each in every period', () => {
  const rows = ['A', 'A', 'B', 'B', 'B', 'C'].map((client, at) => sale(`2025-0${(at % 2) + 1}-05`, client))
  const model = modelOf(rows)
  const chart = { time: 'at:month', seriesLimit: 2 }
  const answers = chartAnswers(readRows(rows, model), ask({ by: ['client'] }), model, chart)
  const counts = (key: string) => answers[key]?.map(({ groups, row_count }) => [...Object.values(groups), row_count])
  expect(counts('client')).toEqual([
    ['B', 3],
    ['A', 2],
  ])
  expect(counts('at:month')).toHaveLength(2)
  expect(counts('at:month|client')).toHaveLength(4)
  expect(chartAnswers(readRows(rows, model), ask({ show: ['gone'] }), model, chart)).toEqual({})
})

test.for<[source: Parameters<typeof coverageNote>[2], count: number, note: string | undefined]>([
  [{ cap: 5000, paged: true }, 5000, 'List capped at 5,000: group on the server.'],
  [{ cap: 5000, paged: true }, 10, 'Rows load by page: group on the server.'],
  [{ total: 2000 }, 1000, '1,000 of 2,000 rows loaded: group on the server.'],
  [{ cap: 0, total: 9 }, 9, undefined],
  [{}, 60_000, '60,000 rows: past the 50,000 grouped here. Group on the server.'],
])('of a source with %j, %d rows are grouped unless the note says why not', ([source, count, note]) => {
  expect(coverageNote(count, 50_000, source)).toBe(note)
})

test('a fact is told beside groups if all rows of each group share it, and the groups differ', () => {
  const rows = ['A', 'A', 'B', 'B'].map((client, at) => ({
    client,
    city: client === 'A' ? 'Oslo' : 'Rome',
    country: 'same',
    note: `${at}`,
  }))
  const columns = ['client', 'city', 'country', 'note'].map((accessorKey) => ({ accessorKey }))
  const model = drillVocabulary(columns, rows, { maxDistinct: 2 })
  const candidates = (some: typeof rows) =>
    attributeCandidates({ values: readRows(some, model), places: [...some.keys()] }, 'client', model)
  expect(candidates(rows)).toEqual(['city'])
  expect(candidates(rows.slice(0, 3))).toEqual([])
})
