/*
 * Takes a window that has no person to one that has, and then back to its app. A built page signs
 * in through its own form, while a quick window goes through the account's sign-in or, when the
 * account already has its person, has that person carried over. Windows sent to the account's
 * sign-in are remembered by key: a success empties that set and starts them over, and a failure
 * only shows them the reason.
 */
import type { DesktopWindow } from '@quendal/window-layer/port'
import { isSignedOut } from '../sign-in'
import type { AppProfiles } from './app-profiles'
import { type AppWindow, type BuiltWindow, backToStart, type QuickWindow, signInAppOf } from './app-window'
import type { Carry } from './carry'
import { comeForward } from './come-forward'
import type { AppWindowsHost } from './host'
import type { Loading } from './loading'
import type { OpenWindows } from './open-windows'
import { showScreen } from './screens'
import type { WindowSignOuts } from './sign-outs'

const NO_APP_TO_SIGN_IN_TO = "This window cannot sign in yet: its company's apps were not read. Try again."

interface Neighbours {
  readonly windows: OpenWindows
  readonly profiles: AppProfiles
  readonly carry: Carry
  readonly signOuts: WindowSignOuts
  readonly loading: Loading
}

/** How a window signs its person in, and how windows come back once that is done. */
export class WindowSignIns {
  readonly #host: AppWindowsHost
  readonly #with: Neighbours
  /** The windows that wait on the account's own sign-in, the latest last. */
  readonly #awaitingAccount = new Set<string>()

  constructor(host: AppWindowsHost, neighbours: Neighbours) {
    this.#host = host
    this.#with = neighbours
  }

  /**
   * Without `provider`, a missing account person leads to the screen that asks for one; called
   * again with a provider, the same window joins the waiting ones and the account's sign-in
   * starts. A key without a window does nothing.
   */
  async startSignIn(key: string, provider?: string): Promise<void> {
    const { files, installed, signIn, record, startAccountSignIn } = this.#host
    const { windows, carry } = this.#with
    const entry = windows.get(key)
    if (entry?.form !== 'quick') return entry && this.#signInBuilt(entry)

    const app = signInAppOf(entry)
    if (app === null) {
      const message = entry.opened?.signInProblem ?? NO_APP_TO_SIGN_IN_TO
      record({ what: 'sign-in-not-started', message, profile: key })
      return this.signInFailed(key, message)
    }
    // The account is asked for its person only if sign-in is account-wide and no sign-out is
    // marked, as either of these settles the answer alone.
    const accountIsOut = signIn.accountWide && (installed.signedOut() || (await carry.accountPerson(key)) === null)
    // The window may have closed or been replaced during the wait for the account's person.
    if (!windows.isCurrent(entry)) return
    if (!accountIsOut) return this.#signInFromAccount(entry, app)
    if (!provider) return showScreen(files, entry, 'signed-out', installed.signedOut() ? {} : { asked: '1' })
    // Noted before the sign-in starts, so that an early outcome would already find this window
    // among the waiting ones.
    this.awaitAccount(key, true)
    startAccountSignIn(provider)
    showScreen(files, entry, 'signing-in')
  }

