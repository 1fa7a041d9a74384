/*
 * Runs starts and their next turns against a test service on a fake clock, and checks what was
 * posted, what was saved and how the handles end. A test gets its own engine and service from
 * startsFor, and until moves the clock while a promise is pending. The number given as answerLine
 * spaces out the pieces of an answer, so tests can step into the middle of one. In most cases the
 * answer repeats the text that was sent, which makes the expected texts easy to derive.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { RunEngineOptions } from '../engine/options'
import { RunRefused } from '../refusals'
import { createRunRegistry } from '../registry'
import type { RunHandle } from '../run'
import { engineFor, passTime } from '../testing/service'
// Loaded ahead, since time flies while a test waits for them.
import '../outcome/read-outcome'
import '../queue'
import { responseFormatOfOutputSchema } from '.'
import type { StartRequest } from './request'
import { dedupeParts } from './turn-wire'

// The void matters because vitest gives a hook's return value a meaning: a returned function is
// run as cleanup.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

/**
 * A start without a surface key is refused as missing_provenance, so the helpers lay this under
 * each request.
 */
const BY_USER = { initiation: 'user', surfaceKey: 'test' } as const

/**
 * Awaiting the work directly would hang, since timers stand still until passTime moves them. Both
 * outcomes end the wait, and returning the work itself hands a rejection on to the caller.
 */
async function until<Answer>(work: Promise<Answer>, seconds = 600): Promise<Answer> {
  let isDone = false
  const done = () => {
    isDone = true
  }
  work.then(done, done)
  await passTime(seconds, () => isDone)
  return work
}

/**
 * Each call makes a new registry unless one is passed in, so two engines do not know each other's
 * runs even when they share a transport.
 */
function startsFor(options: Partial<RunEngineOptions> = {}, lives = {}) {
  const service = engineFor({ registry: createRunRegistry(), ...options }, lives)
  const start = (request: Partial<StartRequest>) =>
    until(service.engine.start({ ...BY_USER, ...request })) as Promise<RunHandle>
  // A post without a body is read as an empty record, so JSON.parse does not throw on it.
  const bodies = () => service.posts().map(({ path, body }) => [path, JSON.parse(body || '{}')] as const)
  return { ...service, start, bodies }
}

test('a start is there as soon as the service has it, and goes on from turn to turn', async () => {
  // The first piece of the answer is ten seconds off, so the run is already accepted and running
  // while its text is still empty.
  const { start, saved, bodies } = startsFor({}, { answerLine: 10 })
  const onConversationCreated = vi.fn()
  const run = await start({
    agentId: 'demo',
    input: { text: 'One two' },
    newConversationId: 'c',
    onConversationCreated,
    scope: { projectId: 'p', taskId: 't' },
  })
  expect([run.kind, run.getState().phase, run.getState().text]).toEqual(['agent', 'running', ''])
  expect(onConversationCreated).toHaveBeenCalledWith('c')
  expect(await until(run.result({ format: 'text' }))).toMatchObject({
    data: 'One two',
    error: null,
    conversationId: 'c',
  })
  // The run started in project 'p' and this turn names 'other', which has to replace it in the
  // next body.
  const asked = { text: 'And three', settings: { followUps: true }, scope: { projectId: 'other' } }
  const next = await until(run.continue(asked))
  expect((await until(next.result())).fullResponse).toBe('And three')
  // Two turns, each with a message of the user and one of the assistant.
  expect(await saved()).toHaveLength(4)
  expect(bodies()[1]).toMatchObject([
    '/ai/conversations/c',
    { user_input: 'And three', follow_ups: true, project_id: 'other' },
  ])
})

