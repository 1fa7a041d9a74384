import { expect, test } from 'vitest'
import { moveId } from '.'
import { targetIndex } from './order'

test.for([
  ['b', 0, 'bac'],
  ['a', 5, 'bca'],
  ['a', -1, 'abc'],
  ['x', 0, 'abc'],
] as const)('%s to %d', ([id, index, order]) => {
  expect(moveId([...'abc'], id, index).join('')).toBe(order)
})

test('a dragged row lands below the rows whose middle it has passed', () => {
  const centres = [28, 92, 156, 220]
  expect([0, 64, 100, 150, 900].map((dy) => targetIndex(centres, 0, dy))).toEqual([0, 0, 1, 2, 3])
  expect([-64, -65, -900].map((dy) => targetIndex(centres, 2, dy))).toEqual([1, 1, 0])
})
