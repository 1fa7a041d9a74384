// How applets read an organization's own tables: their columns, conditions, sorts, rows and totals.
export { type ColumnChoice, type ColumnFrame, columnsFromFields, type DataPortColumn, findColumn } from './columns'
export { DataPortProvider, type DataPortScope, useDataPort } from './provider'
export { readTableColumns, type TableColumns } from './read-columns'
export { type PortContext, type PortEvents, portRowSource } from './row-source'
export { type PortSortSpec, sortSpecFor } from './sort'
export {
  askBuiltInTableTotals,
  askOwnTableTotals,
  askPastTotals,
  builtInTotalsMatch,
  rankByMeasure,
  type TotalsAnswer,
  type TotalsClient,
  type TotalsMeasure,
  type TotalsQuestion,
  useDataPortTotals,
} from './totals'
export { useSourceRow } from './use-source-row'
export { type SourceRowsOptions, useSourceRows } from './use-source-rows'
export { type WhereClause, whereClauseFilter, whereListFilter } from './where'
