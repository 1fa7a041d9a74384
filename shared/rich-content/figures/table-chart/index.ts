// Which chart fits a table, and what it then leaves out. Nothing here draws.
import type { DelimitedTable } from './delimited-table'

export { parseCellNumber, parseColumnNumbers } from './cell-number'
export { chartableTypes, defaultChartType, isChartable, type TableChartType } from './chart-types'
export { type DelimitedTable, parseDelimitedTable } from './delimited-table'
export { chartNotice, chartRowLabel } from './notice'
export { detectTableRoles, looksLikeTimeAxis, numericColumns, type TableRoles } from './roles'
export { tableToChartSpec } from './table-to-spec'

/** The properties of the panel that draws a table as a chart, which is a later package's. */
export interface TableChartPanelProps {
  table: DelimitedTable
  title?: string
  /** Without it the chart can't be closed. */
  onClose?(): void
  className?: string
}
