import { AppList, type ListedApp, type ListRead, type NotMade, type Starter } from '../app-list'
import { ACCOUNT_KEY } from '../profile-session'
import { allEnded } from '../steps'
import { AccountProfile } from './account-profile'
import { BrowserSeam, type FinishedSignIn } from './browser-seam'
import { HandDoor } from './hand-door'
import { profileOf, type QuickSignInHost } from './host'
import type { LandResult } from './land-result'
import { type CodeType, MailedCodes } from './mailed-codes'
import {
  type CodeProblem,
  type CreateAccountProblem,
  notSignedIn,
  type PasswordProblem,
  type SignInAnswer,
} from './problems'
import { ProfileRequests } from './profile-requests'
import { SessionDoor } from './session-door'
import { SessionEndings } from './session-endings'
import { SignOuts } from './sign-outs'
import { WaitingSignIns } from './waiting-sign-ins'

const CARRY_CHECKED_COOKIE = 'orvek_carry_checked'

const STAMPED = notSignedIn('failed', 'a stamped build signs in through its app')
const OVERTAKEN = notSignedIn('failed', 'signed out meanwhile')

/**
 * The one service that puts the web site's session cookie into a storage profile, for apps in the quick form.
 * It stores no token. A `key` names the profile `persist:<key>`. Each step lives in a file beside this one.
 */
export class QuickSignIn {
  /** Hears each section word in the list that this build does not know. */
  onUnknownSection: ((section: string) => void) | null = null

  /** No browser could be opened for the profile's sign-in, which therefore waits for nothing. */
  onNoBrowser: ((key: string) => void) | null = null

  readonly #host: QuickSignInHost
  readonly #signOuts = new SignOuts()
  readonly #requests: ProfileRequests
  readonly #account: AccountProfile
  readonly #waiting: WaitingSignIns
  readonly #handDoor: HandDoor
  readonly #browser: BrowserSeam
  readonly #codes: MailedCodes
  readonly #sessionDoor: SessionDoor
  readonly #list: AppList
  readonly #endings: SessionEndings

