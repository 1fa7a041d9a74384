import { sessionViewOfClaims } from '@quendal/auth/custody/session-view'
import type { SessionCustodyStore } from '@quendal/auth/custody/store'
import { custodyStoreOver } from '@quendal/auth/custody/token-store'
import type { OrganizationBridge } from '@quendal/auth/organization'
import { fieldOf } from '@quendal/kit/unknown-value'
import { tokenClaims } from './token-claims'

/** What the connection needs of a built page's bridge. The whole contract is in `bridges/`, which `shared/` does not know. */
export interface PageBridge extends OrganizationBridge {
  /** `refused` is a token that the platform no longer takes, which is not given again. */
  session(refused?: string): Promise<{ readonly accessToken: string } | null | undefined>
  signOut?(): Promise<unknown>
}

const NAME = 'companyApp'

let taken: PageBridge | null = null

/** The page's bridge; null where the page runs outside the application. A caller that knows its whole type names it. */
export function companyAppBridge<Bridge extends PageBridge = PageBridge>(): Bridge | null {
  const bridge = taken ?? fieldOf(globalThis, NAME)
  return typeof fieldOf(bridge, 'session') === 'function' ? (bridge as Bridge) : null
}

/**
 * Takes the bridge off the window, where code that organizations store would find the person's session. A page calls
 * it at its start, before any such code runs.
 */
export function takeCompanyAppBridge<Bridge extends PageBridge = PageBridge>(): Bridge | null {
  const bridge = companyAppBridge<Bridge>()
  taken = bridge
  if (bridge) Reflect.deleteProperty(globalThis, NAME)
  return bridge
}

/** A token past its expiry still names its person: the desktop hands over the last one it holds while offline. */
const sessionViewOfBridgeToken = sessionViewOfClaims

/**
 * The sign-in that the desktop process holds. Every read asks it, so the page keeps and renews nothing itself. `userId`
 * is whose page it is; without it, whoever is named first. Anybody else counts as nobody, or what was typed here would
 * be saved in their name.
 */
export function bridgeCustodyStore(bridge: PageBridge, userId?: string): SessionCustodyStore {
  let owner: unknown = userId
  let given: string | undefined
  const ask = async (refused?: string) => {
    const token = (await bridge.session(refused))?.accessToken
    const person = tokenClaims(token)?.sub
    owner ??= person
    given = person === owner ? token : undefined
    return given
  }
  return custodyStoreOver(
    {
      endpoint: 'my-orvek:bridge',
      accessToken: () => ask(),
      refresh: () => ask(given),
      signOut: bridge.signOut?.bind(bridge),
    },
    sessionViewOfBridgeToken,
  )
}
