/*
 * Turns a pressed place into the context that a menu is given, in two steps. contextPayload looks
 * the place up in the table model and gathers rows, values and text with the edits laid over them.
 * resolveMenuContext then hands that payload to the resolver for its level, or to the
 * application's maker. Nothing is stored here, so a payload shows the table as it was at the call.
 */
import { editedValue } from '@quendal/data-table/model/editing/field-key'
import type { MenuSettings } from '@quendal/data-table/model/settings/menu-settings'
import type { TableModel } from '@quendal/data-table/model/table-model'
import { columnLabel, formatCellValue } from '@quendal/data-table/rules/columns/read-column'
import { copiedCellText } from '@quendal/data-table/rules/paste/cell-texts'
import type { RecordControls } from '@quendal/design-system/table-contexts'
import { textOf } from '@quendal/kit/unknown-value'

/** What a menu is told of the place in a table that was pressed. */
export type TableContextPayload<Row> =
  | { readonly level: 'row'; readonly row: Row; readonly rowId: string; readonly controls: RecordControls }
  | ({ readonly level: 'cell' } & Parameters<NonNullable<MenuSettings<Row>['resolveCellContext']>>[0])
  | ({ readonly level: 'column' } & Parameters<NonNullable<MenuSettings<Row>['resolveColumnContext']>>[0])
  | ({ readonly level: 'selection' } & Parameters<NonNullable<MenuSettings<Row>['resolveSelectionContext']>>[0])
  | ({ readonly level: 'table' } & Parameters<NonNullable<MenuSettings<Row>['resolveTableContext']>>[0])

/**
 * Which ids count depends on the level: a cell needs both, a row or a column its own, a table
 * neither, and a selection uses them only as a fallback.
 */
export interface PressedPlace {
  readonly level: TableContextPayload<never>['level']
  readonly rowId?: string
  readonly columnId?: string
}

type Table<Row> = Pick<TableModel<Row>, 'rows' | 'columns' | 'edits' | 'grid' | 'settings' | 'handlers'>

/** Nothing for a row or a column that the table doesn't have. */
export function contextPayload<Row>(table: Table<Row>, place: PressedPlace): TableContextPayload<Row> | undefined {
  const { rows, columns, edits, grid, settings, handlers } = table
  const { level, rowId, columnId } = place
  const column = columnId === undefined ? undefined : columns.byId.get(columnId)
  // Expects the row without its edits, since both branches add them.
  const valueFrom = (row: Row) => {
    if (!column) return undefined
    const id = rows.idOf(row)
    // The later spread wins: with 1 kept and 2 in the store for the same field, the value is 2.
    const values = { ...edits.kept.get().get(id), ...edits.store.get().get(id) }
    return settings.readCell ? settings.readCell(edits.withEdits(row), column) : editedValue(row, column, values)
  }
  if (level === 'table') {
    return {
      level,
      rowCount: rows.loaded.length,
      columnIds: columns.shown.map((shown) => shown.id ?? shown.accessorKey ?? ''),
    }
  }
  if (level === 'column') {
    if (!column || columnId === undefined) return undefined
    return { level, columnId, columnLabel: columnLabel(column, columnId), values: rows.page.map(valueFrom) }
  }
  if (level === 'selection') {
    const { rowIds, columnIds } = grid.controller.selectionAddresses()
    const cellCount = rowIds.length * columnIds.length
    // Two rows by three columns make 6 cells and stay a selection. One cell or none becomes a cell
    // payload, with the pressed ids filling in for an empty selection. The level passed on is
    // 'cell', so this recurses only once.
    if (cellCount > 1) return { level, rowIds, columnIds, tsv: grid.controller.selectionTsv(), cellCount }
    return contextPayload(table, { level: 'cell', rowId: rowIds[0] ?? rowId, columnId: columnIds[0] ?? columnId })
  }
  // Only the current page is searched, so a row that is loaded but not on it gives undefined.
  const stored = rows.page.find((other) => rows.idOf(other) === rowId)
  if (stored === undefined || rowId === undefined) return undefined
  const row = edits.withEdits(stored)
  const controls = handlers.current.buildRecordControls(stored)
  if (level === 'row') return { level, row, rowId, controls }
  if (!column || columnId === undefined) return undefined
  const value = valueFrom(stored)
  // An empty formatted text is kept; only null or undefined falls back to the text used for
  // copying.
  const text = formatCellValue(column, value)?.text ?? textOf(copiedCellText(column, value, row))
  return { level, row, rowId, columnId, columnLabel: columnLabel(column, columnId), value, text, controls }
}

/** The table's own context for the place, else the one that the application makes; null where neither has one. */
export function resolveMenuContext<Row>(
  payload: TableContextPayload<Row>,
  own: MenuSettings<Row> | undefined,
  makeDefault: ((payload: TableContextPayload<Row>) => unknown) | undefined,
): unknown {
  const resolved = () => {
    switch (payload.level) {
      case 'row':
        return own?.resolveRowContext?.(payload.row, payload.controls)
      case 'cell':
        return own?.resolveCellContext?.(payload)
      case 'column':
        return own?.resolveColumnContext?.(payload)
      case 'selection':
        return own?.resolveSelectionContext?.(payload)
      case 'table':
        return own?.resolveTableContext?.(payload)
    }
  }
  // Because of ??, a resolver's null also passes to the default, while false, 0 or '' counts as an
  // answer.
  return resolved() ?? makeDefault?.(payload) ?? null
}
