import { isSafeKey, pointerKey } from '../pointer'
import { ACCOUNT_KEY, heldSession, keptProfile } from '../profile-session'
import { STRIP_PROFILE } from '../strip'
import { whicheverWay } from '../whichever-way'
import { formOf } from '../windows/forms'
import type { Application } from './application'

/** Of the first screen, and of every built page. */
const DEFAULT_PROFILE = undefined

/**
 * Nothing in a start takes as long as the engine's processes, and no window may be made before the account is
 * settled. So those that this start will most likely need are started side by side, ahead of their windows.
 */
export function warmProfiles({ layer, brand, addresses, installed, opener }: Application): void {
  const linked = opener.pointersIn(layer.app.args)
  const wanted = linked.length > 0 ? linked.map((pointer) => installed.get(pointerKey(pointer))) : [installed.last()]
  // Only installed apps: any other would be given a folder that nobody removes.
  const apps = wanted.flatMap((entry) => (entry && isSafeKey(entry.key) ? entry : []))
  const profiles = [
    ...(linked.length > 0 ? [] : [DEFAULT_PROFILE]),
    ...apps.map(({ key, pointer }) => (formOf(pointer) === 'built' ? DEFAULT_PROFILE : keptProfile(key))),
    ...(brand || apps.length === 0 ? [] : [STRIP_PROFILE]),
  ]
  const [first, ...others] = profiles.map((name) => layer.profile(name))
  first?.warm()
  // A profile's first read starts the process that holds its cookies.
  if (!brand) void whicheverWay(heldSession(layer.profile(keptProfile(ACCOUNT_KEY)), addresses.web))
  for (const profile of others) profile.warm()
}
