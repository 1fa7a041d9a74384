// The hosted backend's auth client, as far as this package calls it. Only its shape is written down here:
// every client of this application is bound to a custody store, so the library itself is never bundled.
import type { SessionUser, SessionView } from './session-view'
import type { SessionListener, SignOutScope } from './store'

export interface Session extends SessionView {
  readonly refresh_token?: string
}

export interface AuthError {
  readonly message: string
  readonly name?: string
  readonly status?: number
  readonly code?: string
}

export interface AuthAnswer<Data> {
  readonly data: Data
  readonly error: AuthError | null
}

export interface SessionAndUser {
  readonly session: Session | null
  readonly user: SessionUser | null
}

export interface SessionTokens {
  readonly access_token: string
  readonly refresh_token: string
}

export interface AuthClient {
  getSession(): Promise<AuthAnswer<{ readonly session: Session | null }>>
  getUser(): Promise<AuthAnswer<{ readonly user: SessionUser | null }>>
  onAuthStateChange(listener: SessionListener): { readonly data: { readonly subscription: { unsubscribe(): void } } }
  refreshSession(current?: { readonly refresh_token: string }): Promise<AuthAnswer<SessionAndUser>>
  setSession(tokens: SessionTokens): Promise<AuthAnswer<SessionAndUser>>
  signInWithPassword(credentials: object): Promise<AuthAnswer<SessionAndUser>>
  signInWithOtp(parameters: object): Promise<AuthAnswer<unknown>>
  verifyOtp(parameters: object): Promise<AuthAnswer<SessionAndUser>>
  signInWithOAuth(request: object): Promise<AuthAnswer<{ readonly provider: string; readonly url?: string | null }>>
  signOut(options: { readonly scope: SignOutScope }): Promise<{ readonly error: AuthError | null }>
  updateUser(attributes: object, options?: object): Promise<AuthAnswer<{ readonly user: SessionUser | null }>>
}
