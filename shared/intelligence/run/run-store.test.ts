/*
 * Checks the run store as a state machine: each table row applies a list of events to a fresh
 * store and compares part of the final state. The small builders above the table make events that
 * belong to one run, with request 'r' and operation 'o', and let a row override single fields. A
 * last test covers what a final state can't show, namely how often listeners are told and which
 * request ids the store remembers.
 */
import { expect, test, vi } from 'vitest'
import type { RunEvent } from './events'
import type { RunState } from './state'
import { createRunStore } from './store'

const start: RunEvent = { type: 'start', conversationId: 'c' }
const accepted: RunEvent = { type: 'accepted', requestId: 'r' }
const stop: RunEvent = { type: 'stop' }
const own = { operation: 'user_request', operationId: 'o' }
/**
 * The shortest way to the phase 'running': a start, an accepted request and the operation that
 * later settles the run.
 */
const running: readonly RunEvent[] = [start, accepted, { type: 'operation', ...own }]
/**
 * `more` comes last, so a row can replace even the operation id, as the one with 'x' does to
 * settle a foreign operation.
 */
const settled = (status: 'success' | 'failed' | 'cancelled', more = {}): RunEvent => ({
  type: 'settled',
  ...own,
  status,
  ...more,
})
/**
 * Without a reason the key is left out entirely, which is how a stopped run ends here.
 */
const ended = (reason?: string): RunEvent => ({ type: 'ended', ...(reason && { reason }) })
/**
 * In the middle of the stream by default, so an ordinary kind is held back at first and doesn't
 * fail the run at once.
 */
const error = (kind: string, more = {}): RunEvent => ({ type: 'error', kind, message: 'No', midStream: true, ...more })
const dropped: RunEvent = { type: 'disconnected' }
const retrying = (state: string): RunEvent => ({
  type: 'retrying',
  attempt: 2,
  maxAttempts: 3,
  message: 'Again',
  state,
  retryAt: null,
  actions: { cancel: 'cancel', retryNow: 'now' },
})

function after(...events: readonly RunEvent[]): RunState {
  const store = createRunStore()
  for (const event of events) store.apply(event)
  return store.getSnapshot()
}

// Rows name only the fields they are about. Order is the point in many of them. After a held error
// 'odd', an output moves it to `midTurnErrors` and the success completes the run, but an end with
// 'complete' and no output fails it with 'odd'. After a stop, a success is only remembered, and
// the end then gives 'complete' where it would have given 'stopped'. Once a run has completed, a
// later end with 'error' changes nothing.
test.each<[string, readonly RunEvent[], object]>([
  ['nothing begins without a start', [accepted, ended('complete')], { phase: 'idle', requestId: null }],
  ['a run', running, { phase: 'running', requestId: 'r', operationId: 'o' }],
  ['that completes', [...running, settled('success'), ended('error')], { phase: 'complete', problem: null }],
  [
    'an operation of another agent settles nothing',
    [...running, settled('success', { operationId: 'x' })],
    { phase: 'running' },
  ],
  [
    'a limit',
    [...running, settled('failed', { metadataStatus: 'truncated' })],
    { phase: 'complete', limitStop: { kind: 'length_limit' } },
  ],
  ['a failure', [...running, settled('failed')], { phase: 'failed', problem: { kind: 'server_error' } }],
  [
    'an error after which the answer goes on',
    [...running, error('odd'), { type: 'output' }, settled('success')],
    { phase: 'complete', midTurnErrors: [{ kind: 'odd', message: 'No' }] },
  ],
  [
    'an error that was the last word',
    [...running, error('odd'), ended('complete')],
    { phase: 'failed', problem: { kind: 'odd' } },
  ],
  ['a refusal ends at once', [...running, error('usage_limit_reached')], { phase: 'refused' }],
  ['so does one by the caller', [...running, error('x', { details: { caller_refusal: true } })], { phase: 'refused' }],
  ['a stop', [...running, stop, ended()], { phase: 'stopped' }],
  ['a stop that came too late', [...running, stop, settled('success'), ended('complete')], { phase: 'complete' }],
  ['a cancelled task', [...running, stop, error('task_cancelled')], { phase: 'stopped', problem: null }],
  [
    'lost before it began',
    [start, { type: 'disconnected', lost: { message: 'Gone', details: { left: true } } }],
    { phase: 'failed', problem: { kind: 'lost_before_start', message: 'Gone', details: { left: true } } },
  ],
  ['a drop', [...running, dropped], { phase: 'reconnecting', firstJoin: false }],
  ['from which it comes back', [...running, stop, dropped, { type: 'rejoined' }], { phase: 'stopping' }],
  ['or not', [...running, dropped, { type: 'rejoin_failed', message: 'Lost' }], { problem: { kind: 'rejoin_failed' } }],
  [
    'a request that failed',
    [...running, { type: 'request_failed' }, ended('complete')],
    { problem: { kind: 'server_error' } },
  ],
  ['an unknown end', [...running, ended('odd')], { problem: { kind: 'ended_without_result' } }],
  ['tool calls that are owed', [...running, ended('waiting_input')], { phase: 'complete', awaitingClient: [] }],
  ['a retry goes with the run', [...running, retrying('waiting'), ended('complete')], { retry: null }],
  ['unless it is suspended', [...running, retrying('suspended'), ended('complete')], { retry: { state: 'suspended' } }],
  [
    'a retry that was called off',
    [...running, retrying('waiting'), { type: 'retry_cancelled' }],
    { retry: { state: 'cancelled', actions: { cancel: null, retryNow: null } } },
  ],
  ['an end is an end', [...running, ended('complete'), error('late'), dropped], { phase: 'complete', problem: null }],
  [
    'until the next start',
    [...running, error('rate_limited'), start],
    { phase: 'starting', problem: null, requestId: null },
  ],
])('%s', (_, events, expected) => expect(after(...events)).toMatchObject(expected))

test('listeners hear only of changes, and every request of the run stays its own', () => {
  const store = createRunStore()
  const told = vi.fn()
  store.subscribe(told)
  for (const event of [start, start, accepted, { type: 'output' }, { type: 'rejoined' }] satisfies RunEvent[])
    store.apply(event)
  // Told for the first start and for the acceptance. The second start finds a run going, the
  // output finds no held error, and the rejoin finds no drop, so those three leave the state as it
  // was.
  expect(told).toHaveBeenCalledTimes(2)
  store.apply({ type: 'accepted', requestId: 's' })
  // 'r' still counts although 's' has taken its place in the state. The method is passed without
  // its store, so it must not depend on `this`.
  expect(['r', 's', 't'].map(store.isOwnRequest)).toEqual([true, true, false])
})
