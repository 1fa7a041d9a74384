import { recording } from '../errors'
import { ACCOUNT_KEY, keptProfile } from '../profile-session'
import type { Services } from '../services'

/** The first quit is held until every sign-in is on disk and no launcher is half made. */
export function hookQuit(services: Services): void {
  const { layer, state, launchers, builtForm, endFaceDrawings } = services
  let flushed = false
  layer.app.on('before-quit', (quit) => {
    state.quitting = true
    endFaceDrawings()
    launchers?.stop()
    builtForm.stopBuilt()
    if (flushed) return
    quit.cancel()
    void Promise.allSettled([...flushCookies(services), launchers?.settled()]).then(() => {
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
