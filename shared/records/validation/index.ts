export { predictedRefusals } from './predict'
export type { PredictedRefusal } from './refusal'
export { ruleRefusal } from './rules'
