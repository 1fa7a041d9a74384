import type { EditedValues, PendingEdits } from '@quendal/data-table/model/editing/use-pending-edits'
import type { CellGrid } from '@quendal/data-table/model/grid/use-cell-grid'
import type { RowHandlers } from '@quendal/data-table/model/live/row-handlers'
import type { OpenRowIds } from '@quendal/data-table/model/rows/use-open-rows'
import type { RowSelection } from '@quendal/data-table/model/selection/use-row-selection'
import type { CellLines } from '@quendal/data-table/model/settings/look-settings'
import type { TableModel } from '@quendal/data-table/model/table-model'
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { type RowOffers, useRowOffers } from '@quendal/data-table/table/row-actions/row-offers'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { useOwnZone } from '@quendal/design-system/relative-time'
import type { TableStyle } from '@quendal/design-system/table-style'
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
  /** What waits to be saved. */
  readonly edits: Store<EditedValues>
  /** What was saved, until its rows come anew. */
  readonly keptEdits: Store<EditedValues>
  readonly handlers: RefObject<RowHandlers<Row>>
  /** For `idOf` and `isSelectable`. */
  readonly selection: RefObject<RowSelection<Row>>

  readonly isEditable: boolean
  readonly editing: RefObject<PendingEdits<Row>>
  readonly editRequest: PendingEdits<Row>['request']
  readonly grid: CellGrid
  /** The cells are those of a spreadsheet. Cards have none. */
  readonly isSpreadsheet: boolean
  readonly cellLines: CellLines
  readonly tableStyle: TableStyle | undefined
  /** Some rows can be opened out, below themselves. */
  readonly canExpand: boolean
  readonly isGrouped: boolean
  /** Rows lie in one another, and can be moved from one to the other. */
  readonly canMoveRows: boolean
  /** A column at the end holds what can be done with each row. */
  readonly hasActions: boolean
  readonly offers: Store<RowOffers<Row>>
  /** The room of columns that aren't in view, in pixels. */
  readonly spacers: { readonly start: number; readonly end: number }
  /** How many of the first columns stay in view sideways. */
  readonly frozenCount: number
}

const NO_SPACERS = { start: 0, end: 0 }

const RowBasisContext = createContext<RowBasis<never> | null>(null)
export const RowBasisProvider = RowBasisContext.Provider

export function useRowBasis<Row>(): RowBasis<Row> {
  const basis = use(RowBasisContext)
  if (!basis) throw new Error('This part of a row was drawn outside of a data table.')
  return basis as unknown as RowBasis<Row>
}

/** With more rows, all have the density's height from the start, so that none moves the others while it is scrolled to. */
export const MOST_ROWS_OF_OWN_HEIGHT = 200

export function useNewRowBasis<Row>(table: TableModel<Row>, selection: RefObject<RowSelection<Row>>): RowBasis<Row> {
  const { handlers, open, edits, grid, settings, rows, grouping } = table
  const { shown: columns } = table.columns
  const { store: selectedIds } = table.selection
  const hasSelection = table.selection.settings !== undefined
  const editing = useLatestRef(edits)
  const isEditable = settings.editing?.enabled === true
  const tableStyle = settings.tableStyle?.style
  const canExpand = settings.expandedRow !== undefined
  const canMoveRows = settings.hierarchy?.onMove !== undefined
  const isGrouped = grouping.columnIds.length > 0
  const cellLines = settings.cellLines ?? (rows.loaded.length > MOST_ROWS_OF_OWN_HEIGHT ? 'one' : 'two')
  const hasActions = settings.actionsLayout?.placement !== 'none' && !columns.some((column) => column.customActions)
  const { store, kept, request } = edits
  const offers = useRowOffers(table)
  const ownZone = useOwnZone()
  // biome-ignore lint/correctness/useExhaustiveDependencies: times that were drawn in another zone are wrong in this one.
  return useMemo(
    () => ({
      columns,
      hasSelection,
      selectedIds,
      openRows: open.store,
      edits: store,
      keptEdits: kept,
      handlers,
      selection,
      isEditable,
      editing,
      editRequest: request,
      grid,
      isSpreadsheet: false,
      cellLines,
      tableStyle,
      canExpand,
      isGrouped,
      canMoveRows,
      hasActions,
      offers,
      spacers: NO_SPACERS,
      frozenCount: 0,
    }),
    [
      columns,
      hasSelection,
      selectedIds,
      open.store,
      store,
      kept,
      handlers,
      selection,
      isEditable,
      editing,
      request,
      grid,
      cellLines,
      tableStyle,
      canExpand,
      isGrouped,
      canMoveRows,
      hasActions,
      offers,
      ownZone,
    ],
  )
}
