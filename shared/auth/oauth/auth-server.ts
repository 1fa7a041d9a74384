import { withinTime } from '@quendal/kit/within-time'
import { authAddress } from './addresses'
import { excerptOfFailure, TransientAuthError } from './errors'
import type { Setup } from './setup'
import { type GrantType, type TokenAnswer, type TokenSet, tokensFrom } from './token-answer'

const FORM = 'application/x-www-form-urlencoded'
const JSON_TYPE = 'application/json'

export type AccessToken = Pick<TokenSet, 'accessToken' | 'expiresAtMs'>

/** The client's three requests. */
export class AuthServer {
  readonly #setup: Setup
  /** By refresh token. Each works once, so a sign-out that meets a renewal must take that one's answer. */
  readonly #refreshing = new Map<string, Promise<TokenSet>>()
  #lastRefresh: { readonly spent: string; readonly token: AccessToken } | null = null

  constructor(setup: Setup) {
    this.#setup = setup
  }

  exchange(code: string, verifier: string, redirectUri: string): Promise<TokenSet> {
    const fields = { client_id: this.#setup.clientId, code, code_verifier: verifier, redirect_uri: redirectUri }
    return this.#askTokens('authorization_code', fields)
  }

  refresh(clientId: string, refreshToken: string): Promise<TokenSet> {
    const tokens =
      this.#refreshing.get(refreshToken) ??
      this.#spend(clientId, refreshToken).finally(() => this.#refreshing.delete(refreshToken))
    this.#refreshing.set(refreshToken, tokens)
    return tokens
  }

  /** What this refresh token was just spent on. A renewal that a sign-out overtakes never stores its answer. */
  renewedWith(refreshToken: string): AccessToken | null {
    return this.#lastRefresh?.spent === refreshToken ? this.#lastRefresh.token : null
  }

  /** Whether the server no longer holds the session of this live token. */
  async logOut(accessToken: string, signal: AbortSignal): Promise<boolean> {
    const address = authAddress(this.#setup.authUrl, '/logout?scope=local')
    const { ok, status } = await this.#post(address, { authorization: `Bearer ${accessToken}` }, signal)
    return ok || [401, 403, 404].includes(status)
  }

  async #spend(clientId: string, refreshToken: string): Promise<TokenSet> {
    const tokens = await this.#askTokens('refresh_token', { client_id: clientId, refresh_token: refreshToken })
    const { accessToken, expiresAtMs } = tokens
    this.#lastRefresh = { spent: refreshToken, token: { accessToken, expiresAtMs } }
    return tokens
  }

  async #askTokens(grant: GrantType, fields: Readonly<Record<string, string>>): Promise<TokenSet> {
    const { authUrl, refreshEndpoint, timers, requestTimeoutMs, now } = this.#setup
    const endpoint = grant === 'refresh_token' ? refreshEndpoint : undefined
    const address = endpoint?.url ?? authAddress(authUrl, '/oauth/token')
    const [type, body] =
      endpoint?.body === 'json'
        ? [JSON_TYPE, JSON.stringify({ refresh_token: fields.refresh_token })]
        : [FORM, new URLSearchParams({ grant_type: grant, ...fields }).toString()]

    const answer = await withinTime(timers, requestTimeoutMs, 'it', async (signal) =>
      readAnswer(await this.#post(address, { 'content-type': type, accept: JSON_TYPE }, signal, body)),
    ).catch((failure: unknown) => {
      throw new TransientAuthError(`the sign-in service is unreachable: ${excerptOfFailure(failure)}`)
    })
    return tokensFrom(answer, grant, now())
  }

  #post(address: string, headers: Record<string, string>, signal: AbortSignal, body?: string): Promise<Response> {
    // Taken off the record, since a browser's `fetch` refuses to be called as a method of anything else.
    const { fetch, publishableKey: apikey } = this.#setup
    return fetch(address, { method: 'POST', headers: { ...headers, ...(apikey && { apikey }) }, body, signal })
  }
}

async function readAnswer(response: Response): Promise<TokenAnswer> {
  // A body that is cut off reads as no JSON, which is passing trouble.
  const body = await response.text().catch(() => '')
  return { status: response.status, contentType: response.headers.get('content-type') ?? '', body }
}
