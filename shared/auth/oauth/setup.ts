import type { Timers } from '@quendal/kit/within-time'
import { excerptOfFailure, OrvekOAuthError } from './errors'
import type { SessionStorage } from './storage'

export interface OAuthConfig {
  /** The auth server's origin. */
  readonly authUrl: string
  /** The id of a public PKCE client that is registered there. */
  readonly clientId: string
  /** A function is called anew at each sign-in. */
  readonly redirectUri: string | (() => string)
  /** Never with "openid": the platform's auth server fails such a sign-in. */
  readonly scope?: string
  readonly publishableKey?: string
  /** How long before its expiry an access token is due for renewal. */
  readonly refreshLeadMs?: number
  readonly attemptTtlMs?: number
  readonly requestTimeoutMs?: number
  readonly storageKeyPrefix?: string
  /** Where refresh grants go instead of the token endpoint; "json" sends the refresh token alone. */
  readonly refreshEndpoint?: { readonly url: string; readonly body?: 'form' | 'json' }
}

/** Opens the authorize address for the person. Returns the whole address that the browser was sent back to. */
export type OpenAuthorization = (
  url: string,
  context: { readonly state: string; readonly redirectUri: string },
) => Promise<string>

export type Lock = <T>(section: () => Promise<T>) => Promise<T>

export interface OAuthPorts {
  readonly storage: SessionStorage
  /** Where sign-in attempts are stored. Without it, in `storage`. */
  readonly pendingStorage?: SessionStorage
  readonly openAuthorization?: OpenAuthorization
  readonly fetch?: typeof fetch
  readonly now?: () => number
  readonly timers?: Timers
  /** Runs a section alone among all contexts that share the storage. Within one process none is needed. */
  readonly lock?: Lock
  /** Wraps each renewal, for contexts that must not renew at once. */
  readonly refreshLock?: Lock
  /** Encrypts the refresh token inside the stored record. */
  readonly seal?: {
    encrypt(plain: string): string | Promise<string>
    decrypt(sealed: string): string | Promise<string>
  }
  /** Checks a new session before it is stored; a failure aborts the sign-in. */
  readonly beforeCommit?: (accessToken: string) => void | Promise<void>
}

/** The configuration and the ports, checked and with every default filled in. */
export type Setup = ReturnType<typeof setUp>

export function setUp(config: OAuthConfig, ports: OAuthPorts) {
  check(config)
  return {
    ...config,
    ...ports,
    scope: config.scope ?? 'email profile',
    refreshLeadMs: config.refreshLeadMs ?? 60_000,
    attemptTtlMs: config.attemptTtlMs ?? 600_000,
    requestTimeoutMs: config.requestTimeoutMs ?? 15_000,
    storageKeyPrefix: config.storageKeyPrefix ?? 'orvek-oauth',
    pendingStorage: ports.pendingStorage ?? ports.storage,
    fetch: ports.fetch ?? fetch,
    now: ports.now ?? Date.now,
    timers: ports.timers ?? systemTimers,
    lock: ports.lock ?? queue(),
    refreshLock: ports.refreshLock ?? noLock,
    seal: ports.seal ?? noSeal,
  }
}

export function redirectUriOf({ redirectUri }: Setup): string {
  const address = typeof redirectUri === 'function' ? askRedirectUri(redirectUri) : redirectUri
  if (typeof address === 'string' && !['', 'about:blank'].includes(address.trim().toLowerCase())) return address
  throw missing(
    "The sign-in redirect URI is not known yet, so sign-in cannot start. Try again once the browser's identity API is ready.",
  )
}

function askRedirectUri(ask: () => string): unknown {
  try {
    return ask()
  } catch (failure) {
    throw missing(`The sign-in redirect URI is not available here: ${excerptOfFailure(failure)}`)
  }
}

function check({ clientId, authUrl, redirectUri }: OAuthConfig): void {
  if (!clientId) {
    throw missing(
      'The OAuth client id is not set. Register this app as a public PKCE client in the Orvek auth server, then pass its client id.',
    )
  }
  if (!authUrl || !(typeof redirectUri === 'string' ? redirectUri.trim() : redirectUri)) {
    throw missing('The OAuth auth server URL and redirect URI are required.')
  }
  // A page that is not a secure context has no `subtle`.
  if (!globalThis.crypto?.subtle) {
    throw new OrvekOAuthError('unsupported_environment', 'Sign-in cannot run without secure random bytes and SHA-256.')
  }
}

const missing = (message: string) => new OrvekOAuthError('config_missing', message)

const systemTimers: Timers = {
  after(ms, run) {
    const timer = setTimeout(run, ms)
    return () => clearTimeout(timer)
  },
}

const noLock: Lock = (section) => section()

const noSeal: NonNullable<OAuthPorts['seal']> = { encrypt: (plain) => plain, decrypt: (sealed) => sealed }

function queue(): Lock {
  let last: Promise<unknown> = Promise.resolve()
  return (section) => {
    const outcome = last.then(section)
    // A failure is its own caller's; the next section starts either way.
    last = outcome.catch(() => {})
    return outcome
  }
}
