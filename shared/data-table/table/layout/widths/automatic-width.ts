import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { columnMarker } from '@quendal/data-table/rules/columns/markers'
import { cellValue, columnLabel, formatCellValue } from '@quendal/data-table/rules/columns/read-column'
import { filterKindForFormat } from '@quendal/data-table/rules/filters/filter-kind'
import { cellText } from '@quendal/design-system/rows/cell-text'
import { COLUMN_MIN_PX } from './column-widths'
import { headerLabelWidth } from './label-width'

/** Beside the label stand the menu, the mark of the sort and the cell's own margins. */
const HEADER_EXTRA_PX = 56
const CELL_EXTRA_PX = 24
const CHARACTER_PX = 7
const WIDEST_PX = 320
const READABLE_TEXT_PX = 96
const SAMPLE_SIZE = 40

function shownText<Row>(column: TableColumn<Row>, row: Row): string {
  const value = cellValue(row, column)
  return formatCellValue(column, value)?.text ?? cellText(value)
}

/** The width at which most of the column's cells, and its label, stand on one line. */
export function automaticColumnWidth<Row>(column: TableColumn<Row>, rows: readonly Row[]): number {
  if (columnMarker(column)) return COLUMN_MIN_PX
  const label = headerLabelWidth(columnLabel(column)) + HEADER_EXTRA_PX
  const lengths = rows.slice(0, SAMPLE_SIZE).map((row) => shownText(column, row).length)
  // One long text doesn't widen the column for all.
  const usual = lengths.sort((one, other) => one - other)[Math.floor(lengths.length * 0.9)] ?? 0
  return Math.ceil(Math.min(Math.max(label, usual * CHARACTER_PX + CELL_EXTRA_PX), WIDEST_PX))
}

/** Below this, the column says nothing: a cut number or date reads as another one. */
export function columnFloor<Row>(column: TableColumn<Row>, automatic: number): number {
  const kind = filterKindForFormat(column.format?.id)
  const readable = kind === 'number' || kind === 'date' ? automatic : Math.min(automatic, READABLE_TEXT_PX)
  return Math.max(column.minWidth ?? 0, readable)
}
