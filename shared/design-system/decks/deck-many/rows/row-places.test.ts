/*
 * Checks the cursor and the batch count of the rows against small tables of cases.
 */
import type { DeckItem } from '@quendal/design-system/deck-rules/records'
import { expect, test } from 'vitest'
import { activeRow, batchPlace } from './row-places'

/**
 * The cast is enough because activeRow itself reads nothing of a row but its id.
 */
const ROWS = ['a', 'b', 'c', 'd'].map((id) => ({ id }) as DeckItem)

test.for([
  ['none', undefined, undefined, 'bd', 'b'],
  ['an open row', 'd', undefined, 'bd', 'd'],
  ['an answered row, with an open one after it', 'a', undefined, 'bd', 'b'],
  ['the last row, answered', 'd', undefined, 'ab', 'b'],
  ['an answered row whose words are typed anew', 'a', 'a', 'bd', 'a'],
  ['a row, when all are answered', 'c', undefined, '', 'c'],
  ['a row that has gone', 'x', undefined, '', 'a'],
] as const)('the cursor on %s', ([, at, writesAt, open, active]) => {
  // The open rows are a string of one-letter ids: 'bd' means that b and d are open, '' that none
  // is.
  expect(activeRow(ROWS, { at, writesAt, isOpen: ({ id }) => open.includes(id) })?.id).toBe(active)
})

test.for([
  [0, 7, 3, { at: 1, of: 1 }],
  [3, 7, 0, { at: 1, of: 3 }],
  [3, 7, 3, { at: 2, of: 3 }],
  [3, 7, 7, { at: 3, of: 3 }],
  [3, 0, 0, { at: 1, of: 1 }],
] as const)('batches of %i, with %i rows and %i answered before', ([size, rows, before, place]) => {
  // Seven rows in threes make three batches; with all 7 answered, floor(7 / 3) + 1 gives 3.
  expect(batchPlace(size, rows, before)).toEqual(place)
})
