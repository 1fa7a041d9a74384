/*
 * Takes one turn from its options to a handle: it lays the host's defaults under them, builds the
 * wire, sends it and waits until the run has a request id or has ended. The stores are created
 * before sending because host.send receives them, and the waiting code and the handle then read
 * the same ones. A dry run takes the same path but returns the answer. Later turns enter through
 * handleHostOf, which has nextTurn work out the target and calls runTurn again.
 */
import { joinSignals } from '@quendal/kit/joined-signals'
import { withTurnDefaults } from '../context/turn-defaults'
import { turnExtrasWire } from '../context/turn-extras'
import type { DryRunAnswer, StartOptions } from '../engine/send-request'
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
import { createTurnStore } from '../turn'
import type { StartHost } from './host'
import { nextTurn } from './next-turn'
import {
  checkReceipt,
  dedupeParts,
  hasEntries,
  provenanceOfTurn,
  rowsWire,
  type TurnOptions,
  type TurnTarget,
  turnWire,
} from './turn-wire'

/** Asks what a start would send, instead of sending it. */
export interface DryRunOptions {
  readonly previewDoor?: string
}

/** Waits until the service has the run, or the run has ended without it. */
function untilTaken(run: RunStore, settled: Promise<unknown>): Promise<void> {
  return new Promise((resolve) => {
    const look = () => {
      const { requestId, phase } = run.getSnapshot()
      if (requestId === null && !isTerminalPhase(phase)) return
      end()
    }
    const end = () => {
      leave()
      resolve()
    }
    const leave = run.subscribe(look)
    // A failed send ends the wait as well and is not thrown here; the caller finds out from the
    // missing request id.
    settled.then(end, end)
    // The id may be there before the subscription, so the state is looked at once by hand. This
    // has to come after leave is assigned, because end calls it.
    look()
  })
}

function refusalOf(run: RunStore, otherwise: string): RunRefused {
  const { problem } = run.getSnapshot()
  // An empty message is replaced too, so the refusal has words to show.
  return new RunRefused(problem?.kind ?? 'not_started', problem?.message || otherwise, problem?.details)
}

/** What stops a run that takes too long. */
function limitTime(host: StartHost, run: RunStore, options: TurnOptions, reading: AbortController | undefined) {
  const { timeoutMs } = options
  // An object and not a plain flag, because the timer changes it after it was returned and the
  // handle asks for it later.
  const state = { isTimedOut: false, clear: () => {} }
  if (timeoutMs === undefined) return state
  const timer = setTimeout(() => {
    // A run that ended just before the timer fired keeps its own outcome.
    if (isTerminalPhase(run.getSnapshot().phase)) return
    // Set before aborting, since abort calls its listeners at once and they may ask why.
    state.isTimedOut = true
    // Only a turn with both save and a limit has this controller; then the reading is aborted, and
    // other runs are stopped through the host.
    if (reading) reading.abort(new Error('The run took too long.'))
    else {
      host.stop(run).catch((failure) => console.error('intelligence: a timed-out run could not be stopped', failure))
    }
  }, timeoutMs)
  state.clear = () => clearTimeout(timer)
  return state
}

