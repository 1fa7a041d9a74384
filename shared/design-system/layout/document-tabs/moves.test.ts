/*
 * Checks the arithmetic behind drops, keys and scrolling on plain values, without a DOM.
 */
import { expect, test } from 'vitest'
import { droppedOrder, tabByKey, wayToReveal } from './moves'

test.for([
  ['A', 'before', { order: ['C', 'A', 'B'], index: 0 }],
  ['B', 'after', { order: ['A', 'B', 'C'], index: 2 }],
  ['gone', 'after', undefined],
] as const)('C is dropped at %s, %s it', ([value, side, dropped]) => {
  expect(droppedOrder(['A', '', 'B', 'C'], 'C', { value, side })).toEqual(dropped)
})

// Arrows wrap round the ends and swap direction from right to left; an unknown tab leads to the
// first.
test.for([
  ['A', 'ArrowLeft', false, 'C'],
  ['A', 'ArrowLeft', true, 'B'],
  ['C', 'ArrowRight', false, 'A'],
  ['B', 'End', false, 'C'],
  ['gone', 'ArrowRight', false, 'A'],
  ['A', 'ArrowDown', false, undefined],
] as const)('from %s by %s, from right to left: %s', ([from, key, isRtl, to]) => {
  expect(tabByKey(['A', 'B', 'C'], from, key, isRtl)).toBe(to)
})

// The strip spans 0 to 100. A tab from 40 to 300 cannot fit, so it moves by 40 to show its start,
// not by 200 to show its end.
test.for([
  [[10, 50], false, 0],
  [[-20, 50], false, -20],
  [[90, 130], false, 30],
  [[40, 300], false, 40],
  [[90, 130], true, 30],
  [[-20, 50], true, -20],
  [[-200, 60], true, -40],
] as const)('a tab at %j, from right to left: %s, is shown by scrolling %d px', ([[left, right], isRtl, way]) => {
  expect(wayToReveal({ left, right }, { left: 0, right: 100 }, isRtl)).toBe(way)
})
