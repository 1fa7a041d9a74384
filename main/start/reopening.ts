import type { FirstScreenMode } from '@quendal/bridges/contract'
import type { DesktopWindow } from '@quendal/window-layer/port'
import type { Application } from './application'

interface LostWindows {
  /** The keys of the apps, the one in front last. */
  readonly keys: readonly string[]
  readonly home: FirstScreenMode | null
  readonly homeInFront: boolean
}

/** When the window process has died and a new one stands, the apps that were open come back, and so does the home. */
export function reopenLostWindows(application: Application): void {
  const { layer, windows, firstScreen } = application
  /** The apps to open again, the one in front last. The new process can die too before it is ready, so they add up. */
  const keys = new Set<string>()
  let home: FirstScreenMode | null = null
  let homeInFront = false

  layer.app.on('windows-lost', () => {
    const front = windows.frontKey()
    for (const { key } of windows.all()) if (key !== front) keys.add(key)
    if (front !== null) keys.add(front)
    if (layer.windows.all().length === 0) return
    // The web site's own windows are not brought back, so the home stands in for them.
    if (firstScreen.window || keys.size === 0) home = firstScreen.window ? firstScreen.mode : 'welcome'
    homeInFront = front === null
  })
  layer.app.on('windows-possible', () => {
    openAgain(application, { keys: [...keys], home, homeInFront })
    keys.clear()
    home = null
  })
}

function openAgain(application: Application, { keys, home, homeInFront }: LostWindows): void {
  const { installed, windows, firstScreen, opener } = application
  if (home && !homeInFront) firstScreen.show()
  for (const key of keys) {
    const app = installed.get(key)
    if (app) opener.open(app.pointer, { behindHome: homeInFront })
  }
  if (home && homeInFront) firstScreen.show(home)
  else keepInFront(application, windows.get(keys.at(-1) ?? null)?.window)
}

/** Brings this window to the front again after each that shows later, since each takes the focus when it does. */
function keepInFront({ layer }: Application, front: DesktopWindow | undefined): void {
  for (const window of layer.windows.all()) {
    if (window !== front) window.once('shown', () => setImmediate(() => front?.focus()))
  }
}
