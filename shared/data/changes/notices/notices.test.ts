/*
 * Sends notices through noticeArrived with the change listener loaded, then checks the outcome,
 * the ids the views read and the records left marked. The clock is faked for each test and moved
 * by hand, because the hold for tool calls, the window for mirrored notices and the wait before
 * the fallback all run on it. Notices get fresh ids, so one counts as a repeat only where a test
 * arranges it.
 */
import { createHash } from 'node:crypto'
import { heardConsole } from '@quendal/kit/testing/console'
import { afterEach, beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { createOpLedger, sharedOpLedger } from '../../entity/op-ledger'
import { ensureTabId } from '../../page/tab-id'
import { changeMarks, editEnded, heldChanges, receiveReceipt, setChangeFallback } from '../listener'
import { receiptWith, resetNews, taskView } from '../testing/news'
import {
  type ChangeNotice,
  noticeArrived,
  receiptOfNotice,
  rereadAfterGap,
  rereadWholeType,
  startChangeNotices,
} from '.'
import { noticeState } from './state'

beforeAll(async () => void (await startChangeNotices()))
beforeEach(() => void vi.useFakeTimers())
afterEach(resetNews)

const newIds = (count: number) => Array.from({ length: count }, () => crypto.randomUUID() as string)
/**
 * A field passed as undefined still overrides its default, which is how tests take away the id or
 * the organization.
 */
const noticeWith = (fields: ChangeNotice = {}): ChangeNotice => ({
  id: crypto.randomUUID(),
  entity_type: 'task',
  organization_id: 'northwind',
  ids: newIds(1),
  ...fields,
})
const markedIds = () => changeMarks().map(({ receipt }) => receipt.record_id)

/**
 * Waits for each notice before sending the next, so the order of reads and of cancelled repeats is
 * fixed.
 */
async function outcomesOf(notices: readonly ChangeNotice[]) {
  const outcomes = []
  for (const notice of notices) outcomes.push(await noticeArrived(notice))
  return outcomes
}

// The op id `run:` leaves an empty run id, so no run_id is expected; an unknown word such as
// `moved` passes through as the operation; an empty organization gives a person's scope.
test.each([
  [
    { id: 'n', at: 5, op: 'archived', op_id: 'run:7' },
    { operation: 'deleted', write_id: 'notice:n:a', run_id: '7' },
  ],
  [
    { at: 5, op: 'restored', op_id: 'run:' },
    { operation: 'created', write_id: 'notice:5:a', detail: { change: 'restored' } },
  ],
  [
    { op: 'moved', organization_id: '', user_id: 'ada' },
    { operation: 'moved', scope: { kind: 'person', id: 'ada' } },
  ],
  [{}, {}],
])('the receipt of %j', (fields, differences) => {
  // toStrictEqual tells a key holding undefined from a missing one, so run_id and detail must be
  // left out altogether when they do not apply.
  expect(receiptOfNotice({ entity_type: 'task', organization_id: 'northwind', ...fields }, 'a')).toStrictEqual({
    ...receiptWith({
      record_id: 'a',
      write_id: 'notice::a',
      label: '',
      actor: {},
      content: 'record',
      truncated: false,
    }),
    ...differences,
  })
})

/**
 * Handed over through the options. noticeArrived asks this ledger and the shared one, so ids
 * minted by either count as own.
 */
const ledger = createOpLedger()

test.each([
  ['this tab', () => `tab:${ensureTabId()}`, 'own'],
  ["the page's ledger", () => sharedOpLedger.mint(), 'own'],
  ["a port's own ledger", () => ledger.mint(), 'own'],
  ['another tab', () => 'tab:other', 'elsewhere'],
  ["another page's ledger", () => crypto.randomUUID(), 'elsewhere'],
  ['a run', () => 'run:7', 'elsewhere'],
  ['nobody', () => undefined, 'elsewhere'],
])('a write of %s is read again, and marked unless it is own', async (_who, opId, whose) => {
  const { read } = taskView()
  const notice = noticeWith({ op_id: opId() })
  expect(await noticeArrived(notice, { ledger })).toBe(whose)
  expect(read).toEqual(notice.ids)
  expect(markedIds()).toEqual(whose === 'own' ? [] : notice.ids)
})

// The hold is 400 ms. A receipt at 399 ms is noted before the last tick ends the hold, so the call
// is own; at 400 ms the hold has already ended without it.
test.each([
  [399, 'own'],
  [400, 'elsewhere'],
])("the notice of a tool call that comes %i ms before the call's receipt", async (ms, whose) => {
  // The call is learned only from a re-read that succeeded, so a view has to be there to read.
  taskView()
  const conversation_id = crypto.randomUUID()
  // Builds the id apart from callOpId, which pins the format: 32 hex digits are the first 16 bytes
  // of the SHA-256 digest.
  const op_id = `call:${createHash('sha256').update(`${conversation_id}:c1`).digest('hex').slice(0, 32)}`
  const outcome = noticeArrived(noticeWith({ op_id }))
  await vi.advanceTimersByTimeAsync(ms)
  await receiveReceipt(receiptWith({ conversation_id, actor: { call_id: 'c1' } }))
  // The digest is worked out off the clock, which must stand still meanwhile.
  while (!noticeState().calls.has(op_id)) await vi.advanceTimersByTimeAsync(0)
  await vi.advanceTimersByTimeAsync(1)
  expect(await outcome).toBe(whose)
})

test('what names no type, scope or ids is ignored; what names no record does nothing', async () => {
  const { read } = taskView()
  // An empty list is still an array, so that notice is handled and judged, but its loops have no
  // record to read.
  const lacking = [{ entity_type: '' }, { organization_id: undefined }, { ids: undefined }, { ids: [] }]
  expect(await outcomesOf(lacking.map(noticeWith))).toEqual(['ignored', 'ignored', 'ignored', 'elsewhere'])
  expect(read).toEqual([])
})

test('a repeat is known by its id, else by its time, also while the first is being handled', async () => {
  const [named, timed] = [noticeWith(), noticeWith({ id: undefined, at: 'noon' })]
  // All four calls start before any is awaited. This holds only while noticeArrived notes the
  // notice ahead of its first wait.
  expect(await Promise.all([named, named, timed, timed].map((notice) => noticeArrived(notice)))).toEqual([
    'elsewhere',
    'duplicate',
    'elsewhere',
    'duplicate',
  ])
})

test('notices with neither id nor time all count, also for the same record', async () => {
  const { read } = taskView()
  // The third notice tells the same change as the first, but both came on the organization's
  // channel, and only the opposite channel can cancel.
  const unnamed = ['a', 'b', 'a'].map((id) => noticeWith({ id: undefined, ids: [id] }))
  await outcomesOf(unnamed)
  expect(read).toEqual(['a', 'b', 'a'])
})

test('a change told to the organization cancels one told to the person within 5 s', async () => {
  const ids = newIds(2)
  const toOrganization = () => noticeWith({ ids })
  // The reversed ids must not matter, since the key of a change sorts them.
  const toPerson = () => noticeWith({ ids: ids.toReversed(), organization_id: undefined, user_id: 'ada' })
  // The two organization notices leave two times behind. The first two personal ones use up one
  // each, and the third finds none, so it counts and leaves its own time.
  const told = [toOrganization(), toOrganization(), toPerson(), toPerson(), toPerson()]
  expect(await outcomesOf(told)).toEqual(['elsewhere', 'elsewhere', 'duplicate', 'duplicate', 'elsewhere'])
  // That leftover time is now exactly 5000 ms old, and the window is strictly shorter, so it
  // cancels nothing.
  vi.advanceTimersByTime(5000)
  expect(await noticeArrived(toOrganization())).toBe('elsewhere')
})

// Ten ids are still read one by one. With eleven, a view that has rereadAll reads once, while the
// other goes through the receipts; the marks are the same either way.
test.each([10, 11])('a notice of %i records', async (count) => {
  const ids = newIds(count)
  const [whole, byRecord] = [taskView(), taskView({ rereadAll: undefined })]
  await noticeArrived(noticeWith({ ids }))
  expect({ whole: whole.read, byRecord: byRecord.read, marked: markedIds() }).toEqual({
    whole: count > 10 ? ['all'] : ids,
    byRecord: ids,
    marked: ids,
  })
})

test.each([
  ['elsewhere', true],
  ['elsewhere', false],
  ['own', true],
  ['own', false],
])('a view that a bulk change (%s) skipped catches up when its last edit ends (whole: %s)', async (whose, whole) => {
  // Eleven ids take the notice over the limit of ten, so the bulk path is the one that meets the
  // two edits.
  const [first = '', second = '', ...others] = newIds(11)
  const { read, edited } = taskView(whole ? {} : { rereadAll: undefined })
  edited.add(first).add(second)
  const op_id = whose === 'own' ? sharedOpLedger.mint() : undefined
  await noticeArrived(noticeWith({ ids: [first, second, ...others], op_id }))
  // It takes the place of the held receipt, but not of what was skipped.
  await noticeArrived(noticeWith({ ids: [second] }))
  expect(read).toEqual([])

  // The second record is still being edited, so only the first one's own receipt can be read and
  // the skipped bulk read goes on waiting.
  edited.delete(first)
  await editEnded()
  expect(read.splice(0)).toEqual([first])
  edited.clear()
  expect(await editEnded()).toBe(1)
  // For a view without rereadAll the order is left open, and further reads are allowed.
  expect(read).toEqual(whole ? ['all'] : expect.arrayContaining([second, ...others]))
  expect(heldChanges()).toEqual([])
})

test('with no view, one receipt goes to the fallback: that of the record in the address', async () => {
  heardConsole()
  const told: string[] = []
  // push returns the new length, so the fallback answers true each time.
  setChangeFallback(({ record_id }) => told.push(record_id) > 0)
  const [ids, more] = [newIds(3), newIds(12)]
  // pagePath gives an empty path unless a document exists, so the address alone would not be
  // enough.
  vi.stubGlobal('document', {})
  vi.stubGlobal('location', { pathname: `/tasks/${ids[1]}` })
  onTestFinished(() => void vi.unstubAllGlobals())
  // Not awaited, because the listener naps before it falls back and the clock moves only below.
  // The third notice is own and never reaches the listener's receiveReceipt, hence two records
  // told, not three.
  for (const fields of [{ ids }, { ids: more }, { op_id: sharedOpLedger.mint() }])
    void noticeArrived(noticeWith(fields))
  await vi.advanceTimersByTimeAsync(500)
  expect(told).toEqual([ids[1], more[0]])
})

test('whole re-reads go on past a view that fails or cannot', async () => {
  const heard = heardConsole()
  taskView({ rereadAll: () => Promise.reject(new Error('down')) })
  taskView({ rereadAll: undefined })
  const [tasks, notes] = [taskView(), taskView({ recordType: 'note' })]
  // Without ids there are no receipts, so the view lacking rereadAll can only warn. The re-read
  // after a gap passes over that view silently, which is why one warning is expected.
  await rereadWholeType('task')
  await rereadAfterGap()
  expect({ tasks: tasks.read, notes: notes.read }).toEqual({ tasks: ['all', 'all'], notes: ['all'] })
  expect(heard).toMatchObject({
    error: ['data: a whole re-read of task failed', 'data: a re-read of task after a gap in live updates failed'],
    warn: [expect.stringMatching(/^data: task changed in bulk/)],
  })
})
