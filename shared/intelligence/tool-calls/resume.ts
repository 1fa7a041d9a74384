// Goes on with turns that waited for the page. It is loaded when the first of them does.
import type { OrvekTransport } from '@quendal/backend/transport'
import { OrvekApiError } from '@quendal/backend/wire'
import { nap } from '@quendal/kit/nap'
import { isRecord } from '@quendal/kit/unknown-value'
import { withoutUndefined } from '@quendal/kit/without-undefined'
import { isResumeConflict, readServerCode, resumeConversation } from '../requests'
import { type RunEvent, USER_REQUEST_OPERATION } from '../run/events'
import type { RunStore } from '../run/store'
import type { RunStream } from '../streams'
import type { ServerRecord } from '../turn/state'
import type { FollowAgain, RunStores } from './delegation'
import type { DelegationInternals, DelegationRecord } from './delegation-record'
import type { DelegatedCallRouter } from './router'
import { wasUnanswered } from './unanswered'

const RESUME_CONFLICT_RETRIES = 4
const RESUME_CONFLICT_BACKOFF_MS = 750
const OWNER_CONTINUE_WAIT_MS = 1000

/** What a turn said about its page, and says again when it goes on. */
const RESUME_TURN_FIELDS = ['page_context', 'context_surfaces', 'context_picks', 'active_scope_type_ids'] as const

export type ResumeOutcome =
  | { readonly kind: 'stream'; readonly handle: Pick<RunStream, 'events'> }
  /** The service still waits for the answers to other calls. */
  | { readonly kind: 'stopped' | 'owed' }
  /** The turn goes on already. When the request got no answer, it may do so. */
  | { readonly kind: 'follow'; readonly wasUnanswered: boolean }
  /** The turn can't be continued, so it stays as it is. */
  | { readonly kind: 'stands'; readonly code: string }
  | { readonly kind: 'failed'; readonly code: string; readonly error: unknown }

function resumeBody(requestId: string | null, extras: ServerRecord): ServerRecord {
  const { client, context, tools, tools_replace: replacing, tools_assembled: areAssembled } = extras
  const filledList = (list: unknown) => (Array.isArray(list) && list.length > 0 ? [...list] : undefined)
  return withoutUndefined({
    user_request_id: requestId ?? undefined,
    client,
    context: isRecord(context) && Object.keys(context).length > 0 ? context : undefined,
    tools_assembled: areAssembled === true || undefined,
    tools: filledList(tools),
    tools_replace: filledList(replacing),
    ...Object.fromEntries(RESUME_TURN_FIELDS.map((name) => [name, extras[name] ?? undefined])),
  })
}

/** Asks the service to go on with a turn whose tool calls are answered. */
export async function resumeTurn(
  transport: OrvekTransport,
  conversationId: string,
  requestId: string | null,
  extras: ServerRecord,
  signal: AbortSignal,
): Promise<ResumeOutcome> {
  try {
    const body = resumeBody(requestId, extras)
    return { kind: 'stream', handle: await resumeConversation(transport, conversationId, body, { signal }) }
  } catch (error) {
    if (signal.aborted) return { kind: 'stopped' }
    const code = readServerCode(error)
    // Sent again, an unanswered request is either taken or refused as a conflict, and both lead to the live stream.
    if (wasUnanswered(error)) return { kind: 'follow', wasUnanswered: true }
    if (isResumeConflict(error) || code === 'run_in_progress') return { kind: 'follow', wasUnanswered: false }
    if (code === 'outstanding_delegated_calls') return { kind: 'owed' }
    if (code === 'resume_target_not_delegated' || code === 'not_resumable') return { kind: 'stands', code }
    return { kind: 'failed', code: (error instanceof OrvekApiError && error.code) || 'server_error', error }
  }
}

export interface CarriedRun {
  readonly run: RunStore
  readonly follow: FollowAgain
  readonly emit: (event: RunEvent) => void
  /** What the engine adds to the request that goes on with the turn. */
  readonly extras: () => Promise<ServerRecord>
}

/** Ends when the router has settled a call, or the run is stopped. */
function woken(record: DelegationRecord): Promise<void> {
  const { signal } = record.controller
  return new Promise((resolve) => {
    record.wake = resolve
    signal.addEventListener('abort', () => resolve(), { once: true })
  })
}

const rest = (ms: number, signal: AbortSignal) => nap(ms, signal).catch(() => {})