test('a start takes its place, its values and the usual things of its host along', async () => {
  // What the host puts under each turn: the expected body must show its tool, its project and its
  // debug setting beside the caller's own fields.
  const turnDefaults = vi.fn(() => ({ clientTools: ['read_page'], scope: { projectId: 'p' }, settings: { debug: 1 } }))
  const { start, bodies } = startsFor({ turnDefaults }, { answerLine: 0 })
  // The same file comes once as an input part and once as an attachment with metadata. Arrays in
  // toMatchObject must agree in length, so the single entry in user_input shows that the two
  // became one.
  const part = { type: 'file', id: 'f' }
  await start({
    mandate: 'demo.job',
    variables: { v: 1 },
    systemInstruction: 'Be brief.',
    save: { subject: { id: 's' } },
    contextAnchor: { resourceType: 'task', resourceId: 't' },
    input: { parts: [part] },
    attachments: [{ ...part, metadata: { size: 2 } }],
    context: { note: 'n' },
    client: { surface: 'other', hidden: true },
    surfaceName: 'chat',
  })
  expect(bodies()[0]).toMatchObject([
    '/ai/mandates/demo.job',
    {
      variables: { v: 1 },
      system_instruction: 'Be brief.',
      save: { subject: { id: 's' }, args: {} },
      context_anchor: { resource_type: 'task', resource_id: 't' },
      project_id: 'p',
      user_input: [part],
      context: { note: 'n' },
      debug: 1,
      tools: [{ kind: 'registered', name: 'read_page', delegate: true }],
      client: { surface: 'chat', capabilities: ['widget-handle'] },
    },
  ])
  // toMatchObject passes over fields it was not told about, so the absence of this one needs a
  // check of its own.
  expect(bodies()[0]?.[1].client.hidden).toBeUndefined()
})

// Each request is laid over BY_USER, which is why the first row has to blank the surface key to be
// without one.
test.each<[string, Partial<StartRequest>, Partial<RunRefused>]>([
  ['nobody says who starts it', { surfaceKey: '', agentId: 'a' }, { kind: 'missing_provenance' }],
  ['a chat is given a system prompt late', { conversationId: 'c', systemInstruction: 's' }, { kind: 'not_carried' }],
  ['there is no source of shortcuts', { shortcutId: 's' }, { kind: 'shortcut_source_missing', surfaceKey: 'test' }],
  ['there is no such conversation', { conversationId: 'gone', input: { text: 'Hi' } }, { kind: 'not_found' }],
  ['a next turn of a manual run says nothing', { manual: {}, conversationId: 'c' }, { kind: 'invalid_request' }],
])('a start is refused when %s', async (_, request, refusal) => {
  const { start } = startsFor()
  // Catching the rejection turns it into a value, so its class and its fields can both be checked.
  // A start that went through would give a handle and fail the first check.
  const failure = await start(request).catch((thrown: unknown) => thrown)
  expect(failure).toBeInstanceOf(RunRefused)
  expect(failure).toMatchObject(refusal)
})

test('a shortcut is started as what it stands for', async () => {
  const resolve = vi.fn(() => ({ target: { agentId: 'demo' }, userInput: 'Sum up', variables: { a: 1, b: 1 } }))
  const { start, bodies } = startsFor({ shortcuts: { resolve } }, { answerLine: 0 })
  // No input is given, so the shortcut's 'Sum up' becomes the text, and the surface values are
  // what the source receives as its scope.
  await start({ shortcutId: 's', surfaceValues: { x: 1 }, variables: { b: 2 } })
  expect(resolve).toHaveBeenCalledWith('s', { x: 1 })
  expect(bodies()[0]).toMatchObject(['/ai/agents/demo', { user_input: 'Sum up', variables: { a: 1, b: 2 } }])
  // The refusal's own words must reach the caller as the error's message.
  const refusing = startsFor({ shortcuts: { resolve: () => ({ refused: 'Choose a record first.' }) } })
  await expect(refusing.start({ shortcutId: 's' })).rejects.toMatchObject({
    kind: 'shortcut_not_runnable',
    message: 'Choose a record first.',
  })
})

test('a manual run brings its own definition, and goes on with it', async () => {
  const { start, saved } = startsFor({}, { answerLine: 0 })
  const manual = { modelId: 'm', messages: [{ role: 'system', content: 'Be brief.' }] }
  const run = await start({ manual, newConversationId: 'c', input: { text: 'Hi' } })
  expect([run.kind, (await until(run.result())).fullResponse]).toEqual(['manual', 'Hi'])
  // The next turn gives only a text, so the definition has to come from the run. Both the continue
  // and its result need the clock moved, hence the two waits.
  await until((await until(run.continue({ text: 'More' }))).result())
  expect(await saved()).toEqual(['user: Hi', 'assistant: Hi', 'user: More', 'assistant: More'])
})

