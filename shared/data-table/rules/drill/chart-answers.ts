import { answerQuestion } from './answer-groups'
import { chartPlan } from './chart-plan'
import type { DrillAnswers, DrillChartOptions } from './drill-state'
import { groupingSetKey } from './groups'
import type { DrillQuestion } from './question'
import type { DrillModel, RowValues } from './row-values'

/** What a chart of the answer over time draws: its periods, its series, and each series in each period. */
export function chartAnswers(
  values: RowValues,
  question: DrillQuestion,
  model: DrillModel<never>,
  { seriesLimit, ...options }: DrillChartOptions,
): DrillAnswers {
  const { dimensions, measures, windowDimension, timeZone } = model
  const plan = chartPlan(question, seriesLimit, { ...options, dimensions, measures, windowDimension, timeZone })
  const { time, split, measure, stack, refused, ceiling } = plan
  if (refused !== null || time === null) return {}
  const shared: DrillQuestion = { ...question, show: stack ?? [measure], across: null, compare: null }
  const periods = answerQuestion(values, { ...shared, by: [time], sort: null, limit: ceiling }, model)
  if (split === null) return periods
  const bySize = { key: measure, direction: 'desc' } as const
  const series = answerQuestion(values, { ...shared, by: [split], sort: bySize, limit: plan.seriesLimit }, model)
  // The periods of each series that is shown, and of no other.
  const cells = answerQuestion(
    values,
    { ...shared, by: [split], across: time, sort: bySize, limit: plan.seriesLimit },
    model,
  )
  const cellRows = cells[groupingSetKey([split, time])] ?? []
  return { ...periods, ...series, [groupingSetKey([time, split])]: cellRows }
}
