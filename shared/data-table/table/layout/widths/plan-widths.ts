import type { ColumnWidthMode } from '@quendal/data-table/model/settings/look-settings'
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { columnId } from '@quendal/data-table/rules/columns/read-column'
import { COLUMN_FALLBACK_PX, COLUMN_MIN_PX, declaredWidth, isFixedWidth, isUtilityColumn } from './column-widths'
import { fitColumnWidths, shareColumnWidths, sumOf, type Widths } from './share-widths'

/** In pixels, as the laid-out table gives them. */
export interface ActionWidths {
  /** Of the box, less what belongs to no column. */
  readonly width: number
  /** Of the trailing column of actions. */
  readonly actions: number
  /** By how much the columns were too wide for the box when they were fitted without growing. */
  readonly slack: number
  /** Of each column with the host's own actions. */
  readonly custom: Widths
}

export interface WidthPlanRequest<Row> {
  readonly mode: ColumnWidthMode
  /** In order. */
  readonly columns: readonly TableColumn<Row>[]
  readonly measured: ActionWidths | undefined
  /** Of the columns that a person resized. */
  readonly userWidths: Widths
  /** Of the column of check boxes; null where there is none. */
  readonly selectionWidth: number | null | undefined
  automaticWidth(id: string): number | undefined
  floorOf(id: string): number
}

export interface ColumnWidthPlan {
  readonly widths: Widths | undefined
  /** The columns whose widths were reckoned. */
  readonly scalingIds: readonly string[]
  /** Shared among them. */
  readonly available: number
  /** What every column that can change would get if nobody had resized any. */
  readonly automatic: Widths
  /** Absent where the columns share the room exactly. */
  readonly tableWidth?: number
}

const SELECTION_COLUMN_PX = 36

/** The width of every column, from the room that the box gives. */
export function planColumnWidths<Row>(request: WidthPlanRequest<Row>): ColumnWidthPlan | undefined {
  const { mode, columns, measured, userWidths, selectionWidth, floorOf } = request
  if (mode === 'off' || !measured) return undefined
  const fits = mode === 'grow' || mode === 'declared'
  const entries = columns.map((column) => {
    const id = columnId(column)
    const custom = column.customActions ? measured.custom.get(id) : undefined
    const isFixed = custom !== undefined || isFixedWidth(column)
    return { id, column, custom, declared: declaredWidth(column), isFixed }
  })
  const flexible = entries.filter(({ isFixed }) => !isFixed)
  const scalingIds = flexible.flatMap(({ id }) => (userWidths.has(id) ? [] : id))
  const flexibleIds = flexible.map(({ id }) => id)

  const side = (selectionWidth === null ? 0 : (selectionWidth ?? SELECTION_COLUMN_PX)) + measured.actions
  const fixed = entries.reduce(
    (sum, { isFixed, custom, declared }) => (isFixed ? sum + (custom ?? declared ?? COLUMN_MIN_PX) : sum),
    0,
  )
  const room = measured.width - side - fixed - measured.slack
  const known = new Map(entries.map((entry) => [entry.id, entry]))
  const widthOf = (id: string) => known.get(id)?.declared ?? request.automaticWidth(id) ?? COLUMN_FALLBACK_PX
  const primary = flexible.find(({ column }) => !isUtilityColumn(column))?.id
  const sized = (ids: readonly string[], available: number) =>
    fits
      ? fitColumnWidths({ ids, widthOf, available, floorOf, grow: mode === 'grow', primary })
      : shareColumnWidths({ ids, widthOf, available, minWidth: floorOf })

  const automatic = sized(flexibleIds, room) ?? new Map()
  const available = room - sumOf(flexibleIds, (id) => userWidths.get(id) ?? 0)
  const reckoned = scalingIds.length > 0 ? sized(scalingIds, available) : fits ? new Map<string, number>() : undefined
  if (!reckoned) return { widths: undefined, scalingIds: [], available: 0, automatic }

  const widths = new Map(reckoned)
  for (const id of flexibleIds) {
    const width = userWidths.get(id)
    if (width !== undefined) widths.set(id, width)
  }
  for (const { id, custom } of entries) if (custom !== undefined) widths.set(id, custom)
  const tableWidth = entries.reduce(
    (sum, { id, declared }) => sum + (widths.get(id) ?? declared ?? COLUMN_MIN_PX),
    side,
  )
  return { widths, scalingIds, available, automatic, ...(fits && { tableWidth }) }
}
