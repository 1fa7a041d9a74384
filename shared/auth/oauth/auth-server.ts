import { withinTime } from '@quendal/kit/within-time'
import { authAddress } from './addresses'
import { excerptOfFailure, TransientAuthError } from './errors'
import type { Setup } from './setup'
import { type GrantType, type TokenResponse, type TokenSet, tokensFrom } from './token-response'

const FORM = 'application/x-www-form-urlencoded'
const JSON_TYPE = 'application/json'

export type AccessToken = Pick<TokenSet, 'accessToken' | 'expiresAtMs'>

/** The client's three requests. */
export class AuthServer {
  readonly #setup: Setup
  /** By refresh token. Each works only once, so a sign-out during a renewal has to use the tokens that come of it. */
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

  /** The access token that this refresh token has just brought. After a sign-out, nobody has stored it. */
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

    const response = await withinTime(timers, requestTimeoutMs, 'it', async (signal) =>
      readResponse(await this.#post(address, { 'content-type': type, accept: JSON_TYPE }, signal, body)),
    ).catch((failure: unknown) => {
      throw new TransientAuthError(`the sign-in service is unreachable: ${excerptOfFailure(failure)}`)
    })
    return tokensFrom(response, grant, now())
  }

  #post(address: string, headers: Record<string, string>, signal: AbortSignal, body?: string): Promise<Response> {
    // `fetch` is called by itself, because a browser refuses it as a method of another object.
    const { fetch, publishableKey: apikey } = this.#setup
    return fetch(address, { method: 'POST', headers: { ...headers, ...(apikey && { apikey }) }, body, signal })
  }
}

async function readResponse(response: Response): Promise<TokenResponse> {
  // A body that was cut off is not JSON, and counts as a passing failure.
  const body = await response.text().catch(() => '')
  return { status: response.status, contentType: response.headers.get('content-type') ?? '', body }
}
