/*
 * Signs people in by password, code, link, OAuth or tokens from elsewhere, for clients with and
 * without a custody store. The password, code and link ways share signInBy, which looks up in WAYS
 * what to call on either side. Calls that can bring a new person to the page go through
 * changingPerson; merely mailing a code or starting OAuth does not, since nobody is signed in yet.
 * Where a session is a must, required turns an absent one into a SignInError naming the called
 * function.
 */
import type { Session, SessionTokens } from '../custody/auth-client'
import { custodyStoreOf } from '../custody/registry'
import type { SessionUser } from '../custody/session-view'
import { SignInError } from '../sign-in-error'
import { changingPerson } from './person'
import { authFor, custodyRefusal, dataOf } from './refusals'

/**
 * Both parts are present; required is the gate that turns a MaybeSignedIn into this.
 */
export interface SignedIn {
  readonly session: Session
  readonly person: SessionUser
}

/** A code may confirm an address without signing anybody in. */
export interface MaybeSignedIn {
  readonly session: Session | null
  readonly person: SessionUser | null
}

export interface OAuthRequest {
  readonly provider: string
  readonly options?: { readonly skipBrowserRedirect?: boolean; readonly [option: string]: unknown }
}

/** Each way of signing in: the custody store's action, the auth client's operation, and what it was done with. */
const WAYS = {
  signInWithPassword: { action: 'password', operation: 'signInWithPassword', from: 'the sign-in' },
  verifyOtp: { action: 'verify-otp', operation: 'verifyOtp', from: 'the code' },
  verifyMagicLink: { action: 'verify-otp', operation: 'verifyOtp', from: 'the link' },
} as const

/**
 * Either half missing is a failure, so a session without a person is refused too. `from` only
 * completes the message, as in "no session came back from the link".
 */
function required(door: string, from: string, { session, person }: MaybeSignedIn): SignedIn {
  if (!session || !person) throw new SignInError(door, `no session came back from ${from}`)
  return { session, person }
}

/**
 * The store answers with a session alone, so the person is read from it; no session gives null for
 * both.
 */
const withPerson = (session: Session | null): MaybeSignedIn => ({ session, person: session?.user ?? null })

/**
 * Under custody an answer without a session throws. The auth client's answer is passed on as it
 * came, nulls included, and the caller decides whether that will do.
 */
async function signInBy(door: keyof typeof WAYS, client: object, parameters: object): Promise<MaybeSignedIn> {
  const { action, operation, from } = WAYS[door]
  const store = custodyStoreOf(client)
  if (store) return required(door, from, withPerson(await changingPerson(client, store.act(action, parameters))))
  // `operation` is a literal from WAYS, so authFor is asked for the very method that is then
  // called.
  const result = await changingPerson(client, authFor(door, client, operation)[operation](parameters))
  const { session, user } = dataOf(door, result)
  return { session, person: user }
}

export function signInWithPassword(client: object, credentials: object): Promise<MaybeSignedIn> {
  return signInBy('signInWithPassword', client, credentials)
}

export function verifyOtp(client: object, parameters: object): Promise<MaybeSignedIn> {
  return signInBy('verifyOtp', client, parameters)
}

export async function verifyMagicLink(client: object, tokenHash: string): Promise<SignedIn> {
  const door = 'verifyMagicLink'
  // The second check matters for the auth client's path, where signInBy may return nulls. Unlike
  // verifyOtp, this function promises a session.
  return required(door, WAYS[door].from, await signInBy(door, client, { type: 'magiclink', token_hash: tokenHash }))
}

/** Has a code or a link mailed. */
export async function signInWithOtp(client: object, parameters: object): Promise<void> {
  const door = 'signInWithOtp'
  const store = custodyStoreOf(client)
  if (store) await store.call('otp-send', parameters)
  else dataOf(door, await authFor(door, client, door).signInWithOtp(parameters))
}

export async function signInWithOAuth(
  client: object,
  { provider, options }: OAuthRequest,
): Promise<{ readonly provider: string; readonly url: string | null }> {
  const door = 'signInWithOAuth'
  const store = custodyStoreOf(client)
  if (!store) {
    // This path assigns no address to the page; it only reports what the auth client answered.
    const started = dataOf(door, await authFor(door, client, door).signInWithOAuth({ provider, options }))
    return { provider: started.provider, url: started.url ?? null }
  }
  const started = await store.call('oauth-start', { provider, options })
  // The store's answer is loosely typed, so anything but a non-empty string becomes null and leads
  // nowhere.
  const url = typeof started.url === 'string' && started.url !== '' ? started.url : null
  const page = globalThis as { readonly location?: { assign(address: string): void } }
  // Outside a browser there is no `location`, and the optional call does nothing. The address is
  // returned in either case, so a caller that sets skipBrowserRedirect can open it itself.
  if (url && !options?.skipBrowserRedirect) page.location?.assign(url)
  return { provider: typeof started.provider === 'string' ? started.provider : provider, url }
}

export async function installSession(client: object, tokens: SessionTokens): Promise<SignedIn> {
  const door = 'installSession'
  // Checked before the tokens are used, so under custody they are refused without reaching any
  // auth client.
  if (custodyStoreOf(client)) {
    throw custodyRefusal(door, 'this page holds its session on the server; a refresh token is never installed here')
  }
  const result = await changingPerson(client, authFor(door, client, 'setSession').setSession(tokens))
  const { session, user } = dataOf(door, result)
  return required(door, 'the tokens', { session, person: user })
}

/** Takes over a session that another app handed on. Under custody the tokens go to the store and are not kept here. */
export async function installHandedSession(client: object, tokens: SessionTokens): Promise<SignedIn> {
  const store = custodyStoreOf(client)
  // Errors on this path carry the name installSession, because the whole job is passed on.
  if (!store) return installSession(client, tokens)
  // Just these two fields are sent on, whatever else the object holds.
  const { access_token, refresh_token } = tokens
  const session = await changingPerson(client, store.act('handed-adopt', { access_token, refresh_token }))
  return required('installHandedSession', 'the handed tokens', withPerson(session))
}
