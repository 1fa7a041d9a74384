import { recording } from '../errors'
import { ACCOUNT_KEY, keptProfile } from '../profile-session'
import type { Services } from '../services'
import type { Application } from './application'

/** The first quit is held until every sign-in is on disk, and no launcher, removal or sign-out is half done. */
export function hookQuit(application: Application): void {
  const { layer, state, launchers, builtForm, windows, endFaceDrawings } = application
  let flushed = false
  layer.app.on('before-quit', (quit) => {
    state.quitting = true
    endFaceDrawings()
    launchers?.stop()
    builtForm.stopBuilt()
    if (flushed) return
    quit.cancel()
    // Cut short, these would leave a profile signed in that the person believes empty.
    const leaving = [...state.removals.values(), windows.signOuts.left()]
    void Promise.allSettled([...flushCookies(application), launchers?.settled(), ...leaving]).then(() => {
      flushed = true
      layer.app.quit()
    })
  })
}

function flushCookies({ layer, installed, signIn, record }: Services): Promise<void>[] {
  const keys = [...installed.all().map(({ key }) => key), ...(signIn.accountWide ? [ACCOUNT_KEY] : [])]
  return keys.map((key) =>
    recording(record, { what: 'cookies-not-written', profile: key }, () =>
      layer.profile(keptProfile(key)).cookies.flush(),
    ),
  )
}
