export { type DecisionAnswer, DecisionControl, type DecisionControlProps } from './decision-control'
export type { WayOut } from './ways-out'
