import { cellText as liteCellText } from '@quendal/design-system/rows/cell-text'
import { hasValue, valueIn } from '@quendal/design-system/rows/column-value'
import { knownColumns, type LiteColumn } from './columns'

export { liteCellText }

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
