import type { FrameResult, RunFrameState } from '../frames/state'
import type { RunEvent } from '../run/events'
import type { RunStore } from '../run/store'
import type { RunStreamEnvelope } from '../streams/envelope'
import type { ServerRecord } from '../turn/state'
import type { TurnStore } from '../turn/store'

export interface RunStores {
  readonly run: RunStore
  readonly message: TurnStore
}

/** What the page tells the service about its tools. */
interface DelegationFacts {
  readonly reads: readonly string[]
  readonly capabilities?: readonly string[]
}

/** Follows the run's stream again, with this first stream when there is one. */
export type FollowAgain = (first?: AsyncIterable<RunStreamEnvelope>) => Promise<void>

/**
 * The engine's half of the tool calls that an agent hands to the page: it finds them in the stream, and holds the run's
 * end back while the page still owes an answer.
 */
export interface ToolDelegation {
  /** Whether the page has tools at all. */
  readonly active: boolean
  facts(): DelegationFacts
  /** Takes every line of a stream, and returns the run events that apply now. */
  frame(
    run: RunStore,
    message: TurnStore,
    envelope: RunStreamEnvelope,
    reduced: Pick<FrameResult, 'run'>,
    source: 'first' | 'rejoin',
    state: RunFrameState,
  ): readonly RunEvent[]
  /** Whether the run's end is held back after its stream has ended. Then nobody needs to look for the stream. */
  heldEnded(run: RunStore): boolean
  /** Called when a stream has settled. Ends when the run does, or when its turn was continued. */
  carry(
    run: RunStore,
    message: TurnStore,
    follow: FollowAgain,
    emit: (event: RunEvent) => void,
    extras: () => Promise<ServerRecord>,
  ): Promise<void>
  stop(run: RunStore): void
  forget(run: RunStore): void
  /** The run stores nothing on the service. */
  unstored(run: RunStore): void
  /** Another page owns the run, and this one only watches. */
  observe(run: RunStore): void
  watched(run: RunStore): boolean
  /** Finds the tool calls that a conversation still waits for, and runs them; null when there are none. */
  replay(
    conversationId: string,
    open: () => RunStores,
    signal: AbortSignal,
    resume?: { readonly requestId: string | null },
  ): Promise<RunStores | null>
}
