/*
 * Checks how many actions stay on the line for given widths, by plain numbers without a page.
 */
import { expect, test } from 'vitest'
import { type ActionWidths, countFitting } from './fit-actions'

const FIVE = [120, 120, 120, 120, 120]

// In the third case the gaps count: five need 632 of 600, and three with the button need 474.
test.for<[ActionWidths, number]>([
  [{ room: 500, gap: 0, actions: FIVE, more: 90 }, 3],
  [{ room: 599.6, gap: 0, actions: FIVE, more: 90 }, 5],
  [{ room: 600, gap: 8, actions: FIVE, more: 90 }, 3],
  [{ room: 80, gap: 0, actions: FIVE, more: 90 }, 0],
  [{ room: 0, gap: 0, actions: FIVE, more: 90 }, 5],
  // A later, smaller one doesn't jump the queue.
  [{ room: 200, gap: 0, actions: [50, 200, 20], more: 60 }, 1],
])('%j', ([widths, fitting]) => {
  expect(countFitting(widths)).toBe(fitting)
})
