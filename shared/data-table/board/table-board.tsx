/*
 * Builds the model of a table from its settings and draws the table with it. The hooks run in the
 * order of their needs: query, columns and grouping feed the rows, these and the open rows make up
 * `base`, and selection, edits, grid, views and handlers are made from that. The finished `table`
 * goes into a context, so parts such as the toolbar and the footer are drawn without props. In the
 * middle stands one of four things: the note on a failed read, the drill panel, the cards or the
 * grid.
 */
import { LazyDrillPanel } from '@quendal/data-table/around/drill/lazy-parts'
import { showsAnswer } from '@quendal/data-table/around/drill/use-table-drill'
import { TableFooter } from '@quendal/data-table/around/footer/table-footer'
import { ReadFailureNote } from '@quendal/data-table/around/notices/read-notes'
import { TableNotices } from '@quendal/data-table/around/notices/table-notices'
import { OpenRecord } from '@quendal/data-table/around/records/open-record'
import { SelectionBar } from '@quendal/data-table/around/selection/selection-bar'
import { TableSummary } from '@quendal/data-table/around/summary/table-summary'
import { DataTableToolbar } from '@quendal/data-table/around/toolbar/data-table-toolbar'
import { useColumnLayout } from '@quendal/data-table/model/columns/use-column-layout'
import { usePendingEdits } from '@quendal/data-table/model/editing/use-pending-edits'
import { useCellGrid } from '@quendal/data-table/model/grid/use-cell-grid'
import { useOpenRows } from '@quendal/data-table/model/rows/use-open-rows'
import { useTableGrouping } from '@quendal/data-table/model/rows/use-table-grouping'
import { useTableQuery } from '@quendal/data-table/model/rows/use-table-query'
import { useTableRows } from '@quendal/data-table/model/rows/use-table-rows'
import { useRowSelection } from '@quendal/data-table/model/selection/use-row-selection'
import type { OrvekDataTableProps } from '@quendal/data-table/model/settings/table-settings'
import type { TableBase } from '@quendal/data-table/model/table-base'
import { type TableModel, TableModelContext } from '@quendal/data-table/model/table-model'
import { useTableViews } from '@quendal/data-table/model/views/use-table-views'
import { TableCards } from '@quendal/data-table/table/cards/table-cards'
import { UnsavedChanges } from '@quendal/data-table/table/editing/unsaved-changes'
import { TableDrag } from '@quendal/data-table/table/layout/drag/table-drag'
import { fitIntoBox } from '@quendal/data-table/table/measuring/fit-into-box'
import { useKeptPlace } from '@quendal/data-table/table/row-window/use-kept-place'
import { RowBasisProvider, useNewRowBasis } from '@quendal/data-table/table/rows/row-basis'
import { TableGrid } from '@quendal/data-table/table/rows/table-grid'
import { useRowHandlers } from '@quendal/data-table/table/rows/use-row-handlers'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import type { RowDensity } from '@quendal/design-system/table'
import { warnOnce } from '@quendal/kit/warn-once'
import { useRef } from 'react'
import { useHeightWatch } from './use-height-watch'
import { type RecordIdPart, useRecordInAddress } from './use-record-in-address'
import { useShowsCards } from './use-shows-cards'

export interface TableBoardProps<Row> {
  settings: OrvekDataTableProps<Row>
  density: RowDensity
  addressId?: string
  /**
   * With 'none' no record is opened from the address. 'if-held' opens it once the loaded rows
   * contain it, 'always' as soon as the rows are no longer pending.
   */
  recordIdPart?: RecordIdPart
}

/** The table itself. Each of its parts is made from those before it, and drawn in its place. */
export function TableBoard<Row>({ settings, density, addressId, recordIdPart = 'none' }: TableBoardProps<Row>) {
  const scrollBox = useRef<HTMLDivElement>(null)
  const query = useTableQuery(settings)
  const columns = useColumnLayout(settings)
  const grouping = useTableGrouping(settings.grouping)
  const rows = useTableRows({ settings, query, columns: columns.all, grouping })
  const open = useOpenRows(settings)
  const base: TableBase<Row> = { settings, density, addressId, query, columns, grouping, rows, open, scrollBox }
  // Looks for the record in `rows` and opens it through `open`, so it can't come before those two.
  useRecordInAddress(base, recordIdPart)

  const selection = useRowSelection(base)
  const edits = usePendingEdits(base)
  // The grid needs the pending edits, and the handlers below need both selection and edits, so
  // neither can be made from `base` alone.
  const grid = useCellGrid({ ...base, edits })
  const views = useTableViews(base)
  const handlers = useRowHandlers({ ...base, selection, edits })
  const table: TableModel<Row> = { ...base, selection, edits, grid, views, handlers }
  const rowBasis = useNewRowBasis(table, useLatestRef(selection))
  // `noteWritten` hears the input that bubbles up to the wrapper below. With cards set for the
  // default 'sm', a window shrunk from 700 to 600 pixels passes the limit of 639 and turns to
  // cards, unless somebody has written in an opened row's detail; then the grid stays until that
  // row is closed.
  const { showsCards, noteWritten } = useShowsCards(settings, open)
  useKeptPlace({ scrollBox, entries: rows.entries, showsCards })
  // A failed read with 20 rows loaded doesn't count as having nothing, so those rows can stay on
  // show. With 0 rows the failure note takes their place.
  const { read, tableId } = settings
  // Rows that could not be read must not look like none.
  const hasNothing = read?.status === 'error' && rows.loaded.length === 0
  // The failure note comes before the drill panel in the choice below, but an answered drill hides
  // the selection bar and the footer in either case.
  const isAnswered = showsAnswer(settings)
  // The box is watched only while the grid is drawn. It comes as a function because the ref is
  // still null during the first draw; the hook asks for it in an effect, and again whenever
  // `enabled` changes.
  useHeightWatch(() => scrollBox.current, {
    enabled: !showsCards && !hasNothing && !isAnswered,
    label: tableId ? `The table "${tableId}"` : 'The table',
    onDiagnostic: (message) => warnOnce(`[OrvekDataTable] ${message}`),
  })

  return (
    // A context can't know the rows' type. `useTable` gives it back.
    <TableModelContext value={table as unknown as TableModel<never>}>
      <RowBasisProvider value={rowBasis as never}>
        <TableDrag columns={columns} scrollBox={scrollBox}>
          <div
            ref={fitIntoBox}
            data-orvek-table=""
            className="flex min-h-0 w-full min-w-0 flex-col text-callout"
            onInput={noteWritten}
          >
            <DataTableToolbar />
            <TableSummary />
            <TableNotices />
            {hasNothing ? (
              <ReadFailureNote error={read.error} what={read.what ?? 'this list'} onRetry={read.onRetry} />
            ) : isAnswered ? (
              <LazyDrillPanel />
            ) : showsCards ? (
              <TableCards />
            ) : (
              <TableGrid />
            )}
            {!isAnswered && <SelectionBar />}
            {!isAnswered && <TableFooter />}
            <UnsavedChanges />
            <OpenRecord />
          </div>
        </TableDrag>
      </RowBasisProvider>
    </TableModelContext>
  )
}
