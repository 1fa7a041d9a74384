import { LOCAL_APEX } from '@quendal/settings'
import type { Context } from 'hono'
import { deleteCookie, getCookie, setCookie } from 'hono/cookie'
import type { Session, SignedIn } from '../auth/sessions'
import { nowInSeconds } from '../auth/tokens'
import type { Services } from '../services'

const NAME = 'sb-orvek-auth-v2'
const PREFIX = 'base64-'
const CHUNK_LENGTH = 3180
const RENEW_WITHIN_SECONDS = 60

export const COOKIE_OPTIONS = { path: '/', secure: true, httpOnly: true, sameSite: 'Lax' } as const

/** For the apex, so that the chat knows the person too. */
const OPTIONS = { ...COOKIE_OPTIONS, domain: `.${LOCAL_APEX}`, maxAge: 365 * 86_400 }

/** Puts these cookies in the place of whatever parts of a session the browser holds. */
function replaceCookies(c: Context, cookies: ReadonlyMap<string, string>): void {
  for (const name of Object.keys(getCookie(c))) {
    if ((name === NAME || /^sb-orvek-auth-v2\.\d+$/.test(name)) && !cookies.has(name)) deleteCookie(c, name, OPTIONS)
  }
  for (const [name, value] of cookies) setCookie(c, name, value, OPTIONS)
}

function writeSession(c: Context, session: Session): void {
  const value = PREFIX + Buffer.from(JSON.stringify(session)).toString('base64url')
  const chunks = value.match(new RegExp(`.{1,${CHUNK_LENGTH}}`, 'g')) ?? []
  replaceCookies(c, new Map(chunks.map((chunk, at) => [chunks.length === 1 ? NAME : `${NAME}.${at}`, chunk])))
}

function readSession(c: Context): Session | undefined {
  const cookies = getCookie(c)
  let chunks = ''
  for (let at = 0; cookies[`${NAME}.${at}`]; at++) chunks += cookies[`${NAME}.${at}`]
  const value = cookies[NAME] || chunks
  try {
    return JSON.parse(
      value.startsWith(PREFIX) ? Buffer.from(value.slice(PREFIX.length), 'base64url').toString() : value,
    )
  } catch {
    // No cookie, or a damaged one: nobody is signed in.
    return undefined
  }
}

/** A new access token. The refresh token stays: a window's requests run side by side, and some store no cookies. */
export async function refreshCookie(c: Context, { sessions }: Services, signedIn: SignedIn): Promise<Session> {
  const session = await sessions.withAccessToken(signedIn, readSession(c)?.refresh_token ?? '')
  writeSession(c, session)
  return session
}

/** Who the browser is signed in as. A token near its end is replaced. */
export async function visitorOf(c: Context, services: Services): Promise<SignedIn | undefined> {
  const held = readSession(c)
  const signedIn = held && (await services.sessions.holderOf(held.access_token))
  if (signedIn && held.expires_at < nowInSeconds() + RENEW_WITHIN_SECONDS) await refreshCookie(c, services, signedIn)
  return signedIn || undefined
}

/** Gives the browser a session of its own. */
export async function signIn(c: Context, { sessions }: Services, personId: string): Promise<Session> {
  const session = await sessions.begin(personId)
  writeSession(c, session)
  return session
}

export async function signOut(c: Context, { sessions }: Services): Promise<void> {
  const held = readSession(c)
  const signedIn = held && (await sessions.holderOf(held.access_token))
  if (signedIn) await sessions.end(signedIn, 'local')
  replaceCookies(c, new Map())
}
