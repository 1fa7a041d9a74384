/*
 * Pins down how lists are folded around changes and how stepping between changes wraps, with lists
 * written as booleans and folded results as short strings.
 */
import { expect, test } from 'vitest'
import { changeStarts, foldedEntries, stepCursor } from './entries'

const changedAt = (count: number, ...changes: number[]) =>
  Array.from({ length: count }, (_, item) => changes.includes(item))

/** Items as their number, folds as "from+count". */
const shown = (changed: boolean[], opened: number[] = []) =>
  foldedEntries(changed, new Set(opened))
    .map((entry) => ('item' in entry ? entry.item : `${entry.foldedFrom}+${entry.count}`))
    .join(' ')

// A change at 9 keeps 3 items on each side, 6 to 12, so 0 to 5 fold as 0+6 and 13 to 19 as 13+7.
test.for([
  ['one change in 20 lines', changedAt(20, 9), [], '0+6 6 7 8 9 10 11 12 13+7'],
  ['its second fold opened', changedAt(20, 9), [13], '0+6 6 7 8 9 10 11 12 13 14 15 16 17 18 19'],
  ['no change', changedAt(3), [], '0+3'],
  ['two changes that share their surroundings', changedAt(8, 0, 7), [], '0 1 2 3 4 5 6 7'],
  ['nothing', [], [], ''],
] as const)('%s', ([, changed, opened, entries]) => {
  expect(shown([...changed], [...opened])).toBe(entries)
})

test('changes are gone through in a circle', () => {
  // Items 0 and 1 touch, so they count as one stretch.
  expect(changeStarts(changedAt(9, 0, 1, 4, 8))).toEqual([0, 4, 8])
  expect([stepCursor(-1, 1, 2), stepCursor(0, 1, 2), stepCursor(1, 1, 2)]).toEqual([0, 1, 0])
  expect([stepCursor(-1, -1, 2), stepCursor(1, -1, 2), stepCursor(0, -1, 2)]).toEqual([1, 0, 1])
})
