export {
  AbortedError,
  ConnectTimeoutError,
  HeadersTimeoutError,
  HttpError,
  isNetError,
  NetError,
  NetworkError,
  OfflineError,
  TotalTimeoutError,
} from './classes'
export { isNetworkFailure } from './network-failure'
export { isOffline } from './offline'
export { summarizeError } from './summary'
