import type { ColumnFilter } from '@quendal/data-table/rules/filters/column-filter'

/** The rows that a card is reckoned from. */
export interface SummaryContext<Row> {
  readonly rows: readonly Row[]
  readonly isFiltered: boolean
  /** How far the rows reach. */
  readonly coverage: 'page' | 'all' | 'capped' | 'loaded'
}

export type SummaryValue = string | number | null | undefined

interface SourceAnswer {
  readonly isLoading?: boolean
  readonly error?: unknown
}

export interface SummaryMetric<Row> {
  readonly id: string
  readonly label: string
  value?(context: SummaryContext<Row>): SummaryValue
  /** A press on the card switches it. */
  readonly filter?: { readonly columnId: string; readonly value: ColumnFilter }
  /** The card's own answer of the source. */
  readonly source?: SourceAnswer & { readonly value?: SummaryValue }
  readonly href?: string
  readonly description?: string
}

export interface SummarySettings<Row> {
  /** The metrics of the columns (`kpi`) when absent. */
  readonly metrics?: readonly SummaryMetric<Row>[]
  /** Answers for the whole box. */
  readonly source?: SourceAnswer & {
    readonly isFiltered?: boolean
    /** By the id of a card. */
    readonly metrics?: Readonly<Record<string, SummaryValue>>
    onRetry?(): unknown
  }
  readonly variant?: 'compact' | 'large'
  /** "shown" prints each card's description. */
  readonly hints?: 'shown'
  /** Where the key is present, the box is drawn there alone. */
  readonly portalInto?: Element | null
}
