import { readdirSync } from 'node:fs'
import { join } from 'node:path'
import { createOrvekTransport, type OrvekTransport } from '@quendal/backend/transport'
import {
  cancelRun,
  continueConversation,
  resumeConversation,
  retryRunNow,
  startAgentRun,
  withdrawTurn,
} from '@quendal/intelligence/requests'
import { openRunStream, postForStream, type RunStream, requestAgentJson } from '@quendal/intelligence/streams'
import { textFieldOf } from '@quendal/kit/unknown-value'
import { afterEach, expect, test, vi } from 'vitest'
import type { StreamFaultKind } from '../control/stream-faults'
import { agentsInProcess } from './in-process'

const QUICK = { answerLine: 0 }

function serviceFor(lives = {}) {
  const service = agentsInProcess({ ...QUICK, ...lives })
  const as = (person: string): OrvekTransport =>
    createOrvekTransport({
      baseUrl: 'https://agents.test',
      credentials: { kind: 'scoped', token: person },
      fetchImpl: service.fetch,
    })
  return { ...service, as, ada: as('ada') }
}

const named = (transport: OrvekTransport, id: string): OrvekTransport => ({
  fetch: (path, request = {}) =>
    transport.fetch(path, { ...request, headers: { ...request.headers, 'X-Request-ID': id } }),
})

async function linesOf({ events }: Pick<RunStream, 'events'>) {
  const lines: { event: string; data?: unknown; stream_seq?: number }[] = []
  for await (const line of events) lines.push(line)
  return lines
}

const textOf = (lines: readonly { data?: unknown; event: string }[]) =>
  lines.map(({ event, data }) => (event === 'chunk' ? (data as { text: string }).text : '')).join('')

const rejoined = async (transport: OrvekTransport, id: string | null) =>
  openRunStream(await postForStream(transport, `/runtime/operations/${id}/rejoin`, { body: {} }))

const messagesOf = async (transport: OrvekTransport, id: string | null) => {
  const { messages } = (await requestAgentJson(transport, `/cx/conversations/${id}`)) as {
    messages: { role: string; text: string }[]
  }
  return messages.map(({ role, text }) => `${role}: ${text}`)
}

afterEach(() => vi.useRealTimers())

test('an answer goes on without listeners, and comes again from its first line', async () => {
  const { ada } = serviceFor()
  const run = await startAgentRun(ada, 'demo', { user_input: 'Hello to you' })
  await run.events.return()
  const lines = await linesOf(await rejoined(ada, run.requestId))
  expect([textOf(lines), lines.at(-1)]).toMatchObject(['Hello to you', { event: 'end', data: { reason: 'complete' } }])
  expect(await linesOf(await rejoined(ada, run.requestId))).toEqual(lines)
  expect(lines.map(({ stream_seq }) => stream_seq)).toEqual(lines.map((_, at) => at + 1))
  expect(await messagesOf(ada, run.conversationId)).toEqual(['user: Hello to you', 'assistant: Hello to you'])
})

test('a request that comes twice is one turn, and another with the same words is a second one', async () => {
  const { ada } = serviceFor()
  const first = await startAgentRun(named(ada, 'one'), 'demo', { user_input: 'Again', conversation_id: 'c' })
  await linesOf(first)
  await linesOf(await continueConversation(named(ada, 'one'), 'c', { user_input: 'Again' }))
  await linesOf(await continueConversation(named(ada, 'two'), 'c', { user_input: 'Again' }))
  expect(await messagesOf(ada, 'c')).toEqual(['user: Again', 'assistant: Again', 'user: Again', 'assistant: Again'])
})

test('a conversation answers one message at a time', async () => {
  const { ada } = serviceFor({ answerLine: 10 })
  const run = await startAgentRun(ada, 'demo', { user_input: 'Wait' })
  const second = continueConversation(ada, run.conversationId ?? '', { user_input: 'Me too' })
  await expect(second).rejects.toMatchObject({ status: 409, code: 'run_in_flight' })
  await cancelRun(ada, run.requestId ?? '')
  expect((await linesOf(run)).at(-1)).toMatchObject({ data: { reason: 'cancelled' } })
})

test("what belongs to somebody else isn't there", async () => {
  const { ada, as } = serviceFor()
  const ben = as('ben')
  const { requestId, conversationId, ...run } = await startAgentRun(ada, 'demo', { user_input: 'Secret' })
  await linesOf(run)
  const [request, chat] = [requestId ?? '', conversationId ?? '']
  for (const asked of [
    rejoined(ben, request),
    continueConversation(ben, chat, { user_input: 'Hi' }),
    startAgentRun(ben, 'demo', { conversation_id: chat, user_input: 'Hi' }),
    withdrawTurn(ben, chat, request),
    retryRunNow(ben, request),
    requestAgentJson(ben, `/cx/conversations/${chat}`),
    requestAgentJson(ben, `/ai/conversations/${chat}/inbox`),
    requestAgentJson(ben, `/runtime/operations/by-link/conversation/${chat}`),
  ]) {
    await expect(asked).rejects.toMatchObject({ status: 404 })
  }
  await expect(resumeConversation({ fetch: (path) => serviceFor().fetch(`https://agents.test${path}`) }, chat))
    .rejects //
    .toMatchObject({ status: 401 })
})

