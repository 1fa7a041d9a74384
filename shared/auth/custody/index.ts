export type { AuthClient, AuthError, Session, SessionTokens } from './auth-client'
export { authOf, type SessionReader } from './auth-of'
export { readAccessToken, type SessionCredentials, sessionCredentials, type UserCredential } from './credentials'
export { forgetOnPersonChange, onPersonChange, type PersonChangeListener } from './person-change'
export { bindCustodyClient, CUSTODY_STAMP, custodyClients, custodyStoreOf } from './registry'
export { AuthSessionMissingError, refreshSessionOnce, renewAccessToken } from './renewal'
export { readSessionPerson, type SessionPerson, SessionReadError } from './session-person'
export { type SessionUser, type SessionView, sessionViewOfClaims, sessionViewOfToken } from './session-view'
export type {
  CustodyProblem,
  CustodyStatus,
  SessionCustodyStore,
  SessionEvent,
  SessionListener,
  SignOutScope,
} from './store'
export {
  bindTokenSession,
  custodyStoreOver,
  hostsOwn,
  type TokenSessionOptions,
  tokenCustodyStore,
} from './token-store'
export { CUSTODY_UNAVAILABLE_CODE, heldOrUnavailable, SessionCustodyUnavailableError } from './unavailable'
