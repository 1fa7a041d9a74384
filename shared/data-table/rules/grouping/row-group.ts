import type { ColumnSummary } from '@quendal/data-table/rules/sums/summarize-column'

/** Rows with the same value. */
export interface RowGroup<Row> {
  /** Of the value; those of the groups above stand before it. */
  readonly key: string
  /** Null for the group of empty values. */
  readonly value: unknown
  readonly label: string
  readonly rows: readonly Row[]
  /** By the name of the summary. */
  readonly aggregates: Readonly<Record<string, ColumnSummary>>
  readonly index: number
  /** The outermost first; absent on the first level. */
  readonly ancestors?: readonly RowGroup<Row>[]
}