export function runTurn(
  host: StartHost,
  target: TurnTarget,
  options: TurnOptions,
  provenance: StartOptions,
  dryRun: DryRunOptions,
): Promise<DryRunAnswer>
export function runTurn(
  host: StartHost,
  target: TurnTarget,
  options: TurnOptions,
  provenance: StartOptions,
  dryRun?: undefined,
): Promise<RunHandle>
/** Sends one turn. It returns as soon as the service has it; the handle follows the answer. */
export async function runTurn(
  host: StartHost,
  target: TurnTarget,
  given: TurnOptions,
  provenance: StartOptions,
  dryRun?: DryRunOptions,
): Promise<RunHandle | DryRunAnswer> {
  const startedAt = Date.now()
  const [run, message, side] = [createRunStore(), createTurnStore(), createSideLog()]
  // Shared with the handle by reference, so an id that onAccepted writes later is still seen
  // there.
  const named: { conversationId?: string | null } = {}
  const { conversationId, facts } = target
  // Empty ids are skipped, and the host's context is awaited only if neither the options nor the
  // target names an organization.
  const organizationId = given.organizationId || target.organizationId || (await host.context()).organizationId || null
  const asked = { ...facts, conversationId: conversationId ?? given.newConversationId ?? null, send: !dryRun }
  const options = withTurnDefaults(host.turnDefaults, given, asked)
  const extras = turnExtrasWire(options)
  const { unsaved, sealed, ephemeral = false, mandateTurn, input, timeoutMs, save } = options
  // Of two equal parts the first stays, so one from the input goes before the same one among the
  // attachments or extras.
  const attachments = dedupeParts([...(input?.parts ?? []), ...(options.attachments ?? []), ...extras.parts])
  const isSaved = conversationId !== null && !unsaved && !sealed

  const reading = save && timeoutMs !== undefined ? new AbortController() : undefined
  const { signal, leave } = joinSignals(options.signal, reading?.signal)
  // The options as given go in, not the merged ones. Otherwise a scope from the host's defaults
  // would pass for the turn's own and push out the place of the run.
  const start = provenanceOfTurn(provenance, target, given, options === given ? undefined : options.scope)
  const turn = turnWire(target, options, extras, await rowsWire(options.contextRows))
  const settled = host.send({
    conversationId,
    ...(conversationId === null && { newConversationId: options.newConversationId }),
    text: input?.text ?? '',
    runStore: run,
    messageStore: message,
    onSide: side.push,
    onAccepted: (accepted) => {
      named.conversationId = accepted.conversationId
    },
    onEnvelope: options.onEnvelope,
    agent: target.agent,
    ...(hasEntries(turn) && { turn }),
    ...(attachments.length > 0 && { attachments }),
    signal,
    stopSignal: options.stopSignal,
    onSent: options.onSent,
    onResending: options.onResending,
    statusOfflineLimitMs: options.statusOfflineLimitMs,
    takesBackStoppedTurn: options.takesBackStoppedTurn,
    onTakingBack: options.onTakingBack,
    ephemeral,
    unsaved,
    sealed,
    retry: target.retry,
    manual: target.manual,
    ...(isSaved && !target.manual && { mandateTurn }),
    organizationId,
    start,
    dryRun,
  })
  // Handling both outcomes keeps this side branch from raising an unhandled rejection.
  settled.then(leave, leave)
  // No time limit or receipt check applies here, as both are set up further down.
  if (dryRun) {
    const { dryRun: answer } = await settled
    if (answer) return answer
    throw refusalOf(run, 'The dry run was not answered.')
  }

  // Not awaited, so the check does not hold up the handle. The catch also takes a failure of the
  // send itself, which is then logged here.
  settled
    .then(() => checkReceipt(options, message))
    .catch((failure) => console.error("intelligence: the server's context receipt could not be checked", failure))
  // The limit runs from before the service has the run, so waiting to be accepted counts towards
  // it.
  const limit = limitTime(host, run, options, reading)
  settled.then(limit.clear, limit.clear)
  await untilTaken(run, settled)
  if (run.getSnapshot().requestId === null) {
    // Lets the send finish and swallows its error, so the caller gets a RunRefused made from the
    // problem in the store.
    await settled.catch(() => {})
    throw refusalOf(run, 'The run did not start.')
  }
  const { conversationId: taken } = run.getSnapshot()
  // A turn in an existing conversation, or one that is ephemeral, unsaved or sealed, reports no
  // new conversation.
  const isNewlySaved = conversationId === null && !ephemeral && !unsaved && !sealed
  if (isNewlySaved && taken !== null) options.onConversationCreated?.(taken)

  // The last two arguments are functions because a time-out or an abort can still come after the
  // handle is made.
  const handle = storeHandle(
    handleHostOf(host),
    { run, message, side, named, startedAt },
    {
      kind: target.kind,
      mandateKey: target.mandateKey,
      organizationId: organizationId ?? '',
      client: target.client,
      ephemeral: ephemeral || unsaved !== undefined,
      provenance,
      manual: target.manual,
      facts,
      ...((unsaved || sealed) && { unsaved, sealed, agent: target.agent }),
    },
    settled,
    () => limit.isTimedOut,
    () => options.signal?.aborted === true,
  )
  trackRun(host, handle, settled, options.parentRunId)
  return handle
}

/** The engine as the handles of its runs need it. */
export function handleHostOf(host: StartHost): HandleHost {
  return {
    ...host,
    async continueRun(next) {
      const { target, options, provenance } = await nextTurn(host, next)
      return runTurn(host, target, options, provenance)
    },
    // The second argument has to be an object, even an empty one, since runTurn tells a dry run by
    // it being there.
    async dryRunNext(next, asked) {
      const { target, options, provenance } = await nextTurn(host, next)
      return runTurn(host, target, options, provenance, asked as DryRunOptions)
    },
  }
}
