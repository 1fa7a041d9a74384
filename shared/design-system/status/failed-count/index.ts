export { CountFailed, type CountFailedProps } from './count-failed'
export {
  COUNT_FAILED_TEXT,
  COUNT_RETRY_TEXT,
  type CountRead,
  countIsStale,
  countReadState,
  unavailableCountLabel,
} from './count-read'
