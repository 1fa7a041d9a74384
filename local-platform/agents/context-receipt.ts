import { fieldOf, isFiniteNumber, isRecord } from '@quendal/kit/unknown-value'

const CAP = 50_000
const USUAL_LIMIT = 200

/** Counts characters as the service does, in which an emoji is one. */
function sizeOf(item: unknown): number {
  const content = isRecord(item) && 'content' in item ? item.content : item
  return [...(typeof content === 'string' ? content : JSON.stringify(content, null, 2))].length
}

function rowOf([key, item]: [string, unknown]) {
  const asked = fieldOf(item, 'max_inline_chars')
  const limit = Math.min(isFiniteNumber(asked) ? asked : USUAL_LIMIT, CAP)
  const chars = sizeOf(item)
  const isInline = limit > 0 && chars <= limit
  return {
    key,
    label: fieldOf(item, 'label') ?? key,
    origin: 'client',
    include: true,
    max_inline_chars: limit,
    decided_by: { include: 'default', max_inline_chars: isFiniteNumber(asked) ? 'page' : 'default' },
    chars,
    delivery: isInline ? 'inline' : 'on_request',
    [isInline ? 'delivered' : 'on_request']: { chars },
  }
}

/** The line that tells the page what the agent got of its context; nothing when the turn brought none. */
export function contextReceiptOf(turn: Readonly<Record<string, unknown>>) {
  const { context, context_withheld: withheld } = turn
  const rows = isRecord(context) ? Object.entries(context).map(rowOf) : []
  const kept = Array.isArray(withheld) ? withheld.map((key) => ({ key, include: false, delivery: 'off' })) : []
  if (rows.length + kept.length === 0) return undefined
  const receipt = { type: 'context_receipt', rows: [...rows, ...kept], blocks: [], cap: CAP, model_reads_context: true }
  return { event: 'data', data: receipt }
}
