/*
 * Builds the addresses that a sign-in sends the browser to, and reads the redirect that comes
 * back. A callback yields a code and a state, or throws an `OrvekOAuthError`; comparing the state
 * with the expected one is left to the caller.
 */
import { OrvekOAuthError } from './errors'

export interface AuthorizeRequest {
  readonly authUrl: string
  readonly clientId: string
  readonly redirectUri: string
  readonly state: string
  readonly challenge: string
  readonly scope: string
}

/** An address of the auth service, whose origin may be given with a trailing slash. */
export function authAddress(authUrl: string, path: string): string {
  // The path must bring its own leading slash, since all trailing ones are cut from the origin.
  return `${authUrl.replace(/\/+$/, '')}/auth/v1${path}`
}

export function buildAuthorizeUrl(request: AuthorizeRequest): string {
  const query = new URLSearchParams({
    response_type: 'code',
    client_id: request.clientId,
    redirect_uri: request.redirectUri,
    state: request.state,
    code_challenge: request.challenge,
    code_challenge_method: 'S256',
    scope: request.scope,
  })
  return authAddress(request.authUrl, `/oauth/authorize?${query}`)
}

export interface Callback {
  readonly code: string
  readonly returnedState: string
}

export function parseCallbackUrl(address: string): Callback {
  // `URL.parse` gives null for an unreadable address instead of throwing, so it ends as
  // `callback_incomplete` below.
  const query = URL.parse(address)?.searchParams
  const error = query?.get('error') || query?.get('error_description')
  if (error) throw new OrvekOAuthError('callback_error', `OAuth error: ${error}`)
  return wholeCallback(query?.get('code'), query?.get('state'))
}

export function wholeCallback(code?: string | null, returnedState?: string | null): Callback {
  // Empty texts count as missing too.
  if (!code || !returnedState) throw new OrvekOAuthError('callback_incomplete', 'OAuth callback missing code/state')
  return { code, returnedState }
}
