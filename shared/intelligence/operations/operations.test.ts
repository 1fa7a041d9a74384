/*
 * Tests the reading of event frames, the following of an execution, the recognition of queued
 * answers and the finding and rejoining of a run. The tests that follow an execution use a
 * transport with scripted answers and fake timers, so that waits of seconds pass at once; real
 * timers are put back after each test. The last test runs against agents in the same process, and
 * its steps build on the ids of the run it starts.
 */
import { OrvekApiError } from '@quendal/backend'
import { createOrvekTransport, type OrvekTransport } from '@quendal/backend/transport'
import { agentsInProcess } from '@quendal/local-platform/agents/in-process'
import { afterEach, expect, test, vi } from 'vitest'
import { startAgentRun } from '../requests'
import {
  executionEvents,
  followExecution,
  isQueued,
  operationsByLink,
  type RunEventsFrame,
  readEventFrames,
  readOperation,
  rejoinOperation,
  waitUntilDequeued,
} from '.'

afterEach(() => void vi.useRealTimers())

const bytesOf = (text: string) => new TextEncoder().encode(text)

async function listOf<Item>(items: AsyncIterable<Item>): Promise<Item[]> {
  const list: Item[] = []
  for await (const item of items) list.push(item)
  return list
}

// The third entry is what must be left over at the end. Only one space after `data:` is dropped,
// so `data:  b` gives ` b`. The ids `-1` and `x` are kept as text but give no number, and a frame
// with nothing but a remark is still handed out, with null as its data.
test.each<[string, Partial<RunEventsFrame>[], string?]>([
  ['id: 7\ndata: ä\ndata:  b\n\n', [{ event: 'message', id: '7', seq: 7, data: 'ä\n b' }]],
  [
    'event: end\r\n\r\nid:-1\r\rid: x\n\n',
    [
      { event: 'end', data: null },
      { id: '-1', seq: null },
      { id: 'x', seq: null },
    ],
  ],
  [': still here\n\ndata: half', [{ event: 'message', data: null }], 'data: half'],
])('the frames of %j, however the text is cut', async (text, frames, incomplete) => {
  const bytes = bytesOf(text)
  const rests: string[] = []
  const stream = new ReadableStream<Uint8Array>({
    start(controller) {
      // One byte at a time splits the two bytes of `ä` and every longer frame end between reads,
      // so this fails if the decoder or the search forgets what came with the last piece.
      for (const [at] of bytes.entries()) controller.enqueue(bytes.subarray(at, at + 1))
      controller.close()
    },
  })
  expect(await listOf(readEventFrames(stream, { onIncomplete: (rest) => rests.push(rest) }))).toMatchObject(frames)
  expect(rests).toEqual(incomplete ? [incomplete] : [])
})

/** Answers each request with the next of these event streams. */
function streaming(...answers: readonly (string | Error)[]) {
  const seen: (string | undefined)[] = []
  const transport: OrvekTransport = {
    async fetch(_path, request) {
      // `push` returns the new length, so the first request notes its header and takes answer 0.
      // Once the answers run out, each further request fails.
      const answer = answers[seen.push(request?.headers?.['Last-Event-ID']) - 1] ?? new Error('No more')
      if (answer instanceof Error) throw answer
      return new Response(answer)
    },
  }
  return { transport, seen }
}

const event = (seq: number) => `event: execution_event\nid: ${seq}\ndata: {"n":${seq}}\n\n`

// The first request has no `Last-Event-ID`, since nothing was seen yet. The failed second one
// moves no cursor, so the third asks from `2` again. `done` is no known status, hence the null.
test('an execution is followed from the last event that was seen, over as many connections as it takes', async () => {
  vi.useFakeTimers()
  const { transport, seen } = streaming(
    event(1) + event(2),
    new Error('gone'),
    `${event(3)}event: end\ndata: {"status":"done"}\n\n`,
  )
  const events: unknown[] = []
  const end = followExecution(transport, 'e', { onEvent: (one) => events.push(one) })
  await vi.runAllTimersAsync()
  expect([await end, events, seen]).toEqual([
    { ended: true, status: null },
    [{ n: 1 }, { n: 2 }, { n: 3 }],
    [undefined, '2', '2'],
  ])
  // Neither the stall timer nor a wait between attempts may outlive the end.
  await expect.poll(() => vi.getTimerCount()).toBe(0)
})

test('after too many failures in a row it is given up, and an abort ends it at once', async () => {
  vi.useFakeTimers()
  const failing = streaming()
  // The limit counts the first attempt too: 3 means three requests in all.
  const end = followExecution(failing.transport, 'e', { reconnectLimit: 3 })
  await vi.runAllTimersAsync()
  expect([await end, failing.seen.length]).toEqual([{ ended: false, status: null }, 3])
  const stop = new AbortController()
  const stopped = followExecution(streaming().transport, 'e', { signal: stop.signal })
  // By now the only request has failed and the follower is in its wait of 2000 ms, so the abort
  // has to cut that wait short.
  await vi.advanceTimersByTimeAsync(100)
  stop.abort()
  expect([await stopped, vi.getTimerCount()]).toEqual([{ ended: false, status: null }, 0])
})

// One waiting operation is enough, and an empty list of operations falls through to the other
// fields. A bare array isn't searched, and the message of an ordinary error doesn't count; for a
// service error the code within its details does.
test.each<[unknown, boolean]>([
  [{ operations: [{ status: 'running' }, { state: 'starting' }] }, true],
  [{ operations: [], code: 'operation_queued' }, true],
  [{ queued: { status: 'queued' } }, true],
  [{ status: 'running' }, false],
  [[{ status: 'queued' }], false],
  [new OrvekApiError({ status: 409, path: '/', serverDetail: { detail: { code: 'queued' } } }), true],
  [new Error('queued'), false],
])('%j is queued: %s', (answer, queued) => expect(isQueued(answer)).toBe(queued))

test('a run of the service is found by its request and its conversation, and its stream is joined again', async () => {
  const { fetch: fetchImpl } = agentsInProcess({ answerLine: 0 })
  const credentials = { kind: 'scoped', token: 'ada' } as const
  const transport = createOrvekTransport({ baseUrl: 'https://agents.test', credentials, fetchImpl })
  const run = await startAgentRun(transport, 'demo', { user_input: 'Hello' })
  const lines = await listOf(run.events)
  const id = run.requestId ?? ''
  const answer = await readOperation(transport, id)
  const [operation] = answer?.operations ?? []
  expect(operation).toMatchObject({ request_id: id, status: 'completed', is_terminal: true })
  expect(await operationsByLink(transport, 'conversation', run.conversationId ?? '', { limit: 1 })).toMatchObject(
    answer ?? {},
  )
  expect([await readOperation(transport, 'x'), await operationsByLink(transport, 'workflow', 'x')]).toEqual([
    null,
    null,
  ])
  // A finished run isn't queued, so the first look already returns, with the same answer as read
  // above.
  expect(await waitUntilDequeued(transport, id)).toEqual({ status: answer, queued: false })
  // Joining a finished run again must bring all its lines from the start, not just what is new.
  expect(await listOf((await rejoinOperation(transport, id, { accept: ['recovery_rewind'] })).events)).toEqual(lines)
  // Starting behind all events but the last leaves one to be told. That one carries the run's own
  // `end` line as its data; the item after it is the end of the execution's stream.
  const told = await listOf(
    executionEvents(transport, operation?.execution_id ?? '', { lastEventSeq: lines.length - 1 }),
  )
  expect(told).toMatchObject([
    { type: 'event', event: { event: 'end' } },
    { type: 'end', status: 'completed' },
  ])
})
