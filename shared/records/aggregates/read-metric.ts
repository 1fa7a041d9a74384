import { numberOr } from '@quendal/data/stored-values'
import type { AggregateRow, Measure, RecordFilter, RecordsResult, TimeBucket } from '@quendal/data/types'
import { fieldOf, textFieldOf } from '@quendal/kit/unknown-value'
import { stampWindowZones } from '../date-windows/filters'
import { drillAnswerOf, drillRowsOf } from './answer'
import { baseNameOf, builtInMeasureProblem, COUNT, metricNameOf } from './measures'
import { type AggregateQuestion, aggregateQuestionOf, type Comparison } from './question'

/** A metric of a built-in table. Whatever else it carries, such as its title, comes back with the answer. */
export interface Metric {
  readonly source: { readonly token: string }
  readonly group_by?: readonly string[]
  readonly measures?: readonly Measure[]
  readonly bucket?: TimeBucket | null
  readonly filter?: RecordFilter | null
  readonly limit?: number
  readonly compare?: Comparison | null
  readonly answer_as?: unknown
}

/** The calendar by which days and weeks are cut. */
export interface TimeOptions {
  readonly timeZone?: string
  /** 0 is Sunday. */
  readonly weekStart?: number
}

export type DrillAsk = (
  source: { readonly kind: 'entity'; readonly token: string },
  question: AggregateQuestion & { readonly time_zone?: string; readonly week_start?: number },
) => Promise<RecordsResult<unknown>>

export interface MetricTotals {
  readonly current: number | null
  readonly prior: number | null
  readonly change_pct: number | null
}

export interface MetricNumbers {
  readonly rows: readonly AggregateRow[]
  readonly totals?: MetricTotals
  /** The periods that the store compared, when a comparison was asked. */
  readonly compare?: unknown
  readonly ms: number
}

export interface MetricRefusal {
  readonly refused: string
  readonly sqlstate?: string
}

export type MetricAnswer<Asked extends Metric> = Omit<Asked, 'answer_as' | 'compare'> & (MetricNumbers | MetricRefusal)

const INVALID_PARAMETER = '22023'

function refusalOf(failure: unknown): MetricRefusal {
  const code = textFieldOf(failure, 'code')
  return {
    refused: textFieldOf(failure, 'message') || 'This metric could not be read.',
    ...(code && { sqlstate: code }),
  }
}

function totalsOf(total: AggregateRow | undefined, measure: Measure): MetricTotals | undefined {
  // A question cannot carry a measure's `as`, so the store may answer under the plain name.
  const under = (byName: unknown) => fieldOf(byName, metricNameOf(measure)) ?? fieldOf(byName, baseNameOf(measure))
  const totals = {
    current: numberOr(under(total?.measures), null),
    prior: numberOr(under(total?.prior_measures), null),
    change_pct: numberOr(fieldOf(under(total?.delta), 'change_pct'), null),
  }
  return Object.values(totals).some((value) => value !== null) ? totals : undefined
}

function comparisonIn(answer: unknown): unknown {
  const rows = drillRowsOf(answer)
  return (rows.find(({ kind }) => kind === 'total') ?? rows.find(({ compare }) => compare))?.compare ?? null
}

async function numbersOf(ask: DrillAsk, metric: Metric, time: TimeOptions): Promise<MetricNumbers | MetricRefusal> {
  const startedAt = performance.now()
  const { source, group_by: by, measures, bucket, filter, limit, compare } = metric
  const problem = builtInMeasureProblem(measures)
  if (problem) return { refused: problem, sqlstate: INVALID_PARAMETER }

  const question = {
    ...aggregateQuestionOf({ by, measures, bucket, limit, compare, where: stampWindowZones(filter, time.timeZone) }),
    ...(time.timeZone && { time_zone: time.timeZone }),
    ...(time.weekStart !== undefined && { week_start: time.weekStart }),
  }
  const answer = await ask({ kind: 'entity', token: source.token }, question)
  if (!answer.ok) return refusalOf(answer.error)

  const { rows, total } = drillAnswerOf(answer.data, { grouped: question.by !== undefined, bucket })
  const totals = totalsOf(total, measures?.[0] ?? COUNT)
  return {
    rows,
    ...(totals && { totals }),
    ...(compare && { compare: comparisonIn(answer.data) }),
    ms: Math.round(performance.now() - startedAt),
  }
}

/** The metric with its numbers, or with the sentence that says why there are none. It never fails. */
export async function readMetric<Asked extends Metric>(
  ask: DrillAsk,
  metric: Asked,
  time: TimeOptions = {},
): Promise<MetricAnswer<Asked>> {
  const { answer_as: _answerAs, compare: _compare, ...described } = metric
  return { ...described, ...(await numbersOf(ask, metric, time).catch(refusalOf)) }
}
