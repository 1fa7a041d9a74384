import type { Measure, RecordFilter, TimeBucket } from '@quendal/data/types'
import { drillKeyOf } from './bucket'
import { COUNT } from './measures'

export interface Comparison {
  readonly against?: string
  readonly period?: string
  readonly from?: string
  readonly to?: string
  readonly baseline?: unknown
  readonly to_date?: boolean
  /** The date field by which the periods are cut. */
  readonly key?: string
}

export interface MetricDescription {
  readonly by?: string | readonly string[]
  readonly bucket?: TimeBucket | null
  readonly measures?: readonly Measure[]
  /** In place of `measures`. With neither, records are counted. */
  readonly measure?: { readonly op: string; readonly of?: string }
  readonly where?: RecordFilter | null
  readonly compare?: Comparison | null
  readonly limit?: number
  readonly organization?: string
}

export interface AggregateQuestion {
  readonly by?: readonly string[]
  readonly show: readonly ('count' | { readonly op: string; readonly of: string | undefined })[]
  readonly where?: RecordFilter
  readonly compare?: Omit<Comparison, 'key'>
  readonly window?: { readonly key: string }
  readonly limit?: number
  readonly organization?: string
}

function measuresOf({ measures, measure }: MetricDescription): readonly Measure[] {
  if (measures?.length) return measures
  return [measure ? { op: measure.op, key: measure.of } : COUNT]
}

function comparisonOf(compare: Comparison, bucket: MetricDescription['bucket']) {
  const { against, period, from, to, baseline, to_date } = compare
  return {
    compare: {
      against: against ?? 'previous_period',
      ...(period && { period }),
      ...(from && { from }),
      ...(to && { to }),
      ...(baseline !== undefined && baseline !== null && { baseline }),
      ...(to_date && { to_date }),
    },
    window: { key: compare.key ?? bucket?.key ?? 'created_at' },
  }
}

export function aggregateQuestionOf(metric: MetricDescription): AggregateQuestion {
  const { bucket, where, compare, limit, organization } = metric
  const by = [metric.by || [], bucket ? drillKeyOf(bucket) : []].flat()
  return {
    ...(by.length > 0 && { by }),
    show: measuresOf(metric).map(({ op, key }) => (op === 'count' ? 'count' : { op, of: key })),
    ...(where && Object.keys(where).length > 0 && { where }),
    ...(compare && comparisonOf(compare, bucket)),
    ...(limit !== undefined && { limit }),
    ...(organization && { organization }),
  }
}
