import type { PendingEdits } from '@quendal/data-table/model/editing/use-pending-edits'
import type { TableBase } from '@quendal/data-table/model/table-base'
import type { RecordControls } from '@quendal/design-system/table-contexts'
import type { RefObject } from 'react'

export interface ControlledTable<Row> extends TableBase<Row> {
  readonly edits: PendingEdits<Row>
}

const canExpand = <Row>({ settings: { expandedRow } }: TableBase<Row>, row: Row) =>
  expandedRow !== undefined && (expandedRow.canExpand?.(row) ?? true)

/** What a host's buttons may do with the row. Its functions may be kept: each asks for the table of the moment. */
export function recordControls<Row>(latest: RefObject<ControlledTable<Row>>, row: Row): RecordControls {
  const table = latest.current
  const { rows, open, edits } = table
  const id = rows.idOf(row)
  const hasPendingEdits = edits.store.get().has(id)
  const discard = () => latest.current.edits.discard(id)
  return {
    closeDetail: () => latest.current.open.setActiveId(null),
    openDetail: () => latest.current.open.setActiveId(id),
    openWindow: () => latest.current.open.setWindowId(id),
    closeWindow: () => latest.current.open.setWindowId(null),
    hasPendingEdits,
    discardPendingEdits: discard,
    ...(hasPendingEdits && { cancelEdits: discard }),
    ...(hasPendingEdits && edits.canSave && { saveEdits: () => latest.current.edits.save(id) }),
    ...(edits.canEdit(row) && { beginEdit: () => latest.current.edits.begin(id) }),
    ...(canExpand(table, row) && {
      isExpanded: open.expanded.has(id),
      toggleExpanded: () => latest.current.open.toggleExpanded(id),
    }),
  }
}
