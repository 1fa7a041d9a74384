export {
  firstHeaderValue,
  getBytes,
  getJson,
  isChallenged,
  isGone,
  isSecurityCheck,
  MAX_READ_BYTES,
  type Network,
  type ReadOptions,
  type ReadProfile,
  ReadStatusError,
  statusOf,
} from './get-bytes'
export { CARRY_HOP, type OnDropped, type Opened, type OpenedChat, type SignInApp } from './opened'
export { appsWereNotRead, companySignInApp, readOpened, readOpenedAsPerson, SIGN_IN_KIND_ORDER } from './read-opened'
export { READ_TIMEOUT_MS, withinReadTimeout } from './read-timeout'
