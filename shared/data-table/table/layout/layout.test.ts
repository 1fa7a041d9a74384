/*
 * Checks the pure rules of column widths: what a key makes of a width, and that ids give distinct,
 * valid property names.
 */
import { expect, test } from 'vitest'
import { columnWidthProperty } from './column-width-style'
import { widthAfterKey } from './resize/resize-rules'

const LIMITS = { min: 40, max: 200 }

// From 100 px an arrow moves the edge by 8 px, or by 32 with Shift.
test.for<[string, boolean, boolean, number | undefined]>([
  ['ArrowRight', false, false, 108],
  ['ArrowLeft', true, false, 68],
  // From right to left the edge stands at the left, and goes where the arrow points.
  ['ArrowLeft', false, true, 108],
  ['End', false, true, 200],
  ['Home', false, false, 40],
  ['Tab', false, false, undefined],
])('%s (Shift: %s, right to left: %s) makes 100 px %s', ([key, shiftKey, isRightToLeft, width]) => {
  expect(widthAfterKey({ key, shiftKey }, 100, LIMITS, isRightToLeft)).toBe(width)
})

test('any id names a style property of its own', () => {
  // `a b` becomes `a_20_b`, while a literal `a_20_b` becomes `a_5f_20_5f_b`, so the two stay
  // apart.
  const ids = ['a', 'A', 'a b', 'a_20_b', '"]', '', '__proto__', 'a.b', 'ä']
  const names = ids.map(columnWidthProperty)
  expect(new Set(names).size).toBe(ids.length)
  expect(names.every((name) => /^--[\w-]+$/.test(name))).toBe(true)
})
