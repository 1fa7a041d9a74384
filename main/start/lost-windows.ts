import type { FirstScreenMode } from '@quendal/bridges/contract'
import type { Application } from './application'

/** When the window process has died and a new one stands, the apps that were open come back, and so does the home. */
export function reopenLostWindows({ layer, installed, windows, firstScreen, opener }: Application): void {
  /** The app in front comes last. The new process can die before it is ready, so this adds up until one is. */
  const keys = new Set<string>()
  let home: FirstScreenMode | null = null
  let homeInFront = false

  /** Each window takes the focus when it shows, and their pages are ready in any order. */
  function keepInFront(key: string | undefined): void {
    const front = key === undefined ? undefined : windows.get(key)?.window
    for (const window of layer.windows.all()) {
      if (window !== front) window.once('shown', () => setImmediate(() => front?.focus()))
    }
  }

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
    if (home && !homeInFront) firstScreen.show()
    for (const key of keys) {
      const entry = installed.get(key)
      if (entry) opener.open(entry.pointer, { behindHome: homeInFront })
    }
    if (home && homeInFront) firstScreen.show(home)
    else keepInFront([...keys].at(-1))
    keys.clear()
    home = null
  })
}
