import type { Profile } from '@quendal/window-layer/port'
import { ORVEK_AUTH_COOKIE } from '../profile-session'

/** The auth cookie's value, as the web site writes it. */
export function sessionCookieValue(session: object): string {
  return `base64-${Buffer.from(JSON.stringify(session)).toString('base64url')}`
}

/** Signs the profile in without a request. */
export function putSession(profile: Profile, web: string, session: object): Promise<void> {
  return profile.cookies.set({ address: web, name: ORVEK_AUTH_COOKIE.current, value: sessionCookieValue(session) })
}
