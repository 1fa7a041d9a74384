/*
 * Checks the routing of delegated tool calls by what pages are told, what a tool writes and which
 * requests go out. Some tests run one or more windows against an agent service in the same
 * process; each finished run of the tool adds a name to a shared list, so a call that ran twice
 * shows as a second entry. Others give a single router fixed answers and note the second at which
 * each request was made. Time is fake throughout: a route is started without being awaited, `pass`
 * moves the clock, and then the lines in `told` are compared in order.
 */
import { createOrvekTransport, type OrvekTransport } from '@quendal/backend/transport'
import { agentsInProcess } from '@quendal/local-platform/agents/in-process'
import type { Lives } from '@quendal/local-platform/lives'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { startAgentRun } from '../../requests'
import type { ClaimedCall, DelegatedCall, ToolExecutor, ToolOutcome } from '../delegated-call'
import { randomOf } from '../testing/random'
import { createDelegatedCallRouter, type RouteContext } from '.'
import { leaveResults, type OwedAnswer } from './page-leave'

/**
 * The router reports failures through console.error, so it is silenced and recorded here.
 * `mockClear` empties the record after each test but keeps the silent implementation.
 */
const logged = vi.spyOn(console, 'error').mockImplementation(() => {})

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('window', new EventTarget())
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
  logged.mockClear()
})

/**
 * The async form also lets promises settle between timers, so a chain of request, wait and next
 * request gets through in one call.
 */
const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000)

/** Writes into a list that all pages share, after so many seconds. */
function writer(list: string[], seconds: number, name: string): ToolExecutor {
  return {
    id: name,
    load: async () => async (call: ClaimedCall) => {
      await new Promise((resolve) => setTimeout(resolve, seconds * 1000))
      // The wait above doesn't listen to the abort signal, so a tool whose claim is lost still
      // wakes up and comes to this question. For such a run `confirmRun` is what keeps the name
      // off the list. A call without a claim carries no `confirmRun` and writes straight away.
      if (!call.confirmRun || (await call.confirmRun())) list.push(name)
      return { output: { by: name } }
    },
  }
}

/** What the engine is told of a call. */
function listening() {
  const told: string[] = []
  const stop = new AbortController()
  const context: RouteContext = {
    signal: stop.signal,
    done: () => told.push('done'),
    ownerContinued: () => told.push('owner continued'),
    continueTurn: () => told.push('continue'),
    draw: (_call, { error }: ToolOutcome) => told.push(`drawn ${error?.type ?? 'well'}`),
    waiting: (_call, label) => told.push(label),
  }
  return { told, context, stop: () => stop.abort() }
}

/** A conversation whose agent has asked the open page to write into a list. */
async function askedPages(lives: Partial<Lives> = {}) {
  const service = agentsInProcess({ answerLine: 0, ...lives })
  const credentials = { kind: 'scoped', token: 'ada' } as const
  const transport = createOrvekTransport({ baseUrl: 'https://agents.test', credentials, fetchImpl: service.fetch })
  const run = await startAgentRun(transport, 'demo', { user_input: 'page', conversation_id: 'c' })
  // Reading starts before the clock moves and is awaited afterwards; awaited first, it would hang
  // if the stream needs a timer to go on.
  const reading = (async () => {
    for await (const _ of run.events);
  })()
  await pass(1)
  await reading
  const list: string[] = []

  /** A window of its own, whose page was or wasn't the one that started the run. */
  function open(name: string, { seconds = 2, source = 'pending', starter = false, owned = true } = {}) {
    // Each window gets its own event target, so `close` reaches one page alone. It stays the
    // global window until the next `open` replaces it.
    const own = new EventTarget()
    vi.stubGlobal('window', own)
    const executor = writer(list, seconds, name)
    const router = createDelegatedCallRouter({
      transport,
      slot: { ownerOf: () => (owned ? executor : undefined) },
      instanceId: () => name,
      startedHere: () => starter,
    })
    const listener = listening()
    async function route(context = listener.context) {
      const call = (await router.pending('c')).find(({ toolName }) => toolName === 'add_to_list')
      // `pending` marks its calls as 'pending', so the source is replaced by the one the test
      // wants. The route isn't awaited because it may last as long as the call; the short pass
      // below lets its first requests go out.
      if (call) void router.route({ ...call, source: source as DelegatedCall['source'] }, context)
      await pass(0.01)
    }
    return { ...listener, route, router, close: () => own.dispatchEvent(new Event('pagehide')) }
  }
  return { ...service, transport, list, open }
}

/**
 * For the router, either of the two is enough to treat the call as started here, which makes it
 * claim without `takeover`.
 */
const STARTER = { source: 'live', starter: true }

