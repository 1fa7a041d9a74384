import type { RowSelection } from '@quendal/data-table/around/selection/use-row-selection'
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import type { RowHandlers } from '@quendal/data-table/table/core/live/row-handlers'
import type { OpenRowIds } from '@quendal/data-table/table/core/state/use-open-rows'
import type { TableModel } from '@quendal/data-table/table/core/table-model'
import type { EditedValues } from '@quendal/data-table/table/editing/use-pending-edits'
import type { Store } from '@quendal/kit/listeners'
import { createContext, type RefObject, use, useMemo } from 'react'

/**
 * What rows and cells are drawn with. It changes only when all of them must be drawn anew: what concerns one row lies in
 * the stores, of which each row reads its own share.
 */
export interface RowBasis<Row> {
  /** In order. */
  readonly columns: readonly TableColumn<Row>[]
  readonly hasSelection: boolean
  readonly selectedIds: Store<ReadonlySet<string>>
  readonly openRows: Store<OpenRowIds>
  readonly edits: Store<EditedValues>
  readonly handlers: RefObject<RowHandlers<Row>>
  /** For `idOf` and `isSelectable`. */
  readonly selection: RefObject<RowSelection<Row>>
}

const RowBasisContext = createContext<RowBasis<never> | null>(null)
export const RowBasisProvider = RowBasisContext.Provider

export function useRowBasis<Row>(): RowBasis<Row> {
  const basis = use(RowBasisContext)
  if (!basis) throw new Error('This part of a row was drawn outside of a data table.')
  return basis as unknown as RowBasis<Row>
}

export function useNewRowBasis<Row>(table: TableModel<Row>, selection: RefObject<RowSelection<Row>>): RowBasis<Row> {
  const { handlers, open, edits } = table
  const { shown: columns } = table.columns
  const { store: selectedIds, settings } = table.selection
  const hasSelection = settings !== undefined
  return useMemo(
    () => ({ columns, hasSelection, selectedIds, openRows: open.store, edits: edits.store, handlers, selection }),
    [columns, hasSelection, selectedIds, open.store, edits.store, handlers, selection],
  )
}
