export type { RowEvent, ToolEvent, ToolEventName, TurnEvent } from './events'
export type {
  ChildRun,
  Citation,
  MessageRow,
  Reasoning,
  RowBlock,
  RowPart,
  RowReasoning,
  RowRegion,
  Segment,
  ServerRecord,
  ToolCall,
  TurnState,
} from './state'
export { createTurnStore, type TurnStore } from './store'
export { turnVisibleText } from './visible-text'
