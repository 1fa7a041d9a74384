import { type ChartSpec, chartColor } from '@quendal/rich-content/figures/chart-spec/chart-spec'
import { measureValue, remainder } from './answer-tree'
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
  /** Absent for a group, which takes the next of the chart's own colours. */
  readonly color?: string
  valueAt(period: DrillAnswerRow): number | null
}

/** A grey, because the rest is no group of its own. */
const REST_COLOR = '#64748B'

/** The answer over time as a chart, or the sentence that says why there is none. */
export function drawnDrillChart(asked: DrillChartQuestion): ChartSpec | string | undefined {
  const { dimensions, measures, question, seriesLimit, answers, emptyLabel } = asked
  const { time, split, measure, stack, refused } = chartPlan(question, seriesLimit, asked)
  if (refused !== null) return refused
  if (time === null || !answers) return undefined
  const groupsBy = (...refs: DimensionRef[]) =>
    (answers[groupingSetKey(refs)] ?? []).filter(({ kind }) => kind === 'group')
  const labelOf = (key: string) => measures.find((one) => one.key === key)?.label ?? key

  const periods = groupsBy(time).toSorted((one, other) =>
    String(groupValue(one.groups, time)).localeCompare(String(groupValue(other.groups, time))),
  )
  const cells = split === null ? [] : groupsBy(time, split)
  const groupSeries = (by: DimensionRef): readonly DrawnSeries[] => {
    const shown = groupsBy(by).map(
      ({ groups }): DrawnSeries => ({
        label: valueLabel(dimensions, by, groupValue(groups, by), emptyLabel),
        valueAt: (period) =>
          cells.find((cell) => matchesGroups(cell, { ...period.groups, ...groups }))?.measures[measure] ?? null,
      }),
    )
    // Only the largest groups have series of their own. Without the rest, the bars would not be as high as their periods.
    const restAt = (period: DrillAnswerRow) => {
      const ofPeriod = cells.filter((cell) => matchesGroups(cell, period.groups))
      return remainder(period, ofPeriod, measures)
    }
    const rest: DrawnSeries = {
      label: 'Other',
      color: REST_COLOR,
      valueAt: (period) => measureValue(restAt(period), measure),
    }
    return periods.some(restAt) ? [...shown, rest] : shown
  }
  const series: readonly DrawnSeries[] =
    split === null
      ? (stack ?? [measure]).map((key) => ({ label: labelOf(key), valueAt: ({ measures: at }) => at[key] ?? null }))
      : groupSeries(split)
  return {
    type: 'bar',
    title: labelOf(measure),
    xKey: 'period',
    series: series.map(({ label, color }, at) => ({ key: `series${at}`, label, color: color ?? chartColor(at) })),
    data: periods.map((period) => ({
      period: valueLabel(dimensions, time, groupValue(period.groups, time), emptyLabel),
      ...Object.fromEntries(series.map(({ valueAt }, at) => [`series${at}`, valueAt(period)])),
    })),
    stacked: series.length > 1,
  }
}
