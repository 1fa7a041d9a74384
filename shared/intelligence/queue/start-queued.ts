import type { BackendApi } from '@quendal/backend'
import type { OrvekTransport } from '@quendal/backend/transport'
import { OrvekApiError } from '@quendal/backend/wire'
import { loadWithRecovery } from '@quendal/kit/chunk-loading'
import { messageOf } from '@quendal/kit/message-of'
import { nap } from '@quendal/kit/nap'
import { textFieldOf } from '@quendal/kit/unknown-value'
import type { BackendFacts, BackendRefusal } from '../engine/backend'
import { RUN_IN_FLIGHT, RUN_IN_FLIGHT_WAIT_MS, RunRefused } from '../refusals'
import { cancelRun, transportForOrganization } from '../requests'
import type { RunHandle } from '../run'
import type { StartRequest } from '../start/request'
import { openRunOf, readConversationRuns } from './conversation-runs'
import { createInboxClient, type InboxClient, type Withdrawn } from './inbox'
import type { Delivery } from './inbox-lines'

const STARTS_WAIT_MS = 30_000
const STOPPED_RUN_WAIT_MS = 5000
const IN_FLIGHT_PAUSE_MS = 750

const INBOX_DOOR = 'POST /conversations/{id}/inbox'
const OPERATIONS_DOOR = 'GET /runtime/operations/by-link/{kind}/{id}'

const STILL_ANSWERING = 'This chat is still answering, so nothing was sent.'
const NO_INBOX = "Messages can't wait in this chat, so nothing was sent."
const NO_FILES = "Files can't wait in the queue, so nothing was sent."

/** The message waits with the service. */
export interface QueuedSend {
  readonly kind: 'queued'
  readonly conversationId: string
  readonly injectionId: string
  readonly delivery: Delivery
  withdraw(): Promise<Withdrawn>
  edit(text: string): Promise<boolean>
}

export type QueueBackend =
  BackendRefusal | (BackendFacts & { readonly allowed?: true; readonly transport?: OrvekTransport })

export interface QueueDeps {
  readonly transport: OrvekTransport
  readonly context: () => unknown
  readonly api?: BackendApi
  readonly backendOf?: (conversationId: string) => Promise<QueueBackend>
  /** This page's runs of the conversation that go on. */
  readonly liveRunsOf?: (conversationId: string) => readonly RunHandle[]
  /** This page's starts that have no run yet. */
  readonly startingIn: (conversationId: string) => readonly Promise<unknown>[]
  readonly startNow: (request: StartRequest) => Promise<RunHandle>
}

/** One queued send, with all that its steps need. */
interface Queueing {
  readonly deps: QueueDeps
  readonly mode: NonNullable<StartRequest['queue']>
  readonly request: StartRequest
  readonly conversationId: string
  readonly organizationId: string | null
  readonly transport: OrvekTransport
  readonly backend: Exclude<QueueBackend, BackendRefusal> | null
}

const refuseWhileAnswering = (): never => {
  throw new RunRefused(RUN_IN_FLIGHT, STILL_ANSWERING)
}

/** Waits until this page's starts have their runs, though not for ever. */
async function waitForStarts(starts: readonly Promise<unknown>[], conversationId: string, then: string): Promise<void> {
  const over = new AbortController()
  const late = nap(STARTS_WAIT_MS, over.signal).then(
    () => true,
    () => false,
  )
  const isLate = await Promise.race([Promise.allSettled(starts).then(() => false), late])
  over.abort()
  if (!isLate) return
  const named = `was not named within ${STARTS_WAIT_MS} ms`
  console.warn(`intelligence: a start in conversation ${conversationId} ${named}; ${then}`)
}

/** Stops what is going on, and sends as soon as the conversation is free. */
export async function interruptThenSend<Started>(
  stop: () => Promise<unknown>,
  attempt: () => Promise<Started>,
): Promise<Started> {
  await stop()
  const deadline = Date.now() + RUN_IN_FLIGHT_WAIT_MS
  for (;;) {
    try {
      return await attempt()
    } catch (failure) {
      const isInFlight = failure instanceof RunRefused && [RUN_IN_FLIGHT, 'http_409'].includes(failure.kind)
      if (!isInFlight || Date.now() >= deadline) throw failure
      await nap(IN_FLIGHT_PAUSE_MS)
    }
  }
}

