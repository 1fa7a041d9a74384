import { isRecord } from '@quendal/kit/unknown-value'
import { decodeJwt, isTokenValid } from '../jwt'

export interface SessionUser {
  readonly id: string
  readonly aud: string
  readonly email?: string
  readonly role?: string
  readonly is_anonymous?: boolean
  readonly app_metadata: Readonly<Record<string, unknown>>
  readonly user_metadata: Readonly<Record<string, unknown>>
  readonly created_at: string
}

/** The session a token names, in the shape of the hosted backend's session record. It never has a refresh token. */
export interface SessionView {
  readonly access_token: string
  readonly token_type: 'bearer'
  /** In whole seconds since the epoch. */
  readonly expires_at: number
  readonly expires_in: number
  readonly user: SessionUser
}

/** The session a token names, however long ago it expired: offline, the last token still says who is here. */
export function sessionViewOfClaims(accessToken: string | null | undefined): SessionView | null {
  const claims = decodeJwt(accessToken)
  if (!accessToken || !claims) return null
  const { sub, exp, aud, email, role } = claims
  if (typeof sub !== 'string' || sub === '' || typeof exp !== 'number') return null
  return {
    access_token: accessToken,
    token_type: 'bearer',
    expires_at: exp,
    expires_in: Math.max(0, exp - Math.floor(Date.now() / 1000)),
    user: {
      id: sub,
      aud: typeof aud === 'string' ? aud : 'authenticated',
      ...(typeof email === 'string' && { email }),
      ...(typeof role === 'string' && { role }),
      is_anonymous: claims.is_anonymous === true,
      app_metadata: isRecord(claims.app_metadata) ? claims.app_metadata : {},
      user_metadata: isRecord(claims.user_metadata) ? claims.user_metadata : {},
      created_at: '',
    },
  }
}

/** The session a token names. An expired token names nobody. */
export function sessionViewOfToken(accessToken: string | null | undefined): SessionView | null {
  return isTokenValid(accessToken) ? sessionViewOfClaims(accessToken) : null
}
