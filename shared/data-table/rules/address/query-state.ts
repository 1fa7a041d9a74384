import type { SortDirection } from '@quendal/data-table/rules/columns/column'
import type { ColumnFilters } from '@quendal/data-table/rules/filters/column-filter'
import type { FilterLayer } from '@quendal/data-table/rules/filters/filter-layer'

export interface TableSort {
  /** Of a column. */
  readonly id: string
  readonly direction: SortDirection
}

export const SEARCH_MATCH_MODES = ['contains', 'whole_words'] as const
export type SearchMatchMode = (typeof SEARCH_MATCH_MODES)[number]

/** What a person asks of a table's rows. The page address carries it. */
export interface TableQueryState {
  /** From 1. */
  readonly page: number
  /** 0 is all rows on one page. */
  readonly pageSize: number
  readonly search: string
  readonly searchMatchMode: SearchMatchMode
  /** The id of a search field. Absent or "all": every field. */
  readonly searchScope?: string
  /** Looked for in a fixed set of columns. */
  readonly anyOf: string
  readonly layeredFilters: readonly FilterLayer[]
  readonly columnFilters: ColumnFilters
  readonly sort: TableSort | null
}
