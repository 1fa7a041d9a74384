import type { TableBase } from '@quendal/data-table/table/core/table-model'
import type { PendingEdits } from '@quendal/data-table/table/editing/use-pending-edits'

/** The cells as those of a spreadsheet. */
export interface CellGrid {
  readonly isOn: boolean
}

export function useCellGrid<Row>(_table: TableBase<Row> & { readonly edits: PendingEdits<Row> }): CellGrid {
  return { isOn: false }
}
