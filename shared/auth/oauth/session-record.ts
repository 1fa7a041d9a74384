import { randomText } from './pkce'
import type { Setup } from './setup'
import {
  type AuthenticatedRecord,
  authenticatedRecord,
  type GuestReason,
  type GuestRecord,
  type OAuthEvent,
  parseStoredSession,
  type SessionFields,
} from './stored-session'

/** The stored record and the active sign-in attempt. Only code that runs under the lock gets one. */
class LockedRecord {
  readonly raised: OAuthEvent[] = []
  readonly #setup: Setup
  readonly #sessionKey: string
  readonly #attemptKey: string

  constructor(setup: Setup) {
    this.#setup = setup
    this.#sessionKey = `${setup.storageKeyPrefix}.session`
    this.#attemptKey = `${setup.storageKeyPrefix}.active-attempt`
  }

  /** Null when nothing is stored. */
  async read(): Promise<AuthenticatedRecord | GuestRecord | null> {
    const text = await this.#setup.storage.getItem(this.#sessionKey)
    if (text === null) return null
    const stored = parseStoredSession(text)
    if (!stored) return this.#writeGuest('unreadable')
    return stored.v === 1 ? this.write(stored) : stored
  }

  /** Null while nobody is signed in. */
  async load(): Promise<AuthenticatedRecord | null> {
    const record = await this.read()
    return record?.kind === 'authenticated' ? record : null
  }

  async write(fields: SessionFields): Promise<AuthenticatedRecord> {
    const record = authenticatedRecord(randomText(), fields)
    await this.#setup.storage.setItem(this.#sessionKey, JSON.stringify(record))
    return record
  }

  /** For a new session: one that cannot be stored replaces nobody. */
  async replace(fields: SessionFields): Promise<AuthenticatedRecord> {
    const { storage } = this.#setup
    const earlier = await storage.getItem(this.#sessionKey)
    try {
      return await this.write(fields)
    } catch (failure) {
      // A storage may hold in memory what it could not write, so this has to be taken back there too.
      const takenBack = async () =>
        earlier === null ? storage.removeItem(this.#sessionKey) : storage.setItem(this.#sessionKey, earlier)
      await Promise.allSettled([takenBack()])
      throw failure
    }
  }

  /** Ends the session here. When the person has ended it, a sign-in under way ends too. */
  async clear(reason: GuestReason): Promise<void> {
    if (reason === 'user') await this.#setup.pendingStorage.removeItem(this.#attemptKey)
    await this.#writeGuest(reason)
  }

  async activate(attemptId: string): Promise<void> {
    await this.#setup.pendingStorage.setItem(this.#attemptKey, attemptId)
  }

  async isActive(attemptId: string): Promise<boolean> {
    return (await this.#setup.pendingStorage.getItem(this.#attemptKey)) === attemptId
  }

  async #writeGuest(reason: GuestReason): Promise<GuestRecord> {
    const record: GuestRecord = { v: 2, kind: 'guest', revision: randomText(), reason }
    await this.#setup.storage.setItem(this.#sessionKey, JSON.stringify(record))
    this.raised.push({ type: 'signed_out', reason, revision: record.revision })
    return record
  }
}

export type { LockedRecord }

/** The lock around the stored session, and those who listen to it. */
export class SessionRecord {
  readonly #setup: Setup
  readonly #listeners = new Set<(event: OAuthEvent) => void>()

  constructor(setup: Setup) {
    this.#setup = setup
  }

  /** Events are told only once the section has ended, so that a listener may ask the client again. */
  async locked<T>(section: (record: LockedRecord) => Promise<T>): Promise<T> {
    const record = new LockedRecord(this.#setup)
    try {
      return await this.#setup.lock(() => section(record))
    } finally {
      for (const event of record.raised) this.#tell(event)
    }
  }

  load(): Promise<AuthenticatedRecord | null> {
    return this.locked((record) => record.load())
  }

  onChange(listener: (event: OAuthEvent) => void): () => void {
    this.#listeners.add(listener)
    return () => void this.#listeners.delete(listener)
  }

  #tell(event: OAuthEvent): void {
    for (const listener of [...this.#listeners]) {
      try {
        listener(event)
      } catch {
        // A listener that fails must not keep others from hearing the event, nor make the sign-in fail.
      }
    }
  }
}