async function interruptForeign(transport: OrvekTransport, requestId: string, whose: string): Promise<void> {
  await cancelRun(transport, requestId, { mode: 'interrupt' }).catch((failure) => {
    console.error(`intelligence: ${whose} open run could not be interrupted; sending anyway`, failure)
  })
}

async function stopOwn(run: RunHandle): Promise<void> {
  await run.stop().catch((failure) => {
    console.error('intelligence: the running answer could not be stopped; sending anyway', failure)
  })
  const over = new AbortController()
  // How it ended is told elsewhere.
  const ended = run.result().catch(() => {})
  await Promise.race([ended, nap(STOPPED_RUN_WAIT_MS, over.signal).catch(() => {})])
  over.abort()
}

/** On a server without an inbox, nothing can wait. */
async function sendWithoutInbox(queueing: Queueing): Promise<RunHandle> {
  const { deps, mode, request, conversationId, backend, transport } = queueing
  const startNow = () => deps.startNow(request)
  const starts = deps.startingIn(conversationId)
  const live = deps.liveRunsOf?.(conversationId) ?? []
  let foreign: string | null = null
  const canAsk = backend?.transport && backend.doors?.includes(OPERATIONS_DOOR)
  if (canAsk && (mode === 'interrupt' || (live.length === 0 && starts.length === 0))) {
    const own = live.map(({ requestId }) => requestId)
    try {
      foreign = openRunOf(await readConversationRuns(transport, conversationId), (id) => own.includes(id))
    } catch (failure) {
      const what = `the computer's runs of conversation ${conversationId} could not be read`
      console.error(`intelligence: ${what}; judging by this page's runs`, failure)
    }
  }
  if (live.length === 0 && starts.length === 0 && foreign === null) return startNow()
  if (mode === 'reject') return refuseWhileAnswering()
  if (mode !== 'interrupt') throw new RunRefused('inbox_unavailable', NO_INBOX)
  if (starts.length > 0) await waitForStarts(starts, conversationId, 'sending anyway')
  return interruptThenSend(
    () =>
      Promise.all([
        ...(deps.liveRunsOf?.(conversationId) ?? []).map(stopOwn),
        ...(foreign === null ? [] : [interruptForeign(transport, foreign, "the computer's")]),
      ]),
    startNow,
  )
}

async function apiOf({ deps, backend, transport, organizationId }: Queueing): Promise<BackendApi> {
  if (!backend?.transport && deps.api) return deps.api
  try {
    const { apiOverTransport } = await loadWithRecovery(() => import('@quendal/backend/over-transport'))
    return apiOverTransport(transport, organizationId)
  } catch (failure) {
    throw new RunRefused('inbox_unavailable', NO_INBOX, { cause_message: messageOf(failure) })
  }
}

/** Whether the person has said something before that still waits. This message then waits behind it. */
async function heldLinesWaiting(inbox: InboxClient, conversationId: string): Promise<boolean> {
  try {
    return (await inbox.waiting(conversationId)).length > 0
  } catch (failure) {
    const what = `the person's held lines of conversation ${conversationId} could not be read`
    console.error(`intelligence: ${what}; the line is sent without waiting behind them`, failure)
    return false
  }
}

const readOpenRun = async ({ transport, conversationId }: Queueing) =>
  openRunOf(await readConversationRuns(transport, conversationId))

async function openRun(queueing: Queueing): Promise<string | null> {
  const { deps, mode, conversationId } = queueing
  const read = () => readOpenRun(queueing)
  const open = await read()
  const starts = deps.startingIn(conversationId)
  if (open !== null || starts.length === 0) return open
  if (mode === 'reject') return refuseWhileAnswering()
  await waitForStarts(starts, conversationId, 'reading its runs anyway')
  return (await read()) ?? deps.liveRunsOf?.(conversationId).at(-1)?.requestId ?? null
}

