/*
 * Merges tool events into calls and links the runs of other agents to the calls behind them. The
 * store uses the same merging for the answer's calls and for those of a child run. The owner
 * guessed when a run opens decides later whether that run is in focus and receives the streamed
 * text. Nothing is changed in place.
 */
import type { ToolEvent, ToolEventName } from './events'
import type { ChildRun, ToolCall, ToolEventWire, TurnState } from './state'

/**
 * Events missing here leave the status alone, so a late `tool_started` does not reopen a call that
 * has ended.
 */
const STATUS_BY_EVENT: Partial<Record<ToolEventName, ToolCall['status']>> = {
  tool_completed: 'done',
  tool_error: 'failed',
  tool_delegated: 'delegated',
}

/** The tools that start another agent. */
const DELEGATING_TOOLS = new Set(['agent', 'send_message', 'agent_call', 'Agent', 'Task', 'spawn_agent', 'send_input'])

export const newToolCall = (callId: string, name: string, textOffset: number): ToolCall => ({
  callId,
  name,
  status: 'running',
  message: null,
  steps: [],
  textOffset,
  startedAt: null,
  endedAt: null,
  data: null,
  events: [],
})

/**
 * Absent fields become null, so stored events all have the same shape.
 */
const wireOf = ({ event, callId, name, message, timestamp, data }: ToolEvent): ToolEventWire => ({
  event,
  call_id: callId,
  tool_name: name,
  message: message ?? null,
  timestamp: timestamp ?? null,
  data: data ?? null,
})

function withEvent(call: ToolCall, event: ToolEvent): ToolCall {
  // A blank message counts as none: it adds no step and does not replace the last message.
  const message = event.message?.trim() || null
  const hasEnded = event.event === 'tool_completed' || event.event === 'tool_error'
  const at = event.timestamp ?? null
  // Data is merged one level deep and later keys win: `{ a: 1 }` and `{ b: 2 }` give both, but a
  // nested object is replaced whole. A missing timestamp keeps the time already known.
  return {
    ...call,
    status: STATUS_BY_EVENT[event.event] ?? call.status,
    message: message ?? call.message,
    steps: event.event === 'tool_step' && message ? [...call.steps, message] : call.steps,
    startedAt: event.event === 'tool_started' ? (at ?? call.startedAt) : call.startedAt,
    endedAt: hasEnded ? (at ?? call.endedAt) : call.endedAt,
    data: event.data ? { ...call.data, ...event.data } : call.data,
    events: [...call.events, wireOf(event)],
    ...(hasEnded && call.parkedOn && { parkedOn: null }),
  }
}

/** The calls with the event on its own, which is added when it is new. */
export function withToolEvent(calls: readonly ToolCall[], event: ToolEvent, textOffset: number): readonly ToolCall[] {
  // The offset matters only for a new call; a known one stays where it first appeared.
  const known = calls.find(({ callId }) => callId === event.callId)
  if (!known) return [...calls, withEvent(newToolCall(event.callId, event.name, textOffset), event)]
  return calls.map((call) => (call === known ? withEvent(call, event) : call))
}

/** The run of another agent that everything goes to; none when several run at once. */
export function childInFocus({ childRuns, tools }: TurnState): ChildRun | undefined {
  if (childRuns.length === 0) return undefined
  // A delegated owner does not count as running, nor does a missing one, so their runs are never
  // in focus.
  const isRunning = (id: string | null) => tools.some(({ callId, status }) => callId === id && status === 'running')
  const running = childRuns.filter(({ status, ownerCallId }) => status === 'running' && isRunning(ownerCallId))
  return running.length === 1 ? running[0] : undefined
}

/** The tool call that has started the next child run, as far as one can tell. */
export function ownerOfNextChild({ childRuns, tools }: TurnState): string | null {
  const candidates = tools.filter(({ name, status }) => status === 'running' && DELEGATING_TOOLS.has(name))
  const childrenOf = (id: string) => childRuns.filter(({ ownerCallId }) => ownerCallId === id)
  // Calls without a run come first, in order, then those whose runs have all ended. With `t` and
  // `u` running, the first run goes to `t` and the second to `u`; a third, while both are busy,
  // gets null.
  const owner =
    candidates.find(({ callId }) => childrenOf(callId).length === 0) ??
    candidates.find(({ callId }) => childrenOf(callId).every(({ status }) => status !== 'running'))
  return owner?.callId ?? null
}
