import type { SecretCipher } from './cipher'

/** JSON values by key. When `set` or `delete` returns, the change is on disk. Otherwise it throws. */
export interface ValueStore {
  /** Null when the key is absent or the guard refuses its value. */
  get<T>(key: string, guard: (value: unknown) => value is T): T | null
  set(key: string, value: unknown): void
  delete(key: string): void
}

const isSealedText = (value: unknown): value is string => typeof value === 'string' && value !== ''

/** Stores texts, but only sealed ones. What can no longer be opened, or was sealed without protection, is deleted. */
export class SealedValues {
  readonly #store: ValueStore
  readonly #cipher: SecretCipher
  #sealRefused = false

  constructor(store: ValueStore, cipher: SecretCipher) {
    this.#store = store
    this.#cipher = cipher
  }

  /** Whether a value saved now would outlive a restart. */
  async persistent(): Promise<boolean> {
    return !this.#sealRefused && this.#cipher.available()
  }

  /** In base64. */
  async seal(plain: string): Promise<string> {
    return Buffer.from(await this.#cipher.encrypt(plain)).toString('base64')
  }

  /** When the system wants the value sealed anew, `keep` is called with the new seal. */
  async open(key: string, sealed: string, keep: (resealed: string) => void): Promise<string | null> {
    // A new keychain, another user or damaged bytes: the value is of no use to anybody.
    const opened = await this.#cipher.decrypt(Buffer.from(sealed, 'base64')).catch(() => null)
    if (!opened) {
      this.delete(key)
      return null
    }
    try {
      if (opened.reseal) keep(await this.seal(opened.plain))
    } catch {
      // The old value still opens, and the next load tries again.
    }
    return opened.plain
  }

  /** False when it could not be sealed; nothing is then left under the key. */
  async save(key: string, plain: string): Promise<boolean> {
    const sealed = (await this.#cipher.available()) ? await this.#trySeal(plain) : null
    if (sealed === null) this.delete(key)
    else this.#store.set(key, sealed)
    return sealed !== null
  }

  async load(key: string): Promise<string | null> {
    const sealed = this.#store.get(key, isSealedText)
    if (sealed === null) return null
    if (await this.#cipher.available()) return this.open(key, sealed, (resealed) => this.#store.set(key, resealed))
    // Sealed without a key of the system's own, it opens for anybody who has the file.
    if (!this.#cipher.isLocked()) this.delete(key)
    return null
  }

  delete(key: string): void {
    this.#store.delete(key)
  }

  async #trySeal(plain: string): Promise<string | null> {
    try {
      return await this.seal(plain)
    } catch (failure) {
      console.error('auth/desktop: the OS refused to seal a value; it is kept only until quit', failure)
      this.#sealRefused = true
      return null
    }
  }
}
