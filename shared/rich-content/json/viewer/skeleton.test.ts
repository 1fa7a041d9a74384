/*
 * Checks that the row estimate is right for small values and stops at its limit for huge,
 * self-holding and very deep ones.
 */
import { expect, test } from 'vitest'
import { estimateValueRows } from './skeleton'

test('the rows of any value are counted as far as they can be seen', () => {
  const loop: unknown[] = []
  loop.push(loop)
  let deep: unknown = 1
  for (let level = 0; level < 100_000; level++) deep = { deep }
  const counted = [{ a: [1, 2], b: 3 }, {}, 'text', Array(1_000_000).fill(0), loop, deep].map((value) =>
    estimateValueRows(value, 20),
  )
  // The 7 rows are two braces, two brackets, 1, 2 and b.
  expect(counted).toEqual([7, 1, 1, 20, 20, 20])
})
