import { messageOf } from '@quendal/kit/message-of'
import { fieldsIn } from '../outside-values'
import { ACCOUNT_KEY } from '../profile-session'
import { allEnded, whicheverWay } from '../steps'
import type { AccountProfile } from './account-profile'
import { CODE_KEY, profileOf, type QuickSignInHost } from './host'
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
import type { ProfileRequests } from './profile-requests'
import type { SessionEndings } from './session-endings'

const CUSTODY_PATH = '/api/auth/custody'
const CUSTODY_INTENT_HEADER = 'X-Orvek-Session-Custody'

type CustodyResult = (Said & { readonly signedIn: boolean }) | { readonly offline: string }

const sameAddress = (one: string, other: string) => one.toLowerCase() === other.toLowerCase()

interface Neighbours {
  readonly account: AccountProfile
  readonly codes: MailedCodes
  readonly requests: ProfileRequests
  readonly endings: SessionEndings
}

/**
 * The web site's own door for passwords and mailed codes. It writes the session cookie into the profile itself, so this process
 * has neither a token nor the password afterwards.
 */
export class SessionDoor {
  readonly #host: QuickSignInHost
  readonly #with: Neighbours
  /** Whose code was accepted while their password is not set yet. */
  #accepted: { readonly email: string; readonly code: string; readonly abandoned: AbortController } | null = null

  constructor(host: QuickSignInHost, neighbours: Neighbours) {
    this.#host = host
    this.#with = neighbours
  }

  async password(email: string, password: string, signal: AbortSignal): Promise<SignInAnswer<PasswordProblem>> {
    const result = await this.#custody(ACCOUNT_KEY, 'password', { email, password }, signal, true)
    if ('offline' in result) return notReached(result.offline)
    if (!result.signedIn) return passwordProblemOf(result)
    this.#with.account.noteChanged()
    return { ok: true }
  }

  /**
   * Nobody is signed in before the account has their password. A new one may have that of somebody else, since anybody can ask
   * for an account with this address. The code came to the person alone.
   *
   * A code is spent once it is accepted, so after a refused password the next try goes on without the server's word on it.
   * Whoever types another code there may not be the person, who has closed the window or gone.
   */
  async code(
    type: CodeType,
    email: string,
    code: string,
    password: string,
    signal: AbortSignal,
  ): Promise<SignInAnswer<CodeProblem>> {
    const { account, requests } = this.#with
    let accepted = this.#accepted
    if (!accepted || code !== accepted.code || !sameAddress(email, accepted.email)) {
      const answer = await this.#accept(type, email, code, signal)
      if (!answer.ok) return answer
      accepted = { email, code, abandoned: new AbortController() }
      this.#accepted = accepted
      account.untilChanged.addEventListener('abort', () => void whicheverWay(this.abandonCode()))
    }
    const wanted = AbortSignal.any([signal, accepted.abandoned.signal])
    const result = await this.#custody(CODE_KEY, 'update-user', { attributes: { password } }, wanted)
    if ('offline' in result) return notReached(result.offline)
    if ([401, 403].includes(result.status)) await this.abandonCode()
    if (result.status !== 200) return notSignedIn(codeProblemOf(result), `${result.status} ${result.code || 'not set'}`)
    try {
      await requests.moveSession(CODE_KEY, ACCOUNT_KEY, wanted)
    } catch (failure) {
      return notReached(messageOf(failure))
    }
    if (wanted.aborted) return notReached('given up meanwhile')
    this.#accepted = null
    account.noteChanged()
    return { ok: true }
  }

  /** Ends the code's session. */
  async abandonCode(): Promise<void> {
    const accepted = this.#accepted
    if (!accepted) return
    this.#accepted = null
    accepted.abandoned.abort()
    await allEnded([this.#with.endings.begin(CODE_KEY), profileOf(this.#host, CODE_KEY).empty()])
  }

  async #accept(type: CodeType, email: string, token: string, signal: AbortSignal): Promise<SignInAnswer<CodeProblem>> {
    const { codes } = this.#with
    const result = await this.#custody(CODE_KEY, 'verify-otp', { email, token, type }, signal, true)
    if ('offline' in result) return notReached(result.offline)
    if (!result.signedIn) {
      const problem = codeProblemOf(result, codes.hasOutlived(type, email))
      return notSignedIn(problem, `${result.status} ${result.code || 'no session'}`)
    }
    codes.forget(type, email)
    return { ok: true }
  }

  async #custody(
    key: string,
    action: string,
    json: object,
    signal: AbortSignal,
    signsIn?: true,
  ): Promise<CustodyResult> {
    const path = `${CUSTODY_PATH}/${action}`
    const headers = { [CUSTODY_INTENT_HEADER]: '1' }
    try {
      const request = { method: 'POST', path, headers, json, signal, signsIn } as const
      const { status, body } = await this.#with.requests.ask(key, request)
      const { code, error, session } = fieldsIn(body)
      return { status, code: String(code ?? error ?? ''), signedIn: status === 200 && Boolean(session) }
    } catch (failure) {
      return { offline: messageOf(failure) }
    }
  }
}
