/*
 * Runs the engine against a simulated service whose traffic can be cut, held back or answered with
 * errors, and compares what the page is told with what the service has saved. Most of the cases
 * turn on one question: whether a message whose answer was lost did arrive, since sending it again
 * would then save it twice. Time is faked, and `ended` lets it pass until a send has told its
 * outcome.
 */
import type { OrvekTransport } from '@quendal/backend/transport'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { engineFor, passTime } from '../testing/service'

// Retries and time limits run on this clock, so the 300 seconds that `ended` grants by default
// cost no real waiting.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

type Sent = ReturnType<ReturnType<typeof engineFor>['send']>

/**
 * Waits for the outcome and not for a terminal phase, so a run that looks finished while its send
 * is still busy isn't taken for done.
 */
async function ended(sent: Sent, seconds = 300) {
  await passTime(seconds, () => sent.told.outcome !== undefined)
  return { phase: sent.phase(), text: sent.text(), problem: sent.problem()?.kind ?? null, outcome: sent.told.outcome }
}

test('a message becomes a run, whose answer streams in', async () => {
  const { send, saved, posts } = engineFor({ surface: 'chat', app: { sourceApp: 'test' }, reads: ['a'] })
  const sent = send('Hello to you', { conversationId: null, newConversationId: 'c' })
  expect(sent.phase()).toBe('starting')
  await passTime(1)
  // One second in, only part of the answer is there, which shows that the text arrives piece by
  // piece.
  expect([sent.phase(), sent.text()]).toEqual(['running', 'Hello to '])
  expect(await ended(sent)).toMatchObject({ phase: 'complete', text: 'Hello to you' })
  expect(await saved()).toEqual(['user: Hello to you', 'assistant: Hello to you'])
  const [post] = posts()
  // The engine adds "delegated-hold-v1" to the host's own `reads`, and sends the proposed
  // conversation id together with `is_new`.
  expect(JSON.parse(post?.body ?? '')).toMatchObject({
    client: { surface: 'chat', reads: ['a', 'delegated-hold-v1'] },
    source_app: 'test',
    conversation_id: 'c',
    is_new: true,
    store: true,
    organization_id: 'aaaaaaaa-0000-4000-8000-000000000001',
    user_input: 'Hello to you',
    initiation: 'user',
    stream: true,
  })
  expect(await ended(send('And again'))).toMatchObject({ phase: 'complete', text: 'And again' })
  // A timer still pending here would mean that a finished send goes on watching its run. Polled,
  // as the last cleanup may come a little after the outcome.
  await expect.poll(() => vi.getTimerCount()).toBe(0)
})

const FIRST_SEND = { conversationId: null, newConversationId: 'c' }
/**
 * "before" loses the request on its way, so the service never sees it; "after" loses only the
 * answer, so the service is already at work. To the page both look like the same broken
 * connection.
 */
const CUT_BEFORE = { kind: 'cut', when: 'before' } as const
const CUT_AFTER = { kind: 'cut', when: 'after' } as const
const TURNS = { path: '/ai/agents', method: 'POST' }
/**
 * Joining a stream and asking for the status share a path, and only the method tells their faults
 * apart.
 */
const REJOINS = { path: '/runtime/operations', method: 'POST' }
const STATUS = { path: '/runtime/operations', method: 'GET' }
/**
 * What a single delivery leaves behind. A message that was taken twice would add lines to it.
 */
const WHOLE = ['user: Hello to you', 'assistant: Hello to you']

type Service = ReturnType<typeof engineFor>

// The number is how many times the start is posted, lost posts included: 2 for a request that
// never arrived, being the lost one and its repeat, and 1 wherever the first did arrive and has to
// be found.
test.each<[string, (service: Service) => void, number]>([
  [
    'a request that never arrives is sent again',
    ({ traffic }) => traffic.addFault({ ...TURNS, answer: CUT_BEFORE }),
    2,
  ],
  ['a request that arrived is found', ({ traffic }) => traffic.addFault({ ...TURNS, answer: CUT_AFTER }), 1],
  [
    'an answer that takes too long to begin is found',
    ({ traffic }) => traffic.addFault({ ...TURNS, answer: { kind: 'hang', when: 'after' } }),
    1,
  ],
  [
    'the status is asked for until it is there',
    ({ traffic }) => {
      traffic.addFault({ ...TURNS, answer: CUT_AFTER })
      // The start's answer is lost first, so that the status is needed at all; then three
      // questions fail and the fourth gets through.
      traffic.addFault({ ...STATUS, answer: CUT_BEFORE, times: 3 })
    },
    1,
  ],
  [
    'a stream that breaks is joined again',
    ({ traffic }) => {
      // The first stream breaks off and the one that joins it falls silent, so the recovery has to
      // survive a fault of its own.
      traffic.addFault({ ...TURNS, answer: { kind: 'stream', fault: 'cut-in-line', after: 6 } })
      traffic.addFault({ ...REJOINS, answer: { kind: 'stream', fault: 'silence', after: 6 } })
    },
    1,
  ],
])('%s, and nothing is sent twice', async (_, spoil, posts) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const service = engineFor()
  spoil(service)
  const sent = service.send('Hello to you', FIRST_SEND)
  expect(await ended(sent)).toMatchObject({ phase: 'complete', text: 'Hello to you', problem: null })
  // Both halves count: the saved lines show that nothing was doubled, and the number of posts
  // shows that the service didn't have to sort out a needless repeat.
  expect([await service.saved(), service.posts('/ai/agents').length]).toEqual([WHOLE, posts])
  await expect.poll(() => vi.getTimerCount()).toBe(0)
})

