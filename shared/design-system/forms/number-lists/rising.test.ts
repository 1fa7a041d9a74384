/*
 * Checks how new rows and points go on from the ones before them, and how limits cap the result.
 * The expected numbers also pin the rounding: 0.2 + 0.1 must come out as exactly 0.3.
 */
import { expect, test } from 'vitest'
import { hasRoomAbove, type NumberPair, nextNumber, nextPoint, spanOfX, usableSpan } from './rising'

const RULES = { min: 3, max: 100, decimal: false, rising: true }

test.for([
  [[10, 20], {}, 30],
  [[10], {}, 11],
  [[10, 12], {}, 14],
  [[20, 10], {}, 11],
  [[40, 90], {}, 100],
  [[], {}, 3],
  [[10, 20], { rising: false }, 20],
  [[0.1, 0.2], { decimal: true }, 0.3],
] as const)('after %j with %o comes %d', ([list, rules, next]) => {
  // For 10, 12 the gap of 2 is repeated; for 20, 10 it would be negative, so the step of 1 takes
  // its place.
  expect(nextNumber(list, { ...RULES, ...rules })).toBe(next)
})

test('only below the highest value is there room for a higher one', () => {
  expect([hasRoomAbove(99, 100, false), hasRoomAbove(100, 100, false), hasRoomAbove(0.29, 0.3, true)]).toEqual([
    true,
    false,
    true,
  ])
})

const RANGE = { min: 0, max: 10 }

test('a point lies between its neighbours, unless they are out of order', () => {
  const points: NumberPair[] = [
    [1, 0],
    [3, 0],
    [6, 0],
  ]
  expect([0, 1, 2].map((place) => spanOfX(points, place, RANGE, true))).toEqual([
    { min: 0, max: 2.99 },
    { min: 1.01, max: 5.99 },
    { min: 3.01, max: 10 },
  ])
  // Reversed, the middle point would need at least 6.01 and at most 0.99.
  expect(spanOfX(points.toReversed(), 1, RANGE, true)).toEqual(RANGE)
})

test('a limit that is no number counts as none', () => {
  const none = usableSpan(JSON.parse('{"min": null}'))
  const rules = { ...RULES, ...none }
  expect([nextNumber([], rules), nextNumber([7], rules), nextPoint([], none, none, true)]).toEqual([0, 8, [0, 0]])
})

test('the first point is held within both ranges', () => {
  // An x of 9.5 + 1 is cut to 10, while y is carried over.
  expect([nextPoint([], RANGE, { min: 5, max: 9 }, true), nextPoint([[9.5, 4]], RANGE, RANGE, true)]).toEqual([
    [0, 5],
    [10, 4],
  ])
})
