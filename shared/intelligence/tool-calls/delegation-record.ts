import type { OrvekTransport } from '@quendal/backend/transport'
import type { RunEvent } from '../run/events'
import type { RunStore } from '../run/store'
import type { TurnStore } from '../turn/store'
import type { DelegatedCall } from './delegated-call'

/** What one run's page owes the agent. */
export class DelegationRecord {
  /** The calls whose answers are not settled yet. */
  readonly outstanding = new Set<string>()
  /** Who goes on with the turn when nothing is owed any more: this page, or whoever else answered. */
  resume: { readonly requestId: string | null; readonly by: 'self' | 'owner' } | null = null
  /** The run's end, kept back until then. */
  held: RunEvent[] = []
  /** The stream itself has ended. */
  ended = false
  /** The calls that the run waits for; null while it doesn't wait. */
  parkedOn: readonly string[] | null = null
  readonly controller = new AbortController()
  wake: (() => void) | null = null

  constructor(readonly conversationId: string) {}

  /** Takes what was kept back. The run goes on, or ends now. */
  release(): readonly RunEvent[] {
    const { held } = this
    this.held = []
    this.ended = false
    return held
  }
}

/** What the code that continues a turn needs of the delegation. */
export interface DelegationInternals {
  transportFor(conversationId: string): Promise<OrvekTransport> | OrvekTransport
  recordOf(run: RunStore): DelegationRecord | undefined
  /** Begins a new record when the run has moved to another conversation. */
  openRecord(run: RunStore, conversationId: string): DelegationRecord
  route(record: DelegationRecord, message: TurnStore, call: DelegatedCall): void
}
