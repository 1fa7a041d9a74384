import { messageOf } from '@quendal/kit/message-of'
import { ACCOUNT_KEY } from '../profile-session'
import type { Services } from '../services'
import { CALLED_OFF, isCalledOff, type LandResult } from '../sign-in'
import type { AppProfiles } from './app-profiles'
import { type AppWindow, type BuiltWindow, signInAppOf } from './app-window'
import type { OpenWindows } from './open-windows'

type Host = Pick<Services, 'installed' | 'signIn' | 'record' | 'state' | 'builtForm'>

/** Signs an app's profile in as the person of the account, without a browser. Nothing here rejects. */
export class SignInFromAccount {
  readonly #host: Host
  readonly #windows: OpenWindows
  readonly #profiles: AppProfiles

  constructor(host: Host, windows: OpenWindows, profiles: AppProfiles) {
    this.#host = host
    this.#windows = windows
    this.#profiles = profiles
  }

  /** To be called before an app's first page. When it fails, the page opens as whoever is signed in to the profile. */
  async carrySignIn(appWindow: AppWindow): Promise<void> {
    const { key } = appWindow
    const app = signInAppOf(appWindow)
    const person = app === null ? null : await this.accountPerson(key)
    if (app === null || person === null || !this.#windows.isCurrent(appWindow)) return
    // When the cookies cannot be read, nobody counts as signed in.
    const signedIn = await this.#profiles.personIn(key).catch(() => null)
    if (signedIn === person || !this.#windows.isCurrent(appWindow)) return
    const landed = await this.hand(key, app)
    if (landed?.ok || isCalledOff(landed)) return
    const message = landed ? `hand refused (${landed.status} ${landed.state})` : 'no code from the hand door'
    this.#host.record({ what: 'sign-in-not-carried', message, profile: key })
  }

  /**
   * Returns null when the account could not sign the app in. If the app was removed meanwhile, or somebody else has
   * signed in to the account, the app is signed out again.
   */
  async hand(key: string, app: string): Promise<LandResult | null> {
    const { installed, signIn, record, state } = this.#host
    await state.emptying.ended(key)
    const person = await this.accountPerson(key)
    // A failure is not recorded here, since the caller goes on to another way of signing in.
    const landed = await signIn.hand(key, app).catch(() => null)
    const forSomeoneElse = landed?.ok && (await this.accountPerson(key)) !== person
    if (forSomeoneElse || !installed.get(key)) {
      await this.#profiles
        .forgetSignIn(key)
        .catch((error: unknown) => record({ what: 'sign-out-failed', message: messageOf(error), profile: key }))
      return CALLED_OFF
    }
    if (landed?.ok) await this.forgetCarryCheck(key)
    return landed
  }

  /** To be called after a sign-in, so that the company's host asks the web site for the new session. */
  async forgetCarryCheck(key: string): Promise<void> {
    const { signIn, record } = this.#host
    const companyHost = this.#windows.companyHostOf(key)
    if (companyHost === null) return
    await signIn
      .forgetCarryCheck(key, companyHost)
      .catch((error: unknown) => record({ what: 'cookies-not-written', message: messageOf(error), profile: key }))
  }

  /** Whether anybody is signed in to the profiles that the app is read in. An expired session counts. */
  async isAnybodyIn(key: string): Promise<boolean> {
    return (await this.#signedInProfiles(key)).length > 0
  }

  /**
   * The same, as the platform sees it: it refuses a session that was ended elsewhere. To be asked only once it has hidden
   * an app, since this takes a request. Without a response the session counts.
   */
  async isAnybodyKnown(key: string): Promise<boolean> {
    const profiles = await this.#signedInProfiles(key)
    const refusals = await Promise.all(profiles.map((profile) => this.#host.signIn.isSessionRefused(profile)))
    return refusals.includes(false)
  }

  async #signedInProfiles(key: string): Promise<string[]> {
    // When the cookies cannot be read, nobody counts as signed in.
    const [inAccount, inApp] = await Promise.all(
      [this.#host.signIn.person(), this.#profiles.personIn(key)].map((person) => person.catch(() => null)),
    )
    return [...(inAccount ? [ACCOUNT_KEY] : []), ...(inApp ? [key] : [])]
  }

  /**
   * The built form has a sign-in of its own, which another person may have made before somebody signed in to the
   * account, or to the app's profile where there is no account. That one is ended here. Returns whether the app is signed in
   * still.
   */
  async keepAccountPerson({ key, pointer }: BuiltWindow): Promise<boolean> {
    const { builtForm, record } = this.#host
    // When the sealed file cannot be read, nobody counts as signed in.
    const held = await builtForm
      .signInFor(pointer.app)
      .heldPerson()
      .catch(() => null)
    if (held === null) return false
    const person = (await this.accountPerson(key)) ?? (await this.#profiles.personIn(key).catch(() => null))
    if (person === null || held === person) return true
    await this.#profiles
      .forgetBuilt(key)
      .catch((error: unknown) => record({ what: 'sign-out-failed', message: messageOf(error), profile: key }))
    return false
  }

  /**
   * Who is signed in to the account. Null in a stamped build, and when that cannot be read. `key` is the app that asks.
   */
  async accountPerson(key: string): Promise<string | null> {
    const { signIn, record } = this.#host
    try {
      return await signIn.person()
    } catch (error) {
      const message = `My Orvek's session could not be read for a page's sign-in: ${messageOf(error)}`
      record({ what: 'session-unreadable', message, profile: key })
      return null
    }
  }
}
