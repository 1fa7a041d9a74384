import type { StateChangeOptions } from '@quendal/data-table/model/address/use-table-url-state'
import type { TableQueryState, TableSort } from '@quendal/data-table/rules/address/query-state'
import type { ColumnFilters } from '@quendal/data-table/rules/filters/column-filter'
import type { FacetSummary } from '@quendal/data-table/rules/filters/facets'

interface OutsideState {
  readonly state: TableQueryState
  onStateChange(state: TableQueryState, options?: StateChangeOptions): void
  /** Where "Clear all filters" leads. */
  readonly defaultState?: Partial<TableQueryState>
}

/** The table searches, filters, sorts and pages the rows that it was given. */
interface LocalQueryMode {
  readonly mode: 'local'
}

/** The same, while somebody else holds what was asked. */
interface ControlledLocalQueryMode extends OutsideState {
  readonly mode: 'controlled-local'
}

/** The host answers each state with the rows of one page. */
interface ControlledQueryMode extends OutsideState {
  readonly mode: 'controlled'
  readonly totalItems: number
  readonly sourceProcessing?: { readonly sourceTotal?: number }
}

/** The host appends page after page, and the table searches and sorts what has come so far. */
interface AppendedQueryMode<Row> extends Partial<OutsideState> {
  readonly mode: 'controlled-append'
  readonly sourceProcessing?: { readonly sourceTotal?: number }
  readonly pagination: {
    /** Every row that has come so far. */
    readonly rows: readonly Row[]
    readonly totalItems?: number
    readonly hasNextPage: boolean
    readonly isFetchingNextPage?: boolean
    /** Of the last page that was asked for. */
    readonly error?: unknown
    loadNextPage?(): unknown
  }
}

type QueryMode<Row> = LocalQueryMode | ControlledLocalQueryMode | ControlledQueryMode | AppendedQueryMode<Row>

interface ReadState {
  readonly status: 'ready' | 'loading' | 'error' | (string & {})
  readonly error?: unknown
  /** Names what was read. */
  readonly what?: string
  onRetry?(): unknown
}

/** Which share of the source the rows are. */
interface TableCoverage {
  readonly total?: number | null
  readonly matched?: number | null
  /** The most rows that a filter looks at. */
  readonly cap?: number | null
  readonly loaded?: number | null
}

/** How the source counts the values of a column. */
interface FacetSettings {
  readonly enabled?: boolean
  readonly totalRows?: number | null
  /** Of values. */
  readonly limit?: number
  source?(request: {
    readonly columnId: string
    readonly search: string
    readonly limit: number
  }): Promise<FacetSummary | null | undefined>
}

export interface QuerySettings<Row> {
  /** "local" when absent. */
  readonly query?: QueryMode<Row>
  readonly pageSize?: number
  /** "progressive" when absent: the page grows as one scrolls. */
  readonly pagination?: 'progressive' | 'numbered'
  readonly defaultSort?: TableSort | null
  readonly initialSearch?: string
  readonly initialColumnFilters?: ColumnFilters
  readonly isLoading?: boolean
  readonly read?: ReadState
  readonly coverage?: TableCoverage
  readonly facets?: FacetSettings
  readonly multiSort?: {
    /** The sorts after the first. */
    readonly then: readonly TableSort[]
    shiftSort(id: string): void
  }
}
