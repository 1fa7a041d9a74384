export type { SummaryCardBody, SummaryCardMark } from './body'
export type { SummaryCardAction, SummaryCardEmpty, SummaryCardProps } from './card-state'
export { summaryCardEstimatedHeight } from './heights'
export { SummaryCard } from './summary-card'
