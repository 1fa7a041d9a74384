import { success } from '@quendal/data/results'
import type { AggregateRow, Measure, RecordsResult, TimeBucket } from '@quendal/data/types'
import { isFiniteNumber, isRecord } from '@quendal/kit/unknown-value'
import { type Comparison, isDerivedMeasure, metricNameOf } from '../../aggregates'
import { quoted, wrongRequest } from '../refusals'
import type { WhereClause } from '../where'

export interface TotalsMeasure extends Measure {
  /** Ranks the groups by this measure. */
  readonly order?: 'asc' | 'desc'
}

export interface TotalsQuestion {
  readonly measures: readonly TotalsMeasure[]
  readonly groupBy?: readonly string[]
  readonly bucket?: TimeBucket
  readonly where?: readonly WhereClause[]
  readonly compare?: Comparison
  /** The most groups to answer. */
  readonly limit?: number
  /** Answers as the table stood at this moment. */
  readonly asOf?: string
  readonly order?: { readonly measure: string; readonly direction?: 'asc' | 'desc' }
  /** Also answers the totals over all groups. */
  readonly totals?: boolean
}

export interface TotalsAnswer {
  readonly groups: readonly AggregateRow[]
  /** There are more groups, or there may be. */
  readonly truncated: boolean
  /** How many groups there are, where that is known. */
  readonly groupsTotal?: number
  readonly totals?: Pick<AggregateRow, 'measures' | 'row_count'>
}

const USUAL_LIMIT = 200

export const isGrouped = ({ groupBy, bucket }: TotalsQuestion): boolean => Boolean(groupBy?.length || bucket)

/** Whether it is a measure, and so are the measures that it is made of. */
const isMeasure = (measure: unknown): boolean =>
  isRecord(measure) &&
  typeof measure.op === 'string' &&
  [measure.of, measure.per].every((part) => part === undefined || isMeasure(part))

export function checkMeasures(question: TotalsQuestion | null | undefined): RecordsResult<undefined> {
  const measures: unknown = question?.measures
  if (Array.isArray(measures) && measures.length > 0 && measures.every(isMeasure)) return success(undefined)
  return wrongRequest('A totals question names at least one measure, such as { op: "count" }.')
}

export function limitOf({ limit }: TotalsQuestion): RecordsResult<number> {
  if (limit === undefined) return success(USUAL_LIMIT)
  if (isFiniteNumber(limit) && limit >= 1) return success(Math.floor(limit))
  return wrongRequest("A totals question's limit is a whole number of groups, 1 or more.")
}

/** The measures as they are sent: the one that ranks the groups says so. */
export function rankByMeasure(
  measures: readonly TotalsMeasure[],
  order: TotalsQuestion['order'],
): RecordsResult<readonly TotalsMeasure[]> {
  if (!order) return success(measures)
  const ranking = measures.find((measure) => metricNameOf(measure) === order.measure)
  if (!ranking) {
    return wrongRequest(
      `This question has no measure called ${quoted(order.measure)} to rank by.`,
      `Name one of: ${measures.map(metricNameOf).join(', ')}.`,
    )
  }
  if (isDerivedMeasure(ranking)) {
    return wrongRequest(
      `Groups are ranked by a measure of the store's twelve; ${quoted(order.measure)} is worked out from others.`,
    )
  }
  return success(
    measures.map((measure) => {
      if (isDerivedMeasure(measure)) return measure
      const { order: _former, ...plain } = measure
      return measure === ranking ? { ...plain, order: order.direction ?? 'desc' } : plain
    }),
  )
}
