/*
 * Checks how `groupColors` shares out state colours and plain ones.
 */
import { expect, test } from 'vitest'
import { groupColors, plainColorAt } from './colors'

test('a state has one colour in every chart, and no two groups of one chart have the same', () => {
  const [paid] = groupColors(['Paid'])
  const colors = groupColors(['Open', 'Waiting for the customer', 'Late', 'Done', ' paid '])
  // `Done` takes the success colour first, so ' paid ' gets a plain one, and states with their own
  // colour use up no plain place.
  expect(colors).toEqual([plainColorAt(0), plainColorAt(1), 'hsl(var(--destructive))', paid, plainColorAt(2)])
  expect(new Set(colors).size).toBe(5)
  expect(groupColors(['Leeds', 'Malmö'])).toEqual([plainColorAt(0), plainColorAt(1)])
})
