/*
 * Checks the geometry of scrolling with plain numbers for boxes, so no table is drawn.
 */
import { expect, test } from 'vitest'
import { headClearance, headOffset, hiddenSides } from './scroll-edges'

const VIEW = { left: 0, right: 500 }
/**
 * Its left edge gives the numbers below: a head that ends at 500 is covered for 500 - 466 = 34,
 * and a gap of 6 makes 40. The head of 20 pixels has no room for that and gets the least, 12.
 */
const RIGHT = { left: 466, right: 494 }
const head = (left: number, right: number, isRightAligned = false) => ({ left, right, isRightAligned })

test.for([
  ['beside the control', head(300, 400), undefined],
  ['under it', head(400, 500), { side: 'end', px: 40 }],
  ['narrower than it', head(470, 490), { side: 'end', px: 12 }],
  ['with its text at the right', head(400, 500, true), { side: 'shift', px: 40 }],
  ['going on out of view', head(400, 600, true), { side: 'end', px: 140 }],
] as const)('a head %s', ([, box, clearance]) => expect(headClearance(box, VIEW, [RIGHT])).toEqual(clearance))

test('the sides follow the eye', () => {
  const box = { clientWidth: 100, scrollWidth: 300 }
  expect(hiddenSides({ ...box, scrollLeft: 0 }, false)).toEqual({ left: false, right: true })
  // From right to left the position is negative, and its size is what counts.
  expect(hiddenSides({ ...box, scrollLeft: -50 }, true)).toEqual({ left: true, right: true })
  expect(hiddenSides({ ...box, scrollLeft: 0 }, true)).toEqual({ left: true, right: false })
  expect(hiddenSides({ scrollLeft: 0, clientWidth: 100, scrollWidth: 101 }, false).right).toBe(false)
})

test('the head stays in view, and within its table', () => {
  expect(headOffset(0, { top: 50, bottom: 900 }, 36)).toBe(0)
  expect(headOffset(0, { top: -200, bottom: 900 }, 36)).toBe(200)
  // Following the edge would take 260, but the head stops at the table's end: 80 - 36 + 200 = 244.
  expect(headOffset(60, { top: -200, bottom: 80 }, 36)).toBe(244)
})
