import { isHttpsAddress } from '../places'
import { beginTurn, problemKindFor, showScreen } from '../screens'
import { whicheverWay } from '../steps'
import type { AppProfiles } from './app-profiles'
import { type QuickWindow, setUpdated } from './app-window'
import type { AppWindowsHost } from './host'
import type { OpenWindows } from './open-windows'
import type { PublishedReader } from './published-reader'
import type { SignInFromAccount } from './sign-in-from-account'
import type { WindowSignOuts } from './sign-outs'

interface Neighbours {
  readonly windows: OpenWindows
  readonly reader: PublishedReader
  readonly profiles: AppProfiles
  readonly fromAccount: SignInFromAccount
  readonly signOuts: WindowSignOuts
}

/** Brings an app's page into its window, and keeps it the newest. */
export class Loading {
  readonly #host: AppWindowsHost
  readonly #with: Neighbours

  constructor(host: AppWindowsHost, neighbours: Neighbours) {
    this.#host = host
    this.#with = neighbours
  }

  /** Ends when the page's load has begun, or a screen is shown in its place. Nothing for a built window. */
  async load(key: string): Promise<void> {
    const { windows, profiles } = this.#with
    const appWindow = windows.quick(key)
    if (!appWindow) return
    const isLatest = beginTurn(appWindow, 'app')
    await profiles.emptied(key)
    if (isLatest() && appWindow.lastAddress === null) await this.#findStart(appWindow, isLatest)
    if (isLatest() && appWindow.lastAddress !== null) void whicheverWay(appWindow.page.load(appWindow.lastAddress))
  }

  /** For whoever is signed in now: a quick window begins at the app's start page, a built one draws its page anew. */
  startOver(key: string): void {
    const appWindow = this.#with.windows.get(key)
    if (appWindow?.form === 'quick') {
      appWindow.lastAddress = null
      void this.load(key)
    } else if (appWindow) this.#host.builtForm.turnPage(appWindow.page)
  }

  /** Past every cache. A window that shows one of our screens loads its app instead. */
  reloadPage(key: string): void {
    const appWindow = this.#with.windows.get(key)
    if (appWindow?.form === 'quick') setUpdated(appWindow, false)
    const showsNoApp =
      appWindow?.form === 'quick' && (appWindow.lastAddress === null || !isHttpsAddress(appWindow.page.address()))
    if (showsNoApp) void this.load(key)
    else appWindow?.page.reload({ pastCache: true })
  }

  /** A new revision reloads a page that was not touched. One in use is only offered it, in the strip. */
  async lookAgain(key: string, now = false): Promise<void> {
    const { windows, reader } = this.#with
    const appWindow = windows.quick(key)
    if (!appWindow || !(await reader.lookAgain(appWindow, now))) return
    if (appWindow.used) setUpdated(appWindow, true)
    else this.reloadPage(key)
  }

  async #findStart(appWindow: QuickWindow, isLatest: () => boolean): Promise<void> {
    const { layer, files, installed, signIn } = this.#host
    const { reader, fromAccount, signOuts } = this.#with
    if (signIn.accountWide && installed.signedOut()) return showScreen(files, appWindow, 'signed-out')

    const read = await reader.answerFor(appWindow)
    if ('failed' in read) {
      const kind = problemKindFor(read.status)
      if (kind === 'missing') installed.noteMissing(appWindow.key)
      if (isLatest()) showScreen(files, appWindow, 'problem', { kind, detail: read.failed })
      return
    }
    appWindow.opened = read.opened
    appWindow.lookedAt = layer.clock.now()
    // Only now does the window know whether it has a chat, which the menu shows.
    this.#host.onAnswer()
    if (isLatest() && !signOuts.justSignedOut(appWindow.key)) await fromAccount.carrySignIn(appWindow)
    if (isLatest()) appWindow.lastAddress = read.opened.start
  }
}
