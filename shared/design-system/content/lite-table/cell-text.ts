import { jsonOf, textOf } from '@quendal/kit/unknown-value'
import { hasValue, knownColumns, type LiteColumn, valueIn } from './columns'

/** A value as the text that is shown, copied and compared. */
export function liteCellText(value: unknown): string {
  if (value === null || value === undefined) return ''
  if (value instanceof Date) return Number.isNaN(value.getTime()) ? '' : value.toISOString()
  if (Array.isArray(value)) return value.map(liteCellText).filter(Boolean).join(', ')
  return typeof value === 'object' ? (jsonOf(value) ?? '') : textOf(value)
}

export interface LiteCopyField {
  readonly id: string
  readonly label: string
  readonly text: string
}

/** What a copy of the row holds. */
export const liteRowFields = <Row>(row: Row, columns: readonly LiteColumn<Row>[]): LiteCopyField[] =>
  knownColumns(columns).flatMap(({ column, id, label }) => {
    if (column.hidden || !(column.copyValue || hasValue(column))) return []
    return { id, label, text: liteCellText(column.copyValue ? column.copyValue(row) : valueIn(column, row)) }
  })

export const fieldLines = (fields: readonly LiteCopyField[]): string =>
  fields.map(({ label, text }) => `${label}: ${text}`).join('\n')

export const fieldTexts = (fields: readonly LiteCopyField[]): Readonly<Record<string, string>> =>
  Object.fromEntries(fields.map(({ id, text }) => [id, text]))
