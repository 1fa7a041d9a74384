/*
 * Lets a page follow a run that is going on already, with one reading shared by its viewers. An
 * adoption first looks for a live handle of the same request id and joins it; failing that, it
 * builds fresh stores, has the host's `rejoin` fill them and registers a new handle. The joiners
 * share the stores, the listener sets and one abort controller, which are found from the handle
 * through a weak map. Aborting that controller ends the reading for good, so a later adoption of
 * the same run starts over with a new handle.
 */
import { tellEach } from '@quendal/kit/listeners'
import { messageOf } from '@quendal/kit/message-of'
import type { EngineContext } from '../engine/options'
import type { RejoinRequest } from '../engine/rejoin'
import { doublingDelays, type FollowOptions, type OpenStream } from '../follow'
import { RunRefused } from '../refusals'
import {
  createRunStore,
  createSideLog,
  type HandleHost,
  isTerminalPhase,
  type RunHandle,
  type RunStore,
  storeHandle,
  trackRun,
} from '../run'
import type { RunStreamEnvelope } from '../streams'
import { createTurnStore, type TurnEvent, type TurnStore } from '../turn'

interface AdoptHost extends HandleHost {
  readonly context: () => EngineContext | Promise<EngineContext>
  readonly rejoin: (request: RejoinRequest) => Promise<void>
}

/**
 * When the run is adopted already, only the request id, the viewer, the stream and the two
 * listeners count. The way to follow, `cancel`, the conversation and the start time stay those of
 * the first adopter.
 */
export interface AdoptRequest extends Pick<RejoinRequest, 'stream' | 'firstJoin' | 'observeOnly'> {
  readonly requestId: string
  readonly conversationId: string | null
  readonly viewerId: string
  readonly organizationId?: string | null
  readonly mandateKey?: string | null
  readonly parentRunId?: string
  readonly startedAt?: number
  /** "runtime" follows the run through its operation, as the engine does for its own runs. */
  readonly follow?:
    | 'runtime'
    | 'none'
    | { readonly open: NonNullable<FollowOptions['open']>; readonly attempts: number }
  readonly onEnvelope?: (envelope: RunStreamEnvelope) => void
  /** Told when this page reads the run no more. */
  readonly onStopReading?: () => void
  /** Stops a run that the engine can't stop. */
  readonly cancel?: () => Promise<unknown>
}

/** A run that several parts of the page look at. It is read as long as one of them does. */
export interface AdoptedRun extends RunHandle {
  retain(viewerId: string): void
  release(viewerId: string): void
  viewers(): readonly string[]
}

/** What the joiners of an adopted run share. */
interface Shared {
  readonly run: RunStore
  readonly message: TurnStore
  readonly reading: AbortController
  readonly envelopeListeners: Set<(envelope: RunStreamEnvelope) => void>
  readonly stopListeners: Set<() => void>
}

/**
 * Undefined and "runtime" both leave the way of following to the host's `rejoin`. A caller's own
 * opener has its number of attempts turned into a list of delays.
 */
const wayOf = (follow: AdoptRequest['follow']): RejoinRequest['follow'] => {
  if (follow === undefined || follow === 'runtime') return undefined
  return follow === 'none' ? follow : { open: follow.open, rejoinDelaysMs: doublingDelays(follow.attempts) }
}

/** Stops a run that is followed another way than the engine's own. */
async function stopForeign(
  { run, message, reading }: Shared,
  usual: RunHandle['stop'],
  request: AdoptRequest,
): Promise<void> {
  const { cancel, follow } = request
  if (!cancel) {
    // Refused before any store is touched, so a run that can't be stopped goes on being read.
    if (follow === 'none') throw new RunRefused('not_stoppable', "This run can't be stopped from here.")
    return usual()
  }
  if (isTerminalPhase(run.getSnapshot().phase)) return
  // The answer may have reached its end while the cancel was awaited, so an end is written only
  // over one that is still streaming.
  const endAnswer = (event: TurnEvent) => {
    if (message.getSnapshot().status === 'streaming') message.apply(event)
  }
  run.apply({ type: 'stop' })
  // An abort can't be taken back. If `cancel` then fails, the run stays unfollowed, which is why
  // the failure is written into both stores as well as thrown.
  reading.abort(new Error('The run is being stopped.'))
  try {
    await cancel()
    run.apply({ type: 'ended', reason: 'cancelled' })
    endAnswer({ type: 'complete' })
  } catch (failure) {
    const still = 'It may still be running; it is no longer followed here.'
    const words = `This run could not be stopped (${messageOf(failure)}). ${still}`
    run.apply({ type: 'rejoin_failed', message: words })
    endAnswer({ type: 'failed', error: words })
    throw failure
  }
}