/** Waits until nothing is owed, and then lets the run end or go on, as often as that takes. */
export async function carry(internals: DelegationInternals, carried: CarriedRun): Promise<void> {
  const { run, follow, emit, extras } = carried
  for (;;) {
    const record = internals.recordOf(run)
    if (!record || record.held.length === 0) return
    const { conversationId, controller } = record
    const { signal } = controller
    const emitAll = (events: readonly RunEvent[]) => {
      for (const event of events) emit(event)
    }
    function cancel() {
      record?.release()
      // After a new message the store belongs to that one's run.
      if (internals.recordOf(run) === record) emit({ type: 'ended', reason: 'cancelled' })
    }

    while (!signal.aborted && !record.resume && record.outstanding.size > 0) await woken(record)
    if (signal.aborted) return cancel()
    const { resume } = record
    const held = record.release()
    if (!resume) return emitAll(held)

    const { requestId: ownRequestId, awaitingClient: awaited } = run.getSnapshot()
    const requestId = resume.requestId ?? ownRequestId
    const showAwaited = () => {
      if (awaited) run.apply({ type: 'awaiting_client', pendingCallIds: awaited })
    }
    record.resume = null
    record.parkedOn = null
    run.apply({ type: 'resumed' })
    if (resume.by === 'owner') {
      await rest(OWNER_CONTINUE_WAIT_MS, signal)
      if (signal.aborted) return cancel()
      await follow()
      continue
    }

    const post = async () => {
      const transport = await internals.transportFor(conversationId)
      return resumeTurn(transport, conversationId, requestId, await extras(), signal)
    }
    let outcome = await post()
    let mayHaveArrived = false
    for (let retry = 1; retry <= RESUME_CONFLICT_RETRIES && outcome.kind === 'follow'; retry++) {
      mayHaveArrived ||= outcome.wasUnanswered
      await rest(RESUME_CONFLICT_BACKOFF_MS * retry, signal)
      outcome = signal.aborted ? { kind: 'stopped' } : await post()
    }
    // The lost request has arrived after all, and the turn is over by now. Its stream tells the rest.
    const isOver = mayHaveArrived && outcome.kind === 'stands' && outcome.code === 'not_resumable'
    if (isOver) outcome = { kind: 'follow', wasUnanswered: false }
    switch (outcome.kind) {
      case 'stopped':
        return cancel()
      case 'follow':
        await follow()
        break
      case 'stream':
        await follow(outcome.handle.events)
        break
      case 'owed':
        record.held = [...held, ...record.held]
        record.ended = true
        record.parkedOn = []
        showAwaited()
        if (record.outstanding.size > 0) break
        return emitAll(record.release())
      case 'stands':
        showAwaited()
        return emitAll(held)
      case 'failed':
        console.error('intelligence: the turn could not continue after this app answered its tool call', outcome.error)
        return emit({
          type: 'error',
          kind: outcome.code,
          message: 'The reply could not continue after the tool answered. Try again.',
        })
    }
  }
}

export interface ReplayedConversation {
  readonly conversationId: string
  readonly open: () => RunStores
  readonly signal: AbortSignal
  /** Goes on with this request even when nothing is pending. */
  readonly resume?: { readonly requestId: string | null } | undefined
}

/** Builds up again, from the service's list, a turn that waits for the page. */
export async function replay(
  internals: DelegationInternals,
  router: DelegatedCallRouter,
  { conversationId, open, signal, resume }: ReplayedConversation,
): Promise<RunStores | null> {
  const calls = await router.pending(conversationId, signal)
  if (calls.length === 0 && !resume) return null
  const stores = open()
  const { run, message } = stores
  const record = internals.openRecord(run, conversationId)
  const requestId = calls[0]?.requestId ?? resume?.requestId ?? null
  const callIds = calls.map(({ callId }) => callId)

  run.apply({ type: 'start', conversationId })
  if (requestId !== null) run.apply({ type: 'accepted', requestId })
  if (calls.length > 0) run.apply({ type: 'awaiting_client', pendingCallIds: callIds })
  record.parkedOn = callIds
  record.held = [{ type: 'settled', operation: USER_REQUEST_OPERATION, operationId: '', status: 'success' }]
  record.ended = true
  if (calls.length === 0) record.resume = { requestId, by: 'self' }
  for (const call of calls) {
    const { callId, toolName: name, arguments: given } = call
    message.apply({ type: 'tool', event: 'tool_delegated', callId, name, data: { arguments: given } })
    internals.route(record, message, call)
  }
  return stores
}
