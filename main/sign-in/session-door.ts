import { messageOf } from '@quendal/kit/message-of'
import { fieldsIn } from '../outside-values'
import type { AccountProfile } from './account-profile'
import type { CodeType, MailedCodes } from './mailed-codes'
import {
  type CodeProblem,
  codeProblemOf,
  notReached,
  notSignedIn,
  type PasswordProblem,
  passwordProblemOf,
  type Said,
  type SignInAnswer,
} from './problems'

const CUSTODY_PATH = '/api/auth/custody'
const CUSTODY_INTENT_HEADER = 'X-Orvek-Session-Custody'

type CustodyResult = (Said & { readonly signedIn: boolean }) | { readonly offline: string }

const sameAddress = (one: string, other?: string | null) => one.toLowerCase() === other?.toLowerCase()

/**
 * The web site's own door for passwords and mailed codes. It writes the session cookie into the account profile
 * itself, so this process has neither a token nor the password afterwards.
 */
export class SessionDoor {
  readonly #account: AccountProfile
  readonly #codes: MailedCodes
  /** Whose reset code was accepted while their new password is not set yet. It ends with that code's session. */
  #recovered: { readonly email: string; readonly until: AbortSignal } | null = null

  constructor(account: AccountProfile, codes: MailedCodes) {
    this.#account = account
    this.#codes = codes
  }

  /** Whether the account's session is that of a reset which has yet to set its new password. */
  get isHalfway(): boolean {
    return this.#recovered?.until.aborted === false
  }

  async password(email: string, password: string, signal: AbortSignal): Promise<SignInAnswer<PasswordProblem>> {
    const result = await this.#custody('password', { email, password }, signal, true)
    if ('offline' in result) return notReached(result.offline)
    if (!result.signedIn) return passwordProblemOf(result)
    this.#account.noteChanged()
    return { ok: true }
  }

  async code(type: CodeType, email: string, token: string, signal: AbortSignal): Promise<SignInAnswer<CodeProblem>> {
    const result = await this.#custody('verify-otp', { email, token, type }, signal, true)
    if ('offline' in result) return notReached(result.offline)
    if (!result.signedIn) {
      const problem = codeProblemOf(result, this.#codes.hasOutlived(type, email))
      return notSignedIn(problem, `${result.status} ${result.code || 'no session'}`)
    }
    this.#codes.forget(type, email)
    this.#account.noteChanged()
    if (type === 'recovery') this.#recovered = { email, until: this.#account.untilChanged }
    return { ok: true }
  }

  /** A code is spent once it is accepted, so after a refused password the next try goes on without it. */
  async reset(email: string, code: string, password: string, signal: AbortSignal): Promise<SignInAnswer<CodeProblem>> {
    if (!(await this.#isRecovered(email))) {
      const accepted = await this.code('recovery', email, code, signal)
      if (!accepted.ok) return accepted
    }
    const result = await this.#custody('update-user', { attributes: { password } }, signal)
    if ('offline' in result) return notReached(result.offline)
    const sessionRefused = [401, 403].includes(result.status)
    if (sessionRefused) await this.#account.empty()
    if (sessionRefused || result.status === 200) this.#recovered = null
    if (result.status === 200) return { ok: true }
    return notSignedIn(codeProblemOf(result), `${result.status} ${result.code || 'not set'}`)
  }

  /**
   * Whether this person's reset code was accepted already. The cookies are read as well, since a page in the account
   * profile can sign somebody else in without our knowing.
   */
  async #isRecovered(email: string): Promise<boolean> {
    const signedIn = await this.#account.readableSession()
    const recovered = this.isHalfway ? this.#recovered?.email : null
    return sameAddress(email, recovered) && sameAddress(email, signedIn?.email)
  }

  async #custody(action: string, json: object, signal: AbortSignal, signsIn?: true): Promise<CustodyResult> {
    const path = `${CUSTODY_PATH}/${action}`
    const headers = { [CUSTODY_INTENT_HEADER]: '1' }
    try {
      const { status, body } = await this.#account.ask({ method: 'POST', path, headers, json, signal, signsIn })
      const { code, error, session } = fieldsIn(body)
      return { status, code: String(code ?? error ?? ''), signedIn: status === 200 && Boolean(session) }
    } catch (failure) {
      return { offline: messageOf(failure) }
    }
  }
}
