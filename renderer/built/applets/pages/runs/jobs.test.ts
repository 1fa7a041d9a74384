import { appletRefusal, type JobRunAnswer, type KeptJobRun } from '@quendal/applets/contract'
import { PRETEND_RECORD, pretendHost } from '@quendal/applets/kit/testing/pretend-host'
import { expect, onTestFinished, test, vi } from 'vitest'
import type { PageCallContext } from '../page'
import { PageVisit } from '../visit'
import { needsConfirm } from './job-costs'
import { jobAnswerCall, jobCall, jobCostsCall, jobRejoinCall, jobResultCall } from './jobs'

const RECORD = { ...PRETEND_RECORD, sources: [{ alias: 'orders', table_id: 't', organization_id: 'o' }] }
const INTO = { source: 'orders', row: { _id: 'orders-1' }, field: 'note' }

function keeper() {
  const runs = new Map<string, KeptJobRun>()
  return {
    runs,
    read: async (_applet: string, key: string) => runs.get(key),
    write: async (_applet: string, key: string, run: KeptJobRun) => void runs.set(key, run),
  }
}

/** A page that somebody has used, with one order. */
function page(host = pretendHost({ record: RECORD, tables: { orders: [{ note: '' }] } }), jobRuns = keeper()) {
  const visit = new PageVisit(
    host.channel,
    () => true,
    async () => true,
    () => Number.POSITIVE_INFINITY,
  )
  const context: PageCallContext = { data: { channel: host.channel, record: RECORD, jobRuns }, surroundings: {}, visit }
  async function start(options: object) {
    const started = await jobCall(context, ['note', {}, options])
    if (!started.ok) throw new Error(started.error.message)
    return (started.data as { ref: { requestId: string } }).ref
  }
  const end = (ref: { requestId: string }, answer: Partial<JobRunAnswer>) => {
    host.answers.set(ref.requestId, { status: 'completed', text: '', envelope: null, ...answer })
    host.emitRun(ref, { type: 'result', envelope: answer.envelope ?? null })
  }
  return { host, context, jobRuns, start, end, note: () => host.data.rows('orders')[0]?.note }
}

test('an answer reaches its row, whether or not the page asks for it', async () => {
  const { host, context, jobRuns, start, end, note } = page()
  const ref = await start({ into: INTO, key: 'button' })
  expect(jobRuns.runs.get('/note/orders/orders-1/note/button')).toMatchObject({
    requestId: 'run-1',
    into: { before: '' },
  })
  end(ref, { text: 'Thank you.' })
  await expect.poll(note).toBe('Thank you.')
  expect(await jobResultCall(context, [ref])).toMatchObject({
    ok: true,
    data: { text: 'Thank you.', saved: { id: 'orders-1' } },
  })
  await expect.poll(() => [...jobRuns.runs.values()]).toMatchObject([{ done: true }])
  expect(host.data.rows('orders')[0]?._version).toBe(2)
})

test('a run that was pressed for right before the lid was closed does not begin days later', async () => {
  onTestFinished(() => void vi.useRealTimers())
  const { host, context } = page()
  vi.spyOn(host.channel.intelligence, 'describe').mockImplementation(async () => {
    vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 3 * 24 * 3_600_000 })
    return appletRefusal('network_error', 'Load failed')
  })
  expect(await jobCall(context, ['note', {}])).toMatchObject({ ok: false, error: { retryable: true } })
  expect(host.started).toEqual([])
})

test('an answer reaches its row also when there is no room to remember its run', async () => {
  const write = () => Promise.reject(new Error('Full.'))
  const { host, start, end, note } = page(undefined, { ...keeper(), write })
  end(await start({ into: INTO }), { text: 'Thank you.' })
  await expect.poll(note).toBe('Thank you.')
  expect(host.reports[0]).toMatchObject({ message: 'Full.', where: 'job(/note/orders/orders-1/note).keep' })
})

test('the page may choose what of an answer is saved', async () => {
  const { context, start, end, note } = page()
  const ref = await start({ into: { ...INTO, pick: true } })
  end(ref, { text: 'A or B' })
  expect(await jobResultCall(context, [ref])).toMatchObject({ data: { text: 'A or B', pick: true } })
  expect(note()).toBe('')
  await Promise.all(['B', 'A'].map((value) => jobResultCall(context, [ref, { value }])))
  expect(note()).toBe('B')
})

test.for([
  ['fails', { status: 'failed', note: 'No paper.' }, 'run_failed'],
  ['has no answer', {}, 'nothing_to_save'],
] as const)('a run that %s leaves the row alone, and is told once after a reload', async ([, answer, code]) => {
  const { host, context, jobRuns, start, end, note } = page()
  const ref = await start({ into: INTO })
  end(ref, answer)
  expect(await jobResultCall(context, [ref])).toMatchObject({ ok: false, error: { code } })
  expect(note()).toBe('')
  const reloaded = page(host, jobRuns).context
  expect(await jobRejoinCall(reloaded, ['note', { into: INTO }])).toMatchObject({ data: { failed: { code } } })
  expect(await jobRejoinCall(reloaded, ['note', { into: INTO }])).toEqual({ ok: true, data: null })
})

