import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { fieldOf, textFieldOf } from '@quendal/kit/unknown-value'
import { base64UrlToText } from '../base64url'
import { OrvekOAuthError } from './errors'

interface TokenPerson {
  readonly personId: string
  readonly email: string | null
  readonly expiresAtMs: number | null
}

/** The signature is not checked: this only names the person for the client's own record. */
export function personIdFromAccessToken(token: string): TokenPerson {
  const claims = claimsOf(token)
  const personId = textFieldOf(claims, 'sub')
  if (!personId) throw new OrvekOAuthError('invalid_token', 'the access token has no subject')
  const expiry = fieldOf(claims, 'exp')
  return {
    personId,
    email: textFieldOf(claims, 'email') || null,
    expiresAtMs: typeof expiry === 'number' ? expiry * 1000 : null,
  }
}

/** For how many milliseconds the service lets the token live; null when the token does not say. */
export function lifeOfAccessToken(token: string): number | null {
  const claims = nullIfThrown(() => claimsOf(token))
  const [issued, expiry] = [fieldOf(claims, 'iat'), fieldOf(claims, 'exp')]
  return typeof issued === 'number' && typeof expiry === 'number' ? (expiry - issued) * 1000 : null
}

function claimsOf(token: string): unknown {
  const payload = token.split('.')[1]
  if (!payload) throw new OrvekOAuthError('invalid_token', 'the access token is not a JWT')
  try {
    return JSON.parse(base64UrlToText(payload))
  } catch {
    throw new OrvekOAuthError('invalid_token', 'the access token payload is unreadable')
  }
}
