/*
 * Ties each run store to the record of its latest send, and each conversation to the transport
 * that its tool answers travel on. `resolveBackend` turns whatever the host answers or throws into
 * a verdict, and the tool delegation finds its transport through that same verdict. Events pass
 * through `emit`, which also closes the run's message. When the person changes, the remembered
 * transports and previews are dropped and everything joined to the old person's signal is aborted.
 */
import { forgetOnPersonChange } from '@quendal/auth/custody/person-change'
import type { OrvekTransport } from '@quendal/backend/transport'
import { type JoinedSignals, joinSignals } from '@quendal/kit/joined-signals'
import type { TurnSourceReader } from '../context/turn-sources'
import { loadedOnce } from '../loaded-once'
import { checkModelTarget } from '../own-runs'
import { pageRunRegistry, type RunRegistry, runRegistryView } from '../registry'
import { transportForOrganization } from '../requests'
import { isTerminalPhase, type RunEvent, type RunStore } from '../run'
import { createToolDelegation } from '../tool-calls/create-delegation'
import type { ToolDelegation } from '../tool-calls/delegation'
import type { TurnStore } from '../turn'
import type { BackendDoor, BackendVerdict } from './backend'
import { type LatencyClock, PAGE_CLOCK } from './latency'
import type { RunEngineOptions } from './options'
import { RunRecord } from './run-record'

/**
 * Past this number the transport remembered longest ago is dropped; its conversation is simply
 * resolved again when a tool answer next needs it.
 */
const CONVERSATION_TRANSPORTS_KEPT = 500

const UNREACHABLE_BACKEND = {
  allowed: false,
  code: 'conversation_backend_unknown',
  userMessage: "This chat's server couldn't be reached, so nothing was sent. Try again.",
} as const

/** What the parts of the engine share. */
export class EngineCore {
  readonly runs: RunRegistry
  readonly delegation: ToolDelegation
  readonly clock: LatencyClock
  /**
   * Held weakly, so a record needs no cleanup once its run store is gone.
   */
  readonly #records = new WeakMap<RunStore, RunRecord>()
  readonly #transports = new Map<string, OrvekTransport>()
  /** Aborted when another person has taken over the page. */
  #person = new AbortController()
  readonly #loadSources = loadedOnce(() => import('../context/turn-source-reader'))
  #sources: TurnSourceReader | undefined

  constructor(readonly options: RunEngineOptions) {
    const { transport, executors, backend, registry, latencyClock } = options
    this.runs = runRegistryView(registry ?? pageRunRegistry(), 'engine')
    this.clock = latencyClock ?? PAGE_CLOCK
    const transportFor = (conversationId: string) => this.#answerTransport(conversationId)
    // Without a `backend` the third argument is undefined, as there is no lookup by conversation
    // to offer.
    this.delegation = createToolDelegation(transport, executors, backend && transportFor)
    forgetOnPersonChange(this, (engine) => engine.#forget())
  }

  #forget() {
    this.#transports.clear()
    this.#sources?.forgetPreviews()
    // An aborted controller stays aborted, so later sends need a new one; signals joined before
    // this keep the old one and end here.
    this.#person.abort(new Error('Another person uses this page now.'))
    this.#person = new AbortController()
  }

