/*
 * Runs `followRunStream` against a service inside the process, on a fake clock. `serviceFor`
 * builds the service with a transport to it, and `followed` starts a run and moves the clock until
 * there is an outcome. Faults on "/ai/agents" hit the first stream, those on `REJOINS` the
 * attempts to get back to it. The later tests feed in streams by hand or check the cursor and the
 * delays alone.
 */
import { createOrvekTransport } from '@quendal/backend/transport'
import { agentsInProcess } from '@quendal/local-platform/agents/in-process'
import type { StreamFaultKind } from '@quendal/local-platform/control/stream-faults'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { startAgentRun } from '../requests'
import type { RunStreamEnvelope } from '../streams'
import { createStreamCursor, doublingDelays, type FollowOptions, followRunStream } from '.'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function serviceFor(lives = {}) {
  const service = agentsInProcess({ answerLine: 0.5, ...lives })
  const credentials = { kind: 'scoped', token: 'ada' } as const
  return {
    ...service,
    ada: createOrvekTransport({ baseUrl: 'https://agents.test', credentials, fetchImpl: service.fetch }),
  }
}

type Service = ReturnType<typeof serviceFor>

/** Starts a run and follows it for ten minutes, or to its end. */
async function followed({ ada }: Service, options: Partial<FollowOptions> = {}) {
  const wire = new AbortController()
  // The run is started with the signal of the same controller that goes along as `wire`, so the
  // follower can end that very request.
  const { events, requestId } = await startAgentRun(ada, 'demo', { user_input: 'ä ö ü ß ' }, { signal: wire.signal })
  let text = ''
  const drops: string[] = []
  const follower = followRunStream(ada, {
    requestId: requestId ?? '',
    first: { events, wire },
    onEnvelope({ event, data }) {
      if (event === 'chunk') text += (data as { text: string }).text
    },
    // The options come last, so a test can replace the listeners above; with its own `onEnvelope`,
    // `text` stays empty.
    onDrop: (reason) => drops.push(reason),
    ...options,
  })
  let outcome: unknown
  const done = follower.done.then((ended) => {
    outcome = ended
  })
  // Null ends the loop below when following fails. The failure itself still reaches the test
  // through `await done`.
  done.catch(() => {
    outcome = null
  })
  for (let second = 0; second < 600 && outcome === undefined; second += 1) await vi.advanceTimersByTimeAsync(1000)
  await done
  // A count of 0 shows that no wait or silence timer outlives the following.
  return { outcome, text, drops, timers: vi.getTimerCount() }
}

const BEFORE_TEXT = 5
const REJOINS = { path: '/runtime/operations', method: 'POST' }

// The second column lists the expected drops; the last two faults must not cost the stream at all.
// Comparing the whole text finds lost lines as well as doubled ones.
test.each<[StreamFaultKind, string[]]>([
  ['cut', ['failed']],
  ['cut-in-character', ['failed']],
  ['end', ['closed']],
  ['silence', ['silent']],
  ['twice', []],
  ['noise', []],
])('a stream with the fault "%s" ends whole', async (fault, drops) => {
  const service = serviceFor()
  service.traffic.addFault({ path: '/ai/agents', answer: { kind: 'stream', fault, after: BEFORE_TEXT + 2 } })
  expect(await followed(service)).toEqual({ outcome: { kind: 'ended' }, text: 'ä ö ü ß ', drops, timers: 0 })
})

test('a run whose stream is gone is settled from its operation', async () => {
  const service = serviceFor({ endedAnswer: 0 })
  service.traffic.addFault({ path: '/ai/agents', answer: { kind: 'stream', fault: 'cut', after: BEFORE_TEXT } })
  // Four rejoins in a row get no answer, so the outcome has to come from the operation's status.
  service.traffic.addFault({ ...REJOINS, answer: { kind: 'cut', when: 'before' }, times: 4 })
  const { outcome } = await followed(service)
  expect(outcome).toMatchObject({ kind: 'settled', status: 'completed', message: null })
})

test('an answer that has ended is not looked for again, although its operation still waits', async () => {
  const service = serviceFor({ endedAnswer: 0, answerLine: 0.01 })
  const turn = { conversation_id: 'c', user_input: 'page-write' }
  const { requestId } = await startAgentRun(service.ada, 'demo', turn)
  await vi.advanceTimersByTimeAsync(5000)
  await startAgentRun(service.ada, 'demo', { ...turn, user_input: 'Never mind' })
  await vi.advanceTimersByTimeAsync(5000)
  // Without a `first` stream, following begins with a rejoin, and the first delay of 0 makes it
  // immediate.
  const { done } = followRunStream(service.ada, { requestId: requestId ?? '', onEnvelope: () => {} })
  await vi.advanceTimersByTimeAsync(1000)
  expect(await done).toMatchObject({ kind: 'settled', status: 'cancelled' })
  expect(service.traffic.requests(REJOINS)).toHaveLength(1)
})

