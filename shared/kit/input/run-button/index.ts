export type { RunState } from './faces'
export {
  isStructuredRunText,
  plainFailureReason,
  RUN_ASKS_BEFORE,
  RUN_BUTTON_LABELS,
  RUN_CHECK_FAILED_QUESTION,
  RUN_COST_NOTE,
  RUN_STEP_COST,
  runButtonChangedSince,
  runButtonSays,
  runButtonThrownWords,
  runSpendQuestion,
  runStepsSpend,
} from './rules'
export { RUN_BUTTON_SCRIPT } from './script'
