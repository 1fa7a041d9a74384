import type { Application } from './application'
import { afterLastWindow } from './last-window'

/** What the application does when the system, or a window, tells it something. */
export function hookEvents(application: Application): void {
  const { layer, brand, state, installed, windows, firstScreen, opener, menus, onAppsChanged } = application
  const { app } = layer
  let homeClosedLast = false

  app.on('second-start', async (args) => {
    await app.whenReady()
    if (!opener.openFromArgs(args) && windows.count() === 0) opener.showAnApp()
  })

  app.on('window-created', (window) =>
    window.once('closed', () => {
      homeClosedLast = firstScreen.wasFirstScreen(window)
      setImmediate(() => menus.rebuild())
    }),
  )

  app.on('window-focused', (window) => {
    const key = windows.keyOfWindow(window)
    if (key !== null && !state.quitting) installed.setLast(key)
    setImmediate(onAppsChanged)
  })

  app.on('all-windows-closed', () => {
    if (state.removing > 0 || state.quitting) return
    const next = afterLastWindow({ mac: app.system === 'darwin', stamped: brand !== null, homeClosedLast })
    if (next === 'quit') app.quit()
    if (next === 'show-home') firstScreen.show()
  })

  app.on('dock-pressed', (anyWindowVisible) => {
    if (!anyWindowVisible && (!brand || windows.count() === 0)) firstScreen.show()
  })
}
