/*
 * Wraps the real transport for one post of a message, so that the attempt knows its request id and
 * whether anything went out. `attemptTransport` returns an `Attempt` whose `fetch` writes the id,
 * time and body to the shared record, tells the listeners, and then posts under a time limit. A
 * dry run takes another path and ends by throwing its answer. A null `requestId` after a failure
 * means that no request was handed over, and callers rely on this to choose what happens next.
 */
import { newRequestId } from '@quendal/backend'
import type { OrvekTransport, TransportRequest } from '@quendal/backend/transport'
import { withSignals } from '@quendal/kit/joined-signals'
import { parseJson } from '@quendal/kit/parse-json'
import { isRecord } from '@quendal/kit/unknown-value'
import type { RunPhase } from '../run'
import type { ServerRecord } from '../turn'
import { timingHeaders } from './latency'
import type { PreparedTurn } from './prepare'
import { hasCause } from './problems'
import type { DryRunAnswer } from './send-request'
import { type Sending, StoppedBeforeSend, tellListener } from './sending'
import { checkStartStatus } from './start-status'
import { STOP_TOKEN } from './stop'

export const START_ANSWER_WAIT_MS = 30_000

/**
 * Its name differs from "AbortError" on purpose of the checks in `afterFailure`, which end quietly
 * on that name but look into a late answer as a request whose fate is open.
 */
export class StartAnswerLate extends Error {
  override readonly name = 'StartAnswerLate'

  constructor(waitMs: number) {
    super(`The server did not start answering within ${Math.round(waitMs / 1000)} s`)
  }
}

/** Ends a dry run on its way, with what it wanted to know. */
export class DryRunAnswered extends Error {
  override readonly name = 'DryRunAnswered'

  constructor(readonly dryRun: DryRunAnswer) {
    super('The dry run was answered.')
  }
}

/** What is known of one post. */
export interface Attempt {
  /** Null until the request is handed to the network. */
  requestId: string | null
  readonly transport: OrvekTransport
}

/**
 * As a full record over `RunPhase`, this fails to compile when a phase is added without deciding
 * whether the run has begun in it.
 */
const HAS_BEGUN: Readonly<Record<RunPhase, boolean>> = {
  idle: false,
  starting: false,
  running: true,
  reconnecting: true,
  stopping: true,
  complete: true,
  failed: true,
  refused: true,
  stopped: true,
}

/** Tells the host which values came from its screen, once the run has begun. */
function recordHostValues({ core, request, run, record, conversationId }: Sending, prepared: PreparedTurn): void {
  const { recordHostValueNames } = core.options
  const { hostValueNames: names, isHostFramed } = prepared
  // Applies to the first message of a new conversation, and then just when there are names to
  // record or the host framed the turn.
  if (!recordHostValueNames || request.conversationId !== null || (names.length === 0 && !isHostFramed)) return
  const tell = async () =>
    recordHostValueNames(conversationId, names, isHostFramed ? { hostSuppliesContext: true } : {})
  // Kept to compare by identity later: a resend stores a new object in the record, and the
  // listener of the earlier post then leaves without telling.
  const { sentRequest } = record
  const look = () => {
    if (!HAS_BEGUN[run.getSnapshot().phase]) return
    // `leave` is assigned once `subscribe` has returned, so this relies on the listener not being
    // called during the subscription itself.
    leave()
    // A message that was sent again is told of once.
    if (record.sentRequest !== sentRequest) return
    // Starting from a resolved promise brings a direct throw of the host's function to the same
    // `catch` as a rejection.
    Promise.resolve()
      .then(tell)
      .catch((failure) => {
        const where = `of conversation ${conversationId} were not recorded on its row`
        console.error(`intelligence: the screen's values ${where}; a reload draws them as the person's`, failure)
      })
  }
  const leave = run.subscribe(look)
}

/** The database can only be asked about a message that it will hold. */
export function databaseProbe({ core, request, conversationId, record }: Sending): (() => unknown) | undefined {
  const { startArrived } = core.options
  const { unsaved, sealed, ephemeral, dryRun, manual, retry, text } = request
  if (!startArrived || unsaved || sealed || ephemeral || dryRun || manual) return undefined
  const isNew = request.conversationId === null
  // `sentAt` is read when the probe is called, not when it is made, so it gives the time of the
  // latest post. A retry sends no text along.
  return () => startArrived({ conversationId, isNew, text: retry ? '' : text, sentAtMs: record.sentAt })
}

