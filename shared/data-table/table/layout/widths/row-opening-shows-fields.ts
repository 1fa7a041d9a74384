import { isDetailOn, isWindowOn, opensInWindow } from '@quendal/data-table/model/row-destination'
import type { OrvekDataTableProps } from '@quendal/data-table/model/settings/table-settings'
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { columnId } from '@quendal/data-table/rules/columns/read-column'

const ACTION_COLUMNS = ['actions', 'custom-actions', 'row-actions']

const isActionsColumn = <Row>(column: TableColumn<Row>) =>
  column.customActions !== undefined &&
  ((typeof column.header === 'string' && column.header.trim().toLowerCase() === 'actions') ||
    ACTION_COLUMNS.includes(columnId(column)))

/**
 * Whether what opens a row leads to the table's own body, which lists every field. Else a row needs a door of its own to
 * the columns that found no room.
 */
export function rowOpeningShowsFields<Row>(settings: OrvekDataTableProps<Row>): boolean {
  const { detail, window: rowWindow, rowClick, columns, actionsLayout } = settings
  const [hasDetail, hasWindow] = [isDetailOn(settings), isWindowOn(settings)]
  const windowShows = hasWindow && !rowWindow?.renderView && !rowWindow?.render
  const detailShows = hasDetail && !detail?.render

  if (settings.foldsIntoRowDoor) return true
  const hasActions = actionsLayout?.placement !== 'none' || columns.some(isActionsColumn)
  if (hasWindow && hasActions && (rowWindow?.openOnRowClick && hasDetail ? detailShows : windowShows)) return true
  if (settings.expandedRow || rowClick === 'none' || rowClick === 'page') return false
  if (rowClick) return rowClick === 'detail' ? detailShows : windowShows
  const hasOwnBody = rowWindow?.render || rowWindow?.renderView || rowWindow?.renderEdit || detail?.render
  if (!hasOwnBody && !rowWindow?.openOnRowClick && (settings.onRowOpen || settings.getRowHref)) return false
  return opensInWindow(settings) ? windowShows : detailShows
}
