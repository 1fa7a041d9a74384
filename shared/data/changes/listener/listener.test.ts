/*
 * Runs receipts through the listener's public entry points and checks what views, effects, marks,
 * held changes and the fallback make of them. Test views record what they were told to read, and
 * the counts returned by `receiveReceipt` are compared whole. Time limits are crossed with fake
 * timers, often one millisecond before and then exactly at the limit. State shared by the listener
 * is reset after each test.
 */
import { changePagePerson } from '@quendal/auth/testing/clients'
import { heardConsole } from '@quendal/kit/testing/console'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { receiptWith, resetNews, taskView } from '../testing/news'
import {
  changeMarks,
  clearChangeMark,
  editEnded,
  fallbackUses,
  handResourceChange,
  heldChanges,
  isNoSessionFailure,
  markChanges,
  noteChangedFields,
  receiptOfResourceChange,
  receiveReceipt,
  setChangeEffect,
  setChangeFallback,
  subscribeChangeMarks,
  subscribeRegistrations,
} from '.'

beforeEach(() => void vi.useFakeTimers())
afterEach(resetNews)

/**
 * The outcome when nothing happens. Tests spread it and override what they expect, so an
 * unexpected count fails them too.
 */
const NONE = { reread: 0, held: 0, failed: 0, duplicate: false }
const ELSEWHERE = { source: 'elsewhere' } as const
const markedIds = () => changeMarks().map(({ receipt }) => receipt.record_id)

test('a receipt reaches the views of its type and scope, once', async () => {
  const receipt = receiptWith()
  const views = [
    taskView(),
    taskView({ scope: receipt.scope }),
    taskView({ scope: { kind: 'person', id: receipt.scope.id } }),
    taskView({ recordType: 'note' }),
  ]
  // The second call starts while the first is still under way and already counts as a duplicate;
  // so does the third, after both are done.
  const outcomes = await Promise.all([receiveReceipt(receipt), receiveReceipt(receipt)])
  expect([...outcomes, await receiveReceipt(receipt)].map(({ duplicate }) => duplicate)).toEqual([false, true, true])
  // A view without a scope and one with the receipt's scope read it. The same scope id under
  // another kind does not match, nor does another record type.
  expect(views.map(({ read }) => read.length)).toEqual([1, 1, 0, 0])

  // A new sequence number makes a new write. An empty write id cannot identify one, so the same
  // receipt is read both times.
  for (const other of [{ write_seq: 2 }, { write_id: '' }, { write_id: '' }]) {
    expect(await receiveReceipt({ ...receipt, ...other })).toEqual({ ...NONE, reread: 2 })
  }
})

test('the effect is staged first; when every re-read fails it is cancelled and the receipt may come again', async () => {
  const heard = heardConsole()
  const steps: string[] = []
  const failures = [{ code: '28000' }, new Error('down')]
  setChangeEffect(() => {
    steps.push('staged')
    return { landed: () => steps.push('landed'), cancel: () => steps.push('cancelled') }
  })
  // `push` returns the new length, which is truthy, so the re-read rejects while failures are
  // left. The third attempt succeeds.
  taskView({ reread: () => steps.push('read') && failures.length > 0 && Promise.reject(failures.shift()) })
  const receipt = receiptWith({ record_id: 'a' })
  // The same receipt goes in three times. It is not a duplicate after a failure, because no view
  // has read it.
  for (const outcome of [{ failed: 1 }, { failed: 1 }, { reread: 1 }]) {
    expect(await receiveReceipt(receipt)).toEqual({ ...NONE, ...outcome })
  }
  expect(steps.join(' ')).toBe('staged read cancelled staged read cancelled staged read landed')
  expect(heard).toMatchObject({
    warn: ['change-listener: a re-read of task a waited on a session; it reads again when the session is back'],
    error: ['change-listener: a re-read of task a failed'],
  })
})

