import { isHttpsAddress } from '../places'
import { whicheverWay } from '../whichever-way'
import type { AppProfiles } from './app-profiles'
import { type QuickWindow, setUpdated } from './app-window'
import type { Carry } from './carry'
import type { AppWindowsHost } from './host'
import type { OpenWindows } from './open-windows'
import { beginTurn, problemKindFor, showScreen } from './screens'
import type { WindowSignOuts } from './sign-outs'
import type { WindowAnswers } from './window-answers'

interface Neighbours {
  readonly windows: OpenWindows
  readonly answers: WindowAnswers
  readonly profiles: AppProfiles
  readonly carry: Carry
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
    const entry = windows.quick(key)
    if (!entry) return
    const isLatest = beginTurn(entry, 'app')
    await profiles.emptied(key)
    if (isLatest() && entry.lastAddress === null) await this.#findStart(entry, isLatest)
    if (isLatest() && entry.lastAddress !== null) void whicheverWay(entry.page.load(entry.lastAddress))
  }

  /** For whoever is signed in now: a quick window reads its answer again, a built one draws its page anew. */
  startOver(key: string): void {
    const entry = this.#with.windows.get(key)
    if (entry?.form === 'quick') {
      entry.lastAddress = null
      void this.load(key)
    } else if (entry) this.#host.builtForm.turnPage(entry.page)
  }

  /** Past every cache. A window that shows one of our screens loads its app instead. */
  reloadPage(key: string): void {
    const entry = this.#with.windows.get(key)
    if (entry?.form === 'quick') setUpdated(entry, false)
    const showsNoApp = entry?.form === 'quick' && (entry.lastAddress === null || !isHttpsAddress(entry.page.address()))
    if (showsNoApp) void this.load(key)
    else entry?.page.reload({ pastCache: true })
  }

  /** A new revision reloads a page that was not touched. One in use is only offered it, in the strip. */
  async lookAgain(key: string, now = false): Promise<void> {
    const { windows, answers } = this.#with
    const entry = windows.quick(key)
    if (!entry || !(await answers.lookAgain(entry, now))) return
    if (entry.used) setUpdated(entry, true)
    else this.reloadPage(key)
  }

  async #findStart(entry: QuickWindow, isLatest: () => boolean): Promise<void> {
    const { layer, files, installed, signIn } = this.#host
    const { answers, carry, signOuts } = this.#with
    if (signIn.accountWide && installed.signedOut()) return showScreen(files, entry, 'signed-out')

    const read = await answers.answerFor(entry)
    if ('failed' in read) {
      const kind = problemKindFor(read.status)
      if (kind === 'missing') this.#noteMissing(entry.key)
      if (isLatest()) showScreen(files, entry, 'problem', { kind, detail: read.failed })
      return
    }
    entry.opened = read.opened
    entry.lookedAt = layer.clock.now()
    // Only now does the window know whether it has a chat, which the menu shows.
    this.#host.onAnswer()
    if (isLatest() && !signOuts.justSignedOut(entry.key)) await carry.carrySignIn(entry)
    if (isLatest()) entry.lastAddress = read.opened.start
  }

  #noteMissing(key: string): void {
    const { installed, onAnswer } = this.#host
    const entry = installed.get(key)
    if (!entry) return
    this.#with.windows.missing.add(key)
    if (!entry.name && !entry.answer?.name && !entry.missing) installed.upsert({ ...entry, missing: true })
    onAnswer()
  }
}
