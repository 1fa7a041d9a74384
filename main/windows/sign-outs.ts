import { messageOf } from '@quendal/desktop-plumbing/message-of'
import { everyStep } from '../every-step'
import { isSignOutHop, startsSignOut } from '../sign-in'
import type { AppProfiles } from './app-profiles'
import { backToStart, type QuickWindow } from './app-window'
import type { AppWindowsHost } from './host'
import type { OpenWindows } from './open-windows'
import { showScreen } from './screens'
import type { WindowChats } from './window-chats'

/** The hops of one sign-out pass its addresses several times. */
const SAME_SIGN_OUT_MS = 10_000
const HOPS_LAND_WITHIN_MS = 60_000
/** For this long nothing signs the app in again without the person. */
const JUST_SIGNED_OUT_MS = 120_000

type Windows = OpenWindows & { readonly chats: WindowChats }

/** Signing out anywhere signs out everywhere: the account, and every app on this computer. */
export class WindowSignOuts {
  readonly #host: AppWindowsHost
  readonly #windows: Windows
  readonly #profiles: AppProfiles
  readonly #signedOutAt = new Map<string, number>()
  readonly #hopsBegunAt = new WeakMap<QuickWindow, number>()
  #leaving: Promise<unknown> = Promise.resolve()

  constructor(host: AppWindowsHost, windows: Windows, profiles: AppProfiles) {
    this.#host = host
    this.#windows = windows
    this.#profiles = profiles
  }

  /** Ends, either way, with the sign-outs under way. A sign-in before then would be swept away by them. */
  async left(): Promise<void> {
    await this.#leaving
  }

  justSignedOut(key: string): boolean {
    return this.#since(this.#signedOutAt.get(key)) < JUST_SIGNED_OUT_MS
  }

  dropMarks(which: (key: string) => boolean): void {
    for (const key of this.#signedOutAt.keys()) if (which(key)) this.#signedOutAt.delete(key)
  }

  /** Hears where the window's page goes. The navigation goes on: the web site's own hops run in the window. */
  noteNavigation(entry: QuickWindow, address: string): void {
    const { key, opened } = entry
    const { layer, addresses } = this.#host
    if (!startsSignOut(address, addresses.web, opened?.companyHost)) return
    if (this.#since(this.#signedOutAt.get(key)) < SAME_SIGN_OUT_MS) return
    this.#signedOutAt.set(key, layer.clock.now())
    this.#hopsBegunAt.set(entry, layer.clock.now())
    this.#recordFailure(key, this.signOutAll(key))
  }

  /** True for the address on which the hops end: our own screen is shown in its place. */
  signOutLanded(entry: QuickWindow, address: string): boolean {
    if (isSignOutHop(address) || !this.endHops(entry)) return false
    this.#showSignedOut(entry.key)
    return true
  }

  /** Also for a window that closes halfway through them. False when none were under way. */
  endHops(entry: QuickWindow): boolean {
    const begunAt = this.#hopsBegunAt.get(entry)
    this.#hopsBegunAt.delete(entry)
    if (this.#since(begunAt) > HOPS_LAND_WITHIN_MS) return false
    // At best the hops end the session. They leave the page's storage and the built form's sign-in.
    this.#recordFailure(entry.key, this.#profiles.forgetSignIn(entry.key))
    return true
  }

  /** Every app is tried, and the first failure is thrown at the end. */
  signOutAll(except?: string): Promise<void> {
    const { installed, signIn, onSignedOut } = this.#host
    const keys = installed.all().flatMap(({ key }) => (key === except ? [] : [key]))
    const signedOut = everyStep([
      () => {
        if (signIn.accountWide) installed.setSignedOut(true)
        return signIn.forgetAccount()
      },
      ...keys.map((key) => () => this.#signOutApp(key)),
      onSignedOut,
    ])
    this.#leaving = Promise.allSettled([this.#leaving, signedOut]).then(() => {})
    return signedOut
  }

  async #signOutApp(key: string): Promise<void> {
    this.#signedOutAt.set(key, this.#host.layer.clock.now())
    await everyStep([() => this.#profiles.forgetSignIn(key), () => this.#showSignedOut(key)])
  }

  #showSignedOut(key: string): void {
    const { files, builtForm } = this.#host
    const entry = this.#windows.get(key)
    this.#windows.chats.resetChat(key)
    if (entry?.form === 'quick') {
      backToStart(entry)
      showScreen(files, entry, 'signed-out')
    } else if (entry) {
      // A built page draws a signed-out screen of its own.
      builtForm.turnPage(entry.page)
    }
  }

  #recordFailure(key: string, work: Promise<void>): void {
    work.catch((error: unknown) =>
      this.#host.record({ what: 'sign-out-failed', message: messageOf(error), profile: key }),
    )
  }

  #since(time: number | undefined): number {
    return time === undefined ? Number.POSITIVE_INFINITY : this.#host.layer.clock.now() - time
  }
}
