import { isRecord } from '@quendal/kit/unknown-value'
import { unsupportedClientToolRefusal } from '../client-tools'
import type { ClaimedCall, DelegatedCall, RunToolCall, ToolExecutor, ToolOutcome } from '../delegated-call'
import { executorFailed, executorUnavailable, stopped } from './outcomes'

/** Tells the executor that a call has come. What this returns tells it that the call is over. */
export function arrivalOf(owner: ToolExecutor | undefined, call: DelegatedCall): () => void {
  const complain = (what: string, failure: unknown) =>
    console.error(`intelligence tools: executor "${owner?.id}" failed to ${what} ${call.toolName}`, failure)
  let release: (() => void) | undefined
  try {
    release = owner?.arrived?.(call)
  } catch (failure) {
    complain('note the arrival of', failure)
  }
  return () => {
    try {
      release?.()
    } catch (failure) {
      complain('release', failure)
    }
  }
}

const loads = new WeakMap<ToolExecutor, Promise<RunToolCall>>()

/** Each executor's code is loaded once, and again when that has failed. */
function load(executor: ToolExecutor): Promise<RunToolCall> {
  const loading = loads.get(executor) ?? (async () => executor.load())()
  loads.set(executor, loading)
  loading.catch(() => loads.delete(executor))
  return loading
}

/** An answer that can't be written as JSON could never be sent, and the agent would wait for it for ever. */
function sendable(outcome: unknown): ToolOutcome {
  if (!isRecord(outcome)) throw new Error('It gave no answer.')
  JSON.stringify(outcome)
  return outcome as unknown as ToolOutcome
}

/** Whatever happens to the tool becomes an answer. */
export async function runTool(
  owner: ToolExecutor | undefined,
  call: ClaimedCall,
  signal: AbortSignal,
): Promise<ToolOutcome> {
  const { toolName } = call
  if (!owner) return unsupportedClientToolRefusal(toolName)
  let run: RunToolCall
  try {
    run = await load(owner)
  } catch (failure) {
    console.error(`intelligence tools: executor "${owner.id}" could not load for ${toolName}`, failure)
    return executorUnavailable(toolName, failure)
  }
  const stop = Promise.withResolvers<ToolOutcome>()
  const abort = () => stop.resolve(stopped())
  if (signal.aborted) return stopped()
  signal.addEventListener('abort', abort, { once: true })
  try {
    return await Promise.race([(async () => sendable(await run(call, { signal })))(), stop.promise])
  } catch (failure) {
    console.error(`intelligence tools: executor "${owner.id}" failed on ${toolName}`, failure)
    return executorFailed(toolName, failure)
  } finally {
    signal.removeEventListener('abort', abort)
  }
}