test('no callback of the page can stop the re-read or the mark by throwing', async () => {
  const heard = heardConsole()
  const fail = () => {
    throw new Error('broken')
  }
  // This subscription stays until the test ends, so its callback throws whenever marks are set.
  // The one for registrations is needed just while the view below registers.
  onTestFinished(subscribeChangeMarks(fail))
  const unsubscribe = subscribeRegistrations(fail)
  taskView({ editing: fail })
  unsubscribe()
  // The first effect throws when asked, the second when it is told the outcome.
  for (const effect of [fail, () => ({ landed: fail, cancel: fail })]) {
    setChangeEffect(effect)
    expect(await receiveReceipt(receiptWith(), ELSEWHERE)).toEqual({ ...NONE, reread: 1 })
  }
  expect(changeMarks()).toHaveLength(2)
  expect(heard.error).toContain('[change-listener] a listener for registrations threw; the registration itself stands')
})

test('a page effect that is late is not waited for, and is told nothing', async () => {
  const handle = { landed: vi.fn(), cancel: vi.fn() }
  // The handle comes after 400 ms, past the 300 ms that `stageEffect` waits, so the re-read starts
  // without it.
  setChangeEffect(() => new Promise((resolve) => setTimeout(resolve, 400, handle)))
  const { read } = taskView()
  void receiveReceipt(receiptWith())
  await vi.advanceTimersByTimeAsync(299)
  expect(read).toHaveLength(0)
  await vi.advanceTimersByTimeAsync(1)
  expect(read).toHaveLength(1)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(handle.landed).not.toHaveBeenCalled()
})

test('a view that edits the record holds its newest receipt until the edit ends', async () => {
  const editor = taskView()
  const list = taskView()
  editor.edited.add('a').add('b')
  const newest = receiptWith({ record_id: 'a' })
  for (const receipt of [receiptWith({ record_id: 'a' }), receiptWith({ record_id: 'b' }), newest]) {
    // The list reads each receipt at once, while the editor holds it: one re-read and one held per
    // receipt.
    expect(await receiveReceipt(receipt, ELSEWHERE)).toEqual({ ...NONE, reread: 1, held: 1 })
  }
  // The second receipt for `a` replaces the first and goes to the end, which leaves `b` in front.
  expect(heldChanges().map(({ receipt }) => receipt)).toMatchObject([{ record_id: 'b' }, newest])

  editor.edited.delete('a')
  // Without a view, the edits that are over are caught up. That is `a` alone, as `b` is still
  // being edited.
  expect(await editEnded()).toBe(1)
  expect(await editEnded(list.view)).toBe(0)
  expect(editor.read).toEqual(['a'])
  editor.unregister()
  // Unregistering the view drops `b`, which it still held.
  expect(heldChanges()).toEqual([])
})

test.each([
  ['own-run', true, false, { fallback: true }],
  ['elsewhere', false, false, {}],
  ['own-run', true, true, { reread: 1 }],
  ['page-write', true, false, {}],
] as const)('no view, from %s, fallback says %s, a view comes in time: %s', async (source, says, comes, outcome) => {
  const heard = heardConsole()
  // Uses are counted by record type, so a fresh type keeps the cases apart.
  const recordType = crypto.randomUUID()
  setChangeFallback((_receipt, _source, { startedHere }) => says && startedHere)
  const twice = [1, 2].map(() =>
    receiveReceipt(receiptWith({ record_type: recordType }), { source, startedHere: true }),
  )
  // One millisecond before the 500 ms settle time is up, a view that registers still gets both
  // receipts, and the fallback stays unused.
  await vi.advanceTimersByTimeAsync(499)
  if (comes) taskView({ recordType })
  await vi.advanceTimersByTimeAsync(1)
  expect(await Promise.all(twice)).toEqual(Array(2).fill({ ...NONE, ...outcome }))
  // Both uses are counted, but the console warning comes with the first use of a type.
  expect({ uses: fallbackUses().get(recordType), warnings: heard.warn.length }).toEqual(
    'fallback' in outcome ? { uses: 2, warnings: 1 } : { uses: undefined, warnings: 0 },
  )
})

