// What a chart's source text says, and the sizes that every drawing of it needs. Nothing here draws. A chart in an answer is
// read here, drawn by `diagrams/chart-canvas` with the parts of `diagrams/charts`, and framed, with its buttons, by
// `artifacts/chart`. One of a table begins in `table-chart`, beside this folder, and is framed by `artifacts/table-chart`.
// What organizations count of their records has a block of its own, `records-ui/chart-block`.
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
