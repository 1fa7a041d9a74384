import { parseCallbackUrl, wholeCallback } from './addresses'
import { AuthServer } from './auth-server'
import { OrvekOAuthError } from './errors'
import { personIdFromAccessToken } from './person'
import { Renewals } from './renewals'
import { SessionRecord } from './session-record'
import { type OAuthConfig, type OAuthPorts, type OpenAuthorization, redirectUriOf, setUp } from './setup'
import { SignIns } from './sign-ins'
import { type SignedOut, signOut } from './sign-out'
import { type OAuthEvent, type OAuthSession, type SessionSnapshot, sessionOf, snapshotOf } from './stored-session'
import type { TokenSet } from './token-response'

export type CapturedRedirect = { readonly callbackUrl: string } | { readonly code: string; readonly state: string }

export interface OrvekOAuth {
  /** A whole sign-in through the browser. A host that opens each attempt in its own way passes that way. */
  signIn(open?: OpenAuthorization): Promise<OAuthSession>
  /** Finishes a sign-in whose redirect the host has caught itself. */
  completeSignIn(captured: CapturedRedirect): Promise<OAuthSession>
  adoptTokens(tokens: TokenSet): Promise<OAuthSession>
  /** The token, renewed if it is due; null while nobody is signed in. Rejects when an expired one cannot be renewed. */
  getAccessToken(): Promise<string | null>
  /** Renews the stored token when it is due, or when it is the one that the server has refused. */
  refresh(rejectedAccessToken?: string): Promise<string | null>
  readSnapshot(): Promise<SessionSnapshot>
  /** Runs `commit` under the lock, and only while the record still has this revision. */
  withCurrentRevision<T>(
    revision: string | null,
    commit: () => T | Promise<T>,
  ): Promise<{ readonly current: false } | { readonly current: true; readonly value: T }>
  /** The stored session, however old, without a request. */
  getSession(): Promise<OAuthSession | null>
  getPersonId(): Promise<string | null>
  signOut(): Promise<SignedOut>
  onChange(listener: (event: OAuthEvent) => void): () => void
}

/**
 * OAuth 2.1 with PKCE against the platform's auth server, and the whole life of the stored session. Only a refusal
 * of the grant itself ends that session; no trouble of the network or the server does.
 */
export function createOrvekOAuth(config: OAuthConfig, ports: OAuthPorts): OrvekOAuth {
  const setup = setUp(config, ports)
  const record = new SessionRecord(setup)
  const server = new AuthServer(setup)
  const signIns = new SignIns(setup, record, server)
  const renewals = new Renewals(setup, record, server)

  return {
    async signIn(open = ports.openAuthorization) {
      if (!open) throw new OrvekOAuthError('config_missing', 'There is no way to open the sign-in page here.')
      return signIns.throughBrowser(redirectUriOf(setup), open)
    },
    async completeSignIn(captured) {
      const redirectUri = redirectUriOf(setup)
      const callback =
        'callbackUrl' in captured
          ? parseCallbackUrl(captured.callbackUrl)
          : wholeCallback(captured.code, captured.state)
      return signIns.fromCallback(redirectUri, callback)
    },
    adoptTokens: (tokens) => signIns.commit(tokens),
    getAccessToken: () => renewals.accessToken(),
    refresh: (rejected) => renewals.refresh(rejected),
    readSnapshot: () => record.locked(async (locked) => snapshotOf(await locked.read())),
    withCurrentRevision: (revision, commit) =>
      record.locked(async (locked) => {
        const isCurrent = snapshotOf(await locked.read()).revision === revision
        return isCurrent ? { current: true, value: await commit() } : { current: false }
      }),
    async getSession() {
      const stored = await record.load()
      return stored && sessionOf(stored)
    },
    async getPersonId() {
      const stored = await record.load()
      return stored && personIdFromAccessToken(stored.accessToken).personId
    },
    signOut: () => signOut(setup, record, server),
    onChange: (listener) => record.onChange(listener),
  }
}
