/*
 * Handles what follows when the read of a kind ends, fails or takes too long. A subclass supplies
 * the read itself and the state of a schema; this class records the outcome, tells the listeners
 * and plans the next try. Timers and listeners hold on to the facts object they were made with and
 * compare it with the current one before they act. That makes them harmless after a change of
 * person, which replaces those objects.
 */
import { createListeners } from '@quendal/kit/listeners'
import { captureRichContentError } from '@quendal/rich-content/diagnostics'
import { isAccessRefusalError } from '@quendal/rich-content/kinds/data'
import { COMPONENT_READ_RETRY_MS, LOOKUP_BOUND_MS } from '../components/component-resolver'
import { hasSession, whenSessionReady } from '../reads'
import { backgroundTimer, whenNetworkReturns } from '../reads/background-timer'
import type { KindSchema } from '../schema'
import type { KindSchemaState } from './kind-definition'
import { type KindFacts, KnownKinds } from './known-kinds'

type KindArrivalListener = (kind: string, schema: KindSchema | null) => void

/** How reads of kinds end: who is told, and what is tried again. */
export abstract class KindArrivals extends KnownKinds {
  readonly #arrivals = createListeners<Parameters<KindArrivalListener>>('[content-ir] a listener for schemas threw')

  abstract schemaState(kind: string): KindSchemaState
  protected abstract read(kind: string): Promise<void>

  /**
   * Must stay below the listeners' field, because class fields are set up in the order they are
   * written.
   */
  onSchemaArrived = this.#arrivals.subscribe

  protected report(kind: string, message: string, fields: Readonly<Record<string, unknown>>): void {
    captureRichContentError({ source: 'content-ir', relation: kind, message, ...fields })
  }

  /** Whoever waits for the kind sees the generic view when its read takes too long, until it ends. */
  protected bound(kind: string, facts: KindFacts): () => void {
    return backgroundTimer(() => {
      // Does nothing if the read has ended, if the facts were replaced meanwhile, or if the kind
      // already has a state other than pending.
      if (!facts.isInFlight || this.of(kind) !== facts || this.schemaState(kind) !== 'pending') return
      const message = `kind-registry: the definition read for "${kind}" did not answer within ${LOOKUP_BOUND_MS}ms; the reader is shown the generic view until it does.`
      this.report(kind, message, { raw: { kind, boundMs: LOOKUP_BOUND_MS } })
      this.arrive(kind, null, 'failed')
    }, LOOKUP_BOUND_MS)
  }

  /**
   * Without a new schema, an older one stays in force and no outcome is recorded, so a failed
   * second read doesn't turn a loaded kind into a failed one. Listeners are told in either case.
   */
  protected arrive(kind: string, schema: KindSchema | null, outcome: 'answered' | 'failed' = 'answered'): void {
    const facts = this.of(kind)
    if (schema) facts.outcome = undefined
    else if (!this.getSchema(kind)) {
      facts.outcome = outcome === 'failed' ? 'failed' : 'absent'
      this.versions.bump([kind])
    }
    this.#arrivals.tell(kind, schema)
  }

  protected forgetFailure(facts: KindFacts): void {
    facts.cancelRetry?.()
    facts.cancelRetry = undefined
    // Zero also disarms a retry that waits for the network, which has no cancel function: it
    // checks this count before it reads.
    facts.failures = 0
  }

  protected holdFailedRead(kind: string, failure: unknown): void {
    const facts = this.of(kind)
    // The count serves as index before it goes up, so the first failure takes the first delay.
    // Past the end of the list there is no delay, and the network's return is awaited instead.
    const delayMs = COMPONENT_READ_RETRY_MS[facts.failures++]
    const readAgain = () => {
      // Cleared first, or the next failure would take this finished retry for a pending one and
      // plan nothing.
      facts.cancelRetry = undefined
      if (this.of(kind) !== facts || facts.failures === 0 || facts.isInFlight) return
      facts.tableReadAt = undefined
      void this.read(kind)
    }
    if (delayMs === undefined) whenNetworkReturns(readAgain)
    else if (facts.cancelRetry) return
    else if (isAccessRefusalError(failure) && !hasSession()) facts.cancelRetry = whenSessionReady(readAgain)
    else facts.cancelRetry = backgroundTimer(readAgain, delayMs)
  }
}
