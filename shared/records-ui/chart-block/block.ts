/*
 * Describes a stored block and reads its lists into forms that the other code can rely on. The
 * types promise little, since a stored value can have another shape than expected. `rowsOf`,
 * `measuresOf` and `groupKeysOf` therefore check each entry, drop what they can't use and return a
 * list even for a missing or malformed member.
 */
import { listOf, numberOr, recordOf, textOr } from '@quendal/data/stored-values'
import type { Measure, RecordFilter, TimeBucket } from '@quendal/data/types'
import { isRecord, textFieldOf } from '@quendal/kit/unknown-value'

export interface DateWindow {
  readonly from: string
  /** When it is a midnight, the window ends there; else its day belongs to the window. */
  readonly to: string
}

interface BlockComparison {
  /** The date field by which records belong to one of the windows. */
  readonly key?: string
  readonly window?: DateWindow
  readonly prior_window?: DateWindow
  readonly period?: string
  readonly bucket_count?: number
  readonly week_start?: string
}

interface BlockTarget {
  readonly value?: number | null
  readonly pace?: number | null
  readonly per?: string
  readonly label?: string
  /** From 0 to 1. */
  readonly progress?: number | null
}

interface BlockTotals {
  readonly current?: number | null
  readonly prior?: number | null
  readonly change_pct?: number | null
}

/** A question about an organization's records with its answer. It comes from the store, so any member may be missing. */
export interface MetricBlock {
  readonly kind?: string
  readonly title?: string | null
  readonly table_id?: string | null
  readonly measures?: readonly Measure[] | null
  readonly group_by?: readonly string[] | null
  readonly bucket?: TimeBucket | null
  readonly filter?: RecordFilter | null
  readonly compare?: BlockComparison | null
  readonly target?: BlockTarget | null
  readonly rows?: readonly unknown[] | null
  readonly totals?: BlockTotals | null
  readonly days?: number | null
  readonly says?: string | null
  readonly compare_refused?: string | null
  readonly refused?: string | null
  readonly sqlstate?: string | null
  readonly ms?: number | null
}

/**
 * The groups and measures are present in each row, if only as records without entries, so a lookup
 * by key needs no check first. The values in them are still unknown and must be read with care.
 */
export interface BlockRow {
  readonly groups: Readonly<Record<string, unknown>>
  readonly priorGroups: Readonly<Record<string, unknown>>
  readonly measures: Readonly<Record<string, unknown>>
  readonly priorMeasures: Readonly<Record<string, unknown>>
  readonly delta: Readonly<Record<string, unknown>>
  readonly position?: number
  readonly count: number
}

/**
 * With `rows: 'none'` the result is an empty list. In a usable row a missing `row_count` becomes
 * 0, while a missing `position` stays undefined, so that it can't be taken for a place of 0.
 */
export const rowsOf = ({ rows }: MetricBlock): BlockRow[] =>
  listOf(rows)
    .filter(isRecord)
    .map((row) => ({
      groups: recordOf(row.groups),
      priorGroups: recordOf(row.prior_groups),
      measures: recordOf(row.measures),
      priorMeasures: recordOf(row.prior_measures),
      delta: recordOf(row.delta),
      position: numberOr(row.position, undefined),
      count: numberOr(row.row_count, 0),
    }))

/**
 * The result has at least one entry, so callers can take the first as the main measure. `[null]`
 * has no entry with an `op` and becomes a plain count.
 */
export function measuresOf({ measures }: MetricBlock): readonly Measure[] {
  const known = listOf(measures).filter((measure): measure is Measure => textFieldOf(measure, 'op') !== '')
  return known.length > 0 ? known : [{ op: 'count' }]
}

/**
 * A "stuck" block has no groups here, whatever `group_by` says. Keys that are no text turn into ''
 * and are filtered out.
 */
export const groupKeysOf = ({ kind, group_by }: MetricBlock): readonly string[] =>
  kind === 'stuck'
    ? []
    : listOf(group_by)
        .map((key) => textOr(key, ''))
        .filter(Boolean)
