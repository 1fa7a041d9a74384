export { aggregateAnswerOf, type DrillReading, drillAnswerOf, drillRowsOf } from './answer'
export { drillKeyOf, storedKeyOf } from './bucket'
export { builtInMeasureProblem, isDerivedMeasure, metricNameOf, metricNameOf as measureName } from './measures'
export { type AggregateQuestion, aggregateQuestionOf, type Comparison, type MetricDescription } from './question'
export {
  type DrillAsk,
  type Metric,
  type MetricAnswer,
  type MetricNumbers,
  type MetricRefusal,
  type MetricTotals,
  readMetric,
  type TimeOptions,
} from './read-metric'
export { type StoredAggregateRow, spreadWithheldMeasures } from './withheld'