  /**
   * Works by key, so the load is asked for even when the window has closed in the meantime.
   */
  afterSignIn(key: string): void {
    const { windows, loading } = this.#with
    const entry = windows.get(key)
    if (entry?.form === 'quick') backToStart(entry)
    comeForward(this.#host.layer.app, entry?.window)
    void loading.load(key)
  }

  /** Every window that was waiting for a person loads its app. One that shows its app is left alone. */
  signedInAgain(except?: string): void {
    const { windows, signOuts, loading } = this.#with
    // Copied and cleared before the loop, so that a window which asks for the account again while
    // starting over stays in the new set.
    const waited = new Set(this.#awaitingAccount)
    this.#awaitingAccount.clear()
    signOuts.dropMarks((key) => key !== except && windows.quick(key) === undefined)
    for (const entry of windows.all()) {
      if (entry.key === except) continue
      if (entry.form === 'built') void this.#redrawIfSignedOut(entry)
      else if (waited.has(entry.key) || this.#standsWithoutPerson(entry)) {
        // A mark left here would make the next sign-in skip the carry from the account, for up to
        // two minutes after the sign-out.
        signOuts.dropMarks((key) => key === entry.key)
        loading.startOver(entry.key)
      }
    }
  }

  /**
   * Deleting first moves a repeated key to the end, as a set keeps the place of a first insertion:
   * A, B and then A again gives B, A, and `askingAccount` answers with A's window.
   */
  awaitAccount(key: string, on: boolean): void {
    this.#awaitingAccount.delete(key)
    if (on) this.#awaitingAccount.add(key)
  }

  /** The open window that asked last for the account's sign-in. */
  askingAccount(): DesktopWindow | null {
    return this.#waitingWindows().at(-1)?.window ?? null
  }

  /** They go on waiting. */
  accountSignInFailed(reason: string): void {
    for (const { key } of this.#waitingWindows()) this.signInFailed(key, reason)
  }

  /**
   * The window then counts as showing 'signing-in', so a later `signedInAgain` still starts it
   * over unless its own sign-in is waiting.
   */
  signInFailed(key: string, reason: string): void {
    const entry = this.#with.windows.quick(key)
    if (entry) showScreen(this.#host.files, entry, 'signing-in', { failed: reason })
  }

  /**
   * Keys whose window has closed drop out of the answer but stay in the set; the order of asking
   * is kept.
   */
  #waitingWindows(): AppWindow[] {
    return [...this.#awaitingAccount].flatMap((key) => this.#with.windows.get(key) ?? [])
  }

  /** A landing in the account drops the other browser sign-ins, whose windows would wait for ever. */
  #standsWithoutPerson({ key, showing }: QuickWindow): boolean {
    return showing === 'signed-out' || (showing === 'signing-in' && !this.#host.signIn.isWaiting(key))
  }

  async #signInFromAccount(entry: QuickWindow, app: string): Promise<void> {
    const { files, signIn } = this.#host
    const { windows, profiles, carry, signOuts } = this.#with
    const { key } = entry
    // Read before the next line drops the mark. With a sign-out 30 seconds ago this is true once,
    // and a second try may be carried from the account again.
    const justSignedOut = signOuts.justSignedOut(key)
    signOuts.dropMarks((marked) => marked === key)
    // A sign-in begun before the sign-outs have ended would be swept away by them.
    if (justSignedOut) await Promise.all([signOuts.left(), profiles.emptied(key)])
    else if (signIn.accountWide && !signIn.handedJustNow(key)) {
      // Success loads the app and a signed-out answer stops here; other outcomes go on to
      // `signIn.start`. A hand made just now is not repeated, so a window that soon comes back
      // takes that way too.
      const landed = await carry.hand(key, app)
      if (landed?.ok) return this.afterSignIn(key)
      if (isSignedOut(landed)) return
    }
    if (!windows.isCurrent(entry)) return
    signIn.start(key, app)
    showScreen(files, entry, 'signing-in')
  }

  /**
   * The page is turned whether or not the sign-in succeeded, but the window comes forward only on
   * success.
   */
  async #signInBuilt(entry: BuiltWindow): Promise<void> {
    const { layer, builtForm } = this.#host
    const signedIn = await builtForm.signInFor(entry.pointer.app).signIn()
    if (!this.#with.windows.isCurrent(entry)) return
    if (signedIn) comeForward(layer.app, entry.window)
    builtForm.turnPage(entry.page)
  }

  /** A built page that has its person may hold typed text. */
  async #redrawIfSignedOut(entry: BuiltWindow): Promise<void> {
    const { windows, loading } = this.#with
    // A sealed file that cannot be read holds nobody.
    const token = await this.#host.builtForm
      .signInFor(entry.pointer.app)
      .heldAccessToken()
      .catch(() => null)
    if (token === null && windows.isCurrent(entry)) loading.startOver(entry.key)
  }
}
