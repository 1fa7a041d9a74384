export { WORKFLOW_END_EVENTS, type WorkflowOutcome, workflowEndWords } from './ends'
export {
  type FollowMode,
  followWorkflowRun,
  type OnWorkflowEvent,
  type WorkflowFollowOptions,
  type WorkflowReads,
} from './follow'
export {
  type CancelWorkflowOptions,
  cancelWorkflowRun,
  type RunEventsOptions,
  rejoinWorkflowRun,
  streamRunEvents,
  type WorkflowRejoin,
} from './run-events'
export { createSeenSet, type SeenSet } from './seen-set'
export { type AdoptWorkflowRequest, createAdoptWorkflow, isServerUpdatingRefusal, startWorkflowRun } from './start'
