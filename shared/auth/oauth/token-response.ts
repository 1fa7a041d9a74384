/*
 * Turns a token endpoint's response into tokens, or throws an error that tells a finished session
 * from a passing failure. The content type and the JSON are checked before the status, so only a
 * readable JSON refusal can end a session.
 */
import { parseJson } from '@quendal/kit/parse-json'
import { fieldOf, textFieldOf, textOf } from '@quendal/kit/unknown-value'
import { excerpt, GrantRefusedError, OrvekOAuthError, TransientAuthError } from './errors'

/** The server's codes that end a session. */
export const TERMINAL_CODES: ReadonlySet<string> = new Set([
  'invalid_grant',
  'invalid_client',
  'invalid_request',
  'unauthorized_client',
  'refresh_token_not_found',
  'refresh_token_already_used',
  'session_expired',
  'session_not_found',
])

/**
 * Used when `expires_in` is missing, not a number, or not above zero.
 */
const DEFAULT_LIFE_SECONDS = 3600

export interface TokenSet {
  readonly accessToken: string
  /**
   * Null when the response carried none or an empty one.
   */
  readonly refreshToken: string | null
  readonly expiresAtMs: number
}

export type GrantType = 'authorization_code' | 'refresh_token'

export interface TokenResponse {
  readonly status: number
  readonly contentType: string
  readonly body: string
}

/** The tokens in a response of the token endpoint. A response without them is thrown as the error that it means. */
export function tokensFrom(response: TokenResponse, grant: GrantType, now: number): TokenSet {
  const { status, contentType, body } = response
  // The status does not matter here: a captive portal responds with 200, and a proxy's 401 does not end the session.
  if (!contentType.includes('json')) throw transientFailure(status, `with ${contentType || 'no content type'}`)
  const json = parseJson(body)
  if (json === undefined) throw transientFailure(status, 'with unreadable JSON')
  // The body is known to be JSON by now, so the refusal's code can be looked up in it.
  if (status < 200 || status > 299) throw refusalOf(response, json, grant)

  const accessToken = textFieldOf(json, 'access_token')
  if (!accessToken) throw new TransientAuthError('the token response carried no access token')
  // Read without conversion, so that the text '60' is not taken for a number.
  const life = fieldOf(json, 'expires_in')
  return {
    accessToken,
    refreshToken: textFieldOf(json, 'refresh_token') || null,
    expiresAtMs: now + (typeof life === 'number' && life > 0 ? life : DEFAULT_LIFE_SECONDS) * 1000,
  }
}

/** The first usable sentence of a JSON error body. */
export function oauthErrorFromBody(body: string): string | null {
  return firstText(parseJson(body), ['error_description', 'error_message', 'msg', 'error', 'code'])
}

function refusalOf({ status, body }: TokenResponse, json: unknown, grant: GrantType): OrvekOAuthError {
  const detail = oauthErrorFromBody(body) ?? excerpt(body)
  // A failed code exchange is not sorted further: 400 and 500 both become `token_exchange_failed`.
  if (grant === 'authorization_code') {
    return new OrvekOAuthError('token_exchange_failed', `Token exchange failed (${status}): ${detail}`)
  }
  // The status stands in when the body names no code. A 401 with {"hint":"key"} gives '401', which
  // is not terminal, so the session survives.
  const code = textOf(fieldOf(json, 'error') ?? fieldOf(json, 'error_code') ?? status)
  // Status and code must both fit. A 500 with `invalid_grant` stays transient.
  if ([400, 401, 403].includes(status) && TERMINAL_CODES.has(code)) {
    return new GrantRefusedError(code, firstText(json, ['error_description', 'msg', 'message']) ?? '')
  }
  // When `error` is the only text, it appears twice, as in '500 invalid_grant: invalid_grant'.
  return transientFailure(status, `${code}: ${excerpt(detail)}`)
}

function firstText(json: unknown, names: readonly string[]): string | null {
  // Missing and empty fields are both skipped; the order of `names` sets the preference.
  return names.map((name) => textFieldOf(json, name)).find((text) => text !== '') ?? null
}

function transientFailure(status: number, how: string): TransientAuthError {
  return new TransientAuthError(`the sign-in service answered ${status} ${how}`)
}
