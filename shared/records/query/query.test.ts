/*
 * Checks that pruning removes conditions on unknown fields from a filter tree, and that where
 * clauses turn into stable cache keys.
 */
import { expect, test } from 'vitest'
import { pruneUnknownFields } from './filter-tree'
import { whereKeyOf } from './where-key'

const node = (op: string, ...args: unknown[]) => ({ op, args })
const on = (field: string) => node('eq', { field }, { const: 1 })
const known = new Set(['a', 'b'])

// A group goes when pruning leaves no node in it: the second row keeps only `true`, so null
// results. The empty `or` in the third lost nothing and stays.
test.each([
  [node('and', on('a'), on('x')), node('and', on('a')), ['x']],
  [node('or', on('x'), node('not', on('y')), true), null, ['x', 'y']],
  [
    node('and', node('eq', { field: 'a' }, { field: 'x' }), node('or'), on('b')),
    node('and', node('or'), on('b')),
    ['x'],
  ],
])('conditions on unknown fields are dropped (%#)', (filter, pruned, dropped) => {
  expect(pruneUnknownFields(filter, known)).toEqual({ filter: pruned, dropped })
})

test('a filter of known fields stays the very same', () => {
  // Identity matters here: a tree that loses nothing is returned itself, not as a copy.
  const filter = node('and', on('a'), node('not', on('b')))
  expect(pruneUnknownFields(filter, known).filter).toBe(filter)
})

// Absent `from`, `to` and `n` are written as null, while absent comparisons are undefined, which
// JSON leaves out.
test.each([
  [undefined, '{}'],
  [on('a'), '{"op":"eq","args":[{"field":"a"},{"const":1}]}'],
  [{ b: undefined, a: 'x', op: ['p', 'q'] }, '{"a":"x","b":null,"op":["p","q"]}'],
  [{ due: { relative: 'today' } }, '{"due":{"relative":"today","n":null}}'],
  [{ n: { lte: 9, gt: 0 } }, '{"n":{"from":null,"to":null,"gt":0,"lte":9}}'],
  [{ due: { tz: 'UTC', n: 2, relative: 'last_days' } }, '{"due":{"relative":"last_days","n":2}}'],
])('the key of %j is %s', (where, key) => expect(whereKeyOf(where)).toBe(key))
