export { OrvekDataTable } from './board/data-table'
export type { OrvekDataTableProps } from './model/settings/table-settings'
export type { SortDirection, TableColumn } from './rules/columns/column'
