import type { BuiltBridge } from '@quendal/bridges/contract'
import { settings } from '@quendal/settings'

/** What the platform's services say of a session that they have ended. */
const ENDED_SIGN_IN = /session_ended|missing_session|This sign-in has ended/i
const SAID_LIMIT = 500

const PLATFORM_ORIGINS = [settings.web, settings.database, settings.chat].map((address) => new URL(address).origin)

/** Any server that a page reads from could say the words. Only the platform's own may end a sign-in. */
const isFromPlatform = (address: string) => PLATFORM_ORIGINS.includes(URL.parse(address)?.origin ?? '')

/** Where a response comes from. After a redirect that is not where the request went. */
const addressOf = (response: Response, input: RequestInfo | URL) =>
  response.url || (input instanceof Request ? input.url : String(input))

/** Whether the platform no longer knows the session; false also while that can't be found out. */
export async function hasSignInEnded(bridge: Pick<BuiltBridge, 'session'>, send: typeof fetch): Promise<boolean> {
  const held = await bridge.session()
  if (!held) return true
  // The token may have expired, which the platform refuses as well.
  if (held.offline) return false
  const headers = { apikey: settings.publishableKey, authorization: `Bearer ${held.accessToken}` }
  const { status } = await send(`${settings.database}/auth/v1/user`, { headers })
  return status === 401 || status === 403
}

/**
 * A `fetch` that tells once, in the server's words, when a response says that the sign-in has ended.
 *
 * A refusal also quotes what it refuses, such as the name of a column that an app has asked for. So the words alone end
 * nothing: the person would be signed out, and lose what they haven't sent, as any app likes.
 */
export function signInWatchFetch(
  send: typeof fetch,
  hasEnded: () => Promise<boolean>,
  onEnded: (said: string) => void,
): typeof fetch {
  let isBeingEnded = false

  async function watch(response: Response): Promise<void> {
    const said = await response.text()
    if (isBeingEnded || !ENDED_SIGN_IN.test(said)) return
    isBeingEnded = true
    isBeingEnded = await hasEnded().catch(() => false)
    if (isBeingEnded) onEnded(said.slice(0, SAID_LIMIT))
  }

  return async (input, init) => {
    const response = await send(input, init)
    if (!isBeingEnded && response.status >= 400 && isFromPlatform(addressOf(response, input))) {
      // A response that breaks off says nothing of the sign-in.
      watch(response.clone()).catch(() => {})
    }
    return response
  }
}

export function installSignInWatch(bridge: Pick<BuiltBridge, 'session'> & Partial<Pick<BuiltBridge, 'signOut'>>): void {
  if (!bridge.signOut) return
  const signOut = bridge.signOut.bind(bridge)
  const send = window.fetch.bind(window)
  window.fetch = signInWatchFetch(
    send,
    () => hasSignInEnded(bridge, send),
    (said) => {
      console.warn(`company-app: the sign-in has ended on the server; signing out of this app: ${said}`)
      signOut(true).catch((failure: unknown) =>
        console.error('company-app: signing out an ended sign-in failed', failure),
      )
    },
  )
}
