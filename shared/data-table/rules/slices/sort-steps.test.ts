/*
 * Compares the sort that pauses with the plain one, run to its end without waiting.
 */
import { sortRows } from '@quendal/design-system/rows/sort-rows'
import { ROWS_PER_STEP, runAtOnce } from '@quendal/kit/run-in-slices'
import { expect, test } from 'vitest'
import { sortSteps } from './sort-steps'

test.for(['asc', 'desc'] as const)('rows sorted with pauses (%s) stand as if sorted at once', (direction) => {
  // Three full runs and one of seven rows; values recur, so nulls and ties count too.
  const rows = Array.from({ length: ROWS_PER_STEP * 3 + 7 }, (_, at) => ({
    at,
    value: at % 11 === 0 ? null : (at * 7919) % 997,
  }))
  const read = ({ value }: (typeof rows)[number]) => value
  expect(runAtOnce(sortSteps(rows, read, direction))).toEqual(sortRows(rows, read, direction))
})