/** Answers come only while the test moves the clock. */
function clockedService() {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] })
  return serviceFor({ answerLine: 1 })
}

test('a stopped answer keeps what the person has seen, and its turn can be taken back', async () => {
  const { ada } = clockedService()
  const run = await startAgentRun(named(ada, 'r'), 'demo', { user_input: 'One two three '.repeat(50) })
  await vi.advanceTimersByTimeAsync(5000)
  let seen = 0
  for (let text = ''; text !== 'two '; ) {
    const { value } = await run.events.next()
    seen = value?.stream_seq ?? 0
    text = textOf([value ?? { event: '' }])
  }
  await expect(withdrawTurn(ada, run.conversationId ?? '', 'r')).rejects.toMatchObject({ code: 'turn_not_stopped' })
  await cancelRun(ada, 'r', { seenSeq: seen })
  await expect.poll(async () => (await messagesOf(ada, run.conversationId)).at(-1)).toBe('assistant: One two ')
  const { withdrawn_message_ids: ids } = (await withdrawTurn(ada, run.conversationId ?? '', 'r')) as Record<
    string,
    string[]
  >
  expect([ids?.length, await messagesOf(ada, run.conversationId)]).toEqual([2, []])
})

test('a request that was cancelled before it came never runs', async () => {
  const { ada } = serviceFor()
  await cancelRun(ada, 'early')
  const run = await startAgentRun(named(ada, 'early'), 'demo', { user_input: 'Too late', conversation_id: 'c' })
  expect(await linesOf(run)).toMatchObject([{ data: { code: 'request_cancelled' } }, { event: 'end' }])
  expect(await messagesOf(ada, 'c')).toEqual([])
})

test.each(['turn_end', 'next_boundary'])('a message that waits for %s reaches the agent once', async (delivery) => {
  const { ada } = clockedService()
  const run = await startAgentRun(ada, 'demo', { user_input: 'First part.\n\nSecond part.' })
  const inbox = `/ai/conversations/${run.conversationId}/inbox`
  const body = { kind: 'user_message', text: 'And me?', delivery }
  const queued = (await requestAgentJson(ada, inbox, { method: 'POST', body })) as Record<string, unknown>
  const taken = (await requestAgentJson(ada, inbox, { method: 'POST', body })) as Record<string, unknown>
  expect(queued.run_active).toBe(true)
  await requestAgentJson(ada, `${inbox}/${taken.injection_id}?reason=withdrawn`, { method: 'DELETE' })
  const lines = linesOf(run)
  await vi.advanceTimersByTimeAsync(60_000)
  await lines
  const isSteered = delivery === 'next_boundary'
  expect(await messagesOf(ada, run.conversationId)).toEqual([
    'user: First part.\n\nSecond part.',
    `assistant: First part.\n\n${isSteered ? '' : 'Second part.'}`,
    'user: And me?',
    'assistant: And me?',
  ])
  const late = requestAgentJson(ada, `${inbox}/${queued.injection_id}`, { method: 'DELETE' })
  await expect(late).rejects.toMatchObject({ status: 409 })
})

test.each<[StreamFaultKind, string, object]>([
  ['cut', 'ä ö ', { fails: true }],
  ['cut-in-line', 'ä ö ', { fails: true }],
  ['cut-in-character', 'ä ö ', { fails: true }],
  ['end', 'ä ö ', { fails: false }],
  ['twice', 'ä ö ü ü ß ß ', { fails: false }],
  ['swapped', 'ä ö ß ü ', { fails: false }],
  ['noise', 'ä ö ü ß ', { fails: false }],
])('a stream with the fault "%s"', async (fault, text, expected) => {
  const { ada, traffic } = serviceFor()
  const BEFORE_TEXT = 5
  traffic.addFault({ path: '/ai/agents', answer: { kind: 'stream', fault, after: BEFORE_TEXT + 2 } })
  const run = await startAgentRun(ada, 'demo', { user_input: 'ä ö ü ß ' })
  const lines: { event: string; data?: unknown }[] = []
  const fails = await (async () => {
    for await (const line of run.events) lines.push(line)
  })().then(
    () => false,
    () => true,
  )
  expect({ text: textOf(lines), fails }).toEqual({ text, ...expected })
  expect(textOf(await linesOf(await rejoined(ada, run.requestId)))).toBe('ä ö ü ß ')
})

