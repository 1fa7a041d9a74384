/*
 * Plays stops, withdrawals, provider retries and rejoins against the test service, with the clock
 * under the test's control. Each test sends a turn, lets some seconds pass, stops or disturbs it,
 * and then compares the outcome told to the sender with the phase, the text and what the service
 * has kept. Faults added to the traffic hold, cut or replace single responses, which puts a stop
 * at an exact point of a turn's way.
 */
import type { OrvekTransport } from '@quendal/backend/transport'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createRunStore } from '../run'
import { engineFor, passTime } from '../testing/service'
import { createTurnStore, turnVisibleText } from '../turn'

// Waits such as the 1.5 seconds after an answered cancel pass on the fake clock, so even 300
// seconds cost no real time.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

type Service = ReturnType<typeof engineFor>
type Sent = ReturnType<Service['send']>

const CANCELS = { path: '/ai/cancel', method: 'POST' }
const TURNS = { path: '/ai/agents', method: 'POST' }
const FIRST_SEND = { conversationId: null, newConversationId: 'c' }
/**
 * Ten words, so that the text shows how far an answer had come when it was stopped.
 */
const LONG = 'One two three four five six seven eight nine ten'

/**
 * Lets time pass until the sender has been told an outcome, for 300 seconds at most. If none has
 * come by then, the result is undefined and the comparison fails.
 */
const settled = async ({ told }: Sent, seconds = 300) => {
  await passTime(seconds, () => told.outcome !== undefined)
  return told.outcome
}

test('a stopped answer ends where the person saw it end', async () => {
  const { engine, send, saved } = engineFor()
  const sent = send(LONG, { ...FIRST_SEND, takesBackStoppedTurn: true })
  // By now the answer has begun, so the turn isn't taken back although the sender allows it. The
  // outcome therefore has no withdrawn field.
  await passTime(1.5)
  await engine.stop(sent.run)
  expect(await settled(sent)).toEqual({ conversationId: 'c' })
  expect([sent.phase(), sent.text(), await saved()]).toEqual([
    'stopped',
    'One two three',
    [`user: ${LONG}`, 'assistant: One two three '],
  ])
})

test('a turn that is stopped before its answer begins comes back', async () => {
  const { engine, send, saved } = engineFor({}, { answerLine: 5 })
  const onTakingBack = vi.fn()
  const sent = send(LONG, { ...FIRST_SEND, takesBackStoppedTurn: true, onTakingBack })
  // After one second nothing of the answer is there yet, which is the condition for taking the
  // turn back.
  await passTime(1)
  await engine.stop(sent.run)
  expect(await settled(sent)).toMatchObject({ withdrawn: true, pointsCharged: 0 })
  expect([sent.phase(), await saved(), onTakingBack.mock.calls.length]).toEqual(['stopped', [], 1])
})

test('a stop at the gate prevents the request', async () => {
  // This gate never answers, so nothing but the stop can end the run. The outcome says withdrawn
  // although the sender didn't ask for a way back, since no request has left the page.
  const { engine, send, traffic } = engineFor({ gate: () => new Promise(() => {}) })
  const sent = send(LONG)
  await passTime(1)
  await engine.stop(sent.run)
  expect([await settled(sent), sent.phase(), traffic.requests({})]).toEqual([
    { conversationId: 'c', withdrawn: true },
    'stopped',
    [],
  ])
})

// The columns are the sender's takesBackStoppedTurn, whether the request hangs before or after the
// service has handled it, and the fields that the outcome must at least have.
test.each<[string, boolean | 'until-taken', 'before' | 'after', object]>([
  ['stays without a way back', false, 'before', {}],
  ['comes back', true, 'before', { withdrawn: true }],
  ['comes back from the service', true, 'after', { withdrawn: true }],
  ['comes back if the service never had it', 'until-taken', 'before', { withdrawn: true }],
])('a turn stopped on its way %s', async (_, takesBackStoppedTurn, when, outcome) => {
  const { engine, send, traffic, transport } = engineFor({}, { answerLine: 5 })
  traffic.addFault({ ...TURNS, answer: { kind: 'hang', when } })
  const sent = send(LONG, { ...FIRST_SEND, takesBackStoppedTurn })
  await passTime(1)
  await engine.stop(sent.run)
  // The held request is cut only after the stop, so the send learns of its failure when the run is
  // already being stopped.
  traffic.release('cut')
  expect(await settled(sent)).toMatchObject(outcome)
  expect(sent.phase()).toBe('stopped')
  // The service may not know the conversation at all. If it does, the conversation must be empty.
  const kept = await transport.fetch('/cx/conversations/c')
  if (kept.ok) expect(await kept.json()).toMatchObject({ messages: [] })
})

