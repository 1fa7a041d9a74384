import { parseJson } from '@quendal/kit/parse-json'
import { isRecord } from '@quendal/kit/unknown-value'
import { filledText } from '../outside-values'
import type { AccountProfile } from './account-profile'
import type { QuickSignInHost } from './host'
import { type LandResult, SIGNED_OUT } from './land-result'
import { type Answer, COMPANY_APP_HEADER, fieldsIn, land } from './profile-requests'
import { challengeFor, newVerifier } from './verifier'

const JUST_NOW_MS = 30_000

/** Signs an app's profile in from the account profile, without a browser. */
export class HandDoor {
  readonly #host: QuickSignInHost
  readonly #account: AccountProfile
  readonly #handedAt = new Map<string, number>()

  constructor(host: QuickSignInHost, account: AccountProfile) {
    this.#host = host
    this.#account = account
  }

  /** A refusal in JSON is the door's; a web site without the door answers a page. */
  async isThere(signedOut: AbortSignal): Promise<boolean> {
    const answer = await this.#ask({}, signedOut)
    return answer !== null && isRecord(parseJson(answer.body))
  }

  /** Null when the door gives no code. Rejects when the landing of that code gets no answer. */
  async hand(key: string, app: string, signedOut: AbortSignal): Promise<LandResult | null> {
    const landed = await this.#landNewCode(key, app, signedOut).catch((failure: unknown) => {
      if (!signedOut.aborted) throw failure
      return null
    })
    if (signedOut.aborted) return SIGNED_OUT
    if (landed?.ok) this.#handedAt.set(key, this.#host.clock.now())
    return landed
  }

  handedJustNow(key: string): boolean {
    const handedAt = this.#handedAt.get(key)
    return handedAt !== undefined && this.#host.clock.now() - handedAt < JUST_NOW_MS
  }

  forgetAll(): void {
    this.#handedAt.clear()
  }

  async #landNewCode(key: string, app: string, signedOut: AbortSignal): Promise<LandResult | null> {
    const verifier = newVerifier()
    const answer = await this.#ask({ app, challenge: challengeFor(verifier), scheme: this.#host.scheme }, signedOut)
    const code = answer?.status === 200 ? filledText(fieldsIn(answer.body).code) : null
    return code === null ? null : land(this.#host, key, { code, verifier }, signedOut)
  }

  /** Null without an answer: there is another way in for whoever asks. */
  #ask(json: object, signal: AbortSignal): Promise<Answer | null> {
    const headers = { [COMPANY_APP_HEADER]: 'hand' }
    return this.#account.ask({ method: 'POST', path: '/api/company-app/hand', headers, json, signal }).catch(() => null)
  }
}
