import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { cellValue, columnId, formatCellValue } from '@quendal/data-table/rules/columns/read-column'
import { fieldRole } from '@quendal/data-table/rules/search/field-role'
import { isEmptyValue } from '@quendal/data-table/rules/values/empty-value'
import { cellText } from '@quendal/design-system/rows/cell-text'
import { isTrimmedUuid } from '@quendal/kit/format'
import { sideBySide } from '@quendal/kit/text-direction'

/** What the column says of the row in words; nothing for what is no text and no number, and for ids. */
function wordsOf<Row>(column: TableColumn<Row>, row: Row): string | undefined {
  if (column.customActions) return undefined
  const value = cellValue(row, column)
  const isSpoken = typeof value === 'string' || typeof value === 'number'
  if (!isSpoken || isEmptyValue(value) || isTrimmedUuid(value)) return undefined
  const formatted = formatCellValue(column, value)
  return (formatted?.ok && formatted.text) || cellText(value)
}

/** What people would call the row: its name where a column has one, else the first thing that it says. */
export function rowTitle<Row>(row: Row, columns: readonly TableColumn<Row>[]): string {
  const named = columns.filter((column) => fieldRole(columnId(column)) === 'name')
  for (const column of [...named, ...columns]) {
    const words = wordsOf(column, row)
    if (words) return words
  }
  return ''
}

/** Its title, and at most that many other texts. */
function rowTexts<Row>(row: Row, columns: readonly TableColumn<Row>[], most: number): readonly string[] {
  const texts = new Set([rowTitle(row, columns)])
  for (const column of columns) {
    if (texts.size > most) break
    const words = wordsOf(column, row)
    if (words) texts.add(words)
  }
  return [...texts]
}

/** What else is worth knowing about the row, in one line. */
export const rowSubtitle = <Row>(row: Row, columns: readonly TableColumn<Row>[]): string =>
  sideBySide(rowTexts(row, columns, 2).slice(1))

/** What a screen reader says of a row that gets the keyboard. */
export const rowSpeech = <Row>(row: Row, columns: readonly TableColumn<Row>[]): string =>
  rowTexts(row, columns, 4).join(', ')