test('a run from before a reload is found again, and its answer is saved', async () => {
  const before = page()
  await before.start({ into: INTO })
  const host = pretendHost({ record: RECORD, tables: { orders: [{ note: '' }] } })
  const { context, end, note } = page(host, before.jobRuns)
  const found = await jobRejoinCall(context, ['note', { into: INTO }])
  expect(found).toMatchObject({ ok: true, data: { ref: { requestId: 'run-1' }, into: { field: 'note' } } })
  expect(await jobRejoinCall(context, ['note', { into: { ...INTO, field: 'other' } }])).toEqual({
    ok: true,
    data: null,
  })
  end({ requestId: 'run-1' }, { text: 'Late.' })
  await expect.poll(note).toBe('Late.')
})

test('a run whose page was left before the service had answered is found again', async () => {
  const before = page()
  before.host.channel.intelligence.run = () => new Promise(() => {})
  void before.start({ into: INTO })
  await expect.poll(() => [...before.jobRuns.runs.values()]).toMatchObject([{ requestId: '' }])
  const [{ conversationId } = { conversationId: '' }] = before.jobRuns.runs.values()
  const { host, context, end, note } = page(undefined, before.jobRuns)
  const ref = { requestId: 'run-7', conversationId, mandateKey: 'orders.note' }
  host.channel.intelligence.listRuns = async () => ({ ok: true, data: [{ ref, startedAt: '', status: 'running' }] })
  expect(await jobRejoinCall(context, ['note', { into: INTO }])).toMatchObject({ data: { ref } })
  end(ref, { text: 'Late.' })
  await expect.poll(note).toBe('Late.')
})

test('a run that has asked is joined again when its stream is lost after the answer', async () => {
  const { host, context, start, end } = page()
  const ref = await start({})
  host.answers.set(ref.requestId, { status: 'waiting_input', text: '', envelope: null })
  host.emitRun(ref, { type: 'needs_input', inputs: [] })
  expect(await jobResultCall(context, [ref])).toMatchObject({ data: { status: 'waiting_input' } })
  expect(await jobAnswerCall(context, [ref, { city: 'Lyon' }])).toEqual({ ok: true, data: null })
  host.emitRun(ref, { type: 'error', error: { code: 'stream_ended', message: 'Lost.', retryable: true } })
  await expect.poll(() => host.asked).toContain(`rejoin ${ref.requestId}`)
  end(ref, { text: 'To Lyon.' })
  await expect.poll(() => host.asked).toContain(`off run:${ref.requestId}`)
  expect(await jobResultCall(context, [ref])).toMatchObject({ data: { text: 'To Lyon.' } })
})

test.for([
  [{ into: { ...INTO, source: 'hidden' } }, 'undeclared_source'],
  [{ into: { ...INTO, row: {} } }, 'id_required'],
  [{ into: { ...INTO, field: 'colour' } }, 'invalid_argument'],
  [{ into: 1 }, 'into_target_invalid'],
  [{ key: 'x'.repeat(201) }, 'invalid_argument'],
] as const)('with %j nothing runs', async ([options, code]) => {
  const { host, context } = page()
  expect(await jobCall(context, ['note', {}, options])).toMatchObject({ error: { code } })
  expect(host.started).toEqual([])
})

test('a page reads only its own runs, and asks before one that writes', async () => {
  const { context } = page()
  const ref = { requestId: 'run-9', conversationId: 'c', mandateKey: 'k' }
  expect(await jobResultCall(context, [ref])).toMatchObject({ error: { code: 'run_not_found' } })
  expect(await jobCostsCall(context, ['note', { into: true }])).toEqual({ ok: true, data: ['run_mandate'] })
  expect(await jobCostsCall(context, ['note', {}])).toEqual({ ok: true, data: [] })
  expect(needsConfirm({ confirm: 'auto', kind: 'set', payload: {} })).toBe(true)
})

test('a page that was loaded anew while its run was being started gets that one', async () => {
  const { host, context, jobRuns } = page()
  const { run } = host.channel.intelligence
  const { promise: isHeard, resolve: hear } = Promise.withResolvers<void>()
  host.channel.intelligence.run = async (request) => {
    await isHeard
    return run(request)
  }
  const before = jobCall(context, ['note', {}, {}])
  await expect.poll(() => jobRuns.runs.size).toBe(1)
  const after = jobCall(page(host, jobRuns).context, ['note', {}, {}])
  hear()
  const started = { ok: true, data: { ref: { requestId: 'run-1' } } }
  expect(await Promise.all([before, after])).toMatchObject([started, started])
})
