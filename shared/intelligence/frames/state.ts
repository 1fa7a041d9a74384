import type { FrameRunEvent } from '../run/events'
import type { TurnEvent } from '../turn/events'
import type { ServerRecord } from '../turn/state'

/** What is kept of a run from one line of its stream to the next, also over a rejoin. */
export interface RunFrameState {
  readonly conversationId: string | null
  readonly requestId: string | null
  /** The messages that were kept free for this run's answer. */
  readonly assistantRows: readonly string[]
  /** The highest number applied of each stream. */
  readonly applied: ReadonlyMap<string, number>
  /** How many lines were applied, without those that came twice. */
  readonly frames: number
  readonly errorHeld?: boolean
  readonly model?: string
}

/** News from a run's stream that other parts of the page need too. */
export interface SideEvent {
  readonly kind: string
  readonly conversationId: string | null
  readonly data: ServerRecord
}

export interface FrameResult {
  readonly state: RunFrameState
  readonly run: readonly FrameRunEvent[]
  readonly message: readonly TurnEvent[]
  readonly side: readonly SideEvent[]
}
