import { createHash, randomBytes } from 'node:crypto'

export const newSecret = () => randomBytes(32).toString('base64url')

/** How a secret is stored, and also PKCE's challenge of a verifier. */
export const digestOf = (secret: string) => createHash('sha256').update(secret).digest('base64url')

export const isChallenge = (text: string) => /^[\w-]{43}$/.test(text)
