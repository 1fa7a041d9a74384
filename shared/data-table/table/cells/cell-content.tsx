import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { cellValue, formatCellValue } from '@quendal/data-table/rules/columns/read-column'
import { cellText } from '@quendal/design-system/rows/cell-text'

/** What a cell shows: its value, its link, its editor or its buttons. */
export function CellContent<Row>({ row, column, index }: { row: Row; column: TableColumn<Row>; index: number }) {
  if (column.cell) return column.cell(row, index)
  const value = cellValue(row, column)
  return formatCellValue(column, value)?.text ?? cellText(value)
}
