/*
 * Builds the outcomes for calls that didn't finish normally, and turns an outcome into the result
 * that is sent to the service. The failures share one shape, with a reason code in both the output
 * and the error. Real answers and page-closed ones go through the same conversion, so they travel
 * with the same fields.
 */
import { messageOf } from '@quendal/kit/message-of'
import type { DelegatedCall, ToolOutcome } from '../delegated-call'

/** One answer as it travels. */
export interface ToolResult {
  readonly call_id: string
  readonly tool_name: string
  readonly output: unknown
  readonly is_error: boolean
  readonly error_message?: string
  readonly duration_ms: number
  readonly change_receipts?: readonly object[]
}

/**
 * The output carries the full message, while the error may carry a shorter one; by default both
 * are the same.
 */
const failed = (reason: string, message: string, told = message): ToolOutcome => ({
  output: { ok: false, reason, message },
  error: { type: reason, message: told },
})

const STOPPED = 'The person stopped the run before this tool finished.'

/**
 * The output adds that nothing more was done, and the error keeps only the first sentence.
 */
export const stopped = (): ToolOutcome => failed('stopped', `${STOPPED} Nothing more was done.`, STOPPED)

/**
 * Says that nothing ran, since the failure came while loading; a tool that fails later gets
 * executorFailed, which makes no such promise.
 */
export const executorUnavailable = (tool: string, failure: unknown): ToolOutcome =>
  failed(
    'executor_unavailable',
    `The code that runs '${tool}' could not load in this app (${messageOf(failure)}). Nothing ran.`,
  )

export const executorFailed = (tool: string, failure: unknown): ToolOutcome =>
  failed('executor_failed', `'${tool}' failed in this app: ${messageOf(failure)}`)

/**
 * Drawn on this page by deliver and not sent, since the other page's answer already stands.
 */
export const answeredElsewhere = (tool: string): ToolOutcome =>
  failed(
    'answered_elsewhere',
    `Answered on another page: another open page ran '${tool}', and its answer is the one the agent got.`,
  )

export const callLost = (tool: string): ToolOutcome =>
  failed(
    'call_lost',
    `Call lost: the server no longer holds '${tool}' (it may have restarted), so its answer was dropped.`,
  )

const pageClosed = (tool: string): ToolOutcome =>
  failed(
    'page_closed',
    `The page running '${tool}' closed or reloaded before the tool finished, so its result never came back. Treat it ` +
      'as not done: read the thing back before saying anything changed, or tell the person.',
  )

export function toolResultOf(call: DelegatedCall, outcome: ToolOutcome, elapsedMs: number): ToolResult {
  const { output, error, changeReceipts } = outcome
  // An outcome counts as failed exactly when it has an error, and its change receipts are then
  // left out. The duration is rounded and never negative: 1234.6 becomes 1235, and -3, after a
  // clock change, becomes 0.
  return {
    call_id: call.callId,
    tool_name: call.toolName,
    output,
    is_error: error !== undefined,
    ...(error && { error_message: error.message }),
    duration_ms: Math.max(0, Math.round(elapsedMs)),
    ...(changeReceipts && !error && { change_receipts: changeReceipts }),
  }
}

/**
 * Serves a tool still running when the page leaves, and also a finished answer too large to send
 * then.
 */
export const pageClosedResult = (call: DelegatedCall, elapsedMs: number): ToolResult =>
  toolResultOf(call, pageClosed(call.toolName), elapsedMs)
