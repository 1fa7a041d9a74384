/*
 * Checks that a held row returns to its place among its former neighbours when the list around it
 * changes, and that rows sharing an id still get separate keys.
 */
import { expect, test } from 'vitest'
import { keepHeld, placeOf } from './held-rows'
import { rowEntries } from './row-entries'

const list = (keys: string) => [...keys].map((key) => ({ key }))

// One letter is one row, and "c" is held. When only "a" and "e" remain, "a" is its nearest
// neighbour before, so it goes right after it: "ace".
test.for([
  ['it left the filter', 'abcde', 'abde', 'abcde'],
  ['it was sorted to the end', 'abcde', 'abdec', 'abcde'],
  ['it was sorted to the beginning', 'abcde', 'cabde', 'abcde'],
  ['its neighbours went', 'abcde', 'ae', 'ace'],
  ['new rows came above and below', 'abcde', 'xabycze', 'xabycze'],
  ['all others are new', 'abcde', 'xy', 'cxy'],
  ['nothing is left', 'abcde', '', 'c'],
] as const)('a held row keeps its place: %s', ([, before, now, kept]) => {
  const place = placeOf(list(before), 'c')
  expect(place).toBeDefined()
  const held = new Map(place && [['c', place]])
  expect(
    keepHeld(list(now), held)
      .map(({ key }) => key)
      .join(''),
  ).toBe(kept)
})

test('entries stay the same ones while no held row has moved', () => {
  const entries = list('abc')
  const place = placeOf(entries, 'b')
  // `toBe` asks for the same array, not an equal copy.
  expect(keepHeld(entries, new Map(place && [['b', place]]))).toBe(entries)
})

test('two rows with one id are both drawn, and the id is told', () => {
  const page = ['a', 'b', 'a'].map((row, dataIndex) => ({ kind: 'row' as const, row, dataIndex }))
  const { entries, sharedIds } = rowEntries(page, (row) => row)
  expect(new Set(entries.map(({ key }) => key)).size).toBe(3)
  expect(sharedIds).toEqual(['a'])
})
