/*
 * Checks the arithmetic that keeps menus clear of the page header and inside the viewport, with
 * plain numbers and no DOM.
 */
import { expect, test } from 'vitest'
import { menuCollisionPadding } from './clearance'
import { viewportShift } from './submenu'

test.for([
  [8, { top: 57, right: 8, bottom: 8, left: 8 }],
  [
    { left: 4, top: 60 },
    { top: 60, right: 0, bottom: 0, left: 4 },
  ],
  [undefined, { top: 57, right: 0, bottom: 0, left: 0 }],
] as const)('a padding of %o under a header of 57 px', ([given, padding]) => {
  expect(menuCollisionPadding(given, 57, 0)).toEqual(padding)
})

// The margin is 8. From 100 to 600 is too wide, so 8 - 100 = -92; from 290 to 490 overshoots on
// the right, so 480 - 8 - 490 = -18.
test.for([
  [100, 600, -92],
  [3, 200, 5],
  [290, 490, -18],
  [100, 300, 0],
] as const)('a submenu from %i to %i in 480 px moves by %i', ([left, right, shift]) => {
  expect(viewportShift(left, right, 480, 8)).toBe(shift)
})
