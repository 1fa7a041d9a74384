import type { ServerRecord } from '../turn/state'

/** A tool call that the agent hands to an open page. */
export interface DelegatedCall {
  readonly conversationId: string
  readonly requestId: string | null
  readonly callId: string
  readonly toolName: string
  readonly arguments: ServerRecord
  readonly executionAuthorization: ServerRecord | null
  /** Until then it is kept for the page that started the run. */
  readonly holdUntil: string | null
  /** "live" on the stream that the send itself opened, "replayed" on a later one, "pending" when the service listed it. */
  readonly source: 'live' | 'replayed' | 'pending'
  /** The run stores nothing on the service. */
  readonly unstored?: true
}

export interface ToolOutcome {
  readonly output: unknown
  readonly error?: { readonly type: string; readonly message: string }
  readonly changeReceipts?: readonly object[]
}

/** Runs the calls of some tools on this page. */
export interface ToolExecutor {
  readonly id: string
  load(): Promise<RunToolCall>
  /** Takes over the calls that are still running when the page closes. */
  handOff?(calls: readonly DelegatedCall[]): void
  /** Notes that a call has come. What it returns is called when the call is finished with. */
  arrived?(call: DelegatedCall): (() => void) | undefined
}

export interface ClaimedCall extends DelegatedCall {
  /**
   * Asks whether this page still holds the call. A window in the background runs its timers late, so a tool asks right
   * before it writes anything.
   */
  confirmRun?(): Promise<boolean>
}

export type RunToolCall = (call: ClaimedCall, options: { readonly signal: AbortSignal }) => Promise<ToolOutcome>

/** The tools of the page. */
export interface ExecutorSlot {
  ownerOf(call: DelegatedCall): ToolExecutor | undefined
  capabilities?(): readonly string[]
}
