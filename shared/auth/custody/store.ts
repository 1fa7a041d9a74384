import type { SessionView } from './session-view'

export type SessionEvent = 'INITIAL_SESSION' | 'SIGNED_IN' | 'SIGNED_OUT' | 'TOKEN_REFRESHED' | 'USER_UPDATED'
export type SessionListener = (event: SessionEvent, session: SessionView | null) => void
export type CustodyStatus = 'unknown' | 'signed_in' | 'signed_out' | 'unavailable'
export type SignOutScope = 'local' | 'others'

export interface CustodyProblem {
  /** Why custody did not answer. */
  readonly detail: string
}

/** Where a client's session lives when the client holds none of its own. */
export interface SessionCustodyStore {
  /** Names where the session is held. */
  readonly endpoint: string
  readonly status: CustodyStatus
  readonly endedOnServer: boolean
  readonly twoAccountsSignedIn: boolean
  readonly problem: CustodyProblem | null
  readonly lastFailure?: string
  onProblem(listener: (problem: CustodyProblem | null) => void): () => void
  retry(): Promise<void>
  /** Null both when nobody is signed in and when custody did not answer; `heldOrUnavailable` tells the two apart. */
  session(): Promise<SessionView | null>
  /** The session after the store's own second ask, when its first went unanswered. */
  settledSession?(): Promise<SessionView | null>
  accessToken(): Promise<string | null>
  /** Throws when nobody is signed in afterwards. */
  refresh(): Promise<SessionView>
  reload(): Promise<SessionView | null>
  act(action: string, payload?: object): Promise<SessionView | null>
  call(action: string, payload?: object): Promise<Readonly<Record<string, unknown>>>
  signOut(options?: { readonly scope?: SignOutScope }): Promise<void>
  onChange(listener: SessionListener): () => void
}
