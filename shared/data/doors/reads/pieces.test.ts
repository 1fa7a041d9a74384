/*
 * Tests how a read over long id lists is split, limited and put back in order. The splitting is
 * checked through `listAll` and `page`, by the queries that a scripted database records, and
 * directly where a filter throws. Sorting and limited work are tested on their own, without a
 * database.
 */
import { expect, test } from 'vitest'
import type { Where } from '../../rest/client'
import { scriptedDb, tableWith } from '../../testing/scripted-db'
import { listAll, page } from '../table'
import { sortLikeTheDatabase } from './database-order'
import { splitLongIn } from './long-lists'
import { mapLimit } from './map-limit'

const ids = (length: number) => Array.from({ length }, (_, id) => id)

// The expected value has one inner list for each request, in sending order, with the length of
// each `in` list in it. In the second row, 250 values hold 230 different ones, which gives 100,
// 100 and 30. Two long lists multiply: 2 pieces by 2 pieces make 4 requests, and the short list is
// repeated whole in each.
test.for<[string, Where, number[][]]>([
  ['100 different values', (rows) => rows.in('a', [...ids(100), 0]), [[100]]],
  ['230 different values', (rows) => rows.in('a', [...ids(20), ...ids(230)]), [[100], [100], [30]]],
  [
    'two long lists around a short one',
    (rows) => rows.in('a', ids(101)).eq('b', 1).in('c', ids(2)).in('d', ids(150)),
    [
      [100, 2, 100],
      [100, 2, 50],
      [1, 2, 100],
      [1, 2, 50],
    ],
  ],
])('a filter over %s', async ([, where, lengths]) => {
  const { db, sent } = scriptedDb()
  await listAll(db, tableWith(), where)
  const listLengths = (query: string) =>
    [...query.matchAll(/in\.\((.*?)\)/g)].map(([, list]) => list?.split(',').length)
  expect(sent.map(({ query }) => listLengths(query))).toEqual(lengths)
})

test('a filter that throws at the probe is left as it is', () => {
  // The filter throws before it touches the request, so there are no lists to split.
  expect(splitLongIn(() => JSON.parse('throws'))).toBeNull()
})

test('a read is refused when its pieces cannot give all rows', async () => {
  // Each request brings one row with its own index as id, so the three pieces of 201 ids give
  // three different rows. That is one more than the limit of 2 below.
  const { db } = scriptedDb((_, index) => [{ id: index }])
  const where: Where = (rows) => rows.in('id', ids(201))
  expect(await page(db, tableWith(), { from: 0, to: 999, anyOf: [] })).toEqual({ rows: [], total: 0 })
  expect((await page(db, tableWith(), { from: 0, to: 999, where })).total).toBeNull()
  await expect(page(db, tableWith(), { from: 990, to: 1000, where })).rejects.toThrow(
    'page app.notes: a window reaching row 1001 over a split id list: each piece answers at most 1000 rows',
  )
  await expect(listAll(db, tableWith(), where, { maxRows: 2 })).rejects.toThrow('exceeded the 2-row safety limit')
})

// Null counts as the greatest value unless `nullsFirst` says otherwise. The two `apple` rows tie,
// so their ids decide. The key follows the general direction, which is why b and d swap places in
// the second case but not in the fourth.
test.for([
  ['name', true, 'b d a c'],
  ['name', false, 'c a d b'],
  [{ column: 'name', nullsFirst: true }, true, 'c b d a'],
  [{ column: 'name', ascending: false, nullsFirst: false }, true, 'a b d c'],
] as const)('rows ordered by %j, ascending %s', ([orderBy, ascending, order]) => {
  const rows = Object.entries({ d: 'apple', a: 'Zebra', c: null, b: 'apple' }).map(([id, name]) => ({ id, name }))
  const sorted = sortLikeTheDatabase(rows, orderBy, ['id'], ascending)
  expect(sorted.map(({ id }) => id).join(' ')).toBe(order)
})

test('limited work keeps its limit and its order, and starts nothing after a failure', async () => {
  const gates = ids(6).map(() => Promise.withResolvers<number>())
  const started: number[] = []
  const work = (gate: PromiseWithResolvers<number>) => {
    started.push(gates.indexOf(gate))
    return gate.promise
  }
  const firstThree = mapLimit(gates.slice(0, 3), 2, work)
  expect(started).toEqual([0, 1])
  // Finished in reverse, yet the results must come back in the order of the items.
  for (const index of [2, 1, 0]) gates[index]?.resolve(index)
  expect(await firstThree).toEqual([0, 1, 2])

  // Gates 3 and 4 start at once and gate 5 waits. The failure of gate 3 empties the waiting list.
  const rest = mapLimit(gates.slice(3), 2, work)
  gates[3]?.reject(new Error('no'))
  await expect(rest).rejects.toThrow('no')
  // Frees the other lane, which would now start gate 5 if it were still waiting.
  gates[4]?.resolve(4)
  await gates[4]?.promise
  expect(started).toEqual([0, 1, 2, 3, 4])
})
