/*
 * Keeps the signed-in person's session and identity in one value store under two separate keys.
 * The session passes through `SealedValues`, which encrypts it and deletes what can no longer be
 * opened, while the identity goes to the store directly and is checked by a guard when read.
 * Because they are separate, a session can end while the identity stays.
 */
import { isRecord } from '@quendal/kit/unknown-value'
import type { SecretCipher } from './cipher'
import { SealedValues, type ValueStore } from './sealed-values'

const SESSION_KEY = 'auth.session.v1'
const IDENTITY_KEY = 'auth.identity.v1'

export interface StoredIdentity {
  readonly userId: string
  readonly email: string | null
  readonly clientId?: string
}

/**
 * Email must be present, if only as null, whereas `clientId` may be absent but not empty.
 */
function isStoredIdentity(value: unknown): value is StoredIdentity {
  if (!isRecord(value)) return false
  const { userId, email, clientId } = value
  return (
    typeof userId === 'string' &&
    userId !== '' &&
    (email === null || typeof email === 'string') &&
    (clientId === undefined || (typeof clientId === 'string' && clientId !== ''))
  )
}

/** One session, sealed and never looked into, and one identity, which is no secret and is not sealed. */
export class SessionVault {
  readonly #store: ValueStore
  readonly #sealed: SealedValues

  constructor(store: ValueStore, cipher: SecretCipher) {
    this.#store = store
    this.#sealed = new SealedValues(store, cipher)
  }

  persistent(): Promise<boolean> {
    return this.#sealed.persistent()
  }

  /**
   * False means that nothing is stored any more, not even the session saved before.
   */
  saveSession(text: string): Promise<boolean> {
    return this.#sealed.save(SESSION_KEY, text)
  }

  loadSession(): Promise<string | null> {
    return this.#sealed.load(SESSION_KEY)
  }

  deleteSession(): void {
    this.#sealed.delete(SESSION_KEY)
  }

  saveIdentity(identity: StoredIdentity): void {
    this.#store.set(IDENTITY_KEY, identity)
  }

  loadIdentity(): StoredIdentity | null {
    return this.#store.get(IDENTITY_KEY, isStoredIdentity)
  }

  clear(): void {
    this.deleteSession()
    this.#store.delete(IDENTITY_KEY)
  }
}
