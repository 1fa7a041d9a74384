export { absentDoorError, isDoorReady } from './absent'
export { type AskAgainOptions, askRecordsAgain, type RetryOptions } from './ask-again'
export { type DoorCall, type DoorCallerConfig, type DoorCallOptions, recordsDoorCaller } from './caller'
export {
  backendDataSource,
  type DoorArguments,
  type RecordsDataSource,
  type SourceOptions,
  type StoreResponse,
} from './data-source'
export { type RecordsErrorReport, type RecordsErrorReporter, recordsErrorReporter } from './report'
