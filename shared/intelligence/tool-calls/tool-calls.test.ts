/*
 * Runs whole turns through the engine that `engineFor` sets up, with a fake clock that moves only
 * when a test passes time. `pageTools` plays the page: its two tools answer after a set delay, and
 * `written` records each write, so a call that ran twice shows up there. Most tests send one
 * message into conversation `c`, wait for the outcome and compare phase, text and writes. Some add
 * lost or failing requests first, to show that the turn still ends the same way and writes just
 * once.
 */
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { createRunStore } from '../run'
import { engineFor, passTime } from '../testing/service'
import { createTurnStore, turnVisibleText } from '../turn'
import type { ClaimedCall, ExecutorSlot, ToolOutcome } from './delegated-call'
import { randomOf } from './testing/random'

// Loading takes real time, which a fake clock doesn't wait for.
beforeAll(() => Promise.all([import('./router'), import('./resume')]))
// Must come before a test calls `engineFor` or sets a tool's delay, or their timers would run on
// the real clock.
beforeEach(() => {
  vi.useFakeTimers()
  // Each lost request is logged.
  vi.spyOn(console, 'error').mockImplementation(() => {})
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

/**
 * The text on both sides of the tool calls, joined by a blank line. The service saves the two
 * halves as separate assistant messages, so `saved()` has three entries together with the person's
 * own.
 */
const WHOLE = 'I ask the open page for two things.\n\nBoth are done.'

/** A page whose tools take so many seconds, and write into a list. */
function pageTools(seconds = 0, names: readonly string[] = ['read_page', 'add_to_list']) {
  // Shared by all runs of one `pageTools`, and returned to the test, which reads it while the
  // tools are still at work.
  const written: unknown[] = []
  async function run({ toolName, arguments: given, confirmRun }: ClaimedCall): Promise<ToolOutcome> {
    await new Promise((resolve) => setTimeout(resolve, seconds * 1000))
    if (toolName === 'read_page') return { output: 'A page' }
    // Only an explicit false holds the write back. Without `confirmRun` the expression is
    // undefined, and the write goes on. The question comes after the delay, right before the
    // write.
    if ((await confirmRun?.()) !== false) written.push(given.text)
    return { output: { ok: true }, changeReceipts: [{ table: 'list' }] }
  }
  const executor = { id: 'page', load: async () => run }
  const executors: ExecutorSlot = {
    // Undefined for a name that isn't in the list: that is how a page says that it has no such
    // tool.
    ownerOf: ({ toolName }) => (names.includes(toolName) ? executor : undefined),
    capabilities: () => ['list'],
  }
  return { executors, written }
}

const QUICK = { answerLine: 0.01 }
/**
 * The paths in the faults below contain this `c`, so they have to change together with it.
 */
const NEW = { conversationId: null, newConversationId: 'c' }

test('a turn goes on when the page has run what the agent asked for', async () => {
  const { executors, written } = pageTools(2)
  const { send, saved, posts } = engineFor({ executors }, QUICK)
  const sent = send('page', NEW)
  await passTime(2)
  // The tools need two seconds and only part of that has gone to them, since the request came
  // first: both calls are awaited and nothing is written yet.
  expect([sent.phase(), sent.run.getSnapshot().awaitingClient?.length, written]).toEqual(['running', 2, []])
  await passTime(60, () => sent.told.outcome !== undefined)
  expect([sent.phase(), sent.text(), written]).toEqual(['complete', WHOLE, ['Call the harbour']])
  expect(await saved()).toEqual([
    'user: page',
    expect.stringMatching(/^assistant: I ask/),
    'assistant: Both are done.\n',
  ])
  // Reduces each request to the last piece of its path and its body. The first is the turn itself,
  // the last has to be the resume.
  const [turn, ...others] = posts().map(({ path, body }) => [path.split('/').at(-1), JSON.parse(body || '{}')])
  expect(turn?.[1].client).toMatchObject({
    capabilities: ['list'],
    reads: expect.arrayContaining(['delegated-hold-v1']),
  })
  expect(others.at(-1)).toEqual([
    'resume',
    expect.objectContaining({ client: expect.anything(), user_request_id: expect.any(String) }),
  ])
  // A watch or retry loop that outlived the turn would keep a timer, and the count would never
  // come to zero.
  await expect.poll(() => vi.getTimerCount()).toBe(0)
})

test('an agent hears that a page has no such tool, and goes on', async () => {
  // With an empty list of names no tool has an owner, yet the call must be answered with an error,
  // or the agent would wait for ever.
  const { executors } = pageTools(0, [])
  const { send, posts } = engineFor({ executors }, QUICK)
  const sent = send('page', NEW)
  await passTime(60, () => sent.told.outcome !== undefined)
  expect([sent.phase(), sent.text()]).toEqual(['complete', WHOLE])
  const results = posts().filter(({ path }) => path.endsWith('tool_results'))
  expect(JSON.parse(results[0]?.body ?? '').results[0]).toMatchObject({
    is_error: true,
    output: { reason: 'unsupported_client_tool' },
  })
})

test('without tools a run ends where it waits', async () => {
  const { send } = engineFor({}, QUICK)
  const sent = send('page', NEW)
  await passTime(60, () => sent.told.outcome !== undefined)
  // No executors means that nobody answers: the run counts as complete while both calls are still
  // listed as awaited.
  expect([sent.phase(), sent.run.getSnapshot().awaitingClient?.length]).toEqual(['complete', 2])
})

test('a stop ends the wait for a tool', async () => {
  const { executors, written } = pageTools(30)
  const { send, engine } = engineFor({ executors }, QUICK)
  const sent = send('page', NEW)
  await passTime(5)
  // The stop comes at 5 seconds and the tool needs 30, so a turn that ends within the next 10 was
  // ended by the stop and not by the tool's answer.
  void engine.stop(sent.run)
  await passTime(10, () => sent.told.outcome !== undefined)
  expect([sent.phase(), written]).toEqual(['stopped', []])
})

test.each([
  ['before', 'cut'],
  ['after', 'cut'],
  ['after', 'hang'],
] as const)('a turn goes on once though its resume was lost %s it arrived (%s)', async (when, kind) => {
  const { executors } = pageTools()
  const { send, saved, traffic, posts } = engineFor({ executors }, QUICK)
  // The single fault hits the first resume. More than one resume request shows that it was sent
  // again, and three saved messages show that the agent didn't answer twice.
  traffic.addFault({ path: '/ai/conversations/c/resume', times: 1, answer: { kind, when } })
  const sent = send('page', NEW)
  await passTime(120, () => sent.told.outcome !== undefined)
  expect([sent.phase(), sent.text()]).toEqual(['complete', WHOLE])
  expect(await saved()).toHaveLength(3)
  expect(posts('/ai/conversations/c/resume').length).toBeGreaterThan(1)
})

test.each([0, 1])('a turn goes on though nobody heard that the service took answer %i', async (skip) => {
  const { executors, written } = pageTools()
  const { send, traffic } = engineFor({ executors }, QUICK)
  // The fault cuts the connection after the request has arrived, so the page sees a failure though
  // its answer was taken. The one entry in `written` shows that it didn't run the tool again for
  // that.
  traffic.addFault({ path: '/ai/conversations/c/tool_results', skip, answer: { kind: 'cut', when: 'after' } })
  const sent = send('page', NEW)
  await passTime(120, () => sent.told.outcome !== undefined)
  expect([sent.phase(), sent.text(), written.length]).toEqual(['complete', WHOLE, 1])
})

const DOORS = ['pending_calls', 'tool_calls/claim', 'tool_results', 'resume'].map(
  (door) => `/ai/conversations/c/${door}`,
)

test.each(Array.from({ length: 20 }, (_, seed) => seed + 1))(
  'a turn goes on over a bad network (seed %i)',
  async (seed) => {
    // The numbers depend on the seed alone, so a failing seed can be run again by itself. Each
    // draw moves the sequence on: adding, removing or reordering calls of `random` gives every
    // seed another scenario.
    const random = randomOf(seed)
    const { executors, written } = pageTools(random(5))
    const { send, saved, traffic } = engineFor({ executors }, QUICK)
    for (let fault = 0; fault < 6; fault++) {
      // One draw in four gives a 503. The others cut the connection, half of them before and half
      // after the request arrived.
      const answer =
        random(4) === 0
          ? ({ kind: 'status', status: 503 } as const)
          : ({ kind: 'cut', when: random(2) ? 'after' : 'before' } as const)
      // `random(3)` is 0, 1 or 2, so a fault may let up to two requests through before it strikes.
      traffic.addFault({ path: DOORS[random(DOORS.length)] ?? '', skip: random(3), answer })
    }
    const sent = send('page', NEW)
    await passTime(600, () => sent.told.outcome !== undefined)
    expect([sent.phase(), sent.text(), written.length]).toEqual(['complete', WHOLE, 1])
    expect(await saved()).toHaveLength(3)
  },
)

test('a chat that is opened again while a tool runs hears how it ended', async () => {
  const { executors, written } = pageTools(5)
  const { send, engine } = engineFor({ executors }, QUICK)
  const sent = send('page', NEW)
  await passTime(3)
  // Fresh stores stand for the chat opened anew. They share only the engine with the first run, so
  // what they show has come through `replayPending`.
  const [runStore, messageStore] = [createRunStore(), createTurnStore()]
  const open = () => ({ runStore, messageStore })
  // Asked at 3 seconds of a tool that takes 5, so the call is routed a second time while its first
  // run is still under way.
  const opening = engine.replayPending({ conversationId: 'c', open, signal: new AbortController().signal })
  await passTime(1)
  const opened = await opening
  expect(runStore.getSnapshot()).toMatchObject({
    phase: 'starting',
    step: 'Finishing the agent’s pending tool action…',
  })
  const ended = vi.fn()
  opened?.done.then(ended)
  await passTime(60, () => ended.mock.calls.length > 0 && sent.told.outcome !== undefined)
  expect([sent.phase(), runStore.getSnapshot().phase, written.length]).toEqual(['complete', 'complete', 1])
  // The second store joined after the first half was written, so it holds only what the agent said
  // afterwards.
  expect([sent.text(), turnVisibleText(messageStore.getSnapshot())]).toEqual([WHOLE, 'Both are done.'])
})
