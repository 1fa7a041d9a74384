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

export interface AuthResult<Data> {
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
  getSession(): Promise<AuthResult<{ readonly session: Session | null }>>
  getUser(): Promise<AuthResult<{ readonly user: SessionUser | null }>>
  onAuthStateChange(listener: SessionListener): { readonly data: { readonly subscription: { unsubscribe(): void } } }
  refreshSession(current?: { readonly refresh_token: string }): Promise<AuthResult<SessionAndUser>>
  setSession(tokens: SessionTokens): Promise<AuthResult<SessionAndUser>>
  signInWithPassword(credentials: object): Promise<AuthResult<SessionAndUser>>
  signInWithOtp(parameters: object): Promise<AuthResult<unknown>>
  verifyOtp(parameters: object): Promise<AuthResult<SessionAndUser>>
  signInWithOAuth(request: object): Promise<AuthResult<{ readonly provider: string; readonly url?: string | null }>>
  signOut(options: { readonly scope: SignOutScope }): Promise<{ readonly error: AuthError | null }>
  updateUser(attributes: object, options?: object): Promise<AuthResult<{ readonly user: SessionUser | null }>>
}
