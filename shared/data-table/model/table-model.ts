/*
 * Hands one table's whole model down to the parts drawn inside it, through a context that starts
 * as null.
 */
import { createContext, type RefObject, use } from 'react'
import type { PendingEdits } from './editing/use-pending-edits'
import type { CellGrid } from './grid/use-cell-grid'
import type { RowHandlers } from './live/row-handlers'
import type { RowSelection } from './selection/use-row-selection'
import type { TableBase } from './table-base'
import type { TableViews } from './views/use-table-views'

export interface TableModel<Row> extends TableBase<Row> {
  readonly selection: RowSelection<Row>
  readonly edits: PendingEdits<Row>
  readonly grid: CellGrid
  readonly views: TableViews
  readonly handlers: RefObject<RowHandlers<Row>>
}

/**
 * Typed with `never` because one context serves tables of every row type.
 */
export const TableModelContext = createContext<TableModel<never> | null>(null)

/** The table around. It changes with every draw of the table: rows and cells read `useRowBasis` instead. */
export function useTable<Row>(): TableModel<Row> {
  const model = use(TableModelContext)
  if (!model) throw new Error('This part of a data table was drawn outside of one.')
  // Nothing checks this cast: a caller that names the wrong `Row` still compiles.
  return model as unknown as TableModel<Row>
}
