/*
 * Checks through a scripted store when a read is served from a page bundle and when it goes to its
 * own door. The returned value tells the source: `door` is the read's own door, and `bundle 0` or
 * `bundle 1` is the first or second bundle that this store was asked for. The tests follow a
 * bundle through use, ageing, writes, failure, prefetching and news of a record.
 */
import { expect, test, vi } from 'vitest'
import type { DoorArguments } from '../doors'
import { announceRecordChanged } from '../signals'
import { stopClock } from '../testing/clock'
import { dataOf } from '../testing/results'
import { refused, type StoreScript, scriptedRecords } from '../testing/scripted-store'
import { primeRecordsRead } from './prefetched-bundles'

const TABLE = { table_id: 't' }
const OF_TABLE = { p_table_id: 't', p_organization_id: 'org' }

/**
 * The arguments must equal those that the client sends, because a part is found by the key made
 * from its door and arguments.
 */
const bundleOf = (data: string) => ({
  parts: [
    { door: 'views', args: OF_TABLE, data },
    { door: 'row_actions', args: OF_TABLE, data },
    { door: 'reverse_columns', args: OF_TABLE, error: { code: '42501' } },
  ],
})

/**
 * `script` is spread last, so a test can replace the bundle or any door.
 */
function page(script: StoreScript = {}, opensInOneCall = true) {
  const doors = { views: 'door', row_actions: 'door', reverse_columns: 'door', record_write: 'id' }
  return scriptedRecords(
    { table_page_bundle: (_, index) => bundleOf(`bundle ${index}`), ...doors, ...script },
    { opensInOneCall },
  )
}

test('a part is used once, and one that failed not at all', async () => {
  const { records } = page()
  // The three reads start together and share one bundle. The first takes the part for `views`, the
  // second finds it gone, and the third meets a part with an error.
  const reads = [records.views(TABLE), records.views(TABLE), records.reverseColumns(TABLE)]
  expect(await Promise.all(reads.map(dataOf<unknown>))).toEqual(['bundle 0', 'door', 'door'])
})

test('a part that has grown old is not used', async () => {
  stopClock()
  const { records } = page()
  await records.views(TABLE)
  // This step has to be at least `BUNDLE_LIFE_MS` long. The part for `row_actions` is still
  // unused, so only its age can lead to `bundle 1`.
  vi.advanceTimersByTime(10_000)
  expect(await dataOf(records.rowActions(TABLE))).toBe('bundle 1')
})

test('a write to the table, also by another client of the page, asks a new bundle', async () => {
  const { records } = page()
  await records.views(TABLE)
  await page().records.recordWrite({ table_id: 'other', data: {} })
  // The bundle is still held, but its `views` part is spent. Had the write to the other table
  // dropped it, this would be `bundle 1`.
  expect(await dataOf(records.views(TABLE))).toBe('door')
  await page().records.recordWrite({ ...TABLE, data: {} })
  expect(await dataOf(records.rowActions(TABLE))).toBe('bundle 1')
})

test('a bundle that was on its way during a write is not used', async () => {
  const slow = Promise.withResolvers()
  const { records } = page({ table_page_bundle: () => slow.promise })
  // Not awaited, so that the write falls between the request and its response.
  const read = records.views(TABLE)
  await page().records.recordWrite({ ...TABLE, data: {} })
  slow.resolve(bundleOf('stale'))
  expect(await dataOf(read)).toBe('door')
})

test.for<[StoreScript[string]]>([[refused('57014')], [{ parts: 'none' }], [() => Promise.reject(new Error('broken'))]])(
  'a bundle that fails (%#) is silent',
  async ([table_page_bundle]) => {
    const { records, reports } = page({ table_page_bundle })
    expect({ views: await dataOf(records.views(TABLE)), reports }).toEqual({ views: 'door', reports: [] })
  },
)

test('a source that does not open in one call is asked for no bundle', async () => {
  const { records, doors } = page({}, false)
  await records.views(TABLE)
  expect(doors()).toEqual(['views'])
})

test('a prefetched bundle is taken once, in its own organization', async () => {
  primeRecordsRead({ organizationId: 'org', tableId: 't', answer: Promise.resolve({ data: bundleOf('prefetched') }) })
  expect(await dataOf(page().records.inOrganization('other').views(TABLE))).toBe('door')
  const { records, sent } = page()
  expect({ views: await dataOf(records.views(TABLE)), sent }).toEqual({ views: 'prefetched', sent: [] })
  // The prefetched bundle is spent, so this new client asks for its own, counted from 0.
  expect(await dataOf(page().records.views(TABLE))).toBe('bundle 0')
})

test('after news of a record its bundle is not used', async () => {
  const record_page_bundle = (args: DoorArguments, version: number) => ({
    parts: [
      { door: 'read_record', args, data: {} },
      { door: 'record_history', args, data: [{ version }] },
    ],
  })
  const { records } = page({ record_page_bundle })
  await records.recordRead({ record_id: 'r' })
  announceRecordChanged('r')
  // The history of version 0 was still unused, so version 1 shows that the first bundle was
  // dropped.
  expect(await dataOf(records.revisions({ record_id: 'r' }))).toMatchObject([{ version: 1 }])
})
