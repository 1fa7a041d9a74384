/*
 * Runs the workflow follower, the starter and the adopter against the service from the testing
 * folder, under fake timers, so that waits of many minutes take no real time. Each test builds its
 * own service and registry, and faults added to the traffic decide which way the follower has to
 * go. The tests then compare the outcome with the event numbers, the modes or the count of
 * requests, which shows whether something was told twice or asked for twice.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createRunRegistry } from '../registry'
import { engineFor, passTime } from '../testing/service'
import { followWorkflowRun, type WorkflowFollowOptions } from './follow'
import { createAdoptWorkflow, startWorkflowRun } from './start'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

const ORG = 'aaaaaaaa-0000-4000-8000-000000000001'
/**
 * The demo run logs eight events. A repeated, missing or misplaced number makes the comparison
 * with this list fail.
 */
const ALL = [1, 2, 3, 4, 5, 6, 7, 8]

function workflowsFor(lives = {}) {
  const service = engineFor({}, { answerLine: 0.2, ...lives })
  const host = { transport: service.transport, context: () => ({ organizationId: ORG }), runs: createRunRegistry() }
  const start = (workflowId = 'demo', more = {}) =>
    startWorkflowRun(host, { initiation: 'user', surfaceKey: 'test', workflowId, input: { text: 'Go' }, ...more }, ORG)
  return { ...service, host, start }
}

type Service = ReturnType<typeof workflowsFor>

/**
 * A promise that waits for a fake timer settles only while the clock is being moved, so time
 * passes beside the work and not after it.
 */
async function until<Answer>(work: Promise<Answer>, seconds = 900): Promise<Answer> {
  let isDone = false
  const done = () => {
    isDone = true
  }
  // The same callback serves both ends, so a rejection also stops the clock, and it reaches the
  // test through the return below.
  work.then(done, done)
  await passTime(seconds, () => isDone)
  return work
}

async function followed(service: Service, options: WorkflowFollowOptions = {}) {
  const { runId } = await service.start()
  // The follower is called directly here and not through a shared handle, so the started run is
  // cleared from the registry first.
  service.host.runs.clear()
  const seqs: (number | null)[] = []
  const modes: string[] = []
  const outcome = await until(
    followWorkflowRun(service.transport, runId, {
      onEvent: (_, seq) => seqs.push(seq),
      onMode: (mode) => modes.push(mode),
      ...options,
    }),
  )
  return { outcome, seqs, modes }
}

const STREAMS = { method: 'GET', path: '/runs' }
const COMPLETE = { phase: 'complete', text: 'Go', value: 'Go' }

// Each row names the case and gives the faults, the follow options and the modes to expect;
// outcome and numbers must be the same throughout. A 404 is a lasting refusal, so the log brings
// the rest. A 502 counts as a drop, so streams are tried again during the polling and "stream"
// comes a second time.
test.each<[string, (service: Service) => void, WorkflowFollowOptions, string[]]>([
  ['by its stream', () => {}, {}, ['stream', 'idle']],
  ['by its own live stream', () => {}, { via: 'rejoin' }, ['stream', 'idle']],
  [
    'over a cut',
    ({ traffic }) => traffic.addFault({ ...STREAMS, answer: { kind: 'stream', fault: 'cut', after: 9 }, times: 2 }),
    {},
    ['stream', 'idle'],
  ],
  [
    'over silence',
    ({ traffic }) => traffic.addFault({ ...STREAMS, answer: { kind: 'stream', fault: 'silence', after: 9 }, times: 2 }),
    {},
    ['stream', 'idle'],
  ],
  [
    'by its log when there is no stream',
    ({ traffic }) => traffic.addFault({ ...STREAMS, answer: { kind: 'status', status: 404 }, times: 2 }),
    {},
    ['stream', 'polling', 'idle'],
  ],
  [
    'by its log until a stream holds',
    ({ traffic }) => traffic.addFault({ ...STREAMS, answer: { kind: 'status', status: 502 }, times: 2 }),
    {},
    ['stream', 'polling', 'stream', 'idle'],
  ],
])('a workflow is followed %s, and each event comes once', async (_, spoil, options, modes) => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const service = workflowsFor()
  spoil(service)
  expect(await followed(service, options)).toEqual({ outcome: COMPLETE, seqs: ALL, modes })
  // The service hears a moment later that nobody listens any more.
  await expect.poll(() => vi.getTimerCount()).toBe(0)
})

test('events that are known are not told again', async () => {
  // The cursor begins at 6, so 6 and everything below is turned away and 7 is the first event
  // handed on.
  expect((await followed(workflowsFor(), { afterSeq: 6 })).seqs).toEqual([7, 8])
})