/** Follows runs that are going on already, each once for all who look at it. */
export function createAdopt(host: AdoptHost) {
  const adopted = new WeakMap<object, Shared>()

  function join(request: AdoptRequest): AdoptedRun | null {
    const entry = host.runs?.byRequest(request.requestId)
    const handle = entry && !entry.ended ? (entry.value as AdoptedRun) : null
    // The cast above holds only for handles made here. A run that was registered in another way
    // has no entry in the map and is not joined.
    const shared = handle && adopted.get(handle)
    if (!shared || shared.reading.signal.aborted || isTerminalPhase(shared.run.getSnapshot().phase)) return null
    const { viewerId, onEnvelope, onStopReading, stream } = request
    handle.retain(viewerId)
    if (onEnvelope) shared.envelopeListeners.add(onEnvelope)
    // The joiner's own stream isn't read, since the run is being read already.
    if (stream) {
      stream.wire?.abort(new Error('The run is being read already.'))
      onStopReading?.()
    } else if (onStopReading) shared.stopListeners.add(onStopReading)
    return handle
  }

  return async function adopt(request: AdoptRequest): Promise<AdoptedRun> {
    const context = await host.context()
    // Nothing is awaited between this lookup and `trackRun` below, so a second adoption of the
    // same request can't run in between and start a second reading.
    const known = join(request)
    if (known) return known

    const { requestId, conversationId, stream, firstJoin, observeOnly, mandateKey = null, parentRunId } = request
    const organizationId = request.organizationId || context.organizationId || null
    const [run, message, side] = [createRunStore(), createTurnStore(), createSideLog()]
    const reading = new AbortController()
    const shared: Shared = {
      run,
      message,
      reading,
      envelopeListeners: new Set(request.onEnvelope ? [request.onEnvelope] : []),
      stopListeners: new Set(request.onStopReading ? [request.onStopReading] : []),
    }
    const rejoin = (first: OpenStream | undefined) =>
      host.rejoin({
        runStore: run,
        messageStore: message,
        run: { requestId, conversationId, organizationId },
        stream: first,
        firstJoin: first ? undefined : firstJoin,
        follow: wayOf(request.follow),
        observeOnly,
        onSide: side.push,
        onEnvelope: (envelope) =>
          tellEach(
            shared.envelopeListeners,
            "intelligence: an adopted run's onEnvelope threw; the others were still told",
            (listener) => listener(envelope),
          ),
        signal: reading.signal,
      })
    // Holds the latest stop, so that `settled` waits until a cancel has written its outcome. Its
    // failure is swallowed there because the caller of `stop` receives it.
    let cancelling: Promise<unknown> = Promise.resolve()
    const settled = (async () => {
      await rejoin(stream)
      // If the given stream leaves the run reconnecting, one more pass goes without a stream. Only
      // that pass hands over `firstJoin`.
      if (stream && run.getSnapshot().phase === 'reconnecting' && !reading.signal.aborted) await rejoin(undefined)
      await cancelling.catch(() => {})
    })()

    const viewers = new Set([request.viewerId])
    const handle = storeHandle(
      host,
      { run, message, side, startedAt: request.startedAt ?? Date.now() },
      {
        kind: 'adopted',
        mandateKey,
        organizationId: organizationId ?? '',
        client: null,
        ephemeral: false,
        provenance: { initiation: 'user' },
      },
      settled,
      () => false,
      () => reading.signal.aborted && !isTerminalPhase(run.getSnapshot().phase),
    )
    // Taken before `Object.assign` replaces `stop` on this same object; read later, it would be
    // the new `stop` calling itself.
    const usualStop = handle.stop
    const isOwnWay = request.follow === undefined || request.follow === 'runtime'
    const own: Pick<AdoptedRun, 'stop' | 'retain' | 'release' | 'viewers'> = {
      stop() {
        // `cancel` is used only for a run followed in another way than the engine's own.
        const stopping = isOwnWay ? usualStop() : stopForeign(shared, usualStop, request)
        cancelling = stopping
        return stopping
      },
      retain(viewerId) {
        if (reading.signal.aborted) {
          throw new Error('This run is no longer read here: adopt it again to follow it.')
        }
        viewers.add(viewerId)
      },
      release(viewerId) {
        // With viewers A and B, releasing A leaves one and the reading goes on; releasing B ends
        // it. An unknown id or a second release of B does nothing, and a run that has ended is
        // neither aborted nor reported to the stop listeners.
        if (!viewers.delete(viewerId) || viewers.size > 0 || isTerminalPhase(run.getSnapshot().phase)) return
        reading.abort(new Error('Nobody looks at this run any more.'))
        tellEach(shared.stopListeners, "intelligence: an adopted run's onStopReading threw", (listener) => listener())
      },
      viewers: () => [...viewers],
    }
    // The handle's id is read live, so it is extended and not copied.
    const shown: AdoptedRun = Object.assign(handle, own)
    // Set before the run is tracked, so that a handle found in the registry can be joined at once.
    adopted.set(shown, shared)
    trackRun(host, shown, settled, parentRunId)
    return shown
  }
}
