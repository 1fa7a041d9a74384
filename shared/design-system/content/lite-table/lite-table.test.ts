/*
 * Pins down the list's pure helpers: ordering rows, stepping a header's sort, and turning values
 * into text. The sort cases name rows by their place in the input, so an expected order is a list
 * of old indexes.
 */
import { expect, test } from 'vitest'
import { type LiteColumn, type LiteSort, liteCellText, liteRowFields, nextLiteSort, sortLiteRows } from '.'

interface Cell {
  readonly value: unknown
  readonly at: number
}

/**
 * Sorting by `value` works although the column is hidden. `drawn` has only a cell, so there is
 * nothing to sort by.
 */
const COLUMNS: LiteColumn<Cell>[] = [
  { accessorKey: 'value', hidden: true },
  { id: 'drawn', cell: () => 'x' },
]

test.for<[string, unknown[], number[]]>([
  ['texts with numbers, blind to case', ['b', '10', 'A', 'a', '2'], [4, 1, 2, 3, 0]],
  ['numbers', [10, -1, 2], [1, 2, 0]],
  ['yes and no', [true, false, true], [1, 0, 2]],
  ['dates', [new Date(9), new Date(Number.NaN), new Date(1)], [2, 0, 1]],
  ['what is empty last', [null, 3, '', undefined, 1, Number.NaN], [4, 1, 0, 2, 3, 5]],
])('sorts %s, in both directions', ([, values, order]) => {
  const rows = values.map((value, at) => ({ value, at }))
  const sorted = (sort: LiteSort | null) => sortLiteRows(rows, COLUMNS, sort).map(({ at }) => at)
  expect(sorted({ id: 'value', direction: 'asc' })).toEqual(order)
  const isEmpty = (at: number) => liteCellText(values[at]) === '' || Number.isNaN(values[at])
  // Compared in lower case because "A" and "a" tie: reversing the ascending order swaps them,
  // while a stable descending sort needn't.
  const down = sorted({ id: 'value', direction: 'desc' }).map((at) => liteCellText(values[at]).toLowerCase())
  const up = order.map((at) => liteCellText(values[at]).toLowerCase())
  // Only the filled part turns round. In the last case it is 2, so descending gives 3, 1 and then
  // the empty ones in their old order.
  const filled = order.filter((at) => !isEmpty(at)).length
  expect(down).toEqual([...up.slice(0, filled).reverse(), ...up.slice(filled)])
  expect([null, { id: 'drawn', direction: 'asc' } as const].map(sorted)).toEqual(
    [rows, rows].map((all) => all.map(({ at }) => at)),
  )
})

test('each sort key of 5,000 rows is worked out once', () => {
  let asked = 0
  const sortValue = ({ at }: Cell) => {
    asked++
    // 7919 shares no factor with 5000, so the keys are 0 to 4999, each once, in shuffled order.
    // Row 1 gets 2919, and key 1 belongs to row 2679.
    return String((at * 7919) % 5000)
  }
  const rows = Array.from({ length: 5000 }, (_, at) => ({ value: at, at }))
  const sorted = sortLiteRows(rows, [{ id: 'key', sortValue }], { id: 'key', direction: 'asc' })
  expect([asked, sorted[1]?.at]).toEqual([5000, rows.findIndex(({ at }) => (at * 7919) % 5000 === 1)])
})

test('a header goes from its first direction to the other, and then to none', () => {
  // Starts from no sort and feeds each result into the next press. The closing null reads as
  // undefined below.
  const presses = (first?: 'desc') =>
    [1, 2, 3].reduce<(LiteSort | null)[]>((sorts) => [...sorts, nextLiteSort(sorts.at(-1), 'a', first)], [])
  expect([presses(), presses('desc')].map((sorts) => sorts.map((sort) => sort?.direction))).toEqual([
    ['asc', 'desc', undefined],
    ['desc', 'asc', undefined],
  ])
  expect(nextLiteSort({ id: 'b', direction: 'asc' }, 'a')).toEqual({ id: 'a', direction: 'asc' })
})

test('a copy holds the texts of all columns that have a value', () => {
  // An object that holds itself can't be written as JSON; its text must come out empty instead of
  // throwing.
  const itself: Record<string, unknown> = {}
  itself.itself = itself
  const columns: LiteColumn<{ tags: unknown; when: Date }>[] = [
    { accessorKey: 'tags', header: 'Tags' },
    { accessorKey: 'when', copyValue: ({ when }) => when, label: 'When' },
    { accessorKey: 'constructor' },
    { accessorFn: () => itself, hidden: true },
    { cell: () => 'x' },
  ]
  expect(liteRowFields({ tags: ['a', null, { b: 1 }], when: new Date(0) }, columns)).toEqual([
    { id: 'tags', label: 'Tags', text: 'a, {"b":1}' },
    { id: 'when', label: 'When', text: '1970-01-01T00:00:00.000Z' },
    { id: 'constructor', label: 'constructor', text: '' },
  ])
  expect(liteCellText(itself)).toBe('')
})