// A sign of life every 5 seconds stays well inside the 20 seconds of allowed silence, so the wire
// is not cut for that. After 45 seconds without an event the follower reads the log, finds news
// there and gives the stream up.
test('a stream that only breathes is left for the log', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const service = workflowsFor({ answerLine: 2 })
  const breathing = vi.fn(async (signal: AbortSignal | undefined) => {
    const encoder = new TextEncoder()
    let timer: ReturnType<typeof setInterval>
    const body = new ReadableStream({
      start: (controller) => {
        timer = setInterval(() => controller.enqueue(encoder.encode(': alive\n\n')), 5000)
      },
      cancel: () => clearInterval(timer),
    })
    // Piping with the signal makes an abort cancel the source, and that clears the interval.
    // Without it the interval would go on after the follower has left.
    return new Response(body.pipeThrough(new TransformStream(), { signal }))
  })
  const { transport } = service
  // Only the first request for a stream gets the breathing one; the count is looked at before the
  // call adds to it.
  const fetch: typeof transport.fetch = (path, request) =>
    path.endsWith('/stream') && breathing.mock.calls.length === 0
      ? breathing(request?.signal)
      : transport.fetch(path, request)
  const { runId } = await service.start()
  const modes: string[] = []
  const outcome = await until(followWorkflowRun({ fetch }, runId, { onMode: (mode) => modes.push(mode) }))
  expect([outcome, modes]).toEqual([COMPLETE, ['stream', 'polling', 'stream', 'idle']])
})

// A timeout stops the run on the server just as stop() does. The handle passes a flag along with
// its state, and so the third result can say "timed_out" and not "run_cancelled".
test('a run that fails says why, and one that is stopped ends', async () => {
  const { start } = workflowsFor()
  const failing = await start('failing')
  expect(await until(failing.result())).toMatchObject({
    data: null,
    error: 'The last step found nothing to write about.',
    errorKind: 'run_failed',
  })
  const stopped = await start()
  await stopped.stop()
  expect(await until(stopped.result())).toMatchObject({ errorKind: 'run_cancelled', problem: { kind: 'stopped' } })
  const late = await start('demo', { timeoutMs: 1000 })
  expect(await until(late.result())).toMatchObject({ errorKind: 'timed_out' })
})

// The run exists once its name has been sent, so asking again would start the work twice. The
// result has to come from following it, with one request to /workflows.
test('an answer that breaks off behind the name of the run does not start a second one', async () => {
  const { start, traffic } = workflowsFor()
  traffic.addFault({ path: '/workflows', answer: { kind: 'stream', fault: 'cut', after: 1 } })
  const run = await until(start())
  expect([await until(run.result()), traffic.requests({ path: '/workflows' }).length]).toMatchObject([
    { fullResponse: 'Go', error: null },
    1,
  ])
})

test('a start waits for servers that are being replaced', async () => {
  const { start, traffic } = workflowsFor()
  const body = { code: 'node_types_unavailable_here' }
  traffic.addFault({ path: '/workflows', answer: { kind: 'status', status: 503, body }, times: 2 })
  const run = await until(start())
  expect([run.kind, traffic.requests({ path: '/workflows' }).length]).toEqual(['workflow', 3])
})

test('all who follow a run share one following, which ends with the last of them', async () => {
  const { start, host, traffic } = workflowsFor({ answerLine: 1 })
  const [first, second] = [new AbortController(), new AbortController()]
  const one = await start('demo', { signal: first.signal })
  await passTime(25)
  const heard: unknown[] = []
  const adopt = createAdoptWorkflow(host)
  const onEvent = (_: unknown, seq: number | null) => heard.push(seq)
  const other = await adopt({ runId: one.runId, signal: second.signal, onEvent })
  // The second reader joined after 25 seconds and still heard the four events from before, while
  // the count of requests to the run stayed at one.
  expect([heard, traffic.requests({ path: '/runs' }).length]).toEqual([[1, 2, 3, 4], 1])
  first.abort()
  // One reader is left after the first abort, so just the first handle ends. The second abort
  // leaves none, and the registry then shows the run as ended.
  expect([one.getState().problem?.kind, other.getState().phase]).toEqual(['reader_aborted', 'running'])
  expect((await one.result()).problem).toEqual({ kind: 'aborted' })
  second.abort()
  await passTime(1)
  expect([host.runs.getRun(one.runId)?.ended, vi.getTimerCount()]).toEqual([true, 1])
})
