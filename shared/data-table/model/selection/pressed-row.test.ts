import { expect, test } from 'vitest'
import { selectionAfterPress } from './pressed-row'

const pageOf = (ids: string) =>
  [...ids].map((id) => ({
    rowId: id.toLowerCase(),
    selectionId: `s-${id.toLowerCase()}`,
    isSelectable: id === id.toLowerCase(),
  }))

// A capital letter is a row that can't be ticked.
test.for<[page: string, selected: string, anchor: string, pressed: string, after: string]>([
  ['abcde', '', '', 'b', 'b'],
  ['abcde', 'b', '', 'b', ''],
  ['abcde', 'b', 'b', 'd', 'bcd'],
  ['abcde', 'd', 'd', 'b', 'dbc'],
  ['abCde', 'a', 'a', 'e', 'abde'],
  ['abcde', 'abcde', 'b', 'd', 'ae'],
  ['abcde', 'x', '', 'a', 'xa'],
  // Sorted since, the range goes from row to row, not from place to place.
  ['edbca', 'a', 'a', 'b', 'abc'],
  // Without its first row, the range is the pressed row.
  ['bcde', 'a', 'a', 'd', 'ad'],
  ['aB', 'a', '', 'b', 'a'],
])('on %s with "%s" ticked and "%s" before, a press on %s leaves "%s"', ([page, selected, anchor, pressed, after]) => {
  const ids = selectionAfterPress({
    page: pageOf(page),
    selected: new Set([...selected].map((id) => `s-${id}`)),
    rowId: pressed,
    anchorId: anchor || undefined,
  })
  expect(ids.map((id) => id.slice(2)).join('')).toBe(after)
})
