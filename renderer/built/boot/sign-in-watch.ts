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

/** A `fetch` that tells once, in the server's words, when a response says that the sign-in has ended. */
export function signInWatchFetch(send: typeof fetch, onEnded: (said: string) => void): typeof fetch {
  let hasFired = false

  async function watch(response: Response): Promise<void> {
    const said = await response.text()
    if (hasFired || !ENDED_SIGN_IN.test(said)) return
    hasFired = true
    onEnded(said.slice(0, SAID_LIMIT))
  }

  return async (input, init) => {
    const response = await send(input, init)
    if (!hasFired && response.status >= 400 && isFromPlatform(addressOf(response, input))) {
      // A response that breaks off says nothing of the sign-in.
      watch(response.clone()).catch(() => {})
    }
    return response
  }
}

export function installSignInWatch(bridge: Partial<Pick<BuiltBridge, 'signOut'>>): void {
  if (!bridge.signOut) return
  const signOut = bridge.signOut.bind(bridge)
  window.fetch = signInWatchFetch(window.fetch.bind(window), (said) => {
    console.warn(`company-app: the sign-in has ended on the server; signing out of this app: ${said}`)
    signOut().catch((failure: unknown) => console.error('company-app: signing out an ended sign-in failed', failure))
  })
}
