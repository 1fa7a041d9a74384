import { listOf, numberOr, recordOf } from '@quendal/data/stored-values'
import type { AggregateRow, TimeBucket } from '@quendal/data/types'
import { ownValue } from '@quendal/kit/own-value'
import { fieldOf, isRecord } from '@quendal/kit/unknown-value'
import { drillKeyOf, storedKeyOf } from './bucket'

/**
 * A row of a drill's answer: `kind` ("total", "other" for the groups folded together past the limit, else a
 * group), `groups` with their `labels`, `measures`, `row_count`, and what a comparison adds.
 */
type DrillRow = Readonly<Record<string, unknown>>

function groupValueOf(value: unknown): string | number | boolean | null {
  if (value === null || value === undefined) return null
  if (typeof value === 'number' || typeof value === 'boolean') return value
  return typeof value === 'object' ? JSON.stringify(value) : String(value)
}

/** Numbers that the store sends as text become numbers. Other values, such as the latest date, stay as they are. */
const measuresOf = (stored: unknown) =>
  Object.fromEntries(Object.entries(recordOf(stored)).map(([name, value]) => [name, numberOr(value, value ?? null)]))

function groupsOf(stored: unknown, row: DrillRow, labels: unknown, bucket: TimeBucket | null | undefined) {
  const groups = Object.entries(recordOf(stored)).map(([key, value]) => [
    bucket && key === drillKeyOf(bucket) ? storedKeyOf(bucket) : key,
    row.kind === 'other' ? 'Other' : groupValueOf(ownValue(recordOf(labels), key) ?? value),
  ])
  return Object.fromEntries(groups)
}

export function aggregateAnswerOf(row: DrillRow, bucket?: TimeBucket | null): AggregateRow {
  return {
    groups: groupsOf(row.groups, row, row.labels, bucket),
    measures: measuresOf(row.measures),
    row_count: numberOr(row.row_count, 0),
    ...(isRecord(row.prior_measures) && {
      prior_groups: groupsOf(row.prior_groups, row, row.labels, bucket),
      prior_measures: measuresOf(row.prior_measures),
      prior_row_count: row.prior_row_count,
    }),
    ...(row.delta !== undefined && row.delta !== null && { delta: row.delta }),
  }
}

/** A drill's answer is either `{rows}` or the bare list of rows. */
export const drillRowsOf = (answer: unknown): DrillRow[] => listOf(fieldOf(answer, 'rows') ?? answer).filter(isRecord)

export interface DrillReading {
  /** The question had group keys or a bucket. */
  readonly grouped: boolean
  readonly bucket?: TimeBucket | null
  /** Keep the row of the groups folded together. On by default. */
  readonly keepOther?: boolean
}

/** A drill's answer as its group rows and its total. Without groups the total is the one row as well. */
export function drillAnswerOf(
  answer: unknown,
  { grouped, bucket, keepOther = true }: DrillReading,
): { readonly rows: readonly AggregateRow[]; readonly total: AggregateRow | undefined } {
  const stored = drillRowsOf(answer)
  const storedTotal = stored.find(({ kind }) => kind === 'total') ?? (grouped ? undefined : stored[0])
  const total = storedTotal && aggregateAnswerOf(storedTotal, bucket)
  if (!grouped) return { rows: total ? [total] : [], total }
  const groups = stored.filter(({ kind }) => kind !== 'total' && (keepOther || kind !== 'other'))
  return { rows: groups.map((row) => aggregateAnswerOf(row, bucket)), total }
}