  /** The caller's signal, which a change of the person aborts too. */
  signalOfPerson(signal: AbortSignal | undefined): JoinedSignals {
    return joinSignals(signal, this.#person.signal)
  }

  /**
   * A store that has no record gets one on the first ask, and keeps it until `begin` replaces it.
   */
  recordOf(run: RunStore): RunRecord {
    return this.#records.get(run) ?? this.begin(run, new RunRecord(undefined, run.getSnapshot().conversationId))
  }

  /** From now on, whatever an earlier send of the same run store still does is ignored. */
  begin(run: RunStore, record: RunRecord): RunRecord {
    // The timer belongs to the earlier send and must not fire into the new one.
    clearTimeout(this.#records.get(run)?.stopTimer)
    this.#records.set(run, record)
    return record
  }

  /**
   * Compares by identity, so work that resumes after an await can tell that a newer send has taken
   * its place.
   */
  isCurrent(run: RunStore, record: RunRecord): boolean {
    return this.#records.get(run) === record
  }

  /** The request id that the service knows the run by. */
  requestIdOf(run: RunStore): string | null {
    return run.getSnapshot().requestId ?? this.recordOf(run).attemptRequestId
  }

  transportOf({ transport = this.options.transport, organizationId }: RunRecord): OrvekTransport {
    return transportForOrganization(transport, organizationId)
  }

  /** Every event of a run goes through here, so that its message ends when it does. */
  emit(run: RunStore, message: TurnStore | undefined, event: RunEvent): void {
    run.apply(event)
    const { phase, problem } = run.getSnapshot()
    // A message that has already ended is left alone, so a second terminal event cannot end it
    // twice.
    if (!isTerminalPhase(phase) || message?.getSnapshot().status !== 'streaming') return
    if (phase === 'complete' || phase === 'stopped') message.apply({ type: 'complete' })
    else message.apply({ type: 'failed', error: problem?.message ?? 'The reply could not finish.' })
  }

  /** The server that the conversation lives on. */
  async resolveBackend(
    conversationId: string | null,
    door: BackendDoor,
    about: { readonly sourceFeature?: string; readonly newConversationId?: string } = {},
  ): Promise<BackendVerdict> {
    const { backend, transport, app } = this.options
    // With a single transport for all conversations, `checkModelTarget` isn't asked.
    if (!backend) return { allowed: true, transport, facts: {} }
    try {
      const found = await backend(conversationId, {
        ...about,
        door,
        sourceFeature: about.sourceFeature ?? app?.sourceFeature ?? null,
      })
      // `allowed` is optional in the host's answer: only an explicit false refuses, and leaving it
      // out means yes.
      if (found.allowed === false) return found
      const { transport: own, allowed: _, ...facts } = found
      // The host's yes isn't final: a `reach` of "nothing-leaves" without a locality is still
      // refused here.
      const check = checkModelTarget(facts.reach, facts.locality)
      return check.allowed ? { allowed: true, transport: own, facts } : check
    } catch (failure) {
      const which = conversationId ?? '(new)'
      console.error(
        `intelligence engine: the backend of conversation ${which} could not be resolved, so nothing was sent`,
        failure,
      )
      return UNREACHABLE_BACKEND
    }
  }

  rememberTransport(conversationId: string, transport: OrvekTransport): void {
    // Deleting first moves a known conversation to the end of the map, whose first key is
    // therefore the oldest. A 501st conversation pushes that one out; remembering one of the 500
    // again pushes out none.
    this.#transports.delete(conversationId)
    this.#transports.set(conversationId, transport)
    const [oldest] = this.#transports.keys()
    if (this.#transports.size > CONVERSATION_TRANSPORTS_KEPT && oldest !== undefined) this.#transports.delete(oldest)
  }

  async #answerTransport(conversationId: string): Promise<OrvekTransport> {
    const known = this.#transports.get(conversationId)
    if (known) return known
    const verdict = await this.resolveBackend(conversationId, 'tool-answer')
    // The delegation awaits a transport and not a verdict, so a refusal has to become a rejection.
    if (!verdict.allowed) throw new Error(verdict.userMessage)
    this.rememberTransport(conversationId, verdict.transport)
    return verdict.transport
  }

  /** What reads the host's turn sources; null when it has none. */
  async turnSources() {
    const { turnSources } = this.options
    if (!turnSources) return null
    const { readerForPort, applyTurnContribution } = await this.#loadSources()
    // Read after the await, so that two first calls at once end up with the same reader.
    const reader = this.#sources ?? readerForPort(turnSources)
    this.#sources = reader
    return { reader, applyTurnContribution }
  }
}
