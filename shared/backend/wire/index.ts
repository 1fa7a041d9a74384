export {
  BackendApiError,
  type BackendFailure,
  OrvekApiError,
  type RefusedCall,
  serverErrorCode,
  serverErrorMessage,
} from './api-error'
export { discardBody } from './body'
export { awaitCredentialsReady, CLIENT_CAPTURE_HEADERS, mergeHeaders, READY_WAIT_MS, withoutHeaders } from './headers'
export type { BackendRequest, BackendResponse, HeaderRecord, SendOptions, UploadProgress } from './request'
export { type BackoffOptions, retryAfterMs, retryWithBackoff } from './retry'
export { CONNECT_WAIT_MS, sendBackendRequest } from './send'
