/*
 * Checks how chipRows spreads the offered and the newly added categories over the rows, comparing
 * only the names in each row and their order.
 */
import { expect, test } from 'vitest'
import { chipRows } from './category-rows'

const ROWS = [
  { id: 'kind', label: 'Kind', categories: ['Bill', 'Note'] },
  { id: 'team', label: 'Team', categories: ['Sales'] },
]

// In the last case "Loose" is both offered and added to "team", so it leaves the first row.
test.for([
  ['without rows, all stand together', undefined, [{ name: 'New', row: undefined }], [['Bill', 'Loose', 'New']]],
  ['what no row names stands in the first', ROWS, [], [['Bill', 'Note', 'Loose'], ['Sales']]],
  [
    'a new one stands where it was added',
    ROWS,
    [{ name: 'Loose', row: 'team' }],
    [
      ['Bill', 'Note'],
      ['Sales', 'Loose'],
    ],
  ],
] as const)('%s', ([, rows, added, expected]) => {
  expect(chipRows(rows, ['Bill', 'Loose'], added).map(({ categories }) => categories)).toEqual(expected)
})
