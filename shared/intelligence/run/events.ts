import type { ServerRecord } from '../turn/state'
import type { ParkedForInput, RunJob, RunRetry, RunUsage, UsageNotice } from './state'

/** The run itself, among the operations that the service tells of; also the table of its request. */
export const USER_REQUEST_OPERATION = 'user_request'

export type OperationStatus = 'success' | 'failed' | 'cancelled'

export interface OperationSettled {
  readonly type: 'settled'
  readonly operation: string
  readonly operationId: string
  readonly status: OperationStatus
  readonly message?: string
  readonly metadataStatus?: string
  readonly usage?: RunUsage
}

/** What a line of the stream says about the run. */
export type FrameRunEvent =
  | { readonly type: 'step'; readonly text: string | null }
  | { readonly type: 'operation'; readonly operation: string; readonly operationId: string }
  | OperationSettled
  | { readonly type: 'ended'; readonly reason?: string }
  | {
      readonly type: 'error'
      readonly kind: string
      readonly message: string
      readonly details?: unknown
      /** Told by the stream. When more of the answer follows, the run goes on. */
      readonly midStream?: boolean
    }
  /** More of the answer has come after an error. */
  | { readonly type: 'output' }
  | { readonly type: 'accepted'; readonly requestId: string }
  | { readonly type: 'job'; readonly job: RunJob }
  | { readonly type: 'awaiting_client'; readonly pendingCallIds: readonly string[] }
  | ({ readonly type: 'usage_notice' } & UsageNotice)
  | ({ readonly type: 'parked_for_input' } & ParkedForInput)
  | ({ readonly type: 'retrying' } & RunRetry)
  | { readonly type: 'retry_over' }
  | { readonly type: 'retry_cancelled' }
  | { readonly type: 'request_failed' }

interface Loss {
  readonly message: string
  readonly details?: ServerRecord
}

/** What the run store is fed with: the lines of the stream, and what the engine itself does and meets. */
export type RunEvent =
  | FrameRunEvent
  | { readonly type: 'start'; readonly conversationId: string | null }
  | { readonly type: 'stop' }
  | {
      readonly type: 'disconnected'
      readonly firstJoin?: boolean
      /** The request never left. */
      readonly notSent?: Loss
      /** The request left, and nobody knows whether it arrived. */
      readonly lost?: Loss
    }
  | { readonly type: 'rejoined' }
  | { readonly type: 'rejoin_failed'; readonly message: string }
  | { readonly type: 'resumed' }
