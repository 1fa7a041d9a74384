import { messageOf } from '@quendal/kit/message-of'
import { isRecord } from '@quendal/kit/unknown-value'
import { fieldsOf } from '../outside-values'
import { callAuthService } from './auth-service'
import type { QuickSignInHost } from './host'
import {
  type CodeProblem,
  type CreateAccountProblem,
  codeProblemOf,
  createAccountProblemOf,
  notReached,
  notSignedIn,
  refusalIn,
  type SignInAnswer,
} from './problems'
import { challengeFor, newVerifier } from './verifier'

/** What a mailed code is for: confirming a new account, or resetting a password. */
export type CodeType = 'signup' | 'recovery'

/** The life of a mailed code on the platform's auth service. */
const CODE_LIFE_MS = 60 * 60_000

/** Has the auth service mail codes, and remembers when, to tell an expired code from a wrong one. */
export class MailedCodes {
  readonly #host: QuickSignInHost
  readonly #mailedAt = new Map<`${CodeType}:${string}`, number>()

  constructor(host: QuickSignInHost) {
    this.#host = host
  }

  async createAccount(email: string, password: string): Promise<SignInAnswer<CreateAccountProblem>> {
    try {
      const json = await callAuthService(this.#host, 'sign-up', '/signup', { email, password })
      // When a page came back, such as a hotel's sign-in page, the service was not reached and has made no account.
      if (!isRecord(json)) return notSignedIn('offline', 'something other than the auth server answered')
      const identities = fieldsOf(json.user).identities ?? json.identities
      if (Array.isArray(identities) && identities.length === 0) {
        return notSignedIn('exists', 'the address already has a confirmed account')
      }
    } catch (failure) {
      return createAccountProblemOf(failure)
    }
    return this.#noteMailed('signup', email)
  }

  async mail(type: CodeType, email: string): Promise<SignInAnswer<CodeProblem>> {
    try {
      if (type === 'signup') await callAuthService(this.#host, 'resend-sign-up-code', '/resend', { type, email })
      else await this.#mailResetCode(email)
    } catch (failure) {
      const refusal = refusalIn(failure)
      if (!refusal) return notReached(messageOf(failure))
      return notSignedIn(codeProblemOf(refusal), `${refusal.status} ${refusal.code || messageOf(failure)}`)
    }
    return this.#noteMailed(type, email)
  }

  /** Whether the code has expired. That is not known, and false, when this run has mailed none. */
  hasOutlived(type: CodeType, email: string): boolean {
    const mailedAt = this.#mailedAt.get(`${type}:${email}`)
    const lifeMs = Number(this.#host.env.COMPANY_APP_CODE_LIFE_MS) || CODE_LIFE_MS
    return mailedAt !== undefined && this.#host.clock.now() - mailedAt > lifeMs
  }

  forget(type: CodeType, email: string): void {
    this.#mailedAt.delete(`${type}:${email}`)
  }

  #noteMailed(type: CodeType, email: string) {
    this.#mailedAt.set(`${type}:${email}`, this.#host.clock.now())
    return { ok: true } as const
  }

  /** The verifier is thrown away: this application finishes the code in that mail, never its link. */
  #mailResetCode(email: string): Promise<unknown> {
    const query = new URLSearchParams({ redirectTo: encodeURIComponent('/reset-password'), type: 'recovery' })
    const back = encodeURIComponent(`${this.#host.web}/auth/callback?${query}`)
    const body = { email, code_challenge: challengeFor(newVerifier()), code_challenge_method: 's256' }
    return callAuthService(this.#host, 'reset-code', `/recover?redirect_to=${back}`, body)
  }
}
