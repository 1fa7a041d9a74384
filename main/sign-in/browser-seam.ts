import { messageOf } from '@quendal/kit/message-of'
import { ACCOUNT_KEY, heldSession } from '../profile-session'
import type { AccountProfile } from './account-profile'
import type { HandDoor } from './hand-door'
import { NEXT_PERSON_KEY, profileOf, type QuickSignInHost } from './host'
import { CALLED_OFF, DECLINED, type LandResult, NOT_HANDED, NOT_TAKEN, UNANSWERED } from './land-result'
import type { ProfileRequests } from './profile-requests'
import { isProviderId } from './providers'
import type { SessionEndings } from './session-endings'
import type { SignOuts } from './sign-outs'
import { challengeFor } from './verifier'
import type { Landing, WaitingSignIns } from './waiting-sign-ins'

export interface FinishedSignIn {
  readonly key: string
  readonly landed: LandResult
}

/** Whether somebody with that address may take the place of whoever is signed in to the account. `key` is the app that asked. */
export type MaySignInAs = (key: string, email: string) => Promise<boolean>

interface Neighbours {
  readonly waiting: WaitingSignIns
  readonly account: AccountProfile
  readonly handDoor: HandDoor
  readonly signOuts: SignOuts
  readonly requests: ProfileRequests
  readonly endings: SessionEndings
}

/**
 * A sign-in through the system browser: the person signs in on the web site's connect page, a one-use code comes back
 * in a link, and that code is traded for a session in a profile. The verifier that goes with it does not leave this
 * process before then.
 */
export class BrowserSeam {
  readonly #host: QuickSignInHost
  readonly #with: Neighbours

  constructor(host: QuickSignInHost, neighbours: Neighbours) {
    this.#host = host
    this.#with = neighbours
  }

  start(key: string, app: string | null, provider: unknown, asksForAccount: boolean): void {
    const { web, scheme, openExternal, onNotOpened } = this.#host
    const query = new URLSearchParams(app === null ? { account: '1' } : { app })
    query.set('challenge', challengeFor(this.#with.waiting.start(key, app, asksForAccount).verifier))
    query.set('scheme', scheme)
    if (isProviderId(provider)) query.set('provider', provider)
    if (asksForAccount) query.set('prompt', 'login')
    openExternal(`${web}/app/connect?${query}`).catch((failure: unknown) => onNotOpened(key, messageOf(failure)))
  }

  async finish(code: string, maySignInAs: MaySignInAs): Promise<FinishedSignIn | null> {
    const landing = await this.#with.waiting.nextLanding()
    if (!landing) return null
    const signedOut = this.#with.signOuts.untilNext
    const landed = await this.#land(landing, code, signedOut, maySignInAs)
    return { key: landing.signIn.key, landed: signedOut.aborted ? CALLED_OFF : landed }
  }

  async #land(landing: Landing, code: string, signedOut: AbortSignal, maySignInAs: MaySignInAs): Promise<LandResult> {
    const { account, handDoor, requests, waiting } = this.#with
    const { key, app, asksForAccount, verifier } = landing.signIn
    const inAccount = this.#host.accountWide && (app === null || (await handDoor.isThere(signedOut)))
    if (inAccount) landing.takeTheRest()

    const profile = inAccount ? ACCOUNT_KEY : key
    const mayBe = asksForAccount ? () => true : await this.#mayBeUnasked(profile, signedOut)
    // A browser that did not ask brings nobody else.
    const mayTakeOver = inAccount && asksForAccount && (await account.readableSession()) !== null
    const land = (to: string) =>
      requests.land(to, { code, verifier }, signedOut, (person) => !landing.isCalledOff() && mayBe(person))
    const landed = await (mayTakeOver
      ? this.#takeOver(() => land(NEXT_PERSON_KEY), landing, signedOut, maySignInAs)
      : land(profile)
    ).catch(() => UNANSWERED)
    const isCalledOff = landing.isCalledOff()
    landing.end(landed.ok)
    if (!landed.ok && isCalledOff) return CALLED_OFF
    if (landed === DECLINED) waiting.cancel(key)
    if (landed === NOT_TAKEN && !signedOut.aborted) {
      // The browser has taken them for somebody whom they may not be.
      this.start(key, app, undefined, true)
      return CALLED_OFF
    }
    if (!landed.ok || !inAccount) return landed

    account.noteChanged()
    if (key === ACCOUNT_KEY || app === null) return landed
    return (await handDoor.hand(key, app, signedOut).catch(() => null)) ?? NOT_HANDED
  }

  /** No request can wait until the person has answered, so the session comes into a profile of its own first. */
  async #takeOver(
    land: () => Promise<LandResult>,
    { signIn, isCalledOff }: Landing,
    signedOut: AbortSignal,
    maySignInAs: MaySignInAs,
  ): Promise<LandResult> {
    const { requests, endings } = this.#with
    const landed = await land()
    if (!landed.ok) return landed
    const arrived = await heldSession(profileOf(this.#host, NEXT_PERSON_KEY), this.#host.web)
    if ((await maySignInAs(signIn.key, arrived?.email ?? '')) && !isCalledOff()) {
      await this.#host.emptied(ACCOUNT_KEY)
      await requests.moveSession(NEXT_PERSON_KEY, ACCOUNT_KEY, signedOut)
      if (!signedOut.aborted) return landed
    }
    endings.end(NEXT_PERSON_KEY, arrived)
    return DECLINED
  }

  /**
   * Whom a browser may sign in that did not ask who is there. It may still know whoever was here before: only where nobody
   * was, or for whoever is signed in at this moment, does that not matter.
   */
  async #mayBeUnasked(profile: string, signedOut: AbortSignal): Promise<(person: string) => boolean> {
    // When the cookies cannot be read, it may have been anybody.
    const last = await this.#with.requests.lastPerson(profile, signedOut).catch(() => undefined)
    return (person) => last === null || (last?.isIn === true && last.id === person)
  }
}
