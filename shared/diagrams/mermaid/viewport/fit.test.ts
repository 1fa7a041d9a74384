/*
 * Pins down how a drawing is fitted into its frame: the scale it gets, when it is fitted again and
 * which finger movements are left to the page.
 */
import { expect, test } from 'vitest'
import { fitScale, minReadableScale, shouldRefit, touchActionFor } from './fit'

const FRAME = { width: 400, height: 300 }

// In a frame of 400 by 300, a width of 500 gives 400 / 500 = 0.8. Showing all of 4000 by 3000
// would take 0.1, so the scale stops at 0.72 and `whole` is false. Fitting to the width may go
// below that limit: 400 / 800 = 0.5.
test.each([
  ['a small drawing stays as it is', { width: 100, height: 100 }, false, { scale: 1, whole: true }],
  ['a wide one shrinks', { width: 500, height: 100 }, false, { scale: 0.8, whole: true }],
  ['a tall one stays readable', { width: 100, height: 3000 }, false, { scale: 1, whole: false }],
  ['a large one stays readable', { width: 4000, height: 3000 }, false, { scale: 0.72, whole: false }],
  ['or takes the width', { width: 800, height: 3000 }, true, { scale: 0.5, whole: false }],
  ['a drawing without a size', undefined, false, { scale: 1, whole: true }],
] as const)('%s', (_, natural, toWidth, fit) => {
  expect(fitScale(natural, FRAME, minReadableScale(1), toWidth)).toEqual(fit)
})

// Letters 1.25 times as large lower the limit to 0.576, but smaller letters don't raise it above
// 0.72.
test('with larger letters, smaller drawings can be read', () => {
  expect([minReadableScale(1.25), minReadableScale(0.5)]).toEqual([0.72 / 1.25, 0.72])
})

/**
 * Nothing in this change calls for a new fit, so each row below shows the effect of what it
 * overrides.
 */
const CHANGE = { previous: FRAME, next: FRAME, fillHeight: false, userAdjusted: false, fitPending: false }
const LOWER = { next: { width: 400, height: 200 } }

// A new height alone counts only with `fillHeight`. What the user adjusted is kept even where
// there is no previous frame.
test.each([
  [{}, false],
  [{ previous: undefined }, true],
  [{ fitPending: true }, true],
  [{ next: { width: 401, height: 300 } }, true],
  [LOWER, false],
  [{ ...LOWER, fillHeight: true }, true],
  [{ previous: undefined, userAdjusted: true }, false],
])('after %j the drawing is fitted again: %s', (change, refits) => {
  expect(shouldRefit({ ...CHANGE, ...change })).toBe(refits)
})

test('a finger moves the page wherever the drawing has nothing to scroll', () => {
  expect([
    touchActionFor({ x: false, y: false }),
    touchActionFor({ x: true, y: false }),
    touchActionFor({ x: false, y: true }),
    touchActionFor({ x: true, y: true }),
  ]).toEqual(['pan-x pan-y', 'pan-y', 'pan-x', 'none'])
})