/**
 * Takes the message out of the inbox. When the service refuses that, the message still waits there, so the caller must
 * not report it as unsent.
 */
async function takeOut(inbox: InboxClient, conversationId: string, injectionId: string): Promise<Withdrawn | 'kept'> {
  try {
    return await inbox.withdraw(conversationId, injectionId)
  } catch (failure) {
    if (!(failure instanceof OrvekApiError)) throw failure
    console.error('intelligence: a message that no run waits for could not be taken out of the inbox', failure)
    return 'kept'
  }
}

async function putInInbox(
  queueing: Queueing,
  inbox: InboxClient,
  hasHeldLines: boolean,
  options: StartRequest['inbox'],
): Promise<RunHandle | QueuedSend> {
  const { deps, mode, request, conversationId } = queueing
  if (request.input?.parts?.length || request.attachments?.length) throw new RunRefused('invalid_request', NO_FILES)
  const text = request.input?.text?.trim() ?? ''
  if (text === '') throw new RunRefused('invalid_request', 'A queued message needs words.')
  const isSteering = mode === 'steer'
  const posted = await inbox[isSteering ? 'steer' : 'queue'](conversationId, text, options)
  if (!posted.ok) {
    const words = inbox.local(conversationId).at(-1)?.error
    throw new RunRefused('not_queued', words ?? 'The message could not be queued.')
  }
  const { injectionId, runActive } = posted
  const seemsAlone = runActive === false && !hasHeldLines && !deps.liveRunsOf?.(conversationId).length
  // A run that waits for a page's tools isn't active, and goes on all the same. When nobody can tell, the line waits.
  const isAlone = seemsAlone && (await readOpenRun(queueing).catch(() => undefined)) === null
  if (isAlone && (await takeOut(inbox, conversationId, injectionId)) === 'withdrawn') return deps.startNow(request)
  const queued: QueuedSend = {
    kind: 'queued',
    conversationId,
    injectionId,
    delivery: isSteering ? 'next_boundary' : 'turn_end',
    withdraw: () => inbox.withdraw(conversationId, injectionId),
    edit: (words) => inbox.edit(conversationId, injectionId, words),
  }
  return queued
}

/** Sends a message into a chat whose agent may still be answering. */
export async function startQueued(deps: QueueDeps, given: StartRequest): Promise<RunHandle | QueuedSend> {
  const { queue: mode = 'now', inbox: options, ...plain } = given
  const request = plain as StartRequest
  if (mode === 'now') return deps.startNow(request)
  const conversationId = given.conversationId ?? ''
  const backend = (await deps.backendOf?.(conversationId)) ?? null
  if (backend?.allowed === false) throw new RunRefused(backend.code, backend.userMessage)
  const organizationId = request.organizationId || textFieldOf(await deps.context(), 'organizationId') || null
  const own = backend?.doors && backend.transport ? backend.transport : deps.transport
  const transport = transportForOrganization(own, organizationId)
  const queueing: Queueing = { deps, mode, request, conversationId, organizationId, transport, backend }
  if (backend?.doors && !backend.doors.includes(INBOX_DOOR)) return sendWithoutInbox(queueing)

  const open = await openRun(queueing)
  const isQueueing = mode === 'after-current' || mode === 'steer'
  const isWordsAlone = !request.input?.parts?.length && !request.attachments?.length
  if (!isQueueing || (open === null && !isWordsAlone)) {
    if (open === null) return deps.startNow(request)
    if (mode === 'reject') return refuseWhileAnswering()
    return interruptThenSend(
      () => interruptForeign(transport, open, 'the'),
      () => deps.startNow(request),
    )
  }
  const inbox = createInboxClient({ api: await apiOf(queueing), organizationId })
  const hasHeldLines = open === null && (await heldLinesWaiting(inbox, conversationId))
  if (open === null && !hasHeldLines) return deps.startNow(request)
  return putInInbox(queueing, inbox, hasHeldLines, options)
}
