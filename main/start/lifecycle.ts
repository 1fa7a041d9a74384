// What becomes of a running copy as a whole, from its first processes to its quit.
import { formOf } from '../app-windows'
import { recording } from '../errors'
import { isSafeKey, pointerKey } from '../pointer'
import { ACCOUNT_KEY, profileName } from '../profile-session'
import type { Services } from '../services'
import { comeForward } from '../windows'
import type { Application } from './application'
import { reopenLostWindows } from './reopening'

/** The storage profile of the first screen, and of every built page. */
const DEFAULT_PROFILE = undefined

/**
 * How long a quit waits for others: for a server that may not be reached, and for the engine's processes, of which a
 * frozen one never answers.
 */
const QUIT_WAITS_MS = 3000

/** How long a quit takes from the press on, whatever hangs. Ending the processes comes after this. */
const QUIT_WITHIN_MS = 4500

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
function warmProfiles({ layer, installed, opener }: Application): void {
  const linked = opener.pointersIn(layer.app.args)
  const wanted = linked.length > 0 ? linked.map((pointer) => installed.get(pointerKey(pointer))) : [installed.last()]
  // This leaves out apps that are not installed: each would be given a folder that nobody removes.
  const apps = wanted.flatMap((app) => (app && isSafeKey(app.key) ? app : []))
  const profiles = [
    ...(linked.length > 0 ? [] : [DEFAULT_PROFILE]),
    ...apps.map(({ key, pointer }) => (formOf(pointer) === 'built' ? DEFAULT_PROFILE : profileName(key))),
  ]
  for (const name of profiles) layer.profile(name).warm()
}

function followWindows({ layer, brand, state, installed, windows, firstScreen, opener, menus }: Application): void {
  const { app } = layer
  let homeClosedLast = false

  app.on('second-start', async (args, handOver) => {
    // Whatever it opened now would go with this copy, and the person would see nothing at all.
    if (state.quitting) return handOver.cancel()
    await app.whenReady()
    if (opener.openFromArgs(args)) return
    if (windows.count() === 0) opener.showAnApp()
    // A press on the icon that brought up nothing would look like a fault.
    else comeForward(app, windows.get(windows.frontKey())?.window ?? layer.windows.focused())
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
    if (brand || (homeClosedLast && app.system !== 'darwin')) void quitWithLastWindow()
    else if (!homeClosedLast) firstScreen.show()
  })
  /** Whoever stays for a file that is still being saved has a window again. */
  async function quitWithLastWindow(): Promise<void> {
    const mayQuit = await app.mayQuit()
    if (layer.windows.all().length > 0) return
    if (mayQuit) app.quit()
    else firstScreen.show()
  }
  app.on('dock-pressed', (anyWindowVisible) => {
    if (!anyWindowVisible && (!brand || windows.count() === 0)) firstScreen.show()
  })
}

/**
 * The first quit waits until every sign-in is on disk, and no launcher, removal or sign-out is half done. What hangs is
 * left to the next start.
 */
function finishBeforeQuit(application: Application): void {
  const { layer, state, launchers, builtForm, windows, endFaceDrawings } = application
  let flushed = false
  layer.app.on('before-quit', (quit) => {
    state.quitting = true
    endFaceDrawings()
    launchers?.stop()
    builtForm.stopBuilt()
    if (flushed) return
    quit.cancel()
    for (const appWindow of windows.all()) if (appWindow.form === 'quick') windows.signOuts.endHops(appWindow)
    const emptied = state.emptying.ended().then(() => sessionsEnded(application))
    const flushedCookies = atMost(application, Promise.all(flushCookies(application)))
    const finished = Promise.allSettled([flushedCookies, launchers?.settled(), emptied])
    const left = quit.askedAt + QUIT_WITHIN_MS - layer.clock.now()
    // Whoever has thought about a page that was still saving has taken up that time.
    void atMost(application, finished, Math.max(left, 1000)).then(() => {
      flushed = true
      layer.app.quit()
    })
  })
}

/** That the server hears of ended sessions is worth a short wait, and no more: nothing of them is left here. */
function sessionsEnded(application: Application): Promise<void> {
  const { signIn, builtForm } = application
  return atMost(application, Promise.all([signIn.sessionsEnded(), builtForm.sessionsEnded()]))
}

async function atMost(
  { layer }: Pick<Services, 'layer'>,
  work: Promise<unknown>,
  ms: number = QUIT_WAITS_MS,
): Promise<void> {
  const { promise: waitedEnough, resolve } = Promise.withResolvers<void>()
  const cancelTimer = layer.clock.after(ms, resolve)
  await Promise.race([work, waitedEnough]).finally(cancelTimer)
}

function flushCookies({ layer, installed, signIn, record }: Services): Promise<void>[] {
  const keys = [...installed.all().map(({ key }) => key), ...(signIn.accountWide ? [ACCOUNT_KEY] : [])]
  return keys.map((key) =>
    recording(record, { what: 'cookies-not-written', profile: key }, () =>
      layer.profile(profileName(key)).cookies.flush(),
    ),
  )
}
