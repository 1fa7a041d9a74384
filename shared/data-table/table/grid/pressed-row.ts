import type { TableModel } from '@quendal/data-table/model/table-model'
import { humanRowText } from '@quendal/data-table/rules/copy/copy-spec'
import type { RowOffers } from '@quendal/data-table/table/row-actions/row-offers'
import { opensRow } from '@quendal/data-table/table/rows/open-row'
import type { TablePressedRow } from '@quendal/design-system/table-contexts'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import type { TableContextPayload } from './menu-context'

/** What the table offers for the row that was pressed; nothing where no row was. */
export function pressedRow<Row>(
  table: TableModel<Row>,
  { rowActions, copy }: RowOffers<Row>,
  payload: TableContextPayload<Row>,
): TablePressedRow | undefined {
  if (payload.level !== 'row' && payload.level !== 'cell') return undefined
  const { row, controls } = payload
  return {
    controls,
    // Actions that the host can't make are told of at the end of the row.
    actions: nullIfThrown(() => rowActions?.(row, controls)) ?? [],
    ...(opensRow(table, row) && { open: () => table.handlers.current.openRow(row) }),
    ...(copy && { text: () => humanRowText(copy.spec, row) }),
  }
}