test('a request that arrives after all is adopted, although the database has said that it is absent', async () => {
  const service = engineFor({ startArrived: () => 'absent' })
  service.traffic.addFault({ ...TURNS, answer: { kind: 'hang', when: 'before' } })
  // Lets the held request go at the very moment the engine decides to send again, so the original
  // and its repeat are both under way.
  const onResending = vi.fn(() => service.traffic.release('go-on'))
  const sent = service.send('Hello to you', { ...FIRST_SEND, onResending })
  expect(await ended(sent)).toMatchObject({ phase: 'complete', text: 'Hello to you' })
  // The callback ran once, with 1, and the two requests still left a single exchange.
  expect([onResending.mock.calls, await service.saved()]).toEqual([[[1]], WHOLE])
})

test('words go out again only when their first request is certainly called off', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // Holds the first request back, loses the given number of cancels, and lets the request go only
  // after the send has told its outcome, when a repeat would already have been made.
  const late = async (cancelsLost: number | 'always') => {
    const service = engineFor()
    service.traffic.addFault({ ...TURNS, answer: { kind: 'hang', when: 'before' } })
    service.traffic.addFault({ path: '/ai/cancel', method: 'POST', answer: CUT_BEFORE, times: cancelsLost })
    const { phase, problem } = await ended(service.send('Hello to you', FIRST_SEND))
    service.traffic.release('go-on')
    await passTime(10)
    return { phase, problem, saved: await service.saved() }
  }
  // With one cancel lost, the next one gets through; the words may then go out again, and the late
  // original adds nothing.
  expect(await late(1)).toEqual({ phase: 'complete', problem: null, saved: WHOLE })
  // Without a confirmed cancel the send gives up. The original does arrive afterwards, so a repeat
  // would have saved the message twice.
  expect(await late('always')).toEqual({ phase: 'failed', problem: 'send_unconfirmed', saved: WHOLE })
})

test('a proxy that fails behind a message which went through does not have it sent again', async () => {
  const service = engineFor()
  let isFirst = true
  const transport: OrvekTransport = {
    async fetch(path, request) {
      const response = await service.transport.fetch(path, request)
      // Only the first start has its answer replaced, and only after the service has handled it;
      // the requests that find the run again pass untouched.
      if (!isFirst || !path.startsWith('/ai/agents')) return response
      isFirst = false
      return new Response('<h1>Something went wrong</h1>', { status: 500 })
    },
  }
  const sent = engineFor({ transport }).send('Hello to you', FIRST_SEND)
  expect(await ended(sent)).toMatchObject({ phase: 'complete', text: 'Hello to you', problem: null })
  expect(await service.saved()).toEqual(WHOLE)
})

test('after three attempts that never arrived the words are not sent', async () => {
  const service = engineFor()
  service.traffic.addFault({ ...TURNS, answer: CUT_BEFORE, times: 'always' })
  const sent = service.send('Hello to you', FIRST_SEND)
  expect(await ended(sent)).toMatchObject({ phase: 'failed', problem: 'lost_before_start' })
  expect(sent.problem()).toMatchObject({
    message: "Couldn't reach the AI server. Your message wasn't sent — send it again.",
    details: { left: true, cause_name: 'NetworkError' },
  })
  // Three different ids show that each attempt goes out under its own, so one attempt can be told
  // from another.
  const ids = service.posts('/ai/agents').map(({ headers }) => headers['x-request-id'])
  expect(new Set(ids).size).toBe(3)
})

test('nobody can tell what became of a message while the service gives no answer at all', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const { traffic, send } = engineFor()
  // A fault without path or method hits every request. The test before this one loses only the
  // starts, so there the engine can still learn that nothing arrived; here it can't, and the
  // problem is `send_unconfirmed` instead.
  traffic.addFault({ answer: CUT_BEFORE, times: 'always' })
  expect(await ended(send('Hello'))).toMatchObject({ phase: 'failed', problem: 'send_unconfirmed' })
})

