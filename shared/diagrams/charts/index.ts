// Small business charts. They bring the chart library, so whoever shows one loads this on demand; what only words or
// shapes a chart's data is in modules of its own (`numbers`, `points`, `colors`).
export { CategoryTick, type CategoryTickProps } from './category-tick'
export { ChartContainer, type ChartContainerProps } from './chart-container'
export { CHART_INK_COLOR, CHART_MUTED_COLOR, CHART_THEME_COLORS, chartColorVars, knownColor } from './colors'
export { type ChartKind, Drawing, type DrawingProps, type SeriesOptions } from './drawing'
export type { ChartGoal } from './drawn-chart'
export { ChartLegendContent, type ChartLegendContentProps } from './legend'
export {
  type ChartFormat,
  ChartFormatContext,
  formatAxisTick,
  formatChartNumber,
  useCompactNumberFormat,
  useFullNumberFormat,
} from './numbers'
export {
  allValuesWhole,
  type ChartPoint,
  chartBoundsDomain,
  pointsFromRows,
  type SeriesConfig,
  seriesTotals,
} from './points'
export { ChartTooltipContent, DonutTooltip, SeriesTooltip } from './tooltips'
export { useChartSize, useChartWidth } from './use-chart-size'
