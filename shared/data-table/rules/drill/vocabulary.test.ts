/*
 * Pins what a single column `x` becomes when its values and declarations are read: a dimension,
 * measures, or nothing with a reason. Each case goes through the local `vocabularyOf`, which
 * builds the rows, calls `drillVocabulary` and collects the diagnostics in `told`.
 */
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { expect, test } from 'vitest'
import { drillVocabulary, type VocabularyOptions } from './vocabulary'

type Row = Readonly<Record<string, unknown>>

/**
 * Each row also has a `name`, which is no column of the table but can still be used to label the
 * values of `x`.
 */
function vocabularyOf(values: readonly unknown[], column: Partial<TableColumn<Row>> = {}, options?: VocabularyOptions) {
  const told: string[] = []
  const rows = values.map((x) => ({ x, name: `The ${x}` }))
  const vocabulary = drillVocabulary<Row>([{ accessorKey: 'x', ...column }], rows, options, (line) => told.push(line))
  return { ...vocabulary, told }
}
/**
 * The values repeat in turn, so `times(40, 20)` holds v0 to v19 twice.
 */
const times = (count: number, distinct: number) => Array.from({ length: count }, (_, at) => `v${at % distinct}`)

// 900 different values in 1000 rows are a share of 0.9, over the 0.8 at which a column is dropped.
// 40 in 1000 pass that test but exceed the limit of 30, unless choices are declared. An empty
// `filterOptions` still wins over `editOptions`, so it declares none. Times that all fall on
// midnight get no hour grain.
test.for<[values: readonly unknown[], column: Partial<TableColumn<Row>>, dimension: object | undefined]>([
  [['a', 'a', 'b', '', null], {}, { kind: 'choice', cardinality: 'low' }],
  [times(40, 20), {}, { kind: 'choice', cardinality: 'medium' }],
  [times(1000, 900), {}, undefined],
  [times(1000, 40), {}, undefined],
  [times(1000, 40), { filterOptions: [{ value: 'v1', label: 'One' }] }, { kind: 'choice' }],
  [times(1000, 40), { filterOptions: [], editOptions: [{ value: 'v1', label: 'One' }] }, undefined],
  [[true, null], {}, { kind: 'boolean' }],
  [['yes'], { filter: 'boolean' }, { kind: 'boolean' }],
  [['2024-01-01', '2024-01-02T00:00:00Z'], {}, { kind: 'time', grains: ['day', 'week', 'month', 'quarter', 'year'] }],
  [['2024-01-01', '2024-01-02T10:00Z'], {}, { kind: 'time', grains: expect.arrayContaining(['hour']) }],
  [[1, 2], {}, undefined],
  [[{}, 'a'], {}, undefined],
  [[], { filter: 'select' }, { kind: 'choice' }],
  [['a', 'a'], { customActions: () => null }, undefined],
])('the values %j with %j group as %j', ([values, column, dimension]) => {
  const [found] = vocabularyOf(values, column).dimensions
  if (dimension) expect(found).toMatchObject(dimension)
  else expect(found).toBeUndefined()
})

test("numbers are measured in the column's format", () => {
  const { measures } = vocabularyOf([1, 2], { label: 'Price', format: { id: 'currency' } })
  expect(measures.map(({ key, additive }) => [key, additive])).toEqual([
    ['count', true],
    ['sum_x', true],
    ['avg_x', false],
    ['min_x', false],
    ['max_x', false],
  ])
  expect([measures[1]?.label, measures[1]?.format?.(1200.5), measures[1]?.format?.(null)]).toEqual([
    'Price (sum)',
    '$1,200.50',
    '—',
  ])
})

// The extra `sum_x` replaces the derived one and is kept although `measures` doesn't name it.
// Hiding `x` removes the measures taken of it, but the extra has no `of`, so it has to be hidden
// by its own key.
test('names are kept, hidden, chosen and ordered as the table declares it', () => {
  const options = {
    extraDimensions: [{ key: 'y', label: 'Y', kind: 'choice' }],
    extraMeasures: [{ key: 'sum_x', label: 'All' }],
  }
  expect(
    vocabularyOf([1], {}, { ...options, measures: ['avg_x', 'count'] }).measures.map(({ label }) => label),
  ).toEqual(['x (avg)', 'Count', 'All'])
  expect(vocabularyOf([1], {}, { ...options, hide: ['x', 'y', 'sum_x'] })).toMatchObject({
    dimensions: [],
    measures: [{ key: 'count' }],
    fields: [],
  })
})

test('groups are named by another field, or as the choices of the column', () => {
  // No row and no choice holds "c", so it is named by its own text.
  const labels = (column: Partial<TableColumn<Row>>, options?: VocabularyOptions) =>
    ['a', 'c', null].map((value) => vocabularyOf(['a', 'a', 'b'], column, options).dimensions[0]?.labelFor?.(value))
  expect(labels({}, { labelFrom: { x: 'name' } })).toEqual(['The a', 'c', 'No value'])
  expect(labels({ filterOptions: [{ value: 'a', label: 'First' }] })).toEqual(['First', 'c', 'No value'])
})

// Each line gives the reason for which the column was dropped. The breakout "crm:company" draws no
// line, though no column has that key.
test('whoever declares a name that means nothing is told why', () => {
  const { told } = vocabularyOf(
    times(1000, 900),
    {},
    {
      dimensions: ['x'],
      levels: { gone: { breakouts: ['crm:company', 'x'] } },
    },
  )
  const why = '(dropped: almost every row holds its own value)'
  expect(told).toEqual([
    `Drill: "x" is named as a Dimension but is not one ${why}.`,
    'Drill: levels.gone is declared but "gone" is not a Dimension (no such column).',
    `Drill: levels.gone offers the breakout "x", which is not a Dimension ${why}.`,
  ])
})
