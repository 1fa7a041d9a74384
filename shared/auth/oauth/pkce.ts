import { base64UrlEncode } from '../base64url'

/** 256 random bits, as 43 characters. */
export function randomText(): string {
  return base64UrlEncode(crypto.getRandomValues(new Uint8Array(32)))
}

export const generateCodeVerifier = randomText
export const generateState = randomText

/** The S256 challenge of RFC 7636. */
export async function codeChallengeFor(verifier: string): Promise<string> {
  return base64UrlEncode(new Uint8Array(await crypto.subtle.digest('SHA-256', new TextEncoder().encode(verifier))))
}

/** Takes the same time wherever two texts of one length differ. */
export function constantTimeEqual(one: string, other: string): boolean {
  if (one.length !== other.length) return false
  let differences = 0
  for (let index = 0; index < one.length; index++) differences |= one.charCodeAt(index) ^ other.charCodeAt(index)
  return differences === 0
}
