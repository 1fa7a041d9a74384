/*
 * Gathers what rows and cards can do to the table into one record behind a ref. Presses and
 * opening go through the shared row functions with navigation added, and the rest goes straight to
 * selection, edits and the open state. Callers should read `.current` when they act, as its
 * content is replaced while the ref stays.
 */
import type { RowHandlers } from '@quendal/data-table/model/live/row-handlers'
import type { RowSelection } from '@quendal/data-table/model/selection/use-row-selection'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import type { RefObject } from 'react'
import { auxPressRow, doublePressRow, openRow, pressRow, useRowNavigation } from './open-row'
import { type ControlledTable, recordControls } from './record-controls'

interface HandledTable<Row> extends ControlledTable<Row> {
  readonly selection: RowSelection<Row>
}

/** The record through which rows and cards call the table. */
export function useRowHandlers<Row>(handled: HandledTable<Row>): RefObject<RowHandlers<Row>> {
  const latest = useLatestRef(handled)
  const table = { ...handled, goTo: useRowNavigation() }
  const { open, selection, edits } = table
  return useLatestRef<RowHandlers<Row>>({
    onRowClick: (row, event) => pressRow(table, row, event),
    onRowDoubleClick: (row, event) => doublePressRow(table, row, event),
    onRowAuxClick: (row, event) => auxPressRow(table, row, event),
    openRow: (row) => openRow(table, row),
    toggleRowSelected: selection.toggleRow,
    toggleExpanded: open.toggleExpanded,
    openDetail: open.setActiveId,
    openWindow: open.setWindowId,
    openFoldedDetails: open.setFoldedId,
    commitCell: edits.commit,
    // This one gets the ref instead of the table of this draw, so controls that are kept for
    // longer can still read the newest state.
    buildRecordControls: (row) => recordControls(latest, row),
  })
}
