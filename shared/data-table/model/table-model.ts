import type { PendingEdits } from '@quendal/data-table/model/editing/use-pending-edits'
import type { CellGrid } from '@quendal/data-table/model/grid/use-cell-grid'
import type { RowSelection } from '@quendal/data-table/model/selection/use-row-selection'
import type { TableViews } from '@quendal/data-table/model/views/use-table-views'
import { createContext, type RefObject, use } from 'react'
import type { RowHandlers } from './live/row-handlers'
import type { TableBase } from './table-base'

export interface TableModel<Row> extends TableBase<Row> {
  readonly selection: RowSelection<Row>
  readonly edits: PendingEdits<Row>
  readonly grid: CellGrid
  readonly views: TableViews
  readonly handlers: RefObject<RowHandlers<Row>>
}

export const TableModelContext = createContext<TableModel<never> | null>(null)

/** The table around. It changes with every draw of the table: rows and cells read `useRowBasis` instead. */
export function useTable<Row>(): TableModel<Row> {
  const model = use(TableModelContext)
  if (!model) throw new Error('This part of a data table was drawn outside of one.')
  return model as unknown as TableModel<Row>
}
