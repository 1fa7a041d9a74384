/*
 * Checks how the delegation treats the end of a run on a page that only watches it, and how a
 * reasoning leak is reported. Both tests feed run events through the same frame call on real run
 * and message stores. The first follows held events until they are released, the second follows a
 * diagnostic until a host binds.
 */
import { expect, test, vi } from 'vitest'
import { initialFrameState } from '../frames'
import { createRunStore, type RunEvent } from '../run'
import { createTurnStore } from '../turn'
import { createToolDelegation } from './create-delegation'
import { bindDiagnostics, type ChatDiagnostic } from './diagnostics'

const PARKED: RunEvent = { type: 'awaiting_client', pendingCallIds: ['x'] }
const SETTLED: RunEvent = { type: 'settled', operation: 'user_request', operationId: 'o', status: 'success' }
const ENDED: RunEvent = { type: 'ended', reason: 'waiting_input' }

function watching() {
  // No executor slot is passed, so this page has no tools of its own to answer with.
  const delegation = createToolDelegation({ fetch: async () => new Response() }, undefined)
  const [run, message] = [createRunStore(), createTurnStore()]
  run.apply({ type: 'start', conversationId: 'c' })
  run.apply({ type: 'accepted', requestId: 'r' })
  const frame = (...events: RunEvent[]) =>
    delegation.frame(run, message, { event: 'x' }, { run: events as never }, 'rejoin', initialFrameState('c', 'r'))
  return { delegation, run, message, frame }
}

test('the end of a run that only another page can go on with is kept back until the stream says more', async () => {
  const { delegation, run, message, frame } = watching()
  delegation.observe(run)
  // Without a wait, SETTLED passes straight through. After PARKED in the same line, SETTLED is
  // kept back and only PARKED comes out, and a later ENDED is kept back too.
  expect([frame(SETTLED), frame(PARKED, SETTLED), frame(ENDED), delegation.heldEnded(run)]).toEqual([
    [SETTLED],
    [PARKED],
    [],
    true,
  ])
  // The events go to the store directly, so the empty frame that follows has to be what clears
  // awaitingClient and the held end.
  run.apply({ type: 'operation', operation: 'user_request', operationId: 'o' })
  run.apply(PARKED)
  expect([frame(), delegation.heldEnded(run), run.getSnapshot().awaitingClient]).toEqual([[], false, null])

  frame(PARKED, SETTLED, ENDED)
  const emitted: RunEvent[] = []
  const nothing = async () => ({})
  await delegation.carry(
    run,
    message,
    async () => {},
    (event) => emitted.push(event),
    nothing,
  )
  // Nothing is outstanding and no resume is set, so carry emits the held events in their order and
  // returns without following the stream again.
  expect([emitted, delegation.heldEnded(run)]).toEqual([[SETTLED, ENDED], false])
})

test('an answer that closes reasoning which it never opened is reported once, and held until a host takes it', () => {
  const warned = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const { message, frame } = watching()
  // A closing tag quoted as code is part of the answer and must not count.
  message.apply({ type: 'text', delta: 'Code `</think>` is fine.' })
  frame(SETTLED)
  expect(warned).not.toHaveBeenCalled()
  message.apply({ type: 'text', delta: ' This </thinking> is not.' })
  frame(SETTLED)
  frame(ENDED)
  expect(warned).toHaveBeenCalledOnce()

  const taken: ChatDiagnostic[] = []
  bindDiagnostics({ record: (diagnostic) => taken.push(diagnostic) })
  // Holding a diagnostic warns only once whatever the number, so the single entry here is what
  // proves that SETTLED and ENDED gave one report.
  expect(taken).toMatchObject([{ source: 'reasoning-leak', requestId: 'r', raw: { tags: ['</thinking>'] } }])
  warned.mockRestore()
})
