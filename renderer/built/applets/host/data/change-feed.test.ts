/*
 * Runs the feed of record changes over fake channels and a fake clock, and collects what a
 * subscriber is told: ids, `null` for everything, `shape` or `missed`. The tests cover how notices
 * are gathered into batches, which changes are marked as somebody else's, how subscribers share a
 * channel, and when everything is read again. Time moves only when a test advances it, so the
 * limits can be checked to the millisecond.
 */
import { changeMarks } from '@quendal/data/changes/listener'
import { createOpLedger } from '@quendal/data/entity/op-ledger'
import { fakeChannels } from '@quendal/data/live/testing/fake-channels'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createRecordChangeFeed, QUIET_REREAD_MS, type RecordChangeFeedOptions } from './change-feed'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const TOPIC = 'custom:table:orders'

/**
 * The quiet reread is off unless a test asks for it, so that its interval can't add reads or leave
 * a timer running.
 */
function feeding(options: RecordChangeFeedOptions = {}) {
  const manager = fakeChannels()
  const feed = createRecordChangeFeed({ manager, quietRereadMs: null, ...options })
  function follow() {
    const told: unknown[] = []
    const stop = feed.subscribeRecords(
      { table_id: 'orders', organization_id: 'org' },
      { records: (ids) => told.push(ids), shape: () => told.push('shape'), missed: () => told.push('missed') },
    )
    return { told, stop }
  }
  // By default a notice is an update of records; a test overrides only what matters to it.
  const send = (notice: object) => manager.send(TOPIC, 'records.changed', { kind: 'record', op: 'updated', ...notice })
  return { manager, follow, send }
}

test.for<[string, object[], unknown[]]>([
  ['ids in one batch', [{ record_ids: ['a', 'b'] }, { record_ids: ['b', 'c'] }], [['a', 'b', 'c']]],
  ['everything where none is named', [{ record_ids: ['a'] }, { record_ids: null }], [null]],
  ['a changed field as a new shape alone', [{ kind: 'field', record_ids: null }], ['shape']],
  ['a changed table as both', [{ kind: 'table', record_ids: null }], ['shape', null]],
])('notices are told as %s', async ([, notices, told]) => {
  const { follow, send } = feeding()
  const follower = follow()
  for (const notice of notices) send(notice)
  // One millisecond before the batch is due, only `shape` may have been told, because it doesn't
  // wait for the batch.
  await vi.advanceTimersByTimeAsync(149)
  expect(follower.told).toEqual(told.filter((one) => one === 'shape'))
  await vi.advanceTimersByTimeAsync(1)
  expect(follower.told).toEqual(told)
})

test('a burst of 10,000 notices costs one read for each 150 ms', async () => {
  const { follow, send } = feeding()
  const { told } = follow()
  for (let n = 0; n < 10_000; n++) {
    // The first notice comes at 30 ms, so its batch ends at 180 ms, just before number 5,000 is
    // sent. The other half falls into the second batch, which gives two reads of 5,000 ids.
    if (n % 1000 === 0) await vi.advanceTimersByTimeAsync(30)
    send({ record_ids: [`r${n}`], op: 'deleted' })
  }
  await vi.advanceTimersByTimeAsync(150)
  expect(told.map((ids) => (ids as string[]).length)).toEqual([5000, 5000])
})

test("what others changed is marked, but not what they archived, nor the page's own writes", async () => {
  const ledger = createOpLedger()
  const { follow, send } = feeding({ ledger })
  const { told } = follow()
  send({ record_ids: ['theirs'] })
  send({ record_ids: ['gone'], op: 'deleted' })
  // An `op_id` from the ledger makes this the page's own write, so it is neither read again nor
  // marked.
  send({ record_ids: ['own'], op_id: ledger.mint() })
  await vi.advanceTimersByTimeAsync(150)
  // The module that marks rows is loaded on first use, so the marks come later than the batch.
  await vi.dynamicImportSettled()
  expect(told).toEqual([['theirs', 'gone']])
  const marks = changeMarks().map(({ receipt }) => receipt)
  expect(marks).toContainEqual(
    expect.objectContaining({ record_id: 'theirs', scope: { kind: 'organization', id: 'org' } }),
  )
  expect(marks.filter(({ record_id }) => ['gone', 'own'].includes(record_id))).toEqual([])
})

// Stopping 49 of the 50 must leave the channel open; only the last one closes it.
test('fifty lists of a table share one channel, which closes with the last', () => {
  const { manager, follow } = feeding()
  const [first, ...others] = Array.from({ length: 50 }, follow)
  for (const { stop } of others) stop()
  expect(manager.log).toEqual([`open ${TOPIC}`])
  first?.stop()
  expect(manager.log).toEqual([`open ${TOPIC}`, `close ${TOPIC}`])
})

test('after a gap, and after a long silence, everything is read again', async () => {
  const { manager, follow, send } = feeding({ quietRereadMs: QUIET_REREAD_MS })
  const { told, stop } = follow()
  manager.reconnect()
  expect(told).toEqual(['missed', null])
  // The notice at 29 s starts the silence anew. At the 30 s check it is only 1 s old, so nothing
  // is read; at 60 s it is 31 s old, and the last advance brings the `null`.
  await vi.advanceTimersByTimeAsync(QUIET_REREAD_MS - 1000)
  send({ record_ids: ['a'] })
  await vi.advanceTimersByTimeAsync(QUIET_REREAD_MS - 1000)
  expect(told).toEqual(['missed', null, ['a']])
  await vi.advanceTimersByTimeAsync(QUIET_REREAD_MS)
  expect(told).toEqual(['missed', null, ['a'], null])
  stop()
  // A stopped follower must leave neither its batch timer nor its interval behind.
  expect(vi.getTimerCount()).toBe(0)
})
