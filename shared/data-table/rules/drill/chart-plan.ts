// What a chart of the answer over time has to ask.

import { tableZone } from '@quendal/data-table/rules/columns/moments'
import { isFiniteNumber } from '@quendal/kit/unknown-value'
import { dimensionLabel, findDimension, splitGrain } from './dimensions'
import type { DrillAnswerRow, DrillChartOptions } from './drill-state'
import { groupValue, levelsOf } from './groups'
import type {
  DimensionRef,
  DrillDimension,
  DrillMeasure,
  DrillQuestion,
  DrillSort,
  GroupValue,
  TimeGrain,
} from './question'
import { momentsOfWindow } from './scope'
import { DATE_GRAINS } from './time-grains'

/**
 * One grouped query of the plan. The series and periods questions come from `chartPlan`, the cells
 * question from `cellsQuestion`, where a filter may hold a list that names the series wanted.
 */
interface ServerQuestion {
  readonly key: 'series' | 'periods' | 'cells'
  readonly by: readonly DimensionRef[]
  readonly where: Readonly<Record<DimensionRef, GroupValue | readonly GroupValue[]>>
  readonly show: readonly string[]
  readonly sort: DrillSort | null
  readonly limit: number | null
  readonly window: string | null
}

interface ChartPlan {
  readonly measure: string
  readonly seriesLimit: number
  readonly ceiling: number
  /** Keys of the measures that are stacked. */
  readonly stack?: readonly string[]
  readonly time: DimensionRef | null
  /** Its values become the series. */
  readonly split: DimensionRef | null
  /** Why there is no chart. */
  readonly refused: string | null
  /**
   * Empty when the chart is refused. The cells are not among them, because their filter needs the
   * rows that the series question returns.
   */
  readonly first: readonly ServerQuestion[]
  /** How many periods are to be expected. */
  readonly periodsHint: number | null
}

export interface ChartPlanOptions extends Pick<DrillChartOptions, 'measure' | 'stack' | 'time'> {
  readonly dimensions: readonly DrillDimension[]
  readonly measures: readonly DrillMeasure[]
  readonly windowDimension?: string
  readonly ceiling?: number
  readonly timeZone?: string
}

const MOST_ROWS = 1000
const MOST_SERIES = 10
const DAY_MS = 86_400_000

/** The shortest that each can be, so that no period is left out. */
const DAYS_OF_GRAIN: Readonly<Record<TimeGrain, number>> = {
  hour: 1 / 24,
  day: 1,
  week: 7,
  month: 28,
  quarter: 90,
  year: 365,
}

/**
 * Read from the top, so the days must ascend. A window of 30 days passes 2 and stops at 92, which
 * gives days. One longer than 366 days, or no window at all, matches no entry and falls to months.
 */
const GRAIN_UP_TO: readonly (readonly [days: number, grain: TimeGrain])[] = [
  [2, 'hour'],
  [92, 'day'],
  [366, 'week'],
]

function windowDays(question: DrillQuestion, zone = tableZone()): number | undefined {
  const range = momentsOfWindow(question, zone)
  return range && (range.to - range.from) / DAY_MS
}

/** The time over which an answer is charted, in periods that suit the window. */
export function defaultChartTime(
  question: DrillQuestion,
  { dimensions, windowDimension, timeZone }: Pick<ChartPlanOptions, 'dimensions' | 'windowDimension' | 'timeZone'>,
): DimensionRef | null {
  const times = dimensions.filter(({ kind }) => kind === 'time')
  const dimension = times.find(({ key }) => key === windowDimension) ?? times[0]
  if (!dimension) return null
  const days = windowDays(question, timeZone) ?? Number.POSITIVE_INFINITY
  const wanted = GRAIN_UP_TO.find(([most]) => days <= most)?.[1] ?? 'month'
  const { grains = DATE_GRAINS } = dimension
  // A dimension that does not offer the wanted grain is charted by the first grain it has.
  return `${dimension.key}:${grains.includes(wanted) ? wanted : (grains[0] ?? 'day')}`
}

/**
 * The order matters: a missing measure is told before anything asks whether it adds up, so those
 * checks work on measures that exist. Null means that the chart can be drawn.
 */
function refusalOf(
  { dimensions, measures }: ChartPlanOptions,
  time: DimensionRef | null,
  split: DimensionRef | null,
  { measure: key, stack }: { readonly measure: string; readonly stack: readonly string[] | undefined },
): string | null {
  const measureOf = (wanted: string) => measures.find((measure) => measure.key === wanted)
  if (time === null) return 'This answer has no time to chart it over.'
  const noMeasure = (missing: string) => `There is no Measure "${missing}" to chart.`
  const missing = stack?.find((stacked) => !measureOf(stacked))
  if (missing !== undefined) return noMeasure(missing)
  // The height of a stacked bar is the sum of its parts, so each stacked measure must be additive
  // and have no `moment`.
  const flat = stack?.map(measureOf).find((measure) => !measure?.additive || measure.moment)
  if (flat) return `${flat.label} does not add up, so it cannot be stacked.`
  const measure = measureOf(key)
  if (!measure) return noMeasure(key)
  // Without a split there is nothing to add up, so a measure that is not additive still passes as
  // a single series.
  if (split === null || measure.additive) return null
  const splitLabel = dimensionLabel(dimensions, split)
  return `${measure.label} does not add up across ${splitLabel}, so it cannot be stacked. Group by time alone to chart it, or show a Measure that adds up.`
}

