import type { AuthServer } from './auth-server'
import { GrantRefusedError } from './errors'
import { personIdFromAccessToken } from './person'
import type { LockedRecord, SessionRecord } from './session-record'
import type { Setup } from './setup'
import { type AuthenticatedRecord, type GuestReason, sessionOf } from './stored-session'
import type { TokenSet } from './token-answer'

/** Access tokens that are still good: one renewal at a time, shared by all who ask meanwhile. */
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
    const held = await this.#record.load()
    if (!held) return null
    return held.clientId === this.#setup.clientId && !this.#isDue(held) ? held.accessToken : this.refresh()
  }

  /** A `rejected` token is one that the server has refused. This caller never gets it back. */
  async refresh(rejected?: string): Promise<string | null> {
    const running = this.#running
    if (!running) return this.#start(rejected)
    if (rejected === undefined || rejected === running.rejected) return running.token
    // That renewal does not know of this refusal, so only a different token from it is of any use.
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
    const held = await this.#record.load()
    if (!held) return null
    if (held.clientId !== clientId) return this.#end(held, 'client_changed')
    const usable = held.accessToken !== rejected
    if (usable && !this.#isDue(held)) return held.accessToken

    const refreshToken = await this.#unsealed(held.refreshToken)
    if (refreshToken === null) return this.#end(held, 'unreadable')
    let tokens: TokenSet
    try {
      tokens = await this.#server.refresh(clientId, refreshToken)
    } catch (failure) {
      if (failure instanceof GrantRefusedError) return this.#end(held, 'session_ended')
      return this.#ifCurrent(held, async () => {
        if (usable && held.expiresAtMs > now()) return held.accessToken
        throw failure
      })
    }
    return this.#store(held, tokens)
  }

  async #store(held: AuthenticatedRecord, tokens: TokenSet): Promise<string | null> {
    const { personId, email } = personIdFromAccessToken(tokens.accessToken)
    if (personId !== held.personId) return this.#end(held, 'person_changed')
    const refreshToken = tokens.refreshToken ? await this.#setup.seal.encrypt(tokens.refreshToken) : held.refreshToken
    return this.#ifCurrent(held, async (record) => {
      const renewed = await record.write({ ...held, ...tokens, email: email ?? held.email, refreshToken })
      record.raised.push({ type: 'refreshed', session: sessionOf(renewed) })
      return renewed.accessToken
    })
  }

  #end(held: AuthenticatedRecord, reason: GuestReason): Promise<string | null> {
    return this.#ifCurrent(held, async (record) => {
      await record.clear(reason)
      return null
    })
  }

  /**
   * Requests run outside the lock, so the record may have changed since it was read. Then that change wins: neither
   * a renewal nor its failure may undo a sign-out, a new sign-in or another context's renewal.
   */
  #ifCurrent(held: AuthenticatedRecord, conclude: (record: LockedRecord) => Promise<string | null>) {
    return this.#record.locked(async (record) => {
      const current = await record.load()
      return current?.revision === held.revision ? conclude(record) : (current?.accessToken ?? null)
    })
  }

  async #unsealed(refreshToken: string): Promise<string | null> {
    try {
      return await this.#setup.seal.decrypt(refreshToken)
    } catch {
      // The guest record that follows says "unreadable".
      return null
    }
  }

  #isDue({ expiresAtMs }: AuthenticatedRecord): boolean {
    return expiresAtMs - this.#setup.now() <= this.#setup.refreshLeadMs
  }
}
