export {
  type CancelWorkflowOptions,
  cancelWorkflowRun,
  type RunEventsOptions,
  rejoinWorkflowRun,
  streamRunEvents,
  type WorkflowRejoin,
} from './run-events'
export { createSeenSet, type SeenSet } from './seen-set'