  constructor(host: QuickSignInHost) {
    const signOuts = this.#signOuts
    const endings = new SessionEndings(host)
    const requests = new ProfileRequests(host, endings)
    const account = new AccountProfile(host, requests)
    this.#host = host
    this.#endings = endings
    this.#requests = requests
    this.#account = account
    this.#waiting = new WaitingSignIns(host.clock, host.accountWide)
    this.#handDoor = new HandDoor(host, account, requests)
    this.#browser = new BrowserSeam(host, {
      account,
      signOuts,
      requests,
      waiting: this.#waiting,
      handDoor: this.#handDoor,
    })
    this.#codes = new MailedCodes(host)
    this.#sessionDoor = new SessionDoor(account, this.#codes)
    this.#list = new AppList(account, signOuts, (section) => this.onUnknownSection?.(section))
  }

  get web(): string {
    return this.#host.web
  }

  get accountWide(): boolean {
    return this.#host.accountWide
  }

  // Through the system browser

  /**
   * Opens the connect page. A provider that this build does not know is ignored. With `asksForAccount` the person is not
   * taken for whoever is signed in to the browser.
   */
  start(key: string, app: string | null, provider?: unknown, asksForAccount = false): void {
    this.#browser.start(key, app, provider, asksForAccount)
  }

  startAccount(provider?: unknown, asksForAccount?: boolean): void {
    this.start(ACCOUNT_KEY, null, provider, asksForAccount)
  }

  cancel(key: string): void {
    this.#waiting.cancel(key)
  }

  isWaiting(key: string): boolean {
    return this.#waiting.has(key)
  }

  /** Trades a returned code for the session of the sign-in started last; null when none waits. It never rejects. */
  finish(code: string): Promise<FinishedSignIn | null> {
    return this.#browser.finish(code)
  }

  // From the account profile to an app's

  /** Null when the web site gives no code, as for nobody signed in. Rejects when that code could not be traded in for want of a response. */
  async hand(key: string, app: string): Promise<LandResult | null> {
    if (!this.accountWide) return null
    return this.#handDoor.hand(key, app, this.#signOuts.untilNext)
  }

  /**
   * Whether the app was signed in from the account in the last 30 seconds. If its page asks again that soon, something
   * is wrong, and the browser is opened instead of trying for ever.
   */
  handedJustNow(key: string): boolean {
    return this.#handDoor.handedJustNow(key)
  }

  /** After a sign-in: the company's host then fetches the web site's session again, at its next page. */
  forgetCarryCheck(key: string, companyHost: string): Promise<void> {
    return profileOf(this.#host, key).cookies.remove(`https://${companyHost}/`, CARRY_CHECKED_COOKIE)
  }

  // In the application's own screens. None of these rejects.

  signInWithPassword(email: string, password: string): Promise<SignInAnswer<PasswordProblem>> {
    return this.#signInAccount((signedOut) => this.#sessionDoor.password(email, password, signedOut))
  }

  signInWithCode(type: CodeType, email: string, code: string, newPassword = ''): Promise<SignInAnswer<CodeProblem>> {
    return this.#signInAccount((signedOut) =>
      type === 'recovery'
        ? this.#sessionDoor.reset(email, code, newPassword, signedOut)
        : this.#sessionDoor.code(type, email, code, signedOut),
    )
  }

  /** Nobody is signed in by this. The person confirms with the mailed code first. */
  async createAccount(email: string, password: string): Promise<SignInAnswer<CreateAccountProblem>> {
    return this.accountWide && this.#host.auth ? this.#codes.createAccount(email, password) : STAMPED
  }

  async mailCode(type: CodeType, email: string): Promise<SignInAnswer<CodeProblem>> {
    return this.accountWide && this.#host.auth ? this.#codes.mail(type, email) : STAMPED
  }

  /** Ends the session of a reset that was given up before its new password was set. */
  async abandonReset(): Promise<void> {
    if (this.#sessionDoor.isHalfway) await this.forgetAccount()
  }

  // Who is signed in, and what they were given

  /**
   * The person's id, also when the token has expired; nobody's while a reset has yet to set its new password. Rejects when the
   * cookies cannot be read.
   */
  async person(): Promise<string | null> {
    return this.#sessionDoor.isHalfway ? null : ((await this.#account.session())?.userId ?? null)
  }

  /** Whether the platform refuses the session in that profile. It never rejects. */
  isSessionRefused(key: string): Promise<boolean> {
    return this.#requests.isSessionRefused(key, this.#signOuts.untilNext)
  }

  async accountEmail(): Promise<string | null> {
    return (await this.#account.readableSession())?.email ?? null
  }

  /** Null when there is no list; `listRead` then says why. The four fields below change together, when a read ends. */
  async myApps(): Promise<readonly ListedApp[] | null> {
    return this.accountWide ? this.#list.read() : null
  }

  get listRead(): ListRead {
    return this.#list.last.listRead
  }

  /** Where New App and Build open. */
  get builder(): string | null {
    return this.#list.last.builder
  }

  get starters(): readonly Starter[] {
    return this.#list.last.starters
  }

  get canBuild(): boolean {
    return this.#list.last.canBuild
  }

  /** Makes the person's own app from a suggestion: its id, or a sentence that says why not. */
  openSuggestion(suggestion: string): Promise<{ readonly id: string } | NotMade> {
    return this.#list.openSuggestion(suggestion)
  }

  // Signing out

  /**
   * Ends the profile's own session on the server, and no other. The caller can empty the profile right after this call, and
   * need not wait for the server. It never rejects.
   */
  endSession(key: string): Promise<void> {
    return this.#endings.begin(key)
  }

  /** Ends when the server has responded for each session that is being ended, or had its time. */
  sessionsEnded(): Promise<void> {
    return this.#endings.ended()
  }

  /** Signs the account profile out and ends every sign-in under way. The caller signs the apps' profiles out. */
  forgetAccount(): Promise<void> {
    this.#signOuts.begin()
    const ended = allEnded([this.endSession(ACCOUNT_KEY), this.#account.empty()])
    this.#account.noteChanged()
    this.#waiting.cancelAll()
    this.#handDoor.forgetAll()
    this.#list.forget()
    return ended
  }

  async #signInAccount<Problem>(
    signIn: (signedOut: AbortSignal) => Promise<SignInAnswer<Problem>>,
  ): Promise<SignInAnswer<Problem | 'failed'>> {
    if (!this.accountWide) return STAMPED
    const signedOut = this.#signOuts.untilNext
    await this.#host.emptied(ACCOUNT_KEY)
    const result = await signIn(signedOut)
    if (result.ok && !signedOut.aborted) {
      // The apps are signed in from the account now, so none needs its browser any more.
      this.#waiting.cancelAll()
      await this.#account.writeOut()
    }
    return signedOut.aborted ? OVERTAKEN : result
  }
}
