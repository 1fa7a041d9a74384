import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { columnMarker } from '@quendal/data-table/rules/columns/markers'
import { columnId, columnsById } from '@quendal/data-table/rules/columns/read-column'

/** No fitted column is narrower. Marks have this width. */
export const COLUMN_MIN_PX = 40
/** Of a column of which nothing else is known. */
export const COLUMN_FALLBACK_PX = 160

export interface WidthLimits {
  readonly min: number
  readonly max: number
}

/** How far a person can drag a column that says nothing of it. */
const DRAG_LIMITS: WidthLimits = { min: COLUMN_MIN_PX, max: 2000 }

export const isPositive = (width: number | null | undefined): width is number =>
  Number.isFinite(width) && Number(width) > 0

export function declaredWidth<Row>(column: TableColumn<Row>): number | undefined {
  if (isPositive(column.width)) return column.width
  return columnMarker(column) ? COLUMN_MIN_PX : undefined
}

export function widthLimits({ minWidth, maxWidth }: Pick<TableColumn<never>, 'minWidth' | 'maxWidth'>): WidthLimits {
  const min = isPositive(minWidth) ? minWidth : DRAG_LIMITS.min
  return { min, max: Math.max(min, isPositive(maxWidth) ? maxWidth : DRAG_LIMITS.max) }
}

export const withinLimits = (width: number, { min, max }: WidthLimits): number => Math.min(Math.max(width, min), max)

/** Nobody can resize the column, and no plan does. */
export const isFixedWidth = <Row>(column: TableColumn<Row>): boolean =>
  columnMarker(column) !== undefined || (column.resizable === false && declaredWidth(column) !== undefined)

/** The column serves the row, and doesn't tell what it is. */
export const isUtilityColumn = <Row>(column: TableColumn<Row>): boolean =>
  Boolean(column.customActions || column.switch || column.compact || columnMarker(column))

/** The place of the column that shows how deep a row lies: the first one that tells what the row is. */
export const indentPlaceOf = <Row>(columns: readonly TableColumn<Row>[]): number =>
  Math.max(
    0,
    columns.findIndex((column) => !isUtilityColumn(column)),
  )

/** Less would hide what the column is for. */
export const leastWidth = (natural: number, floor: number): number =>
  Math.max(COLUMN_MIN_PX, Math.min(natural, Number.isFinite(floor) ? floor : COLUMN_MIN_PX))

/** Widths that were kept, for the columns that there are now. */
export function restoreColumnWidths<Row>(
  saved: Iterable<readonly [string, number]>,
  columns: readonly TableColumn<Row>[],
): ReadonlyMap<string, number> {
  const known = columnsById(columns)
  const widths = new Map<string, number>()
  for (const [id, width] of saved) {
    const column = known.get(id)
    if (column && isPositive(width)) widths.set(id, withinLimits(width, widthLimits(column)))
  }
  if (widths.size === 0) return widths
  // Else these would take part in sharing out what the restored ones leave.
  for (const column of columns) {
    const width = declaredWidth(column)
    if (column.resizable === false && width !== undefined) widths.set(columnId(column), width)
  }
  return widths
}
