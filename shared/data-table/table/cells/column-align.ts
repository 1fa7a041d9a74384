import type { ColumnAlign, TableColumn } from '@quendal/data-table/rules/columns/column'
import { columnMarker } from '@quendal/data-table/rules/columns/markers'
import { filterKindForFormat } from '@quendal/data-table/rules/filters/filter-kind'

/** Numbers stand under one another, so that the larger one is also the longer one. */
export function columnAlign<Row>(column: TableColumn<Row>): ColumnAlign {
  if (column.align) return column.align
  if (columnMarker(column)) return 'center'
  return filterKindForFormat(column.format?.id) === 'number' ? 'right' : 'left'
}
