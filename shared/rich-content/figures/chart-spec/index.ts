// What a chart's source text says, and the sizes that every drawing of it needs. Nothing here draws.
export { chartAxisWidth, chartYDomain, groupedNumber, labelColumnWidth, lowerEnd } from './axis-sizes'
export {
  type AxisBound,
  CHART_COLORS,
  type ChartRow,
  type ChartSeries,
  type ChartSpec,
  type ChartType,
} from './chart-spec'
export { type ChartError, normalizeChart } from './normalize'
export { parseChartSource, readChartJson } from './read-source'
export { withSafeChartKeys } from './safe-keys'
