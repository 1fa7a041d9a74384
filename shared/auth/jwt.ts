import { isRecord } from '@quendal/kit/unknown-value'
import { base64UrlToText } from './base64url'

export type TokenClaims = Readonly<Record<string, unknown>>

/** The claims of a token, or null. The signature is not checked: claims name a person and never grant anything. */
export function decodeJwt(token: string | null | undefined): TokenClaims | null {
  const segments = token?.split('.') ?? []
  const payload = segments[1]
  if (segments.length !== 3 || !payload) return null
  try {
    const claims: unknown = JSON.parse(base64UrlToText(payload))
    return isRecord(claims) ? claims : null
  } catch {
    return null
  }
}

interface ValidityOptions {
  /** How long past its `exp` a token still counts, since this computer's clock may run ahead of the server's. */
  readonly skewSeconds?: number
  readonly nowMs?: number
}

export function isTokenValid(
  token: string | null | undefined,
  { skewSeconds = 30, nowMs = Date.now() }: ValidityOptions = {},
): boolean {
  const expiry = decodeJwt(token)?.exp
  return typeof expiry === 'number' && expiry + skewSeconds > nowMs / 1000
}
