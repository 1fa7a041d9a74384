import type { TableQueryState } from '@quendal/data-table/rules/address/query-state'
import type { RowEntry } from '@quendal/data-table/rules/grouping/row-entries'
import type { RowGroup } from '@quendal/data-table/rules/grouping/row-group'
import type { HierarchyIndex } from '@quendal/data-table/rules/grouping/tree-rows'
import type { CoverageNote } from '@quendal/data-table/rules/search/coverage-note'
import type { ReadProgress } from '@quendal/design-system/copy-buttons'
import type { RowDensity } from '@quendal/design-system/table'
import type { RefObject } from 'react'
import type { StateChangeOptions } from './address/use-table-url-state'
import type { ColumnLayout } from './columns/use-column-layout'
import type { OpenRows } from './rows/use-open-rows'
import type { OrvekDataTableProps } from './settings/table-settings'

export interface TableQuery {
  /** What the fields show, also while a person types. */
  readonly state: TableQueryState
  /** Leads to page 1, unless a page is named or nothing changes which rows there are. */
  change(part: Partial<TableQueryState>, options?: StateChangeOptions): void
  /** Back to where the table began, without its search and filters. Columns and sort stay. */
  clearFilters(): void
  readonly isFiltered: boolean
  /** Who searches, filters and sorts. */
  readonly answeredBy: 'client' | 'source'
}

export interface TableGrouping {
  /** The outermost first; none while the rows aren't grouped. */
  readonly columnIds: readonly string[]
  readonly collapsed: ReadonlySet<string>
  setCollapsed(keys: ReadonlySet<string>): void
  toggle(key: string): void
  /** False: the first of the columns stands only in the heads of its groups. */
  readonly showsColumn: boolean
  setShowsColumn(shows: boolean): void
}

export interface TableRows<Row> {
  idOf(row: Row): string
  /** All rows that the page holds. */
  readonly loaded: readonly Row[]
  /** Those that match, in their order. */
  readonly matching: readonly Row[]
  /** What stands below one another: rows, and the heads of groups. */
  readonly entries: readonly RowEntry<Row>[]
  /** The rows among the entries. */
  readonly page: readonly Row[]
  /** How many lie on the pages before. */
  readonly countBefore: number
  readonly groups: readonly RowGroup<Row>[]
  /** Where rows lie in one another, and nothing is grouped. */
  readonly tree: HierarchyIndex<Row> | undefined
  /** How many match, also beyond what the page holds; absent while nobody knows. */
  readonly total: number | undefined
  /** Whether groups hold all rows that match, or those of one page. */
  readonly scope: 'all' | 'page'
  /** How much of the source the search, the filters and the sort have seen. */
  readonly coverage: CoverageNote
  /** There is nothing to show yet. */
  readonly isPending: boolean
  /** The entries answer the question before, until those of the new one are ready. */
  readonly isSettling: boolean
  readonly pageCount: number
  /** Reads all rows that match, where some of them haven't come. */
  readAll?(progress: ReadProgress): Promise<readonly Row[]>
  /** More rows can be shown below these. */
  readonly hasMore: boolean
  readonly isLoadingMore: boolean
  /** A promise ends when they are there. */
  loadMore(): unknown
  /**
   * Keeps the row drawn, and in its place, while somebody changes it: also if it is sorted away, or leaves the filter.
   * The answered function lets go of it.
   */
  hold(rowId: string): () => void
}

/** What each part of a table is made from. */
export interface TableBase<Row> {
  /** With the defaults filled in. */
  readonly settings: OrvekDataTableProps<Row>
  readonly density: RowDensity
  /** The table's id in the address; absent while it keeps nothing there. */
  readonly addressId: string | undefined
  readonly query: TableQuery
  readonly columns: ColumnLayout<Row>
  readonly grouping: TableGrouping
  readonly rows: TableRows<Row>
  readonly open: OpenRows
  /** The box in which the rows scroll. */
  readonly scrollBox: RefObject<HTMLDivElement | null>
}
