import { messageOf } from '@quendal/desktop-plumbing/message-of'
import { fieldsOf, filledText } from '../outside-values'
import { heldSession, isFresh, type ProfileSession } from '../profile-session'
import { callAuthService } from './auth-service'
import { profileOf, type QuickSignInHost } from './host'

/** Ends the profile's own session on the server, and no other. It never rejects: the caller empties the profile anyway. */
export async function endSession(host: QuickSignInHost, key: string): Promise<void> {
  if (!host.auth) return
  // Cookies that cannot be read hold nothing that could be ended.
  const session = await heldSession(profileOf(host, key), host.web).catch(() => null)
  if (!session) return
  try {
    await callAuthService(host, 'end-session', '/logout?scope=local', {}, await liveToken(host, session))
  } catch (failure) {
    host.onNotEnded(key, messageOf(failure))
  }
}

/** Only a live token may end its session. A renewed one serves this one call and is not stored. */
async function liveToken(host: QuickSignInHost, session: ProfileSession): Promise<string> {
  if (isFresh(session, host.clock)) return session.token
  if (session.refreshToken === null) throw new Error('its sign-in has expired and holds no way to renew it')
  const body = { refresh_token: session.refreshToken }
  const renewed = await callAuthService(host, 'renew-session', '/token?grant_type=refresh_token', body)
  const token = filledText(fieldsOf(renewed).access_token)
  if (token === null) throw new Error('renewing it gave no session')
  return token
}