test('a turn that comes back between two attempts never runs, however late its first request arrives', async () => {
  let asked = 0
  // The count is compared before it goes up: the first attempt sees 0 and passes, the second sees
  // 1 and waits forever. The stop thus falls between two attempts, while the first request still
  // hangs.
  const gate = () => (asked++ === 0 ? { allowed: true } : new Promise<never>(() => {}))
  const { engine, send, traffic, agents } = engineFor({ gate })
  traffic.addFault({ ...TURNS, answer: { kind: 'hang', when: 'before' } })
  const sent = send(LONG, { ...FIRST_SEND, takesBackStoppedTurn: true })
  await passTime(60, () => asked === 2)
  await engine.stop(sent.run)
  expect(await settled(sent)).toEqual({ conversationId: 'c', withdrawn: true })
  await passTime(1)
  // Only now does the first request reach the service, after the turn was withdrawn. It must not
  // leave a message behind.
  traffic.release('go-on')
  await passTime(1)
  expect(agents.conversation('c', 'ada')?.messages ?? []).toEqual([])
})

test('an interrupted turn of a stored chat stays with the service', async () => {
  const { engine, send, traffic } = engineFor()
  traffic.addFault({ ...TURNS, answer: { kind: 'hang', when: 'after' } })
  const sent = send(LONG, { ...FIRST_SEND, takesBackStoppedTurn: true })
  await passTime(1)
  // Only a stop in the mode 'cancel' may take a turn back, so the interrupted turn stays even
  // though no answer was seen.
  await engine.stop(sent.run, { mode: 'interrupt' })
  traffic.release('cut')
  expect(await settled(sent)).toEqual({ conversationId: 'c' })
})

test('only an answered cancel counts, and a run that is found again is still stopped', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const { engine, send, traffic, posts } = engineFor()
  // Both cancels that the test sends are cut and both stops reject, which leaves the run stopping.
  // The third cancel comes without a further stop, once the cut stream has been found again.
  traffic.addFault({ ...CANCELS, answer: { kind: 'cut', when: 'before' }, times: 2 })
  traffic.addFault({ ...TURNS, answer: { kind: 'stream', fault: 'cut', after: 9 } })
  const sent = send(LONG, FIRST_SEND)
  await passTime(1)
  await expect(engine.stop(sent.run)).rejects.toThrow()
  await expect(engine.stop(sent.run)).rejects.toThrow()
  expect(sent.phase()).toBe('stopping')
  await settled(sent)
  expect([sent.phase(), posts('/ai/cancel').length]).toEqual(['stopped', 3])
  // The third cancel was answered, so another stop shares that answer and posts nothing.
  await engine.stop(sent.run)
  expect(posts('/ai/cancel')).toHaveLength(3)
})

test('a stop ends the run although the service goes on', async () => {
  const { engine, send, traffic } = engineFor()
  const sent = send(LONG, FIRST_SEND)
  await passTime(1)
  // The service accepts the cancel but goes on with its answer, so the page has to end the run by
  // itself.
  traffic.addFault({ ...CANCELS, answer: { kind: 'status', status: 200, body: {} } })
  await engine.stop(sent.run)
  expect(sent.phase()).toBe('stopping')
  // This is the time that stop.ts gives the service after an answered cancel. The words that
  // arrive later must not change the text, as the last check shows.
  await passTime(1.5)
  expect([sent.phase(), sent.text()]).toEqual(['stopped', 'One two'])
  await settled(sent)
  expect(sent.text()).toBe('One two')
})

