import { messageOf } from '@quendal/kit/message-of'
import { fieldsOf, filledText } from '../outside-values'
import { heldSession, isFresh, type ProfileSession } from '../profile-session'
import { AUTH_TIMEOUT_MS, callAuthService } from './auth-service'
import { profileOf, type QuickSignInHost } from './host'

/**
 * Ends profiles' sessions on the server, side by side, while their profiles are emptied here. Nobody waits for the
 * server, which may be silent: the person's data would stay on the screen for as long.
 */
export class SessionEndings {
  readonly #host: QuickSignInHost
  readonly #underWay = new Set<Promise<unknown>>()

  constructor(host: QuickSignInHost) {
    this.#host = host
  }

  /** Ends when the session has been read, which begins at once: the profile can be emptied right after. It never rejects. */
  async begin(key: string): Promise<void> {
    // Where the cookies cannot be read, there is no session that could be ended.
    this.end(key, await heldSession(profileOf(this.#host, key), this.#host.web).catch(() => null))
  }

  /** `key` is the profile that holds the session, or would have held it. */
  end(key: string, session: ProfileSession | null): void {
    if (!this.#host.auth || !session) return
    this.waitFor(this.#end(session).catch((failure: unknown) => this.#host.onNotEnded(key, messageOf(failure))))
  }

  /** For work that may yet bring a session to be ended. */
  waitFor(work: Promise<unknown>): void {
    const ended: Promise<unknown> = Promise.allSettled([work]).then(() => this.#underWay.delete(ended))
    this.#underWay.add(ended)
  }

  async ended(): Promise<void> {
    while (this.#underWay.size > 0) await Promise.all(this.#underWay)
  }

  async #end(session: ProfileSession): Promise<void> {
    const { clock } = this.#host
    const until = clock.now() + AUTH_TIMEOUT_MS
    const accessToken = await this.#liveToken(session)
    const timeoutMs = until - clock.now()
    await callAuthService(this.#host, 'end-session', '/logout?scope=local', {}, { accessToken, timeoutMs })
  }

  /** The server takes only a token that has not expired. One that is renewed for this is not stored. */
  async #liveToken(session: ProfileSession): Promise<string> {
    if (isFresh(session, this.#host.clock)) return session.token
    if (session.refreshToken === null) throw new Error('its sign-in has expired and holds no way to renew it')
    const body = { refresh_token: session.refreshToken }
    const renewed = await callAuthService(this.#host, 'renew-session', '/token?grant_type=refresh_token', body)
    const token = filledText(fieldsOf(renewed).access_token)
    if (token === null) throw new Error('renewing it gave no session')
    return token
  }
}
