/*
 * Tests the record reads against a scripted store, whose doors answer with fixed values or with
 * functions of the arguments and the call's index. Each test scripts the doors its case needs,
 * then checks the result, the arguments that reached a door (`argsOf`) or the errors that were
 * reported (`reports`). Much of it concerns totals with locked rows and what is asked again after
 * a refusal.
 */
import { consoleLines } from '@quendal/data/testing/console'
import { describe, expect, onTestFinished, test, vi } from 'vitest'
import { stopClock } from '../../testing/clock'
import { dataOf, errorOf } from '../../testing/results'
import { refused, scriptedRecords } from '../../testing/scripted-store'
import type { PageInput } from './page'

const table_id = 't'

/** `r` is a readable row, `l` a locked one. */
const rowsLike = (kinds: string) => [...kinds].map((kind, at) => ({ id: `${at}`, locked: kind === 'l' }))

// The limit below is 3, so only 'rrr' fills its page and leaves open whether more rows follow.
test.for([
  ['rrr', 0, null],
  ['rr', 6, 8],
  ['rl', 0, 1],
  ['rl', 6, null],
] as const)('a list of %s at %i has the total %s', async ([kinds, offset, total]) => {
  const { records } = scriptedRecords({ read_records_matching: rowsLike(kinds) })
  expect((await dataOf(records.list({ table_id, limit: 3, offset }))).total).toBe(total)
})

test.for(['list', 'listPage', 'listKeyset'] as const)(
  '%s does not take an unreadable answer for no rows',
  async (method) => {
    // The empty object is neither a list nor an object with `rows`. The search keeps `listPage`
    // from asking for a count, which has no scripted answer here.
    const { records } = scriptedRecords({ read_records_matching: {}, read_records_page: {}, read_records_keyset: {} })
    expect((await errorOf(records[method]({ table_id, search: 'x' }))).code).toBe('not_supported')
  },
)

describe('listPage', () => {
  const counted = (count: unknown) => [{ measures: { count } }]

  // Each page holds one readable and one locked row. The first two cases take their total from the
  // count of 7; in the other four no count may be asked for, and the 0 would show up as the total
  // if it were.
  test.for<[Partial<PageInput>, object, number, object]>([
    [{ search: ' ' }, { total: 10 }, 7, { total: 7, locked: 3 }],
    [{}, { total: 5 }, 7, { total: 7, locked: 1 }],
    [{ sort: [{ field: 'a' }] }, { total: 10, locked: 4 }, 0, { total: 10, locked: 4 }],
    [{ search: 'x' }, { total: 10, locked: 4 }, 0, { total: 9, locked: 1 }],
    [{ count: 'estimated' }, { total: 10, total_estimated: true }, 0, { total: 10, total_estimated: true }],
    [{ count: 'estimated' }, { total: 10 }, 0, { total: 9 }],
  ])('%j answered %j', async ([input, stored, count, expected]) => {
    const { records } = scriptedRecords({
      read_records_page: { rows: rowsLike('rl'), ...stored },
      record_aggregate: counted(count),
    })
    const { total, locked, total_estimated } = await dataOf(records.listPage({ table_id, ...input }))
    expect({ total, locked, total_estimated }).toEqual(expected)
  })

  // The store did answer, and it is `readableCount` that turns the number down, so `reports` stays
  // empty.
  test('a count below zero is refused without a report', async () => {
    const { records, reports } = scriptedRecords({ read_records_page: { rows: [] }, record_aggregate: counted(-1) })
    expect({ code: (await errorOf(records.listPage({ table_id }))).code, reports }).toEqual({
      code: 'internal',
      reports: [],
    })
  })

  test('a store without estimates is asked for one only once', async () => {
    // The missing option is remembered on `globalThis` and would keep later tests from asking for
    // an estimate.
    onTestFinished(() => void Reflect.deleteProperty(globalThis, Symbol.for('quendal.records.count-option')))
    consoleLines('debug')
    const { records, argsOf, reports } = scriptedRecords({
      read_records_page: ({ p_count }) => (p_count ? refused('PGRST202') : { rows: [] }),
      record_aggregate: counted(7),
    })
    const total = async () => (await dataOf(records.listPage({ table_id, count: 'estimated' }))).total
    expect([await total(), await total()]).toEqual([7, 7])
    expect(reports).toEqual([])
    // The first call asks twice, for an estimate and then without one; the second goes straight to
    // the exact read.
    expect(argsOf('read_records_page').map(({ p_count }) => p_count)).toEqual(['estimated', undefined, undefined])
  })

  test('dropping a condition on a field that is gone keeps the conditions on fields of other record types', async () => {
    const condition = (field: string) => ({ op: 'empty', args: [{ field }] })
    const { records } = scriptedRecords({
      // Only the first read, at index 0, is refused; the one with the pruned filter gets its page.
      read_records_page: (_, index) =>
        index ? { rows: [] } : refused('22023', { details: '{"unknown_field":"gone"}' }),
      applicable_fields: [{ id: 'vat', data: { applies_to_types: ['company'] } }],
    })
    // 'vat' applies to companies only, so a field list for another record type would lack it and
    // its condition would be dropped along with 'gone'.
    const filter = { op: 'and', args: [condition('vat'), condition('gone')] }
    expect((await dataOf(records.listPage({ table_id, filter }))).filter_ignored).toEqual(['gone'])
  })

  test('in a page, computed values are refreshed once for several reads, until none is left to refresh', async () => {
    stopClock()
    vi.stubGlobal('window', {})
    onTestFinished(() => void vi.unstubAllGlobals())
    const { records, argsOf } = scriptedRecords({
      read_records_page: { rows: [] },
      // Answers 1, then 0, then -1. After the 1 another round follows, and the 0 ends the rounds,
      // which makes two calls for both searches together.
      computed_refresh: (_, index) => 1 - index,
    })
    for (const search of ['a', 'b']) await records.listPage({ table_id, search })
    await vi.runAllTimersAsync()
    expect(argsOf('computed_refresh')).toEqual(Array(2).fill({ p_table_id: table_id, p_max_rows: 200 }))

    // With the clock set back an hour, a new read must still bring a refresh. Its answer of -1
    // ends the rounds as well, so the count stops at 3.
    vi.setSystemTime(Date.now() - 3_600_000)
    await records.listPage({ table_id })
    await vi.runAllTimersAsync()
    expect(argsOf('computed_refresh')).toHaveLength(3)
  })
})