test('what the page shows goes along, and the receipt of it is checked', async () => {
  const { start, bodies } = startsFor({}, { answerLine: 0 })
  const readScope = vi.fn(() => ({
    scope: { title: 'Harbour', id: 7 },
    contextEntries: [{ key: 'page', value: 'Text' }],
  }))
  // The mapping takes the surface value 'title' and sends it under the key 'subject', so 'Harbour'
  // is expected there. The context entry goes under its own key, 'page'.
  const scopeMappings = { subject: { mapType: 'surface_value', target: 'title' } }
  const run = await start({ agentId: 'demo', newConversationId: 'c', input: { text: 'Hi' }, readScope, scopeMappings })
  expect(bodies()[0]?.[1].context).toMatchObject({ subject: { content: 'Harbour' }, page: { content: 'Text' } })
  await until(run.result())
  // This turn brings its own scope, so readScope must not be asked again: its calls stay at the
  // single one with 'Hi'.
  await until(run.continue({ text: 'More', applicationScope: { title: 'Quay' } }))
  expect([readScope.mock.calls, bodies()[1]?.[0]]).toEqual([[['Hi']], '/ai/conversations/c'])
})

test('a dry run asks and starts nothing', async () => {
  const { engine, agents } = startsFor()
  const answer = await engine.dryRun({ ...BY_USER, agentId: 'demo', newConversationId: 'c' }, { previewDoor: 'x' })
  expect(answer).toMatchObject({ path: '/ai/agents/demo', body: { dry_run: true, preview_door: 'x' }, answer: {} })
  // The request named 'c' as its new conversation, and a dry run must leave the service without
  // it.
  expect(agents.conversation('c', 'ada')).toBeUndefined()
})

// Queueing lets the first answer finish before the new message is saved. Interrupting keeps only
// the part that had arrived, here 'One '.
test.each([
  ['after-current', ['user: One two three', 'assistant: One two three', 'user: And me', 'assistant: And me']],
  ['interrupt', ['user: One two three', 'assistant: One ', 'user: And me', 'assistant: And me']],
] as const)('a message that is sent "%s" into a chat that is answering', async (queue, messages) => {
  const { start, saved } = startsFor({}, { answerLine: 2 })
  await start({ agentId: 'demo', newConversationId: 'c', input: { text: 'One two three' } })
  // With pieces two seconds apart, the first word is out and the answer still goes on when the
  // second message comes.
  await passTime(2)
  const sent = await start({ conversationId: 'c', queue, input: { text: 'And me' } })
  expect(sent.kind).toBe(queue === 'interrupt' ? 'conversation' : 'queued')
  await passTime(30)
  expect(await saved()).toEqual(messages)
  // Nothing is being answered any more, so both modes start a turn at once and neither gives a
  // 'queued' handle.
  expect((await start({ conversationId: 'c', queue, input: { text: 'Alone' } })).kind).toBe('conversation')
})

test('a chat that is answering may be left alone', async () => {
  const { start } = startsFor({}, { answerLine: 2 })
  await start({ agentId: 'demo', newConversationId: 'c', input: { text: 'One two three' } })
  await expect(start({ conversationId: 'c', queue: 'reject', input: { text: 'No' } })).rejects.toMatchObject({
    kind: 'run_in_flight',
    message: 'This chat is still answering, so nothing was sent.',
  })
  // A single part, even an empty one, is enough for the refusal, though there is a text beside it.
  const files = { conversationId: 'c', queue: 'steer', input: { text: 'No', parts: [{}] } } as const
  await expect(start(files)).rejects.toThrow("Files can't wait in the queue, so nothing was sent.")
})

test('a run that asks the person goes on with the answer, also when its response is lost', async () => {
  const { start, traffic } = startsFor({}, { answerLine: 0 })
  // The second pass loses the response to the person's answer, yet must end with the same text in
  // the same conversation as the first.
  for (const isLost of [false, true]) {
    const run = await start({ mandate: 'demo.question', input: { text: 'question' } })
    expect(await until(run.result())).toMatchObject({ awaitingPerson: true })
    const lost = { path: '/mandates/runs', method: 'POST', answer: { kind: 'cut', when: 'after' } } as const
    // The fault is added only after the run has asked, so the start itself goes through untouched.
    if (isLost) traffic.addFault(lost)
    const next = await until(run.answer({ city: 'Lisbon' }))
    expect((await until(next.result({ format: 'text' }))).data).toContain('We deliver to Lisbon')
    expect(next.conversationId).toBe(run.conversationId)
  }
})

