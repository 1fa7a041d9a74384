// Nothing of a turn is changed in place: a view that compares by identity sees exactly what changed.
import { changeReceiptStep, holdsChangeReceipt } from './steps'

export interface TurnTool {
  readonly callId: string
  readonly name: string
  readonly events?: readonly unknown[]
}

/** What is read of a streamed turn. Its other members are copied. */
export interface TurnWithTools {
  readonly tools: readonly TurnTool[]
  readonly childRuns?: readonly { readonly tools: readonly TurnTool[] }[]
}

export interface ReceiptPlacement {
  readonly callId?: string | null
  readonly receipt: object
}

export const callOfChangeReceipt = <Tool extends TurnTool>(tools: readonly Tool[], callId?: string | null) =>
  (callId && tools.find((tool) => tool.callId === callId)) || null

function withStep(tool: TurnTool, receipt: object): TurnTool {
  if (holdsChangeReceipt(tool.events, receipt)) return tool
  return { ...tool, events: [...(tool.events ?? []), changeReceiptStep(tool.callId, tool.name, receipt)] }
}

/** The turn with the receipt on its tool; null while the turn has no such tool. */
export function placeChangeReceipt<Turn extends TurnWithTools>(turn: Turn, placement: ReceiptPlacement): Turn | null {
  const { callId, receipt } = placement
  const own = callOfChangeReceipt(turn.tools, callId)
  if (own) return { ...turn, tools: turn.tools.map((tool) => (tool === own ? withStep(tool, receipt) : tool)) }

  const child = turn.childRuns?.find(({ tools }) => callOfChangeReceipt(tools, callId))
  if (!child) return null
  const tools = child.tools.map((tool) => (tool.callId === callId ? withStep(tool, receipt) : tool))
  return { ...turn, childRuns: turn.childRuns?.map((run) => (run === child ? { ...run, tools } : run)) }
}

/** Tries every held placement again. Those whose tool is still missing stay in `held`, in their order. */
export function placeHeldChangeReceipts<Turn extends TurnWithTools>(turn: Turn, held: ReceiptPlacement[]): Turn {
  return held.splice(0).reduce((current, placement) => {
    const placed = placeChangeReceipt(current, placement)
    if (!placed) held.push(placement)
    return placed ?? current
  }, turn)
}
