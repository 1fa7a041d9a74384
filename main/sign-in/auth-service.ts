import { authAddress } from '@quendal/auth/oauth/addresses'
import { SignInError } from '@quendal/auth/sign-in-error'
import { parseJson } from '@quendal/kit/parse-json'
import { type Timers, withinTime } from '@quendal/kit/within-time'
import { fieldsOf, filledText } from '../outside-values'
import type { QuickSignInHost } from './host'

/** What the backend's own auth client sends. The error codes read here are those of this API version. */
const BACKEND_CLIENT_HEADERS = { 'X-Client-Info': 'gotrue-js/2.119.0', 'X-Supabase-Api-Version': '2024-01-01' }

export const AUTH_TIMEOUT_MS = 10_000

/** As whom the auth service is called. */
export interface TokenHolder {
  readonly authUrl: string
  readonly publishableKey: string
  /** A session's access token, or the publishable key itself where no session is needed. */
  readonly accessToken: string
  readonly fetch: typeof fetch
  readonly clock: Timers
  readonly timeoutMs?: number
}

/** Returns the JSON, or null for another body. Throws `SignInError` for a refusal, another error without a response. */
export async function tokenHolderRequest(
  door: string,
  holder: TokenHolder,
  method: string,
  path: string,
  body?: unknown,
): Promise<unknown> {
  const { authUrl, publishableKey, accessToken, fetch, clock, timeoutMs = AUTH_TIMEOUT_MS } = holder
  const headers = {
    ...BACKEND_CLIENT_HEADERS,
    apikey: publishableKey,
    Authorization: `Bearer ${accessToken}`,
    'Content-Type': 'application/json',
  }
  const address = authAddress(authUrl, path)
  return withinTime(clock, timeoutMs, 'the auth server', async (signal) => {
    const response = await fetch(address, { method, headers, body: JSON.stringify(body), signal })
    const json = parseJson(await response.text()) ?? null
    if (response.ok) return json
    const { msg, message, error_code, code } = fieldsOf(json)
    const reason = filledText(msg) ?? filledText(message) ?? `the auth server answered ${response.status}`
    throw new SignInError(door, reason, response.status, filledText(error_code) ?? filledText(code) ?? undefined, json)
  })
}

/** A POST to this copy's auth service: as the session of that token, or without one as the publishable key. */
export async function callAuthService(
  { auth, fetch, clock }: QuickSignInHost,
  door: string,
  path: string,
  body: object,
  { accessToken, timeoutMs }: { readonly accessToken?: string; readonly timeoutMs?: number } = {},
): Promise<unknown> {
  if (!auth) throw new Error('no auth door')
  const { database: authUrl, publishableKey } = auth
  const holder = { authUrl, publishableKey, accessToken: accessToken ?? publishableKey, fetch, clock, timeoutMs }
  return tokenHolderRequest(door, holder, 'POST', path, body)
}