test('of three windows the one that started the run does the job, and the others hear of it', async () => {
  const { open, list } = await askedPages()
  const pages = [open('a', STARTER), open('b'), open('c')]
  for (const page of pages) await page.route()
  await pass(30)
  expect(list).toEqual(['a'])
  expect(pages.map(({ told }) => told)).toEqual([
    ['drawn well', 'done'],
    ['Waiting for the page that started this', 'owner continued'],
    ['Waiting for the page that started this', 'owner continued'],
  ])
})

test('when that window closes, one of the others takes over', async () => {
  const { open, list } = await askedPages()
  // The tool needs 1000 seconds and little more than 60 pass, so the one entry in the list must
  // come from another window.
  const first = open('a', { ...STARTER, seconds: 1000 })
  // Routed before the others open, while the global window is still its own: `RunningCalls` begins
  // to watch for the page leaving when its first call is added.
  await first.route()
  const others = [open('b'), open('c')]
  for (const page of others) await page.route()
  await pass(1)
  first.close()
  await pass(60)
  expect(list).toHaveLength(1)
  // Which of the two takes over is left open, so their last lines are sorted before they are
  // compared.
  expect(others.map(({ told }) => told.at(-1)).toSorted()).toEqual(['done', 'owner continued'])
})

test('a page that has lost its claim writes nothing', async () => {
  const { open, list, traffic } = await askedPages({ toolLease: 3, toolHold: 0 })
  const first = open('a', { ...STARTER, seconds: 10 })
  await first.route()
  // The claim is renewed at every third of the 3 second lease, so cutting the next three claim
  // requests lets it run out before the second window asks at about 3.5 seconds. The first tool
  // wakes at 10 seconds and must then be refused by `confirmRun`.
  traffic.addFault({ path: '/ai/conversations/c/tool_calls/claim', times: 3, answer: { kind: 'cut', when: 'before' } })
  await pass(3.5)
  await open('b').route()
  await pass(60)
  expect([list, first.told]).toEqual([['b'], ['drawn answered_elsewhere', 'owner continued']])
})

test('a service without claims takes the answer of whoever runs the tool', async () => {
  const { open, list } = await askedPages({ toolLease: 0 })
  const page = open('a', STARTER)
  await page.route()
  await pass(10)
  expect([list, page.told]).toEqual([['a'], ['drawn well', 'done']])
})

test('a call that is routed again runs once, and everybody hears how it ended', async () => {
  const { open, list } = await askedPages()
  const page = open('a', STARTER)
  await page.route()
  const [again, later] = [listening(), listening()]
  await page.route(again.context)
  // Read while the tool still runs, since an answered call is no longer listed. The route for this
  // key has ended by the time it is used, so the late listener joins it and hears the ending
  // without a drawing, and the tool doesn't start again.
  const call = (await page.router.pending('c'))[1]
  await pass(10)
  if (call) await page.router.route({ ...call, source: 'replayed' }, later.context)
  expect([list, page.told, again.told, later.told]).toEqual([
    ['a'],
    ['drawn well', 'done'],
    ['drawn well', 'done'],
    ['done'],
  ])
})

test('a call that was stopped while it waited can be taken up again', async () => {
  const { open, list } = await askedPages({ toolHold: 5 })
  const page = open('b')
  await page.route()
  // The stop comes while the call is held for the page that started the run. The router then
  // forgets the route, which is why the same call can be routed anew below, after the 5 second
  // hold is over.
  page.stop()
  await pass(10)
  expect([list, page.told]).toEqual([[], ['Waiting for the page that started this', 'done']])
  const again = listening()
  await page.route(again.context)
  await pass(10)
  expect([list, again.told]).toEqual([['b'], ['drawn well', 'done']])
})

const DOORS = ['pending_calls', 'tool_calls/claim', 'tool_results']

// The seed stands in the title, so a failure names the case to run alone.
test.each(Array.from({ length: 20 }, (_, seed) => seed + 1))(
  'over a bad network, three windows do the job once, and each hears of it (seed %i)',
  async (seed) => {
    const random = randomOf(seed)
    const { open, list, traffic } = await askedPages({ toolHold: random(20) })
    const pages = [open('a', STARTER), open('b'), open('c')]
    for (const page of pages) {
      await page.route()
      // The windows start up to 0.45 seconds apart, as `random(10)` gives 0 to 9.
      await pass(random(10) / 20)
    }
    for (let fault = 0; fault < 12; fault++) {
      const path = `/ai/conversations/c/${DOORS[random(DOORS.length)]}`
      const answer =
        random(3) === 0
          ? ({ kind: 'status', status: 503 } as const)
          : ({ kind: 'cut', when: random(2) ? 'after' : 'before' } as const)
      traffic.addFault({ path, skip: random(3), answer })
      await pass(random(3))
    }
    await pass(600)
    // Faults that no request has used up would otherwise hit the reading of the pending calls
    // below.
    traffic.clearFaults()
    // One call stays pending because the conversation holds another besides `add_to_list`; a
    // length of 2 would mean that the answer never arrived.
    expect([list.length, (await pages[0]?.router.pending('c'))?.length]).toEqual([1, 1])
    for (const { told } of pages) expect(['done', 'continue', 'owner continued']).toContain(told.at(-1))
  },
)

