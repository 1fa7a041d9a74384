export type { SortDirection, TableColumn } from './rules/columns/column'
export { OrvekDataTable } from './table/core/data-table'
export type { OrvekDataTableProps } from './table/core/settings/table-settings'
