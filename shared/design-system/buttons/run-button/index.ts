export {
  type RunAsk,
  type RunAskField,
  RunButtonFeedback,
  type RunButtonFeedbackProps,
  type RunFeedbackLabels,
  type RunOutcomeWords,
} from './run-button-feedback'
export { useCostDoor } from './use-cost-door'
export { type RunLocks, useRunLock, useRunLocks } from './use-run-locks'
