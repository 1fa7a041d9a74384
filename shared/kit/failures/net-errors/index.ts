export {
  AbortedError,
  ConnectTimeoutError,
  HeadersTimeoutError,
  HttpError,
  isNetError,
  NetError,
  type NetErrorCode,
  type NetErrorOptions,
  NetworkError,
  OfflineError,
  type RequestTarget,
  TotalTimeoutError,
} from './classes'
export { isNetworkFailure } from './network-failure'
export { isOffline } from './offline'
export { summarizeError } from './summary'
