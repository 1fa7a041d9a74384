// What becomes of a running copy as a whole, from its first processes to its quit.
import type { FirstScreenMode } from '@quendal/bridges/contract'
import { formOf } from '../app-windows'
import { recording } from '../errors'
import { isSafeKey, pointerKey } from '../pointer'
import { ACCOUNT_KEY, heldSession, profileName } from '../profile-session'
import type { Services } from '../services'
import { whicheverWay } from '../steps'
import { STRIP_PROFILE } from '../strip'
import type { Application } from './application'

/** The storage profile of the first screen, and of every built page. */
const DEFAULT_PROFILE = undefined

const QUIT_WAITS_FOR_SERVER_MS = 3000

export function beginLife(application: Application): void {
  followWindows(application)
  reopenLostWindows(application)
  finishBeforeQuit(application)
  warmProfiles(application)
}

/**
 * Nothing in a start takes as long as the engine's processes, and no window may be made before the account is
 * settled. So those that this start will most likely need are started side by side, ahead of their windows.
 */
function warmProfiles({ layer, brand, addresses, installed, opener }: Application): void {
  const linked = opener.pointersIn(layer.app.args)
  const wanted = linked.length > 0 ? linked.map((pointer) => installed.get(pointerKey(pointer))) : [installed.last()]
  // This leaves out apps that are not installed: each would be given a folder that nobody removes.
  const apps = wanted.flatMap((app) => (app && isSafeKey(app.key) ? app : []))
  const profiles = [
    ...(linked.length > 0 ? [] : [DEFAULT_PROFILE]),
    ...apps.map(({ key, pointer }) => (formOf(pointer) === 'built' ? DEFAULT_PROFILE : profileName(key))),
    ...(brand || apps.length === 0 ? [] : [STRIP_PROFILE]),
  ]
  const [first, ...others] = profiles.map((name) => layer.profile(name))
  first?.warm()
  // The first read of a profile's cookies starts a process for them, which takes a while.
  if (!brand) void whicheverWay(heldSession(layer.profile(profileName(ACCOUNT_KEY)), addresses.web))
  for (const profile of others) profile.warm()
}

function followWindows({ layer, brand, state, installed, windows, firstScreen, opener, menus }: Application): void {
  const { app } = layer
  let homeClosedLast = false

  app.on('second-start', async (args, handOver) => {
    // Whatever it opened now would go with this copy, and the person would see nothing at all.
    if (state.quitting) return handOver.cancel()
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
    setImmediate(() => {
      menus.rebuild()
      windows.stripsChanged()
    })
  })
  app.on('all-windows-closed', () => {
    if (state.removing > 0 || state.quitting) return
    // A stamped build ends with its app. Else the last app leads home, and the home ends the application.
    if (brand) app.quit()
    else if (!homeClosedLast) firstScreen.show()
    else if (app.system !== 'darwin') app.quit()
  })
  app.on('dock-pressed', (anyWindowVisible) => {
    if (!anyWindowVisible && (!brand || windows.count() === 0)) firstScreen.show()
  })
}

/** When the window process has died and a new one stands, the apps that were open come back, and so does the home. */
function reopenLostWindows({ layer, installed, windows, firstScreen, opener }: Application): void {
  /** The apps to open again, the one in front last. The new process can die too before it is ready, so they add up. */
  const keys = new Set<string>()
  let home: FirstScreenMode | null = null
  let homeInFront = false

  /** Brings this app to the front again after each window that shows later, since each takes the focus when it does. */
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
      const app = installed.get(key)
      if (app) opener.open(app.pointer, { behindHome: homeInFront })
    }
    if (home && homeInFront) firstScreen.show(home)
    else keepInFront([...keys].at(-1))
    keys.clear()
    home = null
  })
}

/** The first quit waits until every sign-in is on disk, and no launcher, removal or sign-out is half done. */
function finishBeforeQuit(application: Application): void {
  const { layer, state, launchers, builtForm, windows, signIn, endFaceDrawings } = application
  let flushed = false
  layer.app.on('before-quit', (quit) => {
    state.quitting = true
    endFaceDrawings()
    launchers?.stop()
    builtForm.stopBuilt()
    if (flushed) return
    quit.cancel()
    for (const appWindow of windows.all()) if (appWindow.form === 'quick') windows.signOuts.endHops(appWindow)
    state.emptying.during([ACCOUNT_KEY], signIn.abandonReset())
    // If this were cut short, a profile would stay signed in that the person believes to be empty.
    const emptied = state.emptying.ended().then(() => sessionsEnded(application))
    void Promise.allSettled([...flushCookies(application), launchers?.settled(), emptied]).then(() => {
      flushed = true
      layer.app.quit()
    })
  })
}

/** That the server hears of ended sessions is worth a short wait, and no more: nothing of them is left here. */
async function sessionsEnded({ layer, signIn, builtForm }: Application): Promise<void> {
  const { promise: waitedEnough, resolve } = Promise.withResolvers<void>()
  const cancelTimer = layer.clock.after(QUIT_WAITS_FOR_SERVER_MS, resolve)
  await Promise.race([Promise.all([signIn.sessionsEnded(), builtForm.sessionsEnded()]), waitedEnough])
  cancelTimer()
}

function flushCookies({ layer, installed, signIn, record }: Services): Promise<void>[] {
  const keys = [...installed.all().map(({ key }) => key), ...(signIn.accountWide ? [ACCOUNT_KEY] : [])]
  return keys.map((key) =>
    recording(record, { what: 'cookies-not-written', profile: key }, () =>
      layer.profile(profileName(key)).cookies.flush(),
    ),
  )
}
