export {
  blamesClock,
  firstHeaderValue,
  getBytes,
  getJson,
  isChallenged,
  isGone,
  isSecurityCheck,
  MAX_READ_BYTES,
  type Network,
  NoResponseError,
  type ReadOptions,
  type ReadProfile,
  ReadStatusError,
  statusOf,
} from './get-bytes'
export { READ_TIMEOUT_MS, withinReadTimeout } from './read-timeout'