test('tool calls for the page belong to one page at a time, and the turn goes on when all are answered', async () => {
  const { ada, lives } = serviceFor({ toolHold: 100 })
  const run = await startAgentRun(ada, 'demo', { user_input: 'page' })
  expect((await linesOf(run)).at(-1)).toMatchObject({ event: 'end', data: { reason: 'waiting_input' } })
  const conversation = `/ai/conversations/${run.conversationId}`
  const pending = (await requestAgentJson(ada, `${conversation}/pending_calls`)) as {
    call_id: string
    tool_name: string
  }[]
  expect(pending).toMatchObject([
    { tool_name: 'read_page', user_request_id: run.requestId },
    { tool_name: 'add_to_list' },
  ])
  const [first = '', second = ''] = pending.map(({ call_id: id }) => id)

  const post = (path: string, body: object) =>
    requestAgentJson(ada, `${conversation}/${path}`, { method: 'POST', body })
  const claim = async (page: string, takeover: boolean) =>
    (await post('tool_calls/claim', { instance_id: page, call_ids: [first], takeover })) as {
      claims: { state: string }[]
    }
  const claims = [await claim('b', true), await claim('a', false), await claim('b', true)]
  expect(claims.map(({ claims: [one] }) => one?.state)).toEqual(['held', 'claimed', 'elsewhere'])
  await post('tool_calls/release', { instance_id: 'a', call_ids: [first], reason: 'page_left' })
  expect((await claim('b', true)).claims[0]?.state).toBe('claimed')

  const answer = (page: string, id: string) =>
    post('tool_results', { instance_id: page, results: [{ call_id: id, output: { ok: true } }] })
  expect(await answer('a', first)).toMatchObject({ claimed_elsewhere: [first] })
  expect(await answer('b', first)).toMatchObject({ claimed_elsewhere: [], continuation_needed: false })
  await expect(resumeConversation(ada, run.conversationId ?? '')).rejects.toMatchObject({
    code: 'outstanding_delegated_calls',
  })
  expect(await answer('a', second)).toMatchObject({ continuation_needed: true, user_request_id: run.requestId })
  await expect(answer('a', second)).rejects.toMatchObject({ status: 404 })

  const resumed = await resumeConversation(ada, run.conversationId ?? '')
  expect([resumed.requestId, textOf(await linesOf(resumed))]).toEqual([run.requestId, 'Both are done.\n'])
  await expect(resumeConversation(ada, run.conversationId ?? '')).rejects.toMatchObject({ code: 'not_resumable' })
  lives.toolLease = 0
  await expect(claim('a', false)).rejects.toMatchObject({ status: 404 })
})

const SCRIPTS = readdirSync(join(import.meta.dirname, '../demo/answers')).map((file) => file.replace('.md', ''))

test.each(SCRIPTS)('the script "%s" is played to its end', async (name) => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const { ada } = serviceFor()
  const run = await startAgentRun(ada, 'demo', { user_input: `${name} please` })
  const lines = linesOf(run)
  await vi.advanceTimersByTimeAsync(60_000)
  expect((await lines).at(-1)?.event).toBe('end')
  const answer = (await messagesOf(ada, run.conversationId)).slice(1).join()
  expect(answer).not.toMatch(/^@|\$now/m)
  if (name === 'long') expect(answer).toHaveLength('assistant: '.length + 60_000)
})

test('a workflow has a log of its events, a stream from any of them, and a result', async () => {
  const { ada } = serviceFor()
  const started = await postForStream(ada, '/workflows/demo/runs', { body: { inputs: { user_input: 'Go' } } })
  const [first] = await linesOf(openRunStream(started))
  const id = textFieldOf(first?.data, 'run_id')
  const headers = { 'Last-Event-ID': '6' }
  const text = await (await ada.fetch(`/runs/${id}/events/stream`, { headers })).text()
  expect(text).toBe(
    `event: workflow_event\nid: 7\ndata: {"run_id":"${id}","node_id":"write","event":"node_completed"}\n\n` +
      `event: workflow_event\nid: 8\ndata: {"run_id":"${id}","event":"run_completed"}\n\n` +
      'event: end\ndata: {"status":"completed"}\n\n',
  )
  expect(await requestAgentJson(ada, `/runs/${id}`)).toMatchObject({ status: 'completed', answer: { value: 'Go' } })
  expect(await requestAgentJson(ada, `/runs/${id}/events?after_seq=2&limit=1`)).toMatchObject({
    events: [{ seq: 3, event_type: 'node_completed' }],
    has_more: true,
  })
})
