import { expect, test } from 'vitest'
import { treeRows } from './tree-rows'

/** "b<a" lies in a. */
const drawn = (text: string) => {
  const rows = text.split(' ').map((entry) => ({ id: entry.charAt(0), parent: entry.charAt(2) || null }))
  const tree = treeRows(
    rows,
    ({ id }) => id,
    ({ parent }) => parent,
  )
  return tree.rows.map(({ id }) => `${'.'.repeat(tree.depthById.get(id) ?? 0)}${id}`).join(' ')
}

test.for([
  ['a b c<a d<c e<a', 'a .c ..d .e b'],
  ['c<a a b<c', 'a .c ..b'],
  ['a<x b<a', 'a .b'],
  ['a b<b', 'a b'],
  ['a b<c c<b d<c', 'a b .c ..d'],
  ['a a b<a', 'a .b a'],
] as const)('%s stand as %s', ([rows, tree]) => expect(drawn(rows)).toBe(tree))

test('a chain of a hundred thousand rows is no deeper than the engine bears', () => {
  const rows = Array.from({ length: 100_000 }, (_, at) => at)
  const { depthById } = treeRows(rows, String, (at) => (at > 0 ? String(at - 1) : null))
  expect(depthById.get('99999')).toBe(99_999)
})