test('whoever wants only the result gets one, whatever happens', async () => {
  const { engine, traffic } = startsFor({}, { answerLine: 0 })
  // Unlike start, runToResult reports failures in the result's errorKind, so these cases expect
  // values and no rejection.
  const run = (request: Partial<StartRequest>, result = {}) =>
    until(engine.runToResult({ ...BY_USER, mandate: 'demo.job', result, ...request }))
  const json = await run({ input: { text: '{"a":1}' }, save: { subject: 's' } })
  expect(json).toMatchObject({ data: { a: 1 }, error: null, save: { state: 'not_saved' } })
  // The same text gave data above, so the refusal here comes from this throw alone.
  const finalize = () => {
    throw new Error('Too short')
  }
  expect(await run({ input: { text: '{"a":1}' } }, { finalize })).toMatchObject({ errorKind: 'output_refused' })
  // Answering inside the callback lets the same call go on to the final result instead of ending
  // with an open question.
  const onAwaitingPerson = vi.fn(({ answer }) => answer({ city: 'Lisbon' }))
  const asked = await run({ input: { text: 'question' } }, { format: 'text', onAwaitingPerson })
  expect(asked.data).toContain('Lisbon')
  // The post itself is refused, so there is no request id to report and the status appears in
  // errorKind.
  traffic.addFault({ path: '/ai/mandates', answer: { kind: 'status', status: 403 } })
  expect(await run({})).toMatchObject({
    data: null,
    errorKind: 'http_403',
    requestId: null,
    problem: { kind: 'refused' },
  })
})

test('a run that several look at is read once, and as long as one of them does', async () => {
  const { start, transport, posts } = startsFor({}, { answerLine: 5 })
  const { requestId } = await start({ agentId: 'demo', newConversationId: 'c', input: { text: 'One two three' } })
  // A second engine on the same transport has not started the run and must adopt it by its request
  // id.
  const { engine } = startsFor({ transport })
  const onStopReading = vi.fn()
  const adopt = (viewerId: string) => engine.adopt({ requestId, conversationId: 'c', viewerId, onStopReading })
  const [one, two] = [await adopt('one'), await adopt('two')]
  expect([one === two, one.viewers()]).toEqual([true, ['one', 'two']])
  // Pieces come five seconds apart, so six seconds show one word. Two viewers share one handle,
  // hence a single post for reading.
  await passTime(6)
  expect([one.getState().text, posts('/runtime').length]).toEqual(['One ', 1])
  // One viewer is left, so reading goes on: after five more seconds the second word is there and
  // nobody was told of a stop.
  one.release('one')
  await passTime(5)
  expect([one.getState().text, onStopReading.mock.calls.length]).toEqual(['One two ', 0])
  one.release('two')
  // Both viewers passed this callback, yet the end of reading is told once, when the last of them
  // leaves.
  expect(onStopReading).toHaveBeenCalledOnce()
  // A handle whose reading has ended cannot be taken up again, and retain throws at once instead
  // of rejecting.
  expect(() => one.retain('three')).toThrow('adopt it again')
})

test('a run that is stopped another way has an answer that is over', async () => {
  const { start, transport } = startsFor({}, { answerLine: 5 })
  const { requestId } = await start({ agentId: 'demo', newConversationId: 'c', input: { text: 'One two three' } })
  const { engine } = startsFor({ transport })
  const cancel = vi.fn(async () => {})
  // With follow set to 'none', stopping must settle both states by itself: the run as stopped and
  // its message as complete.
  const run = await engine.adopt({ requestId, conversationId: 'c', viewerId: 'one', follow: 'none', cancel })
  await run.stop()
  expect([run.getState().phase, run.message?.getSnapshot().status]).toEqual(['stopped', 'complete'])
})

test('a start that takes too long is stopped', async () => {
  const { start } = startsFor({}, { answerLine: 5 })
  // Pieces are five seconds apart and the limit is six, so just 'One' arrives. The text so far
  // stays in the result beside the error.
  const run = await start({ agentId: 'demo', input: { text: 'One two three' }, timeoutMs: 6000 })
  expect(await until(run.result())).toMatchObject({ errorKind: 'timed_out', fullResponse: 'One' })
})

test('parts that differ in notes alone are one', () => {
  // The order of keys makes no difference either, and the first of two equal parts is kept with
  // its metadata.
  expect(dedupeParts([{ b: 1, a: 2, metadata: 3 }, { a: 2, b: 1 }, { a: 3 }])).toEqual([
    { b: 1, a: 2, metadata: 3 },
    { a: 3 },
  ])
})

// The name comes from the constant of __kind or from the schema's own name, and a bare schema
// without either gets the fallback.
test.each([
  [{ schema: { properties: { __kind: { const: 'recipe' } } } }, 'recipe'],
  [{ name: 'own', schema: {} }, 'own'],
  [{ properties: {} }, 'structured_output'],
])('the schema %j is named %s', (schema, name) => {
  expect(responseFormatOfOutputSchema(schema)?.json_schema).toMatchObject({ name, strict: true })
})
