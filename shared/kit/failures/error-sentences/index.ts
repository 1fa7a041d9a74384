export { isOfflineError, isOfflineOrTimedOutText, isTimedOutError } from './kinds'
export { errorMessageText } from './message'
export { isRawErrorText } from './raw-text'
export { CARD_ERROR_WORDS } from './rules'
export {
  type ErrorSentenceOptions,
  errorSentenceOf,
  FALLBACK_ERROR_SENTENCE,
  peopleErrorSentence,
  TIMED_OUT_SENTENCE,
} from './sentence'
