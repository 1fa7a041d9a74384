import { authAddress } from '@quendal/auth/oauth/addresses'
import { SignInError } from '@quendal/auth/sign-in-error'
import { messageOf } from '@quendal/kit/message-of'
import { parseJson } from '@quendal/kit/parse-json'
import { type Timers, withinTime } from '@quendal/kit/within-time'
import { fieldsOf, filledText } from '../outside-values'
import { heldSession, isFresh, type ProfileSession } from '../profile-session'
import { profileOf, type QuickSignInHost } from './host'

/** What the backend's own auth client sends. The error codes read here are those of this API version. */
const BACKEND_CLIENT_HEADERS = { 'X-Client-Info': 'gotrue-js/2.119.0', 'X-Supabase-Api-Version': '2024-01-01' }

const TIMEOUT_MS = 10_000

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
  const { authUrl, publishableKey, accessToken, fetch, clock, timeoutMs = TIMEOUT_MS } = holder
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
  accessToken?: string,
): Promise<unknown> {
  if (!auth) throw new Error('no auth door')
  const { database: authUrl, publishableKey } = auth
  const holder = { authUrl, publishableKey, accessToken: accessToken ?? publishableKey, fetch, clock }
  return tokenHolderRequest(door, holder, 'POST', path, body)
}

/** Ends the profile's own session on the server, and no other. It never rejects: the caller empties the profile anyway. */
export async function endSession(host: QuickSignInHost, key: string): Promise<void> {
  if (!host.auth) return
  // Where the cookies cannot be read, there is no session that could be ended.
  const session = await heldSession(profileOf(host, key), host.web).catch(() => null)
  if (!session) return
  try {
    await callAuthService(host, 'end-session', '/logout?scope=local', {}, await liveToken(host, session))
  } catch (failure) {
    host.onNotEnded(key, messageOf(failure))
  }
}

/** A token for ending the session, which takes one that has not expired. One that is renewed for it is not stored. */
async function liveToken(host: QuickSignInHost, session: ProfileSession): Promise<string> {
  if (isFresh(session, host.clock)) return session.token
  if (session.refreshToken === null) throw new Error('its sign-in has expired and holds no way to renew it')
  const body = { refresh_token: session.refreshToken }
  const renewed = await callAuthService(host, 'renew-session', '/token?grant_type=refresh_token', body)
  const token = filledText(fieldsOf(renewed).access_token)
  if (token === null) throw new Error('renewing it gave no session')
  return token
}