/**
 * An error response is returned like that of a normal post, so the usual handling applies. A good
 * one is thrown as `DryRunAnswered`, which keeps the caller from reading it as the stream of a
 * run.
 */
async function askDryRun(
  sending: Sending,
  path: string,
  init: TransportRequest,
  body: ServerRecord,
): Promise<Response> {
  const { core, record, request, stop } = sending
  const { previewDoor } = request.dryRun ?? {}
  const asked = { ...body, dry_run: true, ...(previewDoor && { preview_door: previewDoor }) }
  const headers = { ...init.headers, Accept: 'application/json' }
  const post = { ...init, headers, body: JSON.stringify(asked), sendGate: stop }
  const response = await core.transportOf(record).fetch(path, post)
  if (!response.ok) return response
  throw new DryRunAnswered({ path, body: asked, answer: await response.json() })
}

/** Stands in for the transport during one attempt: it gives the request its id and watches how long it takes. */
export function attemptTransport(sending: Sending, prepared: PreparedTurn): Attempt {
  const { core, record, request, stop } = sending
  // A negative setting becomes 0, and an absent one gives the default.
  const waitMs = Math.max(0, core.options.startAnswerWaitMs ?? START_ANSWER_WAIT_MS)

  function tellSent(requestId: string) {
    const transport = core.transportOf(record)
    const arrived = databaseProbe(sending)
    tellListener('a sent', () =>
      request.onSent?.({
        requestId,
        held: (signal, { offlineLimitMs } = {}) =>
          checkStartStatus({ transport, requestId, signal, offlineLimitMs, arrived }),
      }),
    )
  }

  async function fetch(door: string, init: TransportRequest = {}): Promise<Response> {
    const path = prepared.route ?? door
    if (prepared.route) {
      console.warn(`[agent-chat send] deliberate route override: posting to ${path} instead of ${door}.`)
    }
    // Checked before an id is given, so that a stopped send still has a null `requestId` and
    // counts as never sent.
    if (stop.aborted) throw new StoppedBeforeSend()
    const parsed = typeof init.body === 'string' ? parseJson(init.body) : undefined
    const body = isRecord(parsed) ? parsed : {}
    if (request.dryRun) return askDryRun(sending, path, init, body)

    const requestId = newRequestId()
    // The id and `sentRequest` have to be stored before the two calls below: `recordHostValues`
    // remembers that object, and a listener of `tellSent` may ask about the id at once.
    attempt.requestId = requestId
    record.attemptRequestId = requestId
    record.sentAt = core.clock.epoch()
    record.sentRequest = { path, body, hostValueNames: prepared.hostValueNames }
    recordHostValues(sending, prepared)
    tellSent(requestId)
    const timing = timingHeaders(core.clock, sending.pressedAt)
    record.latency?.requestSent()

    const late = new AbortController()
    // Limits the wait for the response, not the reading of it: the `finally` below clears the
    // timer as soon as the fetch settles, so a long run isn't cut off.
    const timer = setTimeout(() => late.abort(new StartAnswerLate(waitMs)), waitMs)
    try {
      return await withSignals([init.signal, late.signal], (signal) =>
        core.transportOf(record).fetch(path, {
          ...init,
          headers: { ...init.headers, ...timing, 'X-Request-ID': requestId },
          signal,
          sendGate: stop,
          connectTimeoutMs: waitMs,
        }),
      )
    } catch (failure) {
      // The send gate held the request back, so the id is cleared again. Otherwise the attempt
      // would go on to ask the server about a request that never left.
      if (hasCause(failure, STOP_TOKEN)) {
        attempt.requestId = null
        record.attemptRequestId = null
        throw new StoppedBeforeSend()
      }
      // The time limit is given as the reason unless the caller had also aborted, in which case
      // the original failure is passed on.
      throw late.signal.aborted && !request.signal?.aborted ? late.signal.reason : failure
    } finally {
      clearTimeout(timer)
    }
  }

  const attempt: Attempt = { requestId: null, transport: { fetch } }
  return attempt
}
