import type { SessionView } from './session-view'

export type SessionEvent = 'INITIAL_SESSION' | 'SIGNED_IN' | 'SIGNED_OUT' | 'TOKEN_REFRESHED' | 'USER_UPDATED'
export type SessionListener = (event: SessionEvent, session: SessionView | null) => void
export type CustodyStatus = 'unknown' | 'signed_in' | 'signed_out' | 'unavailable'
export type SignOutScope = 'local' | 'others'

export interface CustodyProblem {
  /** Why the custody service could not be asked. */
  readonly detail: string
}

/** Where a client's session lives when the client holds none of its own. */
export interface SessionCustodyStore {
  /** Names the place where the session is. */
  readonly endpoint: string
  readonly status: CustodyStatus
  readonly endedOnServer: boolean
  readonly twoAccountsSignedIn: boolean
  readonly problem: CustodyProblem | null
  readonly lastFailure?: string
  onProblem(listener: (problem: CustodyProblem | null) => void): () => void
  retry(): Promise<void>
  /** Null when nobody is signed in, and also when custody is unavailable. `heldOrUnavailable` tells these apart. */
  session(): Promise<SessionView | null>
  /** The session. When custody is unavailable at first, the store asks a second time by itself. */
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