const CALL: DelegatedCall = {
  conversationId: 'c',
  requestId: 'r',
  callId: 'x',
  toolName: 'write',
  arguments: {},
  executionAuthorization: null,
  holdUntil: null,
  source: 'live',
}

/** A service whose answers are given, and which notes when it was asked. */
function answering(answers: Readonly<Record<string, (count: number) => Response>>) {
  const asked: [door: string, second: number, body: unknown][] = []
  const start = Date.now()
  const transport: OrvekTransport = {
    fetch: async (path, { body } = {}) => {
      const door = path.split('/').at(-1) ?? ''
      // Counts the earlier requests to the same door, so an answer can change with time: the first
      // request gets 0.
      const before = asked.filter(([other]) => other === door).length
      asked.push([door, (Date.now() - start) / 1000, body && JSON.parse(String(body))])
      // A door without a given answer replies 404. For `claim` this means a service that knows no
      // claims, so tests that leave it out run the tool unclaimed.
      return answers[door]?.(before) ?? Response.json({}, { status: 404 })
    },
  }
  const listener = listening()
  const run = vi.fn(async (): Promise<ToolOutcome> => ({ output: 1 }))
  const router = createDelegatedCallRouter({
    transport,
    slot: { ownerOf: () => ({ id: 'tools', load: async () => run }) },
    instanceId: () => 'page',
    startedHere: () => true,
  })
  const times = (door: string) => asked.filter(([other]) => other === door).map(([, second]) => second)
  return {
    ...listener,
    asked,
    times,
    run,
    route: (call = {}) => void router.route({ ...CALL, ...call }, listener.context),
  }
}

/**
 * Makes a new response for each request, since the body of a response can be read only once.
 */
const refusal = (status: number) => () => Response.json({}, { status })

// A 422 is repeated at the slow pace of 20 seconds from the start. A 503 is first tried again
// after 1, 2 and 4 seconds, at 1, 3 and 7, and then every 20, at 27 and 47.
test.each<[number, number[]]>([
  [422, [0, 20, 40]],
  [503, [0, 1, 3, 7, 27, 47]],
])('an answer that is refused with %i is sent again', async (status, expected) => {
  const { times, route } = answering({ tool_results: refusal(status) })
  route()
  await pass(50)
  expect(times('tool_results')).toEqual(expected)
  expect(logged).toHaveBeenCalledWith(
    expect.stringMatching(/write \(x\) was not delivered yet; re-sending every 20s/),
    expect.anything(),
  )
})

// The tool's own outcome is drawn before delivery, so 'drawn well' comes first even where the
// service's reply then replaces it. `held` outweighs `continuation_needed`, and a field of the
// wrong type counts as absent.
test.each<[string, object | null, string[]]>([
  ['a service that has forgotten the call', null, ['drawn well', 'drawn call_lost', 'done']],
  ['another page', { claimed_elsewhere: ['x'] }, ['drawn well', 'drawn answered_elsewhere', 'owner continued']],
  ['a turn that may go on', { continuation_needed: true }, ['drawn well', 'continue']],
  ['a turn that is held', { continuation_needed: true, held: true }, ['drawn well', 'done']],
  ['nonsense', { claimed_elsewhere: 5 }, ['drawn well', 'done']],
])('the answer meets %s', async (_what, answer, expected) => {
  const { told, route } = answering({ tool_results: () => (answer ? Response.json(answer) : refusal(404)()) })
  route()
  await pass(1)
  expect(told).toEqual(expected)
})

test('a claim is renewed every third of its lease', async () => {
  const claims = () => Response.json({ claims: [{ call_id: 'x', state: 'claimed' }], lease_ms: 30_000 })
  const { times, route, run } = answering({ claim: claims, tool_results: () => Response.json({}) })
  // The tool takes 25 seconds under a lease of 30, so renewals fall at 10 and 20. None follows at
  // 30, because the keeper is stopped once the outcome is there.
  run.mockImplementation(() => new Promise((resolve) => setTimeout(resolve, 25_000, { output: 1 })))
  route()
  await pass(60)
  expect(times('claim')).toEqual([0, 10, 20])
})

test('a call that is told again, and was answered long ago, does not run', async () => {
  const { told, run, route } = answering({ pending_calls: () => Response.json([]) })
  route({ source: 'replayed' })
  await pass(1)
  expect([told, run.mock.calls]).toEqual([['done'], []])
})

