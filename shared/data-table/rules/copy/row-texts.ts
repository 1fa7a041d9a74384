import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { columnId, columnLabel } from '@quendal/data-table/rules/columns/read-column'
import { cellText } from '@quendal/design-system/rows/cell-text'
import { ownValue } from '@quendal/kit/own-value'
import { copiedColumns, copiedValue } from './copied-values'
import { humanRowText, type TableCopySpec } from './copy-spec'

/** One line for each column, such as "Client: Northwind". */
export const rowSummaryLines = <Row>(
  values: Readonly<Record<string, unknown>>,
  columns: readonly TableColumn<Row>[],
): string =>
  columns.map((column) => `${columnLabel(column)}: ${cellText(ownValue(values, columnId(column)))}`).join('\n')

/** A line break would end the row of the table, and a bar the cell. */
const markdownCell = (text: string) => text.replace(/\s*[\r\n\u2028\u2029]+\s*/g, ' ').replaceAll('|', '\\|')

const markdownLine = (cells: readonly string[]) => `| ${cells.join(' | ')} |`

/** The rows as a markdown table; the empty text where no column has anything to copy. */
export function markdownRowTable<Row>(rows: readonly Row[], columns: readonly TableColumn<Row>[]): string {
  const copied = copiedColumns(columns)
  if (copied.length === 0) return ''
  return [
    copied.map((column) => markdownCell(columnLabel(column))),
    copied.map(() => '---'),
    ...rows.map((row) => copied.map((column) => markdownCell(cellText(copiedValue(row, column))))),
  ]
    .map(markdownLine)
    .join('\n')
}

/** The rows as people read them: a table, then each row's own text. */
export function listText<Row>(
  spec: TableCopySpec<Row>,
  rows: readonly Row[],
  columns: readonly TableColumn<Row>[],
  all = rows,
): string {
  if (spec.listHuman) return spec.listHuman(rows, all)
  return [
    `${spec.listLabel ?? spec.label} (${rows.length} rows)`,
    '',
    markdownRowTable(rows, columns),
    '',
    '---',
    '',
    rows.map((row) => humanRowText(spec, row)).join('\n\n'),
  ].join('\n')
}
