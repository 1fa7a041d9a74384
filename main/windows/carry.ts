import { messageOf } from '@quendal/desktop-plumbing/message-of'
import type { Services } from '../services'
import { isSignedOut, type LandResult, SIGNED_OUT } from '../sign-in'
import type { AppProfiles } from './app-profiles'
import { type QuickWindow, signInAppOf } from './app-window'
import type { OpenWindows } from './open-windows'

type Host = Pick<Services, 'installed' | 'signIn' | 'record'>

/** Brings the account's sign-in to an app's profile, without a browser. Nothing here rejects. */
export class Carry {
  readonly #host: Host
  readonly #windows: OpenWindows
  readonly #profiles: AppProfiles

  constructor(host: Host, windows: OpenWindows, profiles: AppProfiles) {
    this.#host = host
    this.#windows = windows
    this.#profiles = profiles
  }

  /** Before an app's first page. When it fails, the page opens with whatever the profile holds. */
  async carrySignIn(entry: QuickWindow): Promise<void> {
    const { key } = entry
    const app = signInAppOf(entry)
    const person = app === null ? null : await this.accountPerson(key)
    if (app === null || person === null || !this.#windows.isCurrent(entry)) return
    // Cookies that cannot be read name nobody.
    const held = await this.#profiles.personIn(key).catch(() => null)
    if (held === person || !this.#windows.isCurrent(entry)) return
    const landed = await this.hand(key, app)
    if (landed?.ok || isSignedOut(landed)) return
    const message = landed ? `hand refused (${landed.status} ${landed.state})` : 'no code from the hand door'
    this.#host.record({ what: 'sign-in-not-carried', message, profile: key })
  }

  /** Null without a result. A hand that a removal or an account switch has overtaken is undone, as a sign-out. */
  async hand(key: string, app: string): Promise<LandResult | null> {
    const { installed, signIn, record } = this.#host
    await this.#profiles.emptied(key)
    const person = await this.accountPerson(key)
    // Whoever asks has another way in.
    const landed = await signIn.hand(key, app).catch(() => null)
    const forSomeoneElse = landed?.ok && (await this.accountPerson(key)) !== person
    if (forSomeoneElse || !installed.get(key)) {
      await this.#profiles
        .forgetSignIn(key)
        .catch((error: unknown) => record({ what: 'sign-out-failed', message: messageOf(error), profile: key }))
      return SIGNED_OUT
    }
    if (landed?.ok) await this.forgetCarryCheck(key)
    return landed
  }

  /** After a sign-in: the company's host then asks the web site for the session again. */
  async forgetCarryCheck(key: string): Promise<void> {
    const { signIn, record } = this.#host
    const companyHost = this.#windows.companyHostOf(key)
    if (companyHost === null) return
    await signIn
      .forgetCarryCheck(key, companyHost)
      .catch((error: unknown) => record({ what: 'cookies-not-written', message: messageOf(error), profile: key }))
  }

  /** Nobody in a stamped build, or when the account cannot be read. `key` is the app that asks. */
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
