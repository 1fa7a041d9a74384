import { parseJson } from '@quendal/kit/parse-json'
import { isRecord } from '@quendal/kit/unknown-value'
import { withinTime } from '@quendal/kit/within-time'
import { buildAuthorizeUrl, type Callback, parseCallbackUrl } from './addresses'
import type { AuthServer } from './auth-server'
import { OrvekOAuthError } from './errors'
import { personIdFromAccessToken } from './person'
import { codeChallengeFor, constantTimeEqual, generateCodeVerifier, generateState } from './pkce'
import type { SessionRecord } from './session-record'
import type { OpenAuthorization, Setup } from './setup'
import { type OAuthSession, sessionOf } from './stored-session'
import type { TokenSet } from './token-response'

interface PendingAttempt {
  readonly verifier: string
  readonly createdAtMs: number
  readonly attemptId: string
}

const VERIFIER_LOST = 'Could not recover code_verifier for this sign-in attempt'

/** The ways to a new session. The browser only ever carries an attempt's challenge and state, never its verifier. */
export class SignIns {
  readonly #setup: Setup
  readonly #record: SessionRecord
  readonly #server: AuthServer

  constructor(setup: Setup, record: SessionRecord, server: AuthServer) {
    this.#setup = setup
    this.#record = record
    this.#server = server
  }

  async throughBrowser(redirectUri: string, open: OpenAuthorization): Promise<OAuthSession> {
    const { authUrl, clientId, scope, pendingStorage, now } = this.#setup
    const state = generateState()
    const started = { verifier: generateCodeVerifier(), createdAtMs: now(), attemptId: `oauth:${state}` }
    try {
      // Before any other wait, so that attempts and sign-outs supersede each other in the order of their calls.
      await this.#record.locked(async (record) => {
        await pendingStorage.setItem(this.#keyOf(state), JSON.stringify(started))
        await record.activate(started.attemptId)
      })
      const challenge = await codeChallengeFor(started.verifier)
      const url = buildAuthorizeUrl({ authUrl, clientId, redirectUri, state, challenge, scope })
      const { code, returnedState } = parseCallbackUrl(await open(url, { state, redirectUri }))
      if (!constantTimeEqual(returnedState, state)) {
        throw new OrvekOAuthError('state_mismatch', 'OAuth state mismatch — possible CSRF, ignoring response')
      }
      const kept = await this.#pending(state)
      if (kept?.verifier !== started.verifier) throw new OrvekOAuthError('verifier_lost', VERIFIER_LOST)
      return await this.#exchange(started, code, redirectUri)
    } finally {
      await this.#forget(state)
    }
  }

  /** The state is the attempt's key, so one that is not ours finds no verifier. */
  async fromCallback(redirectUri: string, { code, returnedState }: Callback): Promise<OAuthSession> {
    try {
      const attempt = await this.#pending(returnedState)
      if (!attempt) throw new OrvekOAuthError('verifier_lost', `${VERIFIER_LOST}. Please try again.`)
      return await this.#exchange(attempt, code, redirectUri)
    } finally {
      await this.#forget(returnedState)
    }
  }

  /** Without an attempt, nothing supersedes the tokens. */
  async commit({ accessToken, refreshToken, expiresAtMs }: TokenSet, attemptId?: string): Promise<OAuthSession> {
    const { clientId, beforeCommit, seal } = this.#setup
    if (!refreshToken) {
      throw new OrvekOAuthError('token_exchange_failed', 'Token exchange failed: the sign-in returned no refresh token')
    }
    const { personId, email } = personIdFromAccessToken(accessToken)
    await beforeCommit?.(accessToken)
    const fields = {
      clientId,
      personId,
      email,
      accessToken,
      refreshToken: await seal.encrypt(refreshToken),
      expiresAtMs,
    }
    const committed = this.#record.locked(async (record) => {
      if (attemptId !== undefined && !(await record.isActive(attemptId))) {
        throw new OrvekOAuthError('superseded', 'This sign-in attempt was superseded by a newer authentication change')
      }
      const session = sessionOf(await record.replace(fields))
      record.raised.push({ type: 'signed_in', session })
      return session
    })
    // Nobody holds the new session then, but it would live on.
    if (attemptId !== undefined) committed.catch(() => this.#endOnServer(accessToken))
    return committed
  }

  async #exchange(attempt: PendingAttempt, code: string, redirectUri: string): Promise<OAuthSession> {
    const { now, attemptTtlMs } = this.#setup
    if (now() - attempt.createdAtMs > attemptTtlMs) {
      throw new OrvekOAuthError('attempt_expired', 'This sign-in took too long and expired. Start again.')
    }
    return this.commit(await this.#server.exchange(code, attempt.verifier, redirectUri), attempt.attemptId)
  }

  #endOnServer(accessToken: string): void {
    const { timers, requestTimeoutMs } = this.#setup
    withinTime(timers, requestTimeoutMs, 'it', (signal) => this.#server.logOut(accessToken, signal)).catch(() => {
      // Then it expires by itself. The person is told of the sign-in that failed, not of this.
    })
  }

  async #pending(state: string): Promise<PendingAttempt | null> {
    const stored = parseJson((await this.#setup.pendingStorage.getItem(this.#keyOf(state))) ?? '')
    if (!isRecord(stored)) return null
    const { verifier, createdAtMs, attemptId } = stored
    const isWhole = typeof verifier === 'string' && typeof createdAtMs === 'number' && typeof attemptId === 'string'
    return isWhole ? { verifier, createdAtMs, attemptId } : null
  }

  async #forget(state: string): Promise<void> {
    try {
      await this.#setup.pendingStorage.removeItem(this.#keyOf(state))
    } catch {
      // A leftover expires by itself, and must not turn the sign-in's outcome into a failure.
    }
  }

  #keyOf(state: string): string {
    return `${this.#setup.storageKeyPrefix}.pkce.${state}`
  }
}
