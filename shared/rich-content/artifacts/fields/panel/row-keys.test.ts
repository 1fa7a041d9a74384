/*
 * Each letter stands for a row's name, and the old rows hold their indexes as keys. A row without
 * a partner takes the next number, so 'ab' to 'xay' ends with 2.
 */
import { expect, test } from 'vitest'
import { keyRows } from './row-keys'

const rowsOf = (names: string) => [...names].map((name, source) => ({ name, source }))

test.for([
  ['a row above', 'abc', 'xabc', [3, 0, 1, 2]],
  ['a row that goes', 'abc', 'bc', [1, 2]],
  ['rows that change places', 'abc', 'acb', [0, 2, 1]],
  ['a row that says something else', 'abc', 'axc', [0, 1, 2]],
  ['rows that say the same', 'aab', 'aaab', [0, 1, 3, 2]],
  ['a changed row below a new one', 'ab', 'xay', [1, 0, 2]],
] as const)('keys with %s', ([, before, now, keys]) => {
  expect(keyRows({ rows: rowsOf(before), keys: [...before].map((_, index) => index) }, rowsOf(now)).keys).toEqual(keys)
})
