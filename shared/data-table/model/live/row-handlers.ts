import type { RecordControls } from '@quendal/design-system/table-contexts'
import type { MouseEvent } from 'react'

/**
 * What drawn rows and cards call. Each table has one record, which every draw replaces: a row that was drawn long ago
 * reaches the newest functions through it.
 */
export interface RowHandlers<Row> {
  onRowClick(row: Row, event: MouseEvent<HTMLElement>): void
  onRowDoubleClick(row: Row, event: MouseEvent<HTMLElement>): void
  onRowAuxClick(row: Row, event: MouseEvent<HTMLElement>): void
  /** Where the table opens its rows, as a press does. */
  openRow(row: Row): void
  toggleRowSelected(rowId: string, isRange: boolean): void
  toggleExpanded(rowId: string): void
  openDetail(rowId: string): void
  openWindow(rowId: string): void
  openFoldedDetails(rowId: string): void
  /** A sentence refuses the value. */
  commitCell(rowId: string, fieldKey: string, value: unknown): string | undefined
  buildRecordControls(row: Row): RecordControls
}
