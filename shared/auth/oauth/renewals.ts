import type { AuthServer } from './auth-server'
import { GrantRefusedError } from './errors'
import { lifeOfAccessToken, personIdFromAccessToken } from './person'
import type { LockedRecord, SessionRecord } from './session-record'
import type { Setup } from './setup'
import { type AuthenticatedRecord, type GuestReason, sessionOf } from './stored-session'
import type { TokenSet } from './token-response'

/** Gives valid access tokens. There is one renewal at a time, which all callers share. */
export class Renewals {
  readonly #setup: Setup
  readonly #record: SessionRecord
  readonly #server: AuthServer
  #running: { readonly rejected: string | undefined; readonly token: Promise<string | null> } | null = null

  constructor(setup: Setup, record: SessionRecord, server: AuthServer) {
    this.#setup = setup
    this.#record = record
    this.#server = server
  }

  async accessToken(): Promise<string | null> {
    const stored = await this.#record.load()
    if (!stored) return null
    return stored.clientId === this.#setup.clientId && !this.#isDue(stored) ? stored.accessToken : this.refresh()
  }

  /** A `rejected` token is one that the server has refused. This caller never gets it back. */
  async refresh(rejected?: string): Promise<string | null> {
    const running = this.#running
    if (!running) return this.#start(rejected)
    if (rejected === undefined || rejected === running.rejected) return running.token
    // The renewal under way does not know of this refusal, so its token only helps when it is another one.
    const token = await running.token.catch(() => rejected)
    return token === rejected ? this.refresh(rejected) : token
  }

  #start(rejected: string | undefined): Promise<string | null> {
    const token = this.#setup
      .refreshLock(() => this.#renew(rejected))
      .finally(() => {
        this.#running = null
      })
    this.#running = { rejected, token }
    return token
  }

  async #renew(rejected: string | undefined): Promise<string | null> {
    const { clientId, now } = this.#setup
    const stored = await this.#record.load()
    if (!stored) return null
    if (stored.clientId !== clientId) return this.#end(stored, 'client_changed')
    const usable = stored.accessToken !== rejected
    if (usable && !this.#isDue(stored)) return stored.accessToken

    const refreshToken = await this.#unsealed(stored.refreshToken)
    if (refreshToken === null) return this.#end(stored, 'unreadable')
    let tokens: TokenSet
    try {
      tokens = await this.#server.refresh(clientId, refreshToken)
    } catch (failure) {
      if (failure instanceof GrantRefusedError) return this.#end(stored, 'session_ended')
      return this.#ifCurrent(stored, async () => {
        if (usable && stored.expiresAtMs > now()) return stored.accessToken
        throw failure
      })
    }
    return this.#store(stored, tokens)
  }

  async #store(stored: AuthenticatedRecord, tokens: TokenSet): Promise<string | null> {
    const { personId, email } = personIdFromAccessToken(tokens.accessToken)
    if (personId !== stored.personId) return this.#end(stored, 'person_changed')
    const refreshToken = tokens.refreshToken ? await this.#setup.seal.encrypt(tokens.refreshToken) : stored.refreshToken
    return this.#ifCurrent(stored, async (record) => {
      const renewed = await record.write({ ...stored, ...tokens, email: email ?? stored.email, refreshToken })
      record.raised.push({ type: 'refreshed', session: sessionOf(renewed) })
      return renewed.accessToken
    })
  }

  #end(stored: AuthenticatedRecord, reason: GuestReason): Promise<string | null> {
    return this.#ifCurrent(stored, async (record) => {
      await record.clear(reason)
      return null
    })
  }

  /**
   * Requests run outside the lock, so the record may have changed since it was read. Then that change wins: neither
   * a renewal nor its failure may undo a sign-out, a new sign-in or another context's renewal.
   */
  #ifCurrent(stored: AuthenticatedRecord, conclude: (record: LockedRecord) => Promise<string | null>) {
    return this.#record.locked(async (record) => {
      const current = await record.load()
      return current?.revision === stored.revision ? conclude(record) : (current?.accessToken ?? null)
    })
  }

  async #unsealed(refreshToken: string): Promise<string | null> {
    try {
      return await this.#setup.seal.decrypt(refreshToken)
    } catch {
      // The caller then ends the session, with "unreadable" as the reason.
      return null
    }
  }

  #isDue({ accessToken, expiresAtMs }: AuthenticatedRecord): boolean {
    const { now, refreshLeadMs } = this.#setup
    const leftMs = expiresAtMs - now()
    // A clock that was ahead at the last renewal and is right again leaves a token that seems good for as long as that.
    const mostMs = lifeOfAccessToken(accessToken) ?? Number.POSITIVE_INFINITY
    return leftMs <= refreshLeadMs || leftMs > mostMs + refreshLeadMs
  }
}
