import { messageOf } from '@quendal/kit/message-of'
import type { ProfileRequest } from '@quendal/window-layer/port'
import { isRefused, MY_APPS_PATH } from '../app-list'
import { upToQuery } from '../places'
import { heldSession, noteOwner, ownerOf, type ProfileSession, sessionBroughtBy } from '../profile-session'
import { firstHeaderValue, isSecurityCheck, withinReadTimeout } from '../requests'
import { profileOf, type QuickSignInHost } from './host'
import type { LandResult } from './land-result'
import type { SessionEndings } from './session-endings'

/** Says which step a request is; in the response to `land` it says how that ended. */
export const COMPANY_APP_HEADER = 'X-Orvek-Company-App'

export interface SiteRequest {
  readonly method: 'GET' | 'POST'
  /** On the web site, with its query. */
  readonly path: string
  readonly json?: unknown
  readonly headers?: Readonly<Record<string, string>>
  readonly signal: AbortSignal
  /** It may sign the profile in. */
  readonly signsIn?: true
}

export interface SiteResponse {
  readonly status: number
  readonly body: string
  readonly securityCheck: boolean
}

type Request = Omit<ProfileRequest, 'signal'> & Pick<SiteRequest, 'signal' | 'signsIn'>

/** The web site's requests from a storage profile: with its cookies, and with the session that they bring. */
export class ProfileRequests {
  readonly #host: QuickSignInHost
  readonly #endings: SessionEndings

  constructor(host: QuickSignInHost, endings: SessionEndings) {
    this.#host = host
    this.#endings = endings
  }

  /** Any status is a response; it rejects when none came. */
  ask(key: string, { path, json, headers, ...rest }: SiteRequest): Promise<SiteResponse> {
    const request =
      json === undefined
        ? { ...rest, headers }
        : { ...rest, headers: { ...headers, 'Content-Type': 'application/json' }, body: JSON.stringify(json) }
    return this.#send(key, path, request, async (response) => ({
      status: response.status,
      body: await response.text(),
      securityCheck: isSecurityCheck(response.headers),
    }))
  }

  /** Trades a one-use code for the web site's session cookie, in that profile. It rejects when no response came. */
  async land(
    key: string,
    proof: { readonly code: string; readonly verifier: string },
    signal: AbortSignal,
  ): Promise<LandResult> {
    await this.#host.emptied(key)
    const query = `?${new URLSearchParams({ code: proof.code, verifier: proof.verifier })}`
    const request = { headers: { [COMPANY_APP_HEADER]: 'land' }, signal, signsIn: true } as const
    try {
      // The body is not waited for: the cookie is in the jar by now, so the profile is signed in whatever follows.
      return await this.#send(key, `/api/company-app/land${query}`, request, async ({ status, headers }) => {
        const state = firstHeaderValue(headers, COMPANY_APP_HEADER) ?? ''
        return status === 200 && state === 'signed-in' ? { ok: true } : { ok: false, status, state }
      })
    } catch (failure) {
      // The network's own error may quote the address with the code in it, and callers record what they catch.
      throw new Error(messageOf(failure).replaceAll(query, ''))
    }
  }

  /**
   * Whether the platform refuses the session in that profile. It may have been ended from another computer, which only a
   * request tells. It never rejects.
   */
  async isSessionRefused(key: string, signal: AbortSignal): Promise<boolean> {
    const { web } = this.#host
    const tokenNow = async () => (await heldSession(profileOf(this.#host, key), web).catch(() => null))?.token ?? null
    const asked = await tokenNow()
    const response = await this.ask(key, { method: 'GET', path: MY_APPS_PATH, signal }).catch(() => null)
    if (!isRefused(response)) return false
    // Whoever has signed in while the platform answered is not refused by what it said of the session before.
    const held = await tokenNow()
    return held === null || held === asked
  }

  /**
   * When the person signs out during a sign-in, its caller hears so at once. The request goes on: the platform may
   * have made the session already, and only the response tells which one is to be ended.
   */
  #send<T>(
    key: string,
    path: string,
    { signal, signsIn, ...request }: Request,
    read: (response: Response) => Promise<T>,
  ): Promise<T> {
    const { clock, web } = this.#host
    const address = web + path
    const answered = withinReadTimeout(clock, upToQuery(address), async (timedOut) => {
      signal.throwIfAborted()
      const response = await profileOf(this.#host, key).fetch(address, {
        ...request,
        signal: signsIn ? timedOut : AbortSignal.any([signal, timedOut]),
        wantsCookies: async (response) => {
          if (signsIn && !signal.aborted) await this.#makeReadyFor(key, sessionBroughtBy(response.headers))
          return !signal.aborted
        },
      })
      if (signal.aborted) this.#endings.end(key, sessionBroughtBy(response.headers))
      return read(response)
    })
    return signsIn ? unlessAborted(signal, answered, () => this.#endings.waitFor(answered)) : answered
  }

  /**
   * Whoever was there before may never have signed out, as when their session was ended elsewhere. The pages would show what they
   * had not sent yet to the next person, and send it in their name.
   */
  async #makeReadyFor(key: string, arriving: ProfileSession | null): Promise<void> {
    if (!arriving) return
    const { accountWide, web } = this.#host
    const profile = profileOf(this.#host, key)
    const owner = await ownerOf(profile, web)
    if (owner !== null && owner !== arriving.userId) {
      // A copy for one app has no account whose change of person would empty what compiled pages have stored.
      const theirs = accountWide ? [profile] : [profile, this.#host.profile('')]
      // Each begins anew at once, whether or not what was there can be deleted.
      await Promise.allSettled(theirs.map((each) => each.empty()))
    }
    await noteOwner(profile, arriving.userId)
  }
}

async function unlessAborted<T>(signal: AbortSignal, work: Promise<T>, onAbort: () => void): Promise<T> {
  const aborted = Promise.withResolvers<never>()
  const abort = () => {
    onAbort()
    aborted.reject(signal.reason)
  }
  signal.addEventListener('abort', abort)
  try {
    return await Promise.race([work, aborted.promise])
  } finally {
    signal.removeEventListener('abort', abort)
  }
}