const whereOf = ({ where }: DrillQuestion) => Object.fromEntries(where.map(({ dim, value }) => [dim, value]))

/** The key of the measure that is charted: of several that are stacked, the first. */
export const chartedMeasure = (
  { show }: Pick<DrillQuestion, 'show'>,
  { stack, measure }: Pick<DrillChartOptions, 'measure' | 'stack'>,
): string => (stack && stack.length > 1 ? stack[0] : undefined) ?? measure ?? show[0] ?? 'count'

/**
 * Settles the limits, time and split first, then writes the questions. `chartAnswers` and
 * `drawnDrillChart` each call it, so both must be given the same question and options, or the
 * answers are looked up under other keys than they were stored by.
 */
export function chartPlan(
  question: DrillQuestion,
  givenLimit: number | undefined,
  options: ChartPlanOptions,
): ChartPlan {
  const { dimensions } = options
  // Zero and NaN both end as 1: the `|| 1` catches NaN, which `Math.max` would pass on. 2.7
  // becomes 2.
  const ceiling = Math.max(1, Math.floor(options.ceiling ?? MOST_ROWS) || 1)
  const wantedSeries = isFiniteNumber(givenLimit) ? Math.floor(givenLimit) : MOST_SERIES
  // A limit of 0 becomes 1, and 5000 under a ceiling of 1000 becomes 1000.
  const seriesLimit = Math.min(ceiling, Math.max(1, wantedSeries))
  const stack = options.stack && options.stack.length > 1 ? options.stack : undefined
  const measure = chartedMeasure(question, options)

  const levels = levelsOf(question)
  const isGrained = (ref: DimensionRef) => splitGrain(ref).grain !== undefined
  // A level of the question that has a grain wins over the option, and the option over the default
  // that suits the window.
  const time = levels.find(isGrained) ?? options.time ?? defaultChartTime(question, options)
  // A time dimension without a grain is no split either, while a ref that matches no dimension
  // does count as one.
  const isSplit = (ref: DimensionRef) => !isGrained(ref) && findDimension(dimensions, ref)?.kind !== 'time'
  // Stacked measures are the series themselves, so no level may split them further.
  const split = (stack ? undefined : levels.find(isSplit)) ?? null
  const refused = refusalOf(options, time, split, { measure, stack })
  const days = windowDays(question, options.timeZone)
  const grain = (time && splitGrain(time).grain) || 'day'
  // One more, for a window that starts inside a period. For 30 days by month, 30 / 28 rounds up to
  // 2 and the result is 3: from 31 January to 2 March touches three months.
  const periodsHint = days === undefined ? null : Math.ceil(days / DAYS_OF_GRAIN[grain]) + 1
  const plan = { measure, seriesLimit, ceiling, ...(stack && { stack }), time, split, refused, periodsHint }
  if (refused !== null || time === null) return { ...plan, first: [] }

  const shared = { where: whereOf(question), show: stack ?? [measure], window: question.window ?? null }
  const bySize: DrillSort = { key: measure, direction: 'desc' }
  const periods: ServerQuestion = {
    ...shared,
    key: 'periods',
    by: [time],
    sort: null,
    limit: periodsHint === null ? null : Math.min(ceiling, periodsHint),
  }
  if (split === null) return { ...plan, first: [periods] }
  // The periods are asked for beside the series, because their totals show what the drawn series
  // leave over for "Other".
  return { ...plan, first: [{ ...shared, key: 'series', by: [split], sort: bySize, limit: seriesLimit }, periods] }
}

/** The second step: each period of the series that the first one found. */
export function cellsQuestion(
  { measure, seriesLimit, ceiling, time, split, refused, periodsHint }: ChartPlan,
  question: DrillQuestion,
  seriesRows: readonly DrillAnswerRow[],
): ServerQuestion | null {
  if (refused !== null || time === null || split === null) return null
  // Filtered before the cut, so that an "other" row does not take the place of a series.
  const series = seriesRows
    .filter(({ kind }) => kind === 'group')
    .slice(0, seriesLimit)
    .map((row) => groupValue(row.groups, split))
  if (series.length === 0) return null
  // The list of series replaces a filter that the question already had under the same ref. Each
  // row is one pair, so 3 periods of 2 series need 6 rows, within the ceiling.
  return {
    key: 'cells',
    by: [time, split],
    where: { ...whereOf(question), [split]: series },
    show: [measure],
    sort: null,
    limit: Math.min(ceiling, periodsHint === null ? ceiling : periodsHint * series.length),
    window: question.window ?? null,
  }
}
