export type { SortDirection, TableColumn } from './rules/columns/column'
