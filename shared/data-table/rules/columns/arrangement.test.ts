/*
 * Pins the order helpers on short id lists, where a move that can't happen returns the very same
 * array.
 */
import { expect, test } from 'vitest'
import { completeOrder, withColumnBeside, withColumnMoved } from './arrangement'

test('columns move beside others, over those that nobody sees', () => {
  const order = [...'abcd']
  expect(withColumnBeside(order, 'a', 'c', 'after')).toEqual([...'bcad'])
  expect(withColumnBeside(order, 'd', 'a', 'before')).toEqual([...'dabc'])
  expect(withColumnBeside(order, 'b', 'b', 'after')).toBe(order)
  // Past the unlisted b, the neighbour of a is c.
  expect(withColumnMoved(order, 'a', 1, (id) => id !== 'b')).toEqual([...'bcad'])
  expect(withColumnMoved(order, 'a', -1)).toBe(order)
  expect(completeOrder(['c', 'gone', 'a'], order)).toEqual([...'cabd'])
})
