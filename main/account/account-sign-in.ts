import { inYourApps } from '../app-list'
import type { AppWindows } from '../app-windows'
import { type Pointer, quickPointer } from '../pointer'
import { ACCOUNT_KEY } from '../profile-session'
import type { Services } from '../services'
import { isCalledOff, type LandResult } from '../sign-in'
import { comeForward, type Home } from '../windows'
import { type AccountState, PROBLEM_LINES } from './account-state'
import type { AccountSwitch } from './account-switch'

interface AccountSignInHost extends Pick<Services, 'layer' | 'installed' | 'signIn' | 'record'> {
  readonly windows: AppWindows
  readonly firstScreen: Home
  readonly account: AccountState
  readonly accountSwitch: AccountSwitch
  readonly open: (pointer: Pointer) => void
  /** Returns how to open again what the person has followed links to. */
  readonly followedNow: () => () => void
}

type NotLanded = Extract<LandResult, { ok: false }>

const didNotFinish = ({ status, state }: NotLanded) => `The sign-in did not finish (${status} ${state || 'no answer'}).`

/** Sign-ins through the system browser, and what follows once somebody is signed in to the account. */
export class AccountSignIn {
  readonly #host: AccountSignInHost

  constructor(host: AccountSignInHost) {
    this.#host = host
    host.signIn.onNoBrowser = (key) => this.#noBrowser(key)
  }

  /** Opens the browser. A provider that this build does not know is ignored, and the person chooses on the web site. */
  start(provider: unknown): void {
    const { installed, signIn, account } = this.#host
    if (!signIn.accountWide) return
    account.set({ waiting: true, problem: null })
    // The browser may still know whoever was here before.
    signIn.startAccount(provider, installed.signedOut())
  }

  cancel(): void {
    const { signIn, account } = this.#host
    signIn.cancel(ACCOUNT_KEY)
    account.set({ waiting: false, problem: PROBLEM_LINES.cancelled })
  }

  /** `fromBrowser`: the browser is in front now, so one of our windows has to come back over it. */
  async accountSignedInNow(fromBrowser: boolean): Promise<void> {
    const { layer, installed, account, windows, firstScreen, accountSwitch, open, followedNow } = this.#host
    account.set({ waiting: false, problem: null })
    const asking = windows.signIns.askingAccount()
    const openFollowed = followedNow()
    const list = await accountSwitch.signedInAs()
    windows.signIns.signedInAgain()
    if (fromBrowser) comeForward(layer.app, asking)

    const only = list?.length === 1 ? list.find(inYourApps) : undefined
    // The switch may have closed the window that asked.
    const windowAsked = asking !== null && !asking.isDestroyed()
    if (only && installed.all().length === 0) open(quickPointer(only.id))
    else if (!windowAsked && !firstScreen.window) firstScreen.show()
    else if (!windowAsked && fromBrowser) comeForward(layer.app, firstScreen.window)
    openFollowed()
  }

  /** Finishes the sign-in whose code has come back in a link. */
  async finishSignIn(code: string): Promise<void> {
    const finished = await this.#host.signIn.finish(code)
    if (!finished) {
      const message = 'a sign-in code came back with no sign-in waiting for it'
      return this.#host.record({ what: 'sign-in-code-unasked', message })
    }
    const { key, landed } = finished
    if (key !== ACCOUNT_KEY) {
      const openFollowed = this.#host.followedNow()
      await this.#appCameBack(key, landed)
      openFollowed()
    } else if (landed.ok) await this.accountSignedInNow(true)
    else if (!isCalledOff(landed)) this.#accountNotLanded(landed)
  }

  /** Trying again would change nothing, so the person hears what is missing. */
  #noBrowser(key: string): void {
    const { signIn, account, windows } = this.#host
    const problem = PROBLEM_LINES.noBrowser
    signIn.cancel(key)
    if (key === ACCOUNT_KEY) {
      account.set({ waiting: false, problem })
      windows.signIns.accountSignInFailed(problem.line)
    } else windows.signIns.signInFailed(key, problem.line)
  }

  #accountNotLanded(landed: NotLanded): void {
    const { layer, account, record, windows, firstScreen } = this.#host
    account.set({ waiting: false, problem: PROBLEM_LINES.notLanded })
    windows.signIns.accountSignInFailed(PROBLEM_LINES.notLanded.line)
    record({
      what: 'sign-in-not-landed',
      message: didNotFinish(landed),
      code: `${landed.status}`,
      profile: ACCOUNT_KEY,
    })
    comeForward(layer.app, windows.signIns.askingAccount() ?? firstScreen.window)
  }

  async #appCameBack(key: string, landed: LandResult): Promise<void> {
    const { layer, installed, signIn, record, windows, account, accountSwitch } = this.#host
    const person = await signIn.person()
    if (person !== null) await accountSwitch.signedInAs()

    const mayBeSignedIn = installed.get(key) !== undefined && !accountSwitch.isHeld(key)
    // Trading the code in has made the profile of a removed app again, even where it failed.
    if (!mayBeSignedIn) await windows.profiles.forgetSignIn(key)
    // The sign-out shows screens of its own.
    if (isCalledOff(landed)) return
    if (!landed.ok) {
      const line = landed.why ?? `${didNotFinish(landed)} Try again.`
      record({ what: 'sign-in-not-landed', message: line, code: `${landed.status}`, profile: key })
      windows.signIns.signInFailed(key, line)
      if (person === null) return
      // The account is signed in all the same. A built window then finds out by itself whether its app is open to them.
      const appWindow = windows.get(key)
      if (appWindow?.form === 'built') comeForward(layer.app, appWindow.window)
      return windows.signIns.signedInAgain(appWindow?.form === 'built' ? undefined : key)
    }
    if (mayBeSignedIn) {
      await windows.fromAccount.forgetCarryCheck(key)
      if (person === null) {
        installed.setSignedOut(false)
        account.set({ signedIn: signIn.accountWide })
      }
      comeForward(layer.app, windows.get(key)?.window)
      windows.signIns.afterSignIn(key)
    }
    if (signIn.accountWide && (mayBeSignedIn || person !== null)) windows.signIns.signedInAgain(key)
    account.set({ waiting: false })
  }
}
