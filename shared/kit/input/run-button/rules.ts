/*
 * Calls each rule maker once and exports the results by name. Both later makers share one set of
 * failure words, as they do in the script.
 */
import { faceRules } from './faces'
import { failureWords } from './failure-words'
import { spendingRules } from './spending'

const words = failureWords()

export const {
  RUN_BUTTON_LABELS,
  isStructuredRunText,
  plainFailureReason,
  runButtonChangedSince,
  runButtonSays,
  runButtonThrownWords,
} = faceRules(words)

export const {
  RUN_ASKS_BEFORE,
  RUN_CHECK_FAILED_QUESTION,
  RUN_COST_NOTE,
  RUN_STEP_COST,
  runSpendQuestion,
  runStepsSpend,
} = spendingRules(words)
