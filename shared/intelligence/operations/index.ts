export { type RunEventsFrame, readEventFrames } from './event-frames'
export {
  type ExecutionStreamItem,
  executionEvents,
  followExecution,
  OPERATION_STATUSES,
  TERMINAL_OPERATION_STATUSES,
} from './executions'
export {
  isQueued,
  type OperationsAnswer,
  operationsByLink,
  type RuntimeOperation,
  readOperation,
  rejoinOperation,
  waitUntilDequeued,
} from './operations'
