import type { LimitStop } from '../outcome/limit-stop'
import type { ServerRecord } from '../turn/state'

const END_PHASES = ['complete', 'failed', 'refused', 'stopped'] as const

/** Where a run can stand. For a new phase, the compiler names each table and switch that has to learn it. */
const RUN_PHASES = ['idle', 'starting', 'running', 'reconnecting', 'stopping', ...END_PHASES] as const

type EndPhase = (typeof END_PHASES)[number]
export type RunPhase = (typeof RUN_PHASES)[number]

const TERMINAL_PHASES: ReadonlySet<string> = new Set(END_PHASES)

export function isTerminalPhase(phase: string): phase is EndPhase {
  return TERMINAL_PHASES.has(phase)
}

export interface RunProblem {
  readonly kind: string
  readonly message: string
  readonly details?: unknown
}

/** The problem of a run that was refused because nobody is signed in. */
export const SIGNED_OUT_KIND = 'signed_out'

/** The problem of a run that was stopped. */
export const TASK_CANCELLED_KIND = 'task_cancelled'

/** The provider of the model had a problem, and the service tries again. */
export interface RunRetry {
  readonly attempt: number
  readonly maxAttempts: number
  readonly message: string
  readonly state: string | null
  readonly retryAt: number | null
  /** The service's names for what a person may do; null when it may not be done. */
  readonly actions: { readonly cancel: string | null; readonly retryNow: string | null }
  readonly provider?: string
  readonly errorType?: string
}

export interface RunJob {
  readonly kind: 'image' | 'video' | 'audio'
  readonly model: string | null
}

export interface UsageNotice {
  readonly message: string
  readonly usage: ServerRecord
}

/** What the run asks the person for. */
export interface ParkedForInput {
  readonly runId: string
  readonly mandateKey: string | null
  readonly checkpointId: string | null
  readonly inputs: readonly unknown[]
  readonly message: string | null
}

export interface RunUsage {
  readonly total: ServerRecord | null
  readonly byModel: ServerRecord | null
  readonly timing: ServerRecord | null
  readonly firstTokenMs: number | null
  readonly finishReason: string | null
  readonly toolCallStats: ServerRecord | null
}

/** Where a run stands. Each change is a new record. */
export interface RunState {
  readonly phase: RunPhase
  readonly conversationId: string | null
  readonly requestId: string | null
  readonly operationId: string | null
  readonly problem: RunProblem | null
  readonly retry: RunRetry | null
  /** The tool calls that this or another page owes the run. */
  readonly awaitingClient: readonly string[] | null
  readonly limitStop: LimitStop | null
  readonly usageNotice: UsageNotice | null
  readonly parkedForInput: ParkedForInput | null
  readonly usage: RunUsage | null
  readonly step?: string | null
  readonly job?: RunJob
  /** The run was found again, and its stream has not been reached yet. */
  readonly firstJoin?: boolean
  /** Errors after which the answer went on. */
  readonly midTurnErrors?: readonly RunProblem[]
}

export const INITIAL_RUN_STATE: RunState = Object.freeze({
  phase: 'idle',
  conversationId: null,
  requestId: null,
  operationId: null,
  problem: null,
  retry: null,
  awaitingClient: null,
  limitStop: null,
  usageNotice: null,
  parkedForInput: null,
  usage: null,
})
