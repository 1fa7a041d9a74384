/*
 * Checks `sameValue` pair by pair: null matches an empty text, the order of members doesn't count,
 * and 0 isn't empty.
 */
import { expect, test } from 'vitest'
import { sameValue } from './same-value'

test('values are compared as a person would', () => {
  const pairs = [
    [null, ''],
    [1, '1'],
    [['a'], ['a']],
    [{ a: 1 }, { a: 2 }],
    [
      { token: 't', id: 'i' },
      { id: 'i', token: 't' },
    ],
    [0, ''],
    [1n, 1],
  ]
  expect(pairs.map(([one, other]) => sameValue(one, other))).toEqual([true, false, true, false, true, false, false])
})
