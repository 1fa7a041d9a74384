import { parseJson } from '@quendal/kit/parse-json'
import { ageOf } from '@quendal/kit/time-since'
import { isRecord } from '@quendal/kit/unknown-value'
import { fieldsIn, filledText } from '../outside-values'
import type { AccountProfile } from './account-profile'
import type { QuickSignInHost } from './host'
import { CALLED_OFF, type LandResult } from './land-result'
import { COMPANY_APP_HEADER, type ProfileRequests, type SiteResponse } from './profile-requests'
import { challengeFor, newVerifier } from './verifier'

const JUST_NOW_MS = 30_000

/**
 * Signs an app's profile in from the account's, without a browser. The web site has a door for it: asked as the account,
 * it hands out a one-use code, which is then traded for a session in the app's profile.
 */
export class HandDoor {
  readonly #host: QuickSignInHost
  readonly #account: AccountProfile
  readonly #requests: ProfileRequests
  readonly #handedAt = new Map<string, number>()

  constructor(host: QuickSignInHost, account: AccountProfile, requests: ProfileRequests) {
    this.#host = host
    this.#account = account
    this.#requests = requests
  }

  /**
   * Whether the web site has such a door. If it has, even a refusal comes in JSON; without one it sends a page. No response says
   * nothing, and must not leave the account signed out beside its app.
   */
  async isThere(signedOut: AbortSignal): Promise<boolean> {
    const response = await this.#ask({}, signedOut)
    return response === null || isRecord(parseJson(response.body))
  }

  /** Null when the door gives no code. Rejects when that code could not be traded in for want of a response. */
  async hand(key: string, app: string, signedOut: AbortSignal): Promise<LandResult | null> {
    const landed = await this.#landNewCode(key, app, signedOut).catch((failure: unknown) => {
      if (!signedOut.aborted) throw failure
      return null
    })
    if (signedOut.aborted) return CALLED_OFF
    if (landed?.ok) this.#handedAt.set(key, this.#host.clock.now())
    return landed
  }

  handedJustNow(key: string): boolean {
    const handedAt = this.#handedAt.get(key)
    return handedAt !== undefined && ageOf(handedAt, this.#host.clock.now()) < JUST_NOW_MS
  }

  forgetAll(): void {
    this.#handedAt.clear()
  }

  async #landNewCode(key: string, app: string, signedOut: AbortSignal): Promise<LandResult | null> {
    const verifier = newVerifier()
    const response = await this.#ask({ app, challenge: challengeFor(verifier), scheme: this.#host.scheme }, signedOut)
    const code = response?.status === 200 ? filledText(fieldsIn(response.body).code) : null
    return code === null ? null : this.#requests.land(key, { code, verifier }, signedOut)
  }

  /** Null without a response, which is no failure: whoever asks has another way of signing in. */
  #ask(json: object, signal: AbortSignal): Promise<SiteResponse | null> {
    const headers = { [COMPANY_APP_HEADER]: 'hand' }
    return this.#account.ask({ method: 'POST', path: '/api/company-app/hand', headers, json, signal }).catch(() => null)
  }
}
