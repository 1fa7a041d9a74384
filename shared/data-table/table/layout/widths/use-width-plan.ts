import { columnId, columnLabel } from '@quendal/data-table/rules/columns/read-column'
import { useTable } from '@quendal/data-table/table/core/table-model'
import { useMemo } from 'react'
import { automaticColumnWidth, columnFloor } from './automatic-width'
import { COLUMN_FALLBACK_PX } from './column-widths'
import { type ActionWidths, type ColumnWidthPlan, planColumnWidths } from './plan-widths'

/** What each column would like to have. */
function useAutomaticWidths(): ReadonlyMap<string, number> {
  const { columns, rows } = useTable()
  // Hosts make their columns anew at each draw, and later rows must not move the columns that a person looks at.
  const key = JSON.stringify(columns.all.map((column) => [columnId(column), columnLabel(column), column.format?.id]))
  const hasRows = rows.loaded.length > 0
  // biome-ignore lint/correctness/useExhaustiveDependencies: these say what matters of columns and rows.
  return useMemo(
    () => new Map(columns.all.map((column) => [columnId(column), automaticColumnWidth(column, rows.loaded)])),
    [key, hasRows],
  )
}

export interface WidthPlanning {
  readonly plan: ColumnWidthPlan | undefined
  floorOf(id: string): number
}

/** The widths of the shown columns, once the box was measured. */
export function useWidthPlan(
  measured: ActionWidths | undefined,
  /** Of the column of check boxes; null where there is none. */
  selectionWidth: number | null | undefined,
): WidthPlanning {
  const { settings, columns } = useTable()
  const { columnWidths: mode = 'grow' } = settings
  const automatic = useAutomaticWidths()
  const { shown, widths: userWidths, byId } = columns
  return useMemo(() => {
    const floorOf = (id: string) => {
      const column = byId.get(id)
      return column ? columnFloor(column, automatic.get(id) ?? COLUMN_FALLBACK_PX) : 0
    }
    const automaticWidth = (id: string) => automatic.get(id)
    const request = { mode, columns: shown, measured, userWidths, selectionWidth, automaticWidth, floorOf }
    return { plan: planColumnWidths(request), floorOf }
  }, [mode, shown, byId, userWidths, measured, selectionWidth, automatic])
}
