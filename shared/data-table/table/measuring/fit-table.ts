import type { ColumnWidthMode } from '@quendal/data-table/model/settings/look-settings'
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { columnId } from '@quendal/data-table/rules/columns/read-column'
import { declaredWidth, isFixedWidth } from '@quendal/data-table/table/layout/widths/column-widths'
import { chooseFoldedColumns } from '@quendal/data-table/table/layout/widths/fold-columns'
import { type ColumnWidthPlan, planColumnWidths } from '@quendal/data-table/table/layout/widths/plan-widths'
import type { Widths } from '@quendal/data-table/table/layout/widths/share-widths'

/** All that decides how a table fits its box. Every width is known, so nothing has to be drawn to find out. */
export interface TableFitRequest<Row> {
  readonly mode: ColumnWidthMode
  /** Those that a person sees while there is room, in order. */
  readonly columns: readonly TableColumn<Row>[]
  /** Of the box, in pixels. */
  readonly boxWidth: number
  /** Phones never fold columns, but scroll. */
  readonly canFold: boolean
  readonly hasRows: boolean
  /** Of the column of tick boxes; 0 without one. */
  readonly selectionWidth: number
  /** Of the column at the end of each row; 0 without one. */
  readonly actionsWidth: number
  /** Of each column with the host's own buttons. */
  readonly customWidths: Widths
  readonly userWidths: Widths
  /** Ids of the columns that a person wants to keep. */
  readonly kept: ReadonlySet<string>
  automaticWidth(id: string): number
  floorOf(id: string): number
}

interface TableFit {
  /** Ids of the columns for which there is no room, in order. */
  readonly folded: readonly string[]
  /** Absent where the engine lays the columns out. */
  readonly plan: ColumnWidthPlan | undefined
}

function foldedIds<Row>(request: TableFitRequest<Row>): readonly string[] {
  const { columns, boxWidth, hasRows, selectionWidth, actionsWidth, customWidths, userWidths, kept } = request
  const measured = columns.map((column, place) => {
    const id = columnId(column)
    const own = column.customActions ? customWidths.get(id) : userWidths.get(id)
    const isFixed = isFixedWidth(column)
    const width = own ?? declaredWidth(column) ?? request.automaticWidth(id)
    const keep = place === 0 || column.frozen || kept.has(id) || column.customActions || (isFixed && hasRows)
    return {
      id,
      width,
      floor: own !== undefined || isFixed ? width : request.floorOf(id),
      keep: Boolean(keep),
      late: column.keepInFit === true || isFixed,
    }
  })
  const utilities = actionsWidth + selectionWidth
  const scrollWidth = measured.reduce((sum, { width }) => sum + Math.max(width, 0), utilities)
  return chooseFoldedColumns({ measured, scrollWidth, clientWidth: boxWidth, utilities })?.folded ?? []
}

/** Which columns stay in the table, and how wide they are. */
export function fitTable<Row>(request: TableFitRequest<Row>): TableFit {
  const folded = request.canFold ? foldedIds(request) : []
  const columns = request.columns.filter((column) => !folded.includes(columnId(column)))
  const plan = planColumnWidths({
    mode: request.mode,
    columns,
    measured: { width: request.boxWidth, actions: request.actionsWidth, slack: 0, custom: request.customWidths },
    userWidths: request.userWidths,
    selectionWidth: request.selectionWidth || null,
    automaticWidth: request.automaticWidth,
    floorOf: request.floorOf,
  })
  return { folded, plan: plan && withEveryWidth(plan, columns) }
}

/** Fixed columns have their own width, which the plan leaves out. */
function withEveryWidth<Row>(plan: ColumnWidthPlan, columns: readonly TableColumn<Row>[]): ColumnWidthPlan {
  const widths = new Map(plan.widths ?? plan.automatic)
  for (const column of columns) {
    const [id, width] = [columnId(column), declaredWidth(column)]
    if (!widths.has(id) && width !== undefined) widths.set(id, width)
  }
  return { ...plan, widths }
}
