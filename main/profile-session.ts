import { base64UrlToText } from '@quendal/auth/base64url'
import { type Clock, type Cookie, type Profile, systemClock } from '@quendal/window-layer/port'
import { fieldsOf, filledText } from './outside-values'

/** The web site's auth cookie. The legacy name is superseded and never read here. */
export const ORVEK_AUTH_COOKIE = { current: 'sb-orvek-auth-v2', legacy: 'sb-orvek-auth' } as const

const BASE64_PREFIX = 'base64-'
const FRESH_FOR_MS = 30_000

/** The key of the profile in which the person is signed in to the application itself. */
export const ACCOUNT_KEY = 'account'

/** The name of the storage profile on disk for an app's key, or for the account's. */
export function profileName(key: string): string {
  return `persist:${key}`
}

/** Somebody's session on the platform, as it stands in a storage profile's cookies. */
export interface ProfileSession {
  readonly token: string
  readonly refreshToken: string | null
  readonly userId: string
  /** Seconds since 1970. */
  readonly expiresAt: number | null
  readonly email: string | null
}

export type SignedIn = Pick<ProfileSession, 'token' | 'userId'>

/** The profile's session, whatever its age. It is read from the jar at each call; a failing jar rejects. */
export async function heldSession(profile: Pick<Profile, 'cookies'>, web: string): Promise<ProfileSession | null> {
  const value = authCookieValue(await profile.cookies.get(`${web}/`))
  return value === '' ? null : sessionFrom(value)
}

/** In the engine's files a later time would lie in the past. */
const LATEST_SECONDS = 2 ** 31 - 1
/** It says whose a profile is, at a site that nobody can have, and goes when that is emptied. */
const OWNER = { address: 'https://owner.invalid/', name: 'person', expires: LATEST_SECONDS } as const

/**
 * Who has signed in to the profile since it was last emptied. The web site can take their session away at any time, and all
 * else that its pages have stored of them stays.
 */
export async function ownerOf(profile: Pick<Profile, 'cookies'>, web: string): Promise<string | null> {
  // Both at once: the profile may be emptied right after.
  const [held, [noted]] = await Promise.all([heldSession(profile, web), profile.cookies.get(OWNER.address)])
  return held?.userId ?? filledText(noted?.value)
}

export function noteOwner({ cookies }: Pick<Profile, 'cookies'>, userId: string): Promise<void> {
  return cookies.set({ ...OWNER, value: userId })
}

/** The session that a response of the web site brings, whether or not a profile has taken it. */
export function sessionBroughtBy(headers: Headers): ProfileSession | null {
  const cookies = headers.getSetCookie().flatMap((line) => {
    const [, name, value] = /^([^=;]+)=([^;]*)/.exec(line) ?? []
    return name === undefined || value === undefined ? [] : { name: name.trim(), value: value.trim() }
  })
  const value = authCookieValue(cookies)
  return value === '' ? null : sessionFrom(value)
}

/** A token fit for a call, with its person. With `anyAge` it only says who is signed in: never call with it. */
export async function sessionIn(
  profile: Pick<Profile, 'cookies'>,
  web: string,
  anyAge = false,
  clock: Pick<Clock, 'now'> = systemClock,
): Promise<SignedIn | null> {
  const session = await heldSession(profile, web)
  return session && (anyAge || isFresh(session, clock)) ? { token: session.token, userId: session.userId } : null
}

/** Whether its token lives long enough for a call. One that names no expiry does. */
export function isFresh({ expiresAt }: ProfileSession, clock: Pick<Clock, 'now'>): boolean {
  return expiresAt === null || expiresAt * 1000 - clock.now() >= FRESH_FOR_MS
}

/** The whole cookie, else its chunks joined up to the first gap. */
function authCookieValue(cookies: readonly Pick<Cookie, 'name' | 'value'>[]): string {
  // One name can stand at several domain scopes, and an emptied copy must not hide a filled one.
  const filled = (name: string) => cookies.find((cookie) => cookie.name === name && cookie.value !== '')?.value
  const chunksFrom = (index: number): string => {
    const chunk = filled(`${ORVEK_AUTH_COOKIE.current}.${index}`)
    return chunk === undefined ? '' : chunk + chunksFrom(index + 1)
  }
  return filled(ORVEK_AUTH_COOKIE.current) ?? chunksFrom(0)
}

function sessionFrom(value: string): ProfileSession | null {
  const session = fieldsOf(decoded(value))
  const user = fieldsOf(session.user)
  const token = filledText(session.access_token)
  const userId = filledText(user.id)
  if (token === null || userId === null) return null
  return {
    token,
    refreshToken: filledText(session.refresh_token),
    userId,
    expiresAt: typeof session.expires_at === 'number' ? session.expires_at : null,
    email: filledText(user.email),
  }
}

function decoded(value: string): unknown {
  try {
    return JSON.parse(
      value.startsWith(BASE64_PREFIX) ? base64UrlToText(value.slice(BASE64_PREFIX.length)) : decodeURIComponent(value),
    )
  } catch {
    // A cookie that is cut short or garbled is no session.
    return null
  }
}
