import type { Page } from '@quendal/window-layer/port'
import { whicheverWay } from '../steps'
import { startsSignOut } from './sign-in-addresses'

/**
 * Takes over the web site's "Sign out" in a page that is not an app's own. The web site's steps would end the session of that
 * page alone, or lead to the browser. Returns whether the address is that.
 */
export function takeOverSignOut(page: Page, address: string, web: string, signOut?: () => Promise<void>): boolean {
  if (!signOut || !startsSignOut(address, web)) return false
  void whicheverWay(page.takePress().then((isPressed) => (isPressed ? signOut() : undefined)))
  return true
}
