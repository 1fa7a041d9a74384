import type { Clock } from '@quendal/window-layer/port'
import type { WaitingPlace } from '../screens'
import type { BuiltApp } from './built-app'

const FIRST_PAUSE_MS = 1000
const LONGEST_PAUSE_MS = 30_000

type App = Pick<BuiltApp, 'session'> & { readonly signIn: Pick<BuiltApp['signIn'], 'failure'> }

/**
 * For a page that says "Signed out" to somebody whom the platform may know all the same: tries to sign them in without
 * a press, ever more rarely, until that is done or refused. The page's next load ends this.
 */
export function signInLater(clock: Clock, place: WaitingPlace, app: App, onSignedIn: () => void): void {
  if (place.stopWatchingOnline) return
  let cancelTimer = () => {}
  const stop = () => {
    cancelTimer()
    place.stopWatchingOnline = null
  }
  const tryAfter = (pause: number) => {
    cancelTimer = clock.after(pause, async () => {
      // The page asks again once it is drawn, and tells the person what is wrong.
      const session = await app.session().catch(() => null)
      if (place.stopWatchingOnline !== stop) return
      const { failure } = app.signIn
      if (!session && failure !== null && failure !== 'refused') return tryAfter(Math.min(2 * pause, LONGEST_PAUSE_MS))
      stop()
      if (session) onSignedIn()
    })
  }
  place.stopWatchingOnline = stop
  tryAfter(FIRST_PAUSE_MS)
}
