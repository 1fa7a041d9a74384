/*
 * Checks reading a record as a kind over a port held in memory, and the gathering of relation
 * words over a reader that notes its calls. portOver builds a port in which one table, t, holds
 * the given records, and a test replaces single members of it to make one read fail. The cases
 * then look at what the caller gets: a full value, a value with a withheld list, or a records
 * error.
 */
import { failure, mapStoreError, success } from '@quendal/data/results'
import type { RecordValues, TableField } from '@quendal/data/types'
import { describe, expect, test, vi } from 'vitest'
import { stopClock } from '../testing/clock'
import { dataOf, errorOf } from '../testing/results'
import { batchedRelationWords, type KindReaderPort, type RelationWordsReader, readRecordAsKind } from '.'

const PARTS: TableField = { id: 'p', key: 'parts', child_kind: 'part', target_table_id: 't', kind_many: true }
/**
 * The code passes through mapStoreError as a store error would, so the reader sees a mapped
 * sqlstate. 02000 stands for a record that is not there and 42501 for a refusal.
 */
const refusing = (code: string) => async () => failure(mapStoreError({ code, message: 'refused' }, 'w'))

/** Over the records of the one table "t", whose own document is among them. */
function portOver(
  documents: Record<string, RecordValues>,
  more: Partial<KindReaderPort> = {},
  fields = [PARTS],
): KindReaderPort {
  // The given documents are spread last, so a test can replace the table's own document by naming
  // t, as the case of an agent's output does.
  const all: Record<string, RecordValues> = { t: { row_kind: 'thing' }, ...documents }
  const rowOf = (id: string) => ({ id, document: all[id] ?? {}, hidden: {} })
  return {
    recordTable: async () => success('t'),
    tableKindFacts: async () => success({ id: 't', fields }),
    readDocument: async (id) => success(rowOf(id)),
    // Unknown ids are left out here, while readDocument answers them with an empty document. That
    // gap is how the id "gone" ends up withheld.
    readMany: async (_table, ids) => success(ids.filter((id) => id in all).map(rowOf)),
    // Filing rejects by default, so the case of an agent's output also shows that a failed filing
    // leaves the refusal as it is.
    fileSystemError: () => Promise.reject(new Error('not filed')),
    ...more,
  }
}

test.for([
  [16, true],
  [17, false],
] as const)('a tree of %i levels is read: %s', async ([levels, ok]) => {
  // Record 0 holds 1, 1 holds 2 and so on. With 16 levels the last record is 16, which holds
  // nothing; one level more makes the whole read fail.
  const chain = Array.from({ length: levels + 1 }, (_, at) => [`${at}`, at < levels ? { parts: [`${at + 1}`] } : {}])
  expect((await readRecordAsKind(portOver(Object.fromEntries(chain)), '0')).ok).toBe(ok)
})

test('what cannot be opened is listed as withheld, and the rest is read', async () => {
  const documents = { r: { parts: ['gone', 'a'] }, a: {} }
  expect(await dataOf(readRecordAsKind(portOver(documents), 'r'))).toMatchObject({
    value: { __kind: 'thing', parts: [{ __kind: 'part' }] },
    withheld: [{ record_id: 'gone', field_key: 'parts' }],
  })
  // When the read of the parts is refused as a whole, the entry names the parent r, not the single
  // parts.
  const closed = await dataOf(readRecordAsKind(portOver(documents, { readMany: refusing('42501') }), 'r'))
  expect(closed.withheld).toMatchObject([{ record_id: 'r', reason: 'refused' }])
  // A table document that may not be opened costs the read its recorded kind, thing, but not the
  // record.
  const kindless = await dataOf(readRecordAsKind(portOver(documents, { readTableDocument: refusing('42501') }), 'r'))
  expect(kindless.kind).toBe('table:t')
})

test.for<[string, KindReaderPort, object]>([
  [
    'a record that is gone',
    portOver({}, { readDocument: refusing('02000') }),
    { code: 'not_found', detail: { archived: true, record_id: 'r' } },
  ],
  ["an agent's output without a kind", portOver({ t: { kept_for: 'agent_output' } }), { code: 'not_supported' }],
  [
    'parts of no table',
    portOver({ r: { parts: 'a' } }, {}, [{ ...PARTS, target_table_id: null }]),
    { code: 'invalid_argument' },
  ],
  [
    'JSON that is none',
    portOver({ r: { x: '{' } }, {}, [{ id: 'x', key: 'x', holds_json: true }]),
    { code: 'invalid_argument' },
  ],
])('%s is refused', async ([, port, expected]) => {
  expect(await errorOf(readRecordAsKind(port, 'r'))).toMatchObject(expected)
})

test("a binding's problem is told with the table's own value", async () => {
  const tableKindFacts = async () =>
    success({ id: 't', fields: [], kind_binding: { kind: 'k', fields: {}, problem: 'Broken.' } })
  expect(await dataOf(readRecordAsKind(portOver({ t: {} }, { tableKindFacts }), 'r'))).toMatchObject({
    kind: 'table:t',
    problem: 'Broken.',
  })
})

describe('gathered relation words', () => {
  test('calls for one field cause one read, and each gets its own share', async () => {
    stopClock()
    const read = vi.fn<RelationWordsReader>(async () => ({ ...success({ a: 'A', b: 'B', c: 'C' }), archived: ['c'] }))
    const words = batchedRelationWords(read)
    const ask = (field_id: string, ids: string) => words({ field_id, record_ids: [...ids] })
    // The asks ab and bcx share the field f, so one read gets a, b, c and x. The reader knows
    // nothing of x, which is therefore absent from the second share.
    const asks = [ask('f', 'ab'), ask('f', 'bcx'), ask('g', 'a')]
    await vi.advanceTimersByTimeAsync(20)
    // The first wait is over by now, so this ask opens a second read of f although a was read
    // before: answers are not kept.
    asks.push(ask('f', 'a'))
    await vi.advanceTimersByTimeAsync(20)
    expect(read.mock.calls.map(([{ field_id, record_ids }]) => field_id + record_ids.join(''))).toEqual([
      'fabcx',
      'ga',
      'fa',
    ])
    expect((await Promise.all(asks)).slice(0, 2)).toEqual([
      { ok: true, data: { a: 'A', b: 'B' }, archived: [] },
      { ok: true, data: { b: 'B', c: 'C' }, archived: ['c'] },
    ])
  })

  test('when that read throws, each call fails with a records error', async () => {
    const thrown = new Error('broken')
    const words = batchedRelationWords(() => Promise.reject(thrown), 0)
    expect(await errorOf(words({ field_id: 'f', record_ids: ['a'] }))).toMatchObject({
      code: 'internal',
      detail: thrown,
    })
  })
})