// A code in the body wins over the status: 503 alone gives "unavailable", but with "draining" it
// gives that code. The server's own words are trimmed and set into a sentence for "draining", and
// shown as they are for "out_of_credits".
test.each([
  [401, {}, 'signed_out', 'Signed out · Sign in to send'],
  [429, {}, 'rate_limited', "You're sending too fast. Wait a moment, then press Retry."],
  [503, { message: 'x' }, 'unavailable', 'The assistant is not available right now. Press Retry in a minute.'],
  [500, {}, 'http_500', 'The server could not take this message. Press Retry to send it again.'],
  [
    503,
    { code: 'draining', user_message: 'One moment. ' },
    'draining',
    'The server could not take this message: One moment. Press Retry to send it again.',
  ],
  [
    409,
    { code: 'run_in_flight' },
    'run_in_flight',
    'This chat is still answering another message. Press Retry once that answer is done.',
  ],
  [402, { code: 'out_of_credits', user_message: 'No points left.' }, 'out_of_credits', 'No points left.'],
])('a refusal with status %i %j', async (status, body, kind, message) => {
  const { traffic, send } = engineFor()
  traffic.addFault({ ...TURNS, answer: { kind: 'status', status, body } })
  const sent = send('Hello', FIRST_SEND)
  await ended(sent)
  expect(sent.problem()).toMatchObject({ kind, message })
})

test('a message waits for the answer before it, and not for ever', async () => {
  const service = engineFor()
  const first = service.send('One two three four', FIRST_SEND)
  await passTime(1)
  const second = service.send('And me')
  await ended(second)
  expect([first.phase(), second.phase()]).toEqual(['complete', 'complete'])
  // The first two lines belong to the first exchange.
  expect((await service.saved()).slice(2)).toEqual(['user: And me', 'assistant: And me'])
  service.lives.answerLine = 100
  service.send('One two three four')
  await passTime(1)
  // This time the answer in front outlasts the wait, and the message behind it must give up within
  // the 130 seconds.
  expect(await ended(service.send('Too late'), 130)).toMatchObject({ phase: 'failed', problem: 'run_in_flight' })
})

// Each case changes one option of the host, and the expected problem names only the fields that
// matter to it.
test.each<[string, Parameters<typeof engineFor>[0], object]>([
  ['nobody is signed in', { context: () => ({}) }, { kind: 'signed_out' }],
  ['no organization is chosen', { context: () => ({ userId: 'ada' }) }, { kind: 'organization_context_required' }],
  [
    'the gate says no',
    { gate: () => ({ allowed: false, code: 'x', userMessage: 'No' }) },
    { kind: 'x', message: 'No' },
  ],
  [
    'the gate throws',
    {
      // A gate that throws counts as a refusal, with a kind of its own.
      gate() {
        throw new Error('Broken')
      },
    },
    { kind: 'conversation_home_unknown' },
  ],
  [
    'the host throws',
    {
      context() {
        throw new Error('Broken')
      },
    },
    { kind: 'lost_before_start', details: { not_sent: true, step: 'prepare', cause_message: 'Broken' } },
  ],
  [
    'no guest can be made',
    { ensureIdentity: async () => Promise.reject(new Error('Broken')) },
    { message: "Not sent: your guest session couldn't be started. Press Retry.", details: { step: 'guest' } },
  ],
  [
    'the chat is confidential',
    { backend: () => ({ reach: 'nothing-leaves', transport: { fetch: vi.fn() } }) },
    { kind: 'confidential_thread_cloud_target_refused' },
  ],
])('nothing is sent when %s', async (_, options, problem) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const service = engineFor(options)
  const sent = service.send('Hello', FIRST_SEND)
  await ended(sent, 2)
  expect(sent.problem()).toMatchObject(problem)
  // The empty filter matches every request, so not even a status question or a cancel may have
  // gone out.
  expect(service.traffic.requests({})).toEqual([])
})

test('a thousand runs that were cut off and found again leave nothing behind', async () => {
  const service = engineFor({}, { answerLine: 0 })
  // One signal serves all thousand sends, so a listener that each run left on it would add up.
  const { signal } = new AbortController()
  const [added, removed] = [vi.spyOn(signal, 'addEventListener'), vi.spyOn(signal, 'removeEventListener')]
  service.traffic.addFault({ ...TURNS, answer: { kind: 'stream', fault: 'cut', after: 6 }, times: 'always' })
  for (let run = 0; run < 1000; run += 1) {
    // A conversation of its own for each run, so that none has to wait for the one before.
    const sent = service.send('Hello to you', { ...FIRST_SEND, newConversationId: `c${run}`, signal })
    await passTime(10, () => sent.told.outcome !== undefined)
    expect(sent.phase()).toBe('complete')
  }
  // Pending timers, and listeners added but not removed; both must come back to zero.
  const left = () => [vi.getTimerCount(), added.mock.calls.length - removed.mock.calls.length]
  // The last run may still be closing its stream.
  await passTime(10, () => left().every((count) => count === 0))
  expect(left()).toEqual([0, 0])
})
