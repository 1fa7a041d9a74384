import { messageOf } from '@quendal/kit/message-of'
import { ACCOUNT_KEY, heldSession, type ProfileSession } from '../profile-session'
import { profileOf, type QuickSignInHost } from './host'
import type { ProfileRequests, SiteRequest, SiteResponse } from './profile-requests'

/** The profile in which the person is signed in to the application itself. In a stamped build nobody ever is. */
export class AccountProfile {
  readonly #host: QuickSignInHost
  readonly #requests: ProfileRequests
  #unchanged = new AbortController()

  constructor(host: QuickSignInHost, requests: ProfileRequests) {
    this.#host = host
    this.#requests = requests
  }

  /** Aborted when the profile is next signed in or out. What was learnt about its session is true until then. */
  get untilChanged(): AbortSignal {
    return this.#unchanged.signal
  }

  noteChanged(): void {
    const outdated = this.#unchanged
    this.#unchanged = new AbortController()
    outdated.abort(new Error('the account changed meanwhile'))
  }

  /** Of any age. Rejects when the cookies cannot be read. */
  async session(): Promise<ProfileSession | null> {
    return this.#host.accountWide ? heldSession(profileOf(this.#host, ACCOUNT_KEY), this.#host.web) : null
  }

  /** The session; null when the cookies cannot be read. */
  readableSession(): Promise<ProfileSession | null> {
    return this.session().catch(() => null)
  }

  ask(request: SiteRequest): Promise<SiteResponse> {
    return this.#requests.ask(ACCOUNT_KEY, request)
  }

  async writeOut(): Promise<void> {
    try {
      await profileOf(this.#host, ACCOUNT_KEY).cookies.flush()
    } catch (failure) {
      this.#host.onNotWritten(ACCOUNT_KEY, messageOf(failure))
    }
  }

  empty(): Promise<void> {
    return profileOf(this.#host, ACCOUNT_KEY).empty()
  }
}