test('it gives up after nine attempts that the service has refused', async () => {
  // The run has to stay open all the while, since an ended operation would settle it. The nine
  // default delays add up to 120 seconds, well within the ten minutes of `followed`.
  const service = serviceFor({ answerLine: 10_000 })
  service.traffic.addFault({ path: '/ai/agents', answer: { kind: 'stream', fault: 'cut', after: BEFORE_TEXT } })
  service.traffic.addFault({ ...REJOINS, answer: { kind: 'status', status: 500 }, times: 'always' })
  const onRejoinRefused = vi.fn()
  expect((await followed(service, { onRejoinRefused })).outcome).toEqual({ kind: 'gave_up' })
  expect(onRejoinRefused).toHaveBeenCalledTimes(9)
})

test('a refused sign-in is told once and uses up no attempt', async () => {
  const service = serviceFor()
  service.traffic.addFault({ path: '/ai/agents', answer: { kind: 'stream', fault: 'cut', after: BEFORE_TEXT } })
  service.traffic.addFault({ ...REJOINS, answer: { kind: 'status', status: 401 }, times: 3 })
  const onRejoinRefused = vi.fn()
  // With a single delay, one counted attempt would end the following. Three refusals and a whole
  // text after them prove that none was counted.
  const { outcome, text } = await followed(service, { onRejoinRefused, rejoinDelaysMs: [100] })
  expect([outcome, text, onRejoinRefused.mock.calls.length]).toEqual([{ kind: 'ended' }, 'ä ö ü ß ', 1])
})

test('what a listener throws ends the following, and frees the connection', async () => {
  const onEnvelope = () => {
    throw new Error('Broken view')
  }
  await expect(followed(serviceFor(), { onEnvelope })).rejects.toThrow('Broken view')
})

/**
 * Ends without an "end" line, so the follower takes the stream for dropped.
 */
async function* lines(...seqs: number[]): AsyncGenerator<RunStreamEnvelope> {
  for (const seq of seqs) yield { event: 'chunk', stream_id: 's', stream_seq: seq }
}

test('lines behind the stop are marked', async () => {
  const seen: boolean[] = []
  const follower = followRunStream(serviceFor().ada, {
    first: { events: lines(1, 2, 3) },
    rejoinDelaysMs: [],
    settleFromStatus: false,
    onEnvelope({ stream_seq: seq }, { pastStop }) {
      seen.push(pastStop)
      if (seq === 2) expect(follower.stop()).toEqual({ streamId: 's', seq: 2 })
    },
  })
  expect([await follower.done, seen, follower.seen.seq]).toEqual([{ kind: 'gave_up' }, [false, false, true], 2])
})

test('a timer that fires late gives the stream more time, five times', async () => {
  const onDrop = vi.fn()
  const started = performance.now()
  const { done } = followRunStream(serviceFor().ada, {
    first: {
      events: (async function* () {
        // Never resolves, so the stream stays open and silent, and no frame arrives.
        await new Promise(() => {})
        yield* lines(1)
      })(),
    },
    rejoinDelaysMs: [],
    settleFromStatus: false,
    onEnvelope: () => {},
    onDrop,
  })
  // The computer sleeps whenever a timer is due.
  const real = performance.now.bind(performance)
  // Adds 3 seconds for every 2 that pass: after 4 seconds of timers the clock shows 10. Each timer
  // due on such a step therefore seems late.
  vi.spyOn(performance, 'now').mockImplementation(() => real() + Math.floor((real() - started) / 2000) * 3000)
  await vi.advanceTimersByTimeAsync(29_999)
  expect(onDrop).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  expect(await done).toEqual({ kind: 'gave_up' })
  expect(onDrop).toHaveBeenCalledWith('silent', expect.objectContaining({ graces: 5, late: true, frames: 0 }))
  vi.restoreAllMocks()
})

test('a cursor admits each number of a stream once', () => {
  const onSegmentChange = vi.fn()
  // The 2 belongs to no named stream yet, so it also holds for the first one that is named: "a"
  // with 2 is refused, "a" with 7 is not. A line without a number is let through.
  const cursor = createStreamCursor({ lastSeq: 2, onSegmentChange })
  const admits = (streamId: string | undefined, seq: number | undefined) =>
    cursor.admit({
      event: 'chunk',
      ...(streamId !== undefined && { stream_id: streamId }),
      ...(seq !== undefined && { stream_seq: seq }),
    })
  expect([admits('a', 2), admits('a', 7), admits('a', 5), admits(undefined, 7), admits('a', undefined)]).toEqual([
    false,
    true,
    false,
    false,
    true,
  ])
  expect(onSegmentChange).not.toHaveBeenCalled()
  // Each stream keeps its own mark, so "a" still refuses 5 after the change. The odd id would go
  // wrong as a key of a plain object.
  expect([admits('__proto__', 5), admits('a', 5), cursor.streamId, cursor.lastSeq]).toEqual([
    true,
    false,
    '__proto__',
    5,
  ])
  expect(onSegmentChange.mock.calls).toEqual([['__proto__']])
})

// The fifth wait would be 2000 * 2 ** 4 = 32,000 and is cut to 30,000.
test('waits double up to a limit', () => expect(doublingDelays(5)).toEqual([2000, 4000, 8000, 16_000, 30_000]))