test('a cursor comes back as the store gave it, and one with any letter changed is refused', async () => {
  // The letters outside ASCII show that the cursor survives the way through UTF-8 bytes and back.
  const { records, argsOf, reports } = scriptedRecords({ read_records_keyset: { rows: [], cursor: { keys: 'é€' } } })
  const after = (await dataOf(records.listKeyset({ table_id }))).cursor ?? ''
  // One copy for each character, the dot and the checksum included. An 'a' becomes 'b', so that
  // every copy really differs.
  const damaged = [...after].map(
    (letter, at) => after.slice(0, at) + (letter === 'a' ? 'b' : 'a') + after.slice(at + 1),
  )
  for (const cursor of [after, ...damaged]) await records.listKeyset({ table_id, after: cursor })
  await records.listKeyset({ table_id, after: 'damaged', ids: ['r'] })
  // Three reads reach the store: the first page, the intact cursor, and the one with `ids`, whose
  // cursor is ignored. The damaged ones are refused before that, with one report each.
  expect(argsOf('read_records_keyset').map(({ p_after }) => p_after)).toEqual([null, { keys: 'é€' }, null])
  expect(reports).toHaveLength(damaged.length)
})

test('a record is read although its version and computed values are not', async () => {
  // A refused `computed_provenance` leaves an empty list with its error beside it, and `_hidden`
  // moves out of the document.
  const { records } = scriptedRecords({
    read_record: { a: 1, _hidden: { b: {} } },
    computed_provenance: refused('42501'),
  })
  expect(await dataOf(records.recordRead({ record_id: 'r', withVersion: true, withComputed: true }))).toEqual({
    record_id: 'r',
    document: { a: 1 },
    hidden: { b: {} },
    version: null,
    computed: [],
    computedUnavailable: expect.objectContaining({ code: 'door' }),
  })
})

describe('query', () => {
  const plan = { table_id, relations: [{ record_id: 'x' }], promoted: [{ field_key: 'k', equals: 1 }] }

  test('it starts at the offset, and its total is all candidates less those found gone', async () => {
    const { records } = scriptedRecords({
      relation_targets: [...'abcdez'],
      promoted_read: [...'edcba'].map((id) => ({ promoted_read: id })),
      read_record: ({ p_record_id }) => (p_record_id === 'c' ? refused('02000') : {}),
    })
    // The lists share a, b, c, d and e, in the order of the first; z drops out. Offset 1 and limit
    // 3 pick b, c and d, of which c is gone, so the total is 5 - 1 = 4.
    expect(await dataOf(records.query({ ...plan, offset: 1, limit: 3 }))).toMatchObject({
      rows: [{ id: 'b' }, { id: 'd' }],
      total: 4,
    })
  })

  test('without a common id no record is read; any other refusal of one fails it', async () => {
    const { records } = scriptedRecords({
      relation_targets: ['a'],
      promoted_read: ['b'],
      read_record: refused('42501'),
    })
    // 'a' and 'b' have nothing in common, so the refusing `read_record` is not reached. Without
    // `promoted`, 'a' remains a candidate and its refusal comes through.
    expect(await dataOf(records.query(plan))).toEqual({ rows: [], total: 0 })
    expect((await errorOf(records.query({ ...plan, promoted: [] }))).code).toBe('door')
  })
})
