// The value that a field or a structured value stores to point at one record.
import { filledOr, textOr } from '@quendal/data/stored-values'
import { isPlainRecord } from '@quendal/kit/unknown-value'

export interface RecordAddressValue {
  readonly __kind: string
  readonly [member: string]: unknown
}

/** The record that an address names; nothing for any other value. */
export function recordIdOfAddress(value: unknown): string | undefined {
  if (!isPlainRecord(value)) return undefined
  const kind = textOr(value.__kind, '')
  const own = filledOr(value._record_id, undefined)
  if (kind === 'platform_record') return own ?? filledOr(value.record_id, undefined)
  return kind === 'relation' || kind.startsWith('table:') ? own : undefined
}

export const relationAddress = (recordId: string, tableId: string, label?: string): RecordAddressValue => ({
  __kind: 'relation',
  token: 'record',
  _record_id: recordId,
  table_id: tableId,
  ...(label !== undefined && { label }),
})

/** The layouts in which a table can be shown, with their names. */
export const TABLE_LAYOUTS = {
  grid: 'Grid',
  gallery: 'Gallery',
  kanban: 'Kanban',
  calendar: 'Calendar',
  timeline: 'Timeline',
  map: 'Map',
  orgchart: 'Org chart',
} as const