test("the tools of the person's own app are left to it", async () => {
  const item = { conversation_id: 'c', call_id: 'x', tool_name: 'local_files' }
  // The call is listed for the requests counted 0, 1 and 2 and gone for the fourth, which at one
  // request every 0.75 seconds comes at second 3.
  const pending = (count: number) => Response.json(count < 3 ? [item] : [])
  const { told, times, run, route } = answering({ pending_calls: pending })
  route({ toolName: 'local_files' })
  await pass(60)
  expect([told, times('pending_calls'), run.mock.calls]).toEqual([['owner continued'], [0.75, 1.5, 2.25, 3], []])
})

test('a tool that fails, or whose code does not load, is an answer too', async () => {
  const { told, asked, run, route } = answering({ tool_results: () => Response.json({}) })
  run.mockRejectedValue(new Error('no ink'))
  route()
  await pass(1)
  expect([told, asked.at(-1)?.[2]]).toMatchObject([
    ['drawn executor_failed', 'done'],
    { results: [{ is_error: true, error_message: "'write' failed in this app: no ink", output: { ok: false } }] },
  ])
})

// `JSON.stringify` throws on a bigint, and undefined is no record. Both are caught within
// `runTool` and become a failure that can be sent.
test.each([{ output: 1n }, undefined])('an answer that cannot be sent is one that failed: %o', async (outcome) => {
  const { told, asked, run, route } = answering({ tool_results: () => Response.json({}) })
  run.mockResolvedValue(outcome as ToolOutcome)
  route()
  await pass(1)
  expect([told, asked.at(-1)?.[2]]).toMatchObject([
    ['drawn executor_failed', 'done'],
    { results: [{ is_error: true, output: { ok: false } }] },
  ])
})

test('an agent that waits for a page hears at once that it has gone', async () => {
  const page = new EventTarget()
  vi.stubGlobal('window', page)
  // The modules are loaded afresh once the new window is in place, so nothing they set up for an
  // earlier test's window is used again.
  vi.resetModules()
  const { createDelegatedCallRouter: createRouter } = await import('.')
  const sent: unknown[] = []
  const transport: OrvekTransport = {
    fetch: async (path, { body, keepalive } = {}) => {
      sent.push([path, keepalive, JSON.parse(String(body)).results.map(({ call_id: id }: { call_id: string }) => id)])
      return Response.json({})
    },
  }
  const never = async () => new Promise<ToolOutcome>(() => {})
  const router = createRouter({ transport, slot: { ownerOf: () => ({ id: 'slow', load: async () => never }) } })
  // An unstored call is not claimed, and its answer is noted as owed before the tool runs. That is
  // why a tool that doesn't end still has something to send when the page goes.
  for (const callId of ['x', 'y']) void router.route({ ...CALL, callId, unstored: true }, listening().context)
  await pass(1)
  // `persisted` marks a page that the browser may keep and show again, with its tools still at
  // work, so no answer is given up yet.
  page.dispatchEvent(Object.assign(new Event('pagehide'), { persisted: true }))
  await pass(1)
  expect(sent).toEqual([])
  page.dispatchEvent(new Event('pagehide'))
  await pass(1)
  const door = '/ai/conversations/c/tool_results'
  expect(sent).toEqual([
    [door, true, ['x']],
    [door, true, ['y']],
  ])
})

test('when the page goes, all answers that fit are sent, and for the others that they are missing', () => {
  const owed = (callId: string, output?: unknown): OwedAnswer => ({
    service: {} as OwedAnswer['service'],
    call: { ...CALL, callId },
    instanceId: undefined,
    since: 0,
    ...(output !== undefined && {
      result: { call_id: callId, tool_name: 'write', output, is_error: false, duration_ms: 1 },
    }),
  })
  // Each 'ä' takes two bytes in UTF-8, so `long` is 30,000 bytes and `huge` 60,000. Either fits
  // into 65,536 alone, but not both. Counted in characters they would come to 45,000 and seem to
  // fit. The smaller one is kept, and the larger is reported as missing.
  const long = 'ä'.repeat(15_000)
  const results = leaveResults([owed('running'), owed('huge', long + long), owed('long', long), owed('short', 1)], 500)
  const told = results.map(({ result }) => [result.call_id, result.is_error, result.duration_ms])
  expect(told).toEqual([
    ['short', false, 1],
    ['running', true, 500],
    ['long', false, 1],
    ['huge', true, 500],
  ])
  // Browsers limit the bodies of keepalive requests to 64 KiB in all, so the sum counts and not
  // the size of each result.
  const bytes = results.reduce((sum, { result }) => sum + new TextEncoder().encode(JSON.stringify(result)).length, 0)
  expect(bytes).toBeLessThan(64 * 1024)
})
