import { isRecord } from '@quendal/kit/unknown-value'

type Values = Readonly<Record<string, unknown>>

/** By row id, then by the key of the field. */
export type EditedValues = ReadonlyMap<string, Values>

export const NOTHING_EDITED: EditedValues = new Map()
export const COMPLAINT = '[OrvekDataTable] A row could not show its edits'

/** The row with values laid over it. */
export function withValues<Row>(row: Row, values: Values | undefined): Row {
  if (!values || !isRecord(row)) return row
  const laid = { ...row, ...values }
  const prototype = Object.getPrototypeOf(row)
  return prototype === Object.prototype ? laid : Object.setPrototypeOf(laid, prototype)
}
