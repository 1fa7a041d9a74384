import { type ChartSpec, chartColor } from '@quendal/rich-content/figures/chart-spec/chart-spec'
import { type ChartPlanOptions, chartPlan } from './chart-plan'
import { valueLabel } from './dimensions'
import type { DrillAnswerRow, DrillAnswers, DrillChartOptions } from './drill-state'
import { groupingSetKey, groupValue, matchesGroups } from './groups'
import type { DimensionRef, DrillQuestion } from './question'

export interface DrillChartQuestion extends ChartPlanOptions, Pick<DrillChartOptions, 'seriesLimit'> {
  readonly question: DrillQuestion
  /** Absent until they are there. */
  readonly answers?: DrillAnswers
  readonly emptyLabel?: string
}

interface DrawnSeries {
  readonly label: string
  valueAt(period: DrillAnswerRow): number | null
}

/** The answer over time as a chart, or the sentence that says why there is none. */
export function drawnDrillChart(asked: DrillChartQuestion): ChartSpec | string | undefined {
  const { dimensions, measures, question, seriesLimit, answers, emptyLabel } = asked
  const { time, split, measure, stack, refused } = chartPlan(question, seriesLimit, asked)
  if (refused !== null) return refused
  if (time === null || !answers) return undefined
  const groupsBy = (...refs: DimensionRef[]) =>
    (answers[groupingSetKey(refs)] ?? []).filter(({ kind }) => kind === 'group')
  const labelOf = (key: string) => measures.find((one) => one.key === key)?.label ?? key

  const cells = split === null ? [] : groupsBy(time, split)
  const series: readonly DrawnSeries[] =
    split === null
      ? (stack ?? [measure]).map((key) => ({ label: labelOf(key), valueAt: ({ measures: at }) => at[key] ?? null }))
      : groupsBy(split).map(({ groups }) => ({
          label: valueLabel(dimensions, split, groupValue(groups, split), emptyLabel),
          valueAt: (period) =>
            cells.find((cell) => matchesGroups(cell, { ...period.groups, ...groups }))?.measures[measure] ?? null,
        }))
  const periods = groupsBy(time).toSorted((one, other) =>
    String(groupValue(one.groups, time)).localeCompare(String(groupValue(other.groups, time))),
  )
  return {
    type: 'bar',
    title: labelOf(measure),
    xKey: 'period',
    series: series.map(({ label }, at) => ({ key: `series${at}`, label, color: chartColor(at) })),
    data: periods.map((period) => ({
      period: valueLabel(dimensions, time, groupValue(period.groups, time), emptyLabel),
      ...Object.fromEntries(series.map(({ valueAt }, at) => [`series${at}`, valueAt(period)])),
    })),
    stacked: series.length > 1,
  }
}