test('an own write clears the mark of its record, and for 15 s its echo makes none', async () => {
  const { read } = taskView()
  const record_id = crypto.randomUUID()
  const marksAfter = async (source: 'elsewhere' | 'page-write') => {
    await receiveReceipt(receiptWith({ record_id }), { source })
    return changeMarks().length
  }
  expect(await marksAfter('elsewhere')).toBe(1)
  expect(await marksAfter('page-write')).toBe(0)
  expect(await marksAfter('elsewhere')).toBe(0)
  // The echo window is exclusive: at exactly 15,000 ms the write no longer counts as recent, and
  // news makes a mark again.
  vi.advanceTimersByTime(15_000)
  expect(await marksAfter('elsewhere')).toBe(1)
  // All four receipts were read. Own writes and echoes affect the marks, not the re-reads.
  expect(read).toHaveLength(4)
})

test('a record has one mark, the 51st pushes out the oldest, and a write id narrows the clearing', () => {
  const ids = Array.from({ length: 51 }, (_, index) => `m${index}`)
  // The repeated `m50` merges into one mark, so 51 records meet a limit of 50 and `m0` leaves.
  markChanges([...ids, 'm50'].map((record_id) => receiptWith({ record_id })))
  markChanges([receiptWith({ record_id: 'm1', write_id: 'w' })])
  clearChangeMark('m1', 'other')
  // The newer receipt moved `m1` to the end, and clearing with the write id `other` left it alone.
  expect(markedIds()).toEqual([...ids.slice(2), 'm1'])
  clearChangeMark('m1', 'w')
  expect(markedIds()).toEqual(ids.slice(2))
})

test('the marks of one person are not the next one’s', async () => {
  markChanges([receiptWith()])
  await changePagePerson('ben')
  expect(changeMarks()).toEqual([])
})

test('fields that were noted within 15 s of a mark are in it', () => {
  const receipt = receiptWith({ detail: { fields: ['name', ''] } })
  const noteAfter = (ms: number, keys: string[]) => {
    vi.advanceTimersByTime(ms)
    noteChangedFields(receipt.record_id, keys)
  }
  // `old` is exactly 15 s old when the next keys are noted, so it is dropped. `size` comes 14,999
  // ms after the mark and joins it; `late` comes at 15,000 ms and does not.
  noteAfter(0, ['old'])
  noteAfter(15_000, ['name', 'due'])
  markChanges([receipt])
  noteAfter(14_999, ['size'])
  noteAfter(1, ['late'])
  // `name` is not added twice, and the empty entry of the receipt is gone.
  expect(changeMarks()[0]?.receipt.detail?.fields).toEqual([
    'name',
    { key: 'due', label: 'due' },
    { key: 'size', label: 'size' },
  ])
})

test("a run's event is read when its receipt is valid, and logged when it is not", async () => {
  const heard = heardConsole()
  const receipt = receiptWith()
  const { read } = taskView()
  handResourceChange({ receipt: null, metadata: { receipt } })
  // The first three events give null without a log. In the last, a text stands where the receipt
  // belongs, and the valid one under `metadata` does not replace it; that is the single error
  // expected below.
  for (const event of [null, {}, { receipt: { record_type: 'context' } }, { receipt: 'text', metadata: { receipt } }]) {
    expect(receiptOfResourceChange(event)).toBeNull()
  }
  await vi.advanceTimersByTimeAsync(60_000)
  expect(read).toEqual([receipt.record_id])
  expect(heard.error).toEqual([
    'change-listener: a change receipt could not be read (it is not an object); the page will not update for this write',
  ])
})

// A code, an error name or a message can mark a session failure. The wording has to fit, as the
// "Sorry" case shows, and a bare string does not count.
test.each([
  [{ code: 'PGRST303' }, true],
  [{ name: 'SessionUnavailableError' }, true],
  [new Error('Your session expired.'), true],
  [new Error('read x: JWT expired'), true],
  [new Error('Sorry, your session expired'), false],
  [{ code: '42501' }, false],
  ['jwt expired', false],
])('%o waited on a session: %s', (error, waited) => expect(isNoSessionFailure(error)).toBe(waited))
