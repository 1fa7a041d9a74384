/*
 * Pins the folding order and the exact pixel at which one more action has to fold.
 */
import { expect, test } from 'vitest'
import { countFolded, foldingOrder } from './fit'

test('the last action folds first, and those that stay come last', () => {
  expect(foldingOrder([{}, { stay: true }, {}, { stay: true }, {}])).toEqual([4, 2, 0, 3, 1])
})

const ACTIONS = [100, 100, 100]

// All three need 3 × 100 + 2 × 6 = 312 px. With one folded it is 2 × 100 + 2 × 6 + 28 = 240, and a
// leading 50 adds 56.
test.for([
  [312, undefined, 0],
  [311, undefined, 1],
  // Two actions, and the button for the third.
  [240, undefined, 1],
  [239, undefined, 2],
  [133, undefined, 3],
  [0, undefined, 0],
  [368, 50, 0],
  [367, 50, 1],
])('in %d px beside a leading %s, %d fold', ([available, leading, folded]) => {
  const widths = { available: available ?? 0, actions: ACTIONS, more: 28, leading }
  expect(countFolded(widths, foldingOrder(ACTIONS.map(() => ({}))))).toBe(folded)
})
