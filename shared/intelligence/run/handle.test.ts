/*
 * Puts real run, message and side stores under a handle whose host methods are mocks, so the tests
 * see what the handle works out itself and what it hands on to the host. A helper starts one
 * accepted run. The tests then apply events to its stores and read the effect through the handle,
 * the side log or the run registry. The promise for the end of the send is resolved by hand where
 * a result has to wait for it.
 */
import { expect, test, vi } from 'vitest'
import { createRunRegistry } from '../registry'
import { createTurnStore } from '../turn'
import {
  createRunStore,
  createSideLog,
  ENDED_ENGINE_RUNS_KEPT,
  type HandleFacts,
  type HandleHost,
  storeHandle,
  trackRun,
} from '.'
import type { RunEvent } from './events'

const ended: RunEvent = { type: 'ended', reason: 'complete' }

/**
 * The run is accepted but has no operation yet, so its phase is still 'starting'. Each call makes
 * its own stores and host mocks, which keeps the calls of one run out of the mocks of another.
 * `facts` is spread last and can override the common values.
 */
function newRun(facts: Partial<HandleFacts> = {}, requestId = 'r') {
  const stores = { run: createRunStore(), message: createTurnStore(), side: createSideLog(), startedAt: 1 }
  const { promise: settled, resolve: settle } = Promise.withResolvers<void>()
  const host = {
    stop: vi.fn(),
    retryNow: vi.fn(),
    cancelRetry: vi.fn(),
    answer: vi.fn(),
    continueRun: vi.fn(),
    dryRunNext: vi.fn(),
  } satisfies HandleHost
  stores.run.apply({ type: 'start', conversationId: 'c' })
  stores.run.apply({ type: 'accepted', requestId })
  const common = { kind: 'agent', mandateKey: null, organizationId: 'o', client: null, ephemeral: false } as const
  const handle = storeHandle(host, stores, { ...common, provenance: {}, ...facts }, settled, () => false)
  return { ...stores, host, handle, settled, settle }
}

test('a screen sees a new state only when something has changed', () => {
  const { handle, run, message } = newRun()
  const first = handle.getState()
  expect(first).toMatchObject({ phase: 'starting', text: '', requestId: 'r', conversationId: 'c' })
  // Neither event shows in the view: the store only remembers a failed request privately, and a
  // warning adds no text. The very same record must come back.
  run.apply({ type: 'request_failed' })
  message.apply({ type: 'warning', warning: {} })
  expect(handle.getState()).toBe(first)
  const told = vi.fn()
  const leave = handle.subscribe(told)
  message.apply({ type: 'text', delta: 'a' })
  run.apply(ended)
  leave()
  message.apply({ type: 'text', delta: 'b' })
  // The two calls are for the text 'a' and for the end. 'b' came after leaving, so nobody was
  // told, but getState reads the stores anew and has 'ab'.
  expect([told.mock.calls.length, handle.getState().text]).toEqual([2, 'ab'])
})

/**
 * A promise that isn't refused gives its value here, so the comparison with a refusal kind then
 * fails.
 */
const refusalOf = (asked: Promise<unknown>) => asked.catch(({ kind }) => kind)

test('what cannot be done is refused', async () => {
  const { handle, host, run } = newRun()
  expect(await refusalOf(handle.answer({}))).toBe('not_waiting')
  expect(await refusalOf(handle.continueAfterLimit())).toBe('not_limit_stopped')
  expect(await refusalOf(handle.continue({ text: 'a', manual: {} }))).toBe('not_continuable')
  expect(await refusalOf(newRun({ ephemeral: true }).handle.continue({ text: 'a' }))).toBe('not_continuable')

  // An unsaved chat brings an id of its own, which lets even an ephemeral run go on.
  await newRun({ ephemeral: true, unsaved: { id: 'mine' } }).handle.continue({ text: 'a' })
  run.apply({ type: 'parked_for_input', runId: 'x', mandateKey: null, checkpointId: null, inputs: [], message: null })
  // Operation 'p' counts as the run's own because none was named before it, and 'truncated' turns
  // the success into a limit stop.
  run.apply({
    type: 'settled',
    operation: 'user_request',
    operationId: 'p',
    status: 'success',
    metadataStatus: 'truncated',
  })
  await handle.answer({ city: 'Oslo' })
  await handle.continueAfterLimit()
  expect(host.answer.mock.calls).toMatchObject([[{ requestId: 'r', values: { city: 'Oslo' }, initiation: 'user' }]])
  expect(host.continueRun.mock.calls).toMatchObject([
    [{ conversationId: 'c', request: { text: 'Continue where you left off.' } }],
  ])
})

test('the result waits for the end, with what came beside the answer', async () => {
  const { handle, run, message, side, settle } = newRun()
  // Asked before anything has come. The stores are read only after `settle`, so what is pushed
  // below still counts.
  const result = handle.result({ format: 'json', finalize: (data) => ({ ...Object(data), checked: true }) })
  side.push({ kind: 'structured_output', data: { success: true, data: { a: 1 } } })
  message.apply({ type: 'text', delta: 'Done.' })
  run.apply(ended)
  settle()
  expect(await result).toMatchObject({
    data: { a: 1, checked: true },
    fullResponse: 'Done.',
    error: null,
    requestId: 'r',
  })
  expect(await handle.result({ format: 'text' })).toMatchObject({ data: 'Done.', via: 'text' })
  expect(await handle.result()).toMatchObject({ data: null, error: null })
})

test('whoever watches late hears everything from the start, and a broken watcher harms nobody', () => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
  const log = createSideLog()
  log.watch(() => {
    throw new Error('broken')
  })
  log.push({ kind: 'a', data: 1 })
  const heard: string[] = []
  const leave = log.watch(({ kind }) => heard.push(kind))
  log.push({ kind: 'b', data: 2 })
  leave()
  log.push({ kind: 'c', data: 3 })
  // The late watcher gets 'a' from the replay and 'b' live. The broken one never leaves and throws
  // for 'a', 'b' and 'c', which makes three logged errors.
  expect([heard, logged.mock.calls.length]).toEqual([['a', 'b'], 3])
  logged.mockRestore()
})

test('the page keeps the last hundred ended runs, and one handle for each that is live', async () => {
  const runs = createRunRegistry()
  const live = newRun({}, 'live')
  trackRun({ runs }, live.handle, live.settled)
  // A second handle for an id that is still live is ignored.
  trackRun({ runs }, newRun({}, 'live').handle, live.settled)
  expect(runs.getRun('live')?.value).toBe(live.handle)
  const over = Promise.resolve()
  // Counting from 0 to 100 makes 101 ended runs, one more than are kept, so run '0' has to go.
  for (let id = 0; id <= ENDED_ENGINE_RUNS_KEPT; id++) trackRun({ runs }, newRun({}, `${id}`).handle, over)
  // A run is ended in a promise callback, after trackRun has returned, hence the polling. The
  // total is 100 ended runs and the live one.
  await expect.poll(() => runs.all()).toHaveLength(ENDED_ENGINE_RUNS_KEPT + 1)
  expect([runs.getRun('0'), runs.getRun('1')?.ended, runs.live().map(({ runId }) => runId)]).toEqual([
    null,
    true,
    ['live'],
  ])
})
