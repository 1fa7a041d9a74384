/*
 * Describes who a request is sent as and turns that into headers. `credentialSource` brings the
 * accepted forms down to one source with a `get`, and `credentialToHeaders` maps what such a
 * source yields to the headers for its kind.
 */
import type { UserCredential } from '@quendal/auth/custody'

/** The identity a backend request is sent as. */
export type Credential =
  | UserCredential
  | { readonly kind: 'guest'; readonly fingerprintId: string }
  | { readonly kind: 'scoped'; readonly token: string }
  | {
      readonly kind: 'service'
      readonly secret: string
      readonly secretHeader?: string
      readonly actingUserId?: string
    }
  | { readonly kind: 'api_key'; readonly apiKey: string }

type GetCredential = () => Credential | null | Promise<Credential | null>

export interface CredentialSource {
  readonly get: GetCredential
  /** Settles when the credential can be read. A request waits for it, but not for long. */
  ready?(): Promise<unknown>
  onChange?(listener: () => void): () => void
}

export type CredentialsLike = CredentialSource | GetCredential | Credential | null | undefined

export const CREDENTIAL_HEADERS = {
  authorization: 'Authorization',
  fingerprint: 'X-Fingerprint-ID',
  organization: 'X-Organization-Id',
  actingUser: 'X-Orvek-User-Id',
  requestId: 'X-Request-Id',
} as const

export const API_KEY_PREFIX = 'ov_'

const bearer = (token: string) => ({ [CREDENTIAL_HEADERS.authorization]: `Bearer ${token}` })

/**
 * No credential gives no headers, so the request goes out without an identity from here.
 */
export function credentialToHeaders(credential: Credential | null | undefined): Record<string, string> {
  switch (credential?.kind) {
    case undefined:
      return {}
    case 'user':
      return bearer(credential.accessToken)
    case 'guest':
      return { [CREDENTIAL_HEADERS.fingerprint]: credential.fingerprintId }
    case 'scoped':
      return bearer(credential.token)
    case 'service': {
      const { secret, secretHeader, actingUserId } = credential
      // A `secretHeader` of "X-Key" carries the bare secret, while none, or "AUTHORIZATION" in any
      // case, gives the bearer form.
      return {
        ...(!secretHeader || secretHeader.toLowerCase() === 'authorization'
          ? bearer(secret)
          : { [secretHeader]: secret }),
        ...(actingUserId && { [CREDENTIAL_HEADERS.actingUser]: actingUserId }),
      }
    }
    case 'api_key':
      // A key with another start throws instead of being sent, and the message leaves the key
      // itself out.
      if (credential.apiKey.startsWith(API_KEY_PREFIX)) return bearer(credential.apiKey)
      throw new Error(
        `credentialToHeaders: an api_key credential must start with "${API_KEY_PREFIX}", as in "${API_KEY_PREFIX}live_…".`,
      )
  }
}

export function credentialSource(value?: CredentialsLike): CredentialSource {
  // Functions must be caught first: they have no `get`, so the next line would wrap the function
  // itself as if it were the credential.
  if (typeof value === 'function') return { get: value }
  // A fixed credential becomes a source without `ready` or `onChange`, and a missing one becomes a
  // source that yields null.
  return value && 'get' in value ? value : { get: () => value ?? null }
}