/** Lets six POSTs through at a time, as the page engine does, each until its response has ended. */
function crowded(transport: OrvekTransport): OrvekTransport {
  let free = 6
  const waiting: (() => void)[] = []
  const release = () => {
    free += 1
    waiting.shift()?.()
  }
  return {
    async fetch(path, request = {}) {
      if (request.method !== 'POST') return transport.fetch(path, request)
      if (free === 0) await new Promise<void>((resolve) => waiting.push(resolve))
      free -= 1
      // An abort, a failed fetch and the end of the body can all call end for one request. The
      // flag lets only the first give the slot back; otherwise an aborted fetch would free two.
      let isHeld = true
      const end = () => {
        if (isHeld) release()
        isHeld = false
      }
      // The body of an aborted request doesn't reach its flush, so the abort has to free the slot.
      request.signal?.addEventListener('abort', end)
      try {
        const response = await transport.fetch(path, request)
        // The slot stays taken while the body is being read, and flush frees it at the end.
        // Passing the old response as the second argument keeps its status and headers.
        return new Response(response.body?.pipeThrough(new TransformStream({ flush: end })), response)
      } catch (failure) {
        end()
        throw failure
      }
    },
  }
}

test('a page that reads eight answers can stop any of them, and all others end whole', async () => {
  const service = engineFor({}, { answerLine: 3 })
  // The second engine talks to the first one's service through the crowded transport, so saved
  // texts and agents are read from service.
  const { engine, send } = engineFor({ transport: crowded(service.transport) })
  const sent = Array.from({ length: 8 }, (_, at) => send(LONG, { ...FIRST_SEND, newConversationId: `c${at}` }))
  await passTime(5)
  const [first, ...others] = sent
  if (!first) throw new Error('nothing was sent')
  // Not awaited yet, because the cancel is a POST too and has to find a slot among the six.
  const stopping = engine.stop(first.run)
  await passTime(5, () => first.phase() === 'stopped')
  expect(first.phase()).toBe('stopped')
  await stopping
  await passTime(300, () => sent.every(({ told }) => told.outcome !== undefined))
  expect(others.map((one) => one.phase())).toEqual(others.map(() => 'complete'))
  // One chat from the first six and one from the two beyond them.
  for (const at of [1, 7]) expect(await service.saved(`c${at}`)).toEqual([`user: ${LONG}`, `assistant: ${LONG}`])
  // The last answer is told of a moment before its connection has let go.
  await passTime(5, () => vi.getTimerCount() === 0)
  // The ids run from c0 to c7, so c8 must not exist. No timer may be left either.
  expect([vi.getTimerCount(), service.agents.conversation('c8', 'ada')]).toEqual([0, undefined])
})

test('a retry of the provider can be hurried or called off', async () => {
  const { engine, send } = engineFor({}, { answerLine: 0.1 })
  const waiting = async () => {
    const sent = send('retry', FIRST_SEND)
    // The run now offers a retry in its snapshot, and both calls below depend on that offer.
    await passTime(30, () => sent.run.getSnapshot().retry !== null)
    return sent
  }
  const first = await waiting()
  expect(first.text()).toBe('')
  expect(await engine.retryNow(first.run)).toBe(true)
  await passTime(1)
  expect(first.text()).toContain('The second')
  await settled(first)
  // The run has ended and offers no retry any more, so the call does nothing and says false.
  expect(await engine.retryNow(first.run)).toBe(false)
  const second = await waiting()
  expect(await engine.cancelRetry(second.run)).toBe(true)
  await settled(second)
  expect(second.phase()).toBe('stopped')
})

test('a page that opens again joins the run, from its first word', async () => {
  const { engine, send } = engineFor()
  const sent = send(LONG, FIRST_SEND)
  await passTime(2)
  // Fresh stores play the reopened page, which knows nothing but the conversation and the request
  // id.
  const [runStore, messageStore] = [createRunStore(), createTurnStore()]
  const requestId = sent.run.getSnapshot().requestId ?? ''
  const done = engine.rejoin({ runStore, messageStore, run: { conversationId: 'c', requestId } })
  // The phase changes within the call itself, before any time has passed.
  expect(runStore.getSnapshot().phase).toBe('reconnecting')
  await passTime(60)
  await done
  expect([runStore.getSnapshot().phase, turnVisibleText(messageStore.getSnapshot())]).toEqual(['complete', LONG])
})
