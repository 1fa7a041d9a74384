// A receipt as a step in the events of the tool call that made it, so that the tool's card can show the record.
import { fieldOf, isRecord, jsonOf, textFieldOf, textOf } from '@quendal/kit/unknown-value'

export const CHANGE_RECEIPT_STEP = 'change_receipt'

export interface ChangeReceiptStep {
  readonly event: 'tool_step'
  readonly call_id: string
  readonly tool_name: string
  readonly message: string
  readonly timestamp: null
  readonly data: { readonly step: typeof CHANGE_RECEIPT_STEP; readonly metadata: object }
}

export interface CarriedReceipt {
  readonly callId: string | null
  readonly writeId: string | null
  /** The receipt as it came. The listener checks whether it is valid. */
  readonly receipt: Record<string, unknown>
}

function filledFieldOf(value: unknown, name: string): string | null {
  const text = textFieldOf(value, name)
  return text.trim() ? text : null
}

/** The two places in which an event's data may hold a receipt, in the order in which they count. */
export const receiptPlacesOf = (data: unknown) => [
  fieldOf(data, 'receipt'),
  fieldOf(fieldOf(data, 'metadata'), 'receipt'),
]

export function receiptOfStep(data: unknown): CarriedReceipt | null {
  const receipt = receiptPlacesOf(data).find(isRecord)
  if (!receipt) return null
  return { callId: filledFieldOf(receipt.actor, 'call_id'), writeId: filledFieldOf(receipt, 'write_id'), receipt }
}

export const changeReceiptStep = (callId: string, toolName: string, receipt: object): ChangeReceiptStep => ({
  event: 'tool_step',
  call_id: callId,
  tool_name: toolName,
  message: 'Recorded the change',
  timestamp: null,
  data: { step: CHANGE_RECEIPT_STEP, metadata: receipt },
})

/** Two receipts of one write have the same key. */
export function changeReceiptKey(receipt: object): string {
  const writeId = filledFieldOf(receipt, 'write_id')
  if (writeId) return `w:${writeId}`
  const facts = ['record_type', 'record_id', 'operation'].map((name) => textOf(fieldOf(receipt, name) ?? ''))
  return `s:${facts.join('|')}|${jsonOf(fieldOf(receipt, 'after') ?? null)}`
}

export function holdsChangeReceipt(events: readonly unknown[] | null | undefined, receipt: object): boolean {
  const key = changeReceiptKey(receipt)
  return (events ?? []).some((event) => {
    const data = fieldOf(event, 'data')
    const held = fieldOf(data, 'metadata')
    return fieldOf(data, 'step') === CHANGE_RECEIPT_STEP && isRecord(held) && changeReceiptKey(held) === key
  })
}
