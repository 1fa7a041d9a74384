import type { StateChangeOptions } from '@quendal/data-table/model/address/use-table-url-state'
import type { TableQueryState, TableSort } from '@quendal/data-table/rules/address/query-state'
import type { ColumnFilters } from '@quendal/data-table/rules/filters/column-filter'
import type { FacetSummary } from '@quendal/data-table/rules/filters/facets'
import type { ReadProgress } from '@quendal/design-system/copy-buttons'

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

/** The host appends page after page. */
interface AppendedQueryMode<Row> extends Partial<OutsideState> {
  readonly mode: 'controlled-append'
  /** "source": the rows come searched, filtered and sorted. Else the table does that with what has come so far. */
  readonly answeredBy?: 'client' | 'source'
  /** The rows that answer the state are still on their way. Until they have come, the table shows what it showed. */
  readonly isAnswering?: boolean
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
    /** Reads every row that the source has for this, for a file. Absent where all of them come by and by. */
    readAll?(progress: ReadProgress): Promise<readonly Row[]>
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
  /** What the source's answer leaves out, as a sentence. */
  readonly omission?: string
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
