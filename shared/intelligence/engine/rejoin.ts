import type { OpenStream } from '../follow'
import { isTerminalPhase, type RunStore } from '../run'
import type { TurnStore } from '../turn'
import type { EngineCore } from './core'
import { carryToolCalls, type FollowWay, followRun } from './following'
import { RunRecord } from './run-record'
import type { SendRequest } from './send-request'

export interface RejoinRequest extends Pick<SendRequest, 'onSide' | 'onEnvelope' | 'signal'> {
  readonly runStore: RunStore
  readonly messageStore: TurnStore
  /** The run to join; without it, the one that the store already holds. */
  readonly run?: {
    readonly conversationId: string | null
    readonly requestId: string
    readonly organizationId?: string | null
  }
  /** Another page runs the tools. */
  readonly observeOnly?: boolean
  /** A stream of the run that the page has opened already. It is read first. */
  readonly stream?: OpenStream
  /** The run is only being looked for, so it isn't shown as broken. */
  readonly firstJoin?: boolean
  readonly follow?: FollowWay
}

/** Joins a run that is going on. It ends when the run has settled or was given up. */
export async function rejoinRun(core: EngineCore, request: RejoinRequest): Promise<void> {
  const { runStore: run, messageStore: message, run: joined, stream, firstJoin, signal, follow: way } = request
  const { onSide, onEnvelope } = request
  if (request.observeOnly) core.delegation.observe(run)
  const { phase } = run.getSnapshot()
  if (joined && (phase === 'idle' || isTerminalPhase(phase))) {
    const { conversationId, requestId, organizationId = null } = joined
    const before = core.recordOf(run)
    const record = core.begin(run, new RunRecord(undefined, conversationId, requestId, { onSide, onEnvelope }))
    record.resume = before.resume
    record.organizationId = organizationId
    record.message = message
    run.apply({ type: 'start', conversationId })
    run.apply({ type: 'accepted', requestId })
    if (!stream) run.apply({ type: 'disconnected', firstJoin })
    if (core.options.backend) {
      const verdict = await core.resolveBackend(conversationId, 'rejoin')
      if (!core.isCurrent(run, record)) return
      if (!verdict.allowed) {
        core.emit(run, message, { type: 'rejoin_failed', message: verdict.userMessage })
        return
      }
      record.transport = verdict.transport
      record.backend = verdict.facts
      if (conversationId !== null) core.rememberTransport(conversationId, verdict.transport)
    }
  } else core.recordOf(run).listeners = { ...core.recordOf(run).listeners, onSide, onEnvelope }

  const record = core.recordOf(run)
  if (core.requestIdOf(run) === null) {
    core.emit(run, message, { type: 'rejoin_failed', message: 'No request to rejoin.' })
    return
  }
  const isDropped = !stream && core.options.followDrops && run.getSnapshot().phase !== 'reconnecting'
  if (isDropped) core.emit(run, message, { type: 'disconnected' })
  await followRun(core, { run, message, record, signal, first: stream, way })
  await carryToolCalls(core, { run, message, record, signal })
}

export interface ReplayRequest {
  readonly conversationId: string
  /** Makes the stores for the run whose tool calls are still open. */
  open(): { readonly runStore: RunStore; readonly messageStore: TurnStore }
  readonly signal: AbortSignal
  readonly resume?: { readonly requestId: string | null }
}

/** Answers the tool calls that a conversation still waits for; null when there are none. */
export async function replayPending(core: EngineCore, { conversationId, open, signal, resume }: ReplayRequest) {
  const stores = await core.delegation.replay(
    conversationId,
    () => {
      const { runStore: run, messageStore: message } = open()
      core.begin(run, new RunRecord(undefined, conversationId)).message = message
      return { run, message }
    },
    signal,
    resume,
  )
  if (!stores) return null
  const { run, message } = stores
  const { requestId } = run.getSnapshot()
  const record = core.begin(run, new RunRecord(undefined, conversationId, requestId))
  return { runStore: run, messageStore: message, done: carryToolCalls(core, { run, message, record, signal }) }
}
