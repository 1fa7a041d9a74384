// Draws a metric of an organization's records. It brings the chart library: load it on demand.
export type { MetricBlock } from './block'
export { ChartBlock, type ChartBlockProps } from './chart-block'
export type { RecordsToOpen } from './host'
