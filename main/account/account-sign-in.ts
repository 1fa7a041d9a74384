import { type Pointer, quickPointer } from '../pointer'
import { ACCOUNT_KEY } from '../profile-session'
import type { Services } from '../services'
import { inYourApps, type LandResult } from '../sign-in'
import type { FirstScreenWindow } from '../windows'
import { type AppWindows, comeForward } from '../windows'
import type { AccountSwitch } from './account-switch'
import { PROBLEM_LINES } from './problem-lines'

export interface AccountSignInHost extends Pick<Services, 'layer' | 'installed' | 'signIn' | 'record' | 'state'> {
  readonly windows: AppWindows
  readonly firstScreen: FirstScreenWindow
  readonly accountSwitch: AccountSwitch
  readonly open: (pointer: Pointer) => void
  readonly noteSignedIn: (on: boolean) => void
}

type NotLanded = Extract<LandResult, { ok: false }>

const didNotFinish = ({ status, state }: NotLanded) => `The sign-in did not finish (${status} ${state || 'no answer'}).`

/** Sign-ins through the system browser, and what follows once the account holds a person. */
export class AccountSignIn {
  readonly #host: AccountSignInHost

  constructor(host: AccountSignInHost) {
    this.#host = host
  }

  /** A provider that is none of ours is left out. */
  start(provider: unknown): void {
    const { signIn, state, firstScreen } = this.#host
    if (!signIn.accountWide) return
    state.accountWaiting = true
    state.accountProblem = null
    signIn.startAccount(provider)
    firstScreen.refresh()
  }

  cancel(): void {
    const { signIn, state } = this.#host
    signIn.cancel(ACCOUNT_KEY)
    state.accountProblem = PROBLEM_LINES.cancelled
    this.#stopWaiting()
  }

  /** `fromBrowser`: the browser is in front now, so one of our windows has to come back over it. */
  async accountSignedInNow(fromBrowser: boolean): Promise<void> {
    const { layer, installed, state, windows, firstScreen, accountSwitch, open } = this.#host
    state.accountWaiting = false
    state.accountProblem = null
    const asking = windows.signIns.askingAccount()
    const list = await accountSwitch.signedInAs()
    windows.signIns.signedInAgain()
    if (fromBrowser) comeForward(layer.app, asking)

    const only = list?.length === 1 ? list.find(inYourApps) : undefined
    // The switch may have closed the window that asked.
    const windowAsked = asking !== null && !asking.isDestroyed()
    if (only && installed.all().length === 0) open(quickPointer(only.id))
    else if (firstScreen.window) {
      firstScreen.refresh()
      if (fromBrowser && !windowAsked) comeForward(layer.app, firstScreen.window)
    } else if (!windowAsked) firstScreen.show()
  }

  /** Lands the code of a sign-in return link. */
  async finishSignIn(code: string): Promise<void> {
    const finished = await this.#host.signIn.finish(code)
    if (!finished) {
      const message = 'a sign-in code came back with no sign-in waiting for it'
      return this.#host.record({ what: 'sign-in-code-unasked', message })
    }
    const { key, landed } = finished
    if (key !== ACCOUNT_KEY) await this.#appCameBack(key, landed)
    else if (landed.ok) await this.accountSignedInNow(true)
    else this.#accountNotLanded(landed)
  }

  #accountNotLanded(landed: NotLanded): void {
    const { layer, state, record, windows, firstScreen } = this.#host
    state.accountProblem = PROBLEM_LINES.notLanded
    windows.signIns.accountSignInFailed(PROBLEM_LINES.notLanded.line)
    record({
      what: 'sign-in-not-landed',
      message: didNotFinish(landed),
      code: `${landed.status}`,
      profile: ACCOUNT_KEY,
    })
    this.#stopWaiting()
    comeForward(layer.app, windows.signIns.askingAccount() ?? firstScreen.window)
  }

  async #appCameBack(key: string, landed: LandResult): Promise<void> {
    const { installed, signIn, record, windows, firstScreen, accountSwitch, noteSignedIn } = this.#host
    const person = await signIn.person()
    if (person !== null) await accountSwitch.signedInAs()

    const mayHoldIt = installed.get(key) !== undefined && !accountSwitch.isHeld(key)
    // Also a landing that failed has made the profile of a removed app again.
    if (!mayHoldIt) await windows.profiles.forgetSignIn(key)
    if (!landed.ok) {
      const line = landed.why ?? `${didNotFinish(landed)} Try again.`
      record({ what: 'sign-in-not-landed', message: line, code: `${landed.status}`, profile: key })
      windows.signIns.signInFailed(key, line)
      return firstScreen.refresh()
    }
    if (mayHoldIt) {
      await windows.carry.forgetCarryCheck(key)
      if (signIn.accountWide && person === null) {
        installed.setSignedOut(false)
        noteSignedIn(true)
      }
      windows.signIns.afterSignIn(key)
    }
    if (signIn.accountWide && (mayHoldIt || person !== null)) windows.signIns.signedInAgain(key)
    this.#stopWaiting()
  }

  #stopWaiting(): void {
    this.#host.state.accountWaiting = false
    this.#host.firstScreen.refresh()
  }
}
