import type { RunPhase, RunProblem as StoredProblem } from '../run/state'
import type { ServerRecord } from '../turn/state'
import type { LimitStop } from './limit-stop'

export interface RunIds {
  readonly requestId: string
  /** Null for a run that is not kept, and for a workflow. */
  readonly conversationId: string | null
  readonly mandateKey: string | null
}

/** What a run has gathered when it ends. */
export interface RunOutcomeInput {
  readonly phase: RunPhase | (string & {})
  readonly fullResponse: string
  readonly structured?: readonly unknown[]
  readonly media?: readonly unknown[]
  /** What a workflow answered. */
  readonly answerValue?: unknown
  readonly problem?: StoredProblem | null
  readonly limitStop?: LimitStop | null
  readonly usage?: unknown
  readonly timedOut?: boolean
  /** The page stopped reading. The run may go on. */
  readonly aborted?: boolean
  readonly awaitingPerson?: boolean
}

export interface ResultOptions {
  readonly format?: 'json' | 'text' | 'media'
  readonly fuzzy?: boolean
  readonly requiredKeys?: readonly string[]
  /** May throw to refuse the data. */
  readonly finalize?: (data: unknown) => unknown
  readonly outputKind?: string
  readonly surfaceKey?: string
}

export interface UsageGate {
  readonly code: 'usage_limit_reached' | 'guest_ai_allowance_used' | 'out_of_credits'
  readonly message: string | null
  readonly fixAction: string | null
  readonly requiredTier: string | null
  readonly limit: number | null
  readonly used: number | null
  readonly resetsAt: string | null
}

export type OutcomeProblem =
  | { readonly kind: 'timeout' | 'aborted' | 'stopped' | 'awaiting_person' | 'no_result' }
  | { readonly kind: 'limit_stop'; readonly stop: LimitStop }
  | { readonly kind: 'usage_gate'; readonly gate: UsageGate }
  | {
      readonly kind: 'refused'
      readonly code: string
      readonly userMessage: string | null
      readonly fixAction: string | null
      readonly details: ServerRecord | null
    }
  | { readonly kind: 'stream_error'; readonly code: string; readonly detail: string | null }
  | { readonly kind: 'output_refused'; readonly reason: string }
  | { readonly kind: 'structured_output_failed'; readonly reason: string | null }
  | {
      readonly kind: 'output_unusable'
      readonly reason: 'broken_json' | 'missing_keys'
      readonly missingKeys: readonly string[]
      readonly holderId: string | null
      readonly holderType: 'agent' | 'workflow'
    }

/** The warning that a job with a structured answer was asked for text. */
export interface Flattening {
  readonly signal: 'declared' | 'harvested'
  readonly kind: string
  readonly message: string
}

/** How a run ended: the data that was asked for, or why there is none. */
export interface RunOutcome extends RunIds {
  readonly fullResponse: string
  readonly usage: unknown
  readonly awaitingPerson?: true
  readonly data: unknown
  /** For people. */
  readonly error: string | null
  /** For programs. */
  readonly errorKind: string | null
  readonly errorDetail?: string
  readonly problem?: OutcomeProblem
  /** Where the data came from. */
  readonly via?: string
  readonly flattening?: Flattening
  readonly finishedWithoutStructuredResult: boolean
}
