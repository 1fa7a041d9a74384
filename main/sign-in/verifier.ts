import { hash } from 'node:crypto'

export { generateCodeVerifier as newVerifier } from '@quendal/auth/oauth/pkce'

/** Returns at once (the OAuth client's digest cannot), so that a start opens the browser in the same turn. */
export function challengeFor(verifier: string): string {
  return hash('sha256', verifier, 'base64url')
}
