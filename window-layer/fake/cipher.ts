import { markOf, openWith, type SealingKey, sealWith } from '../core/cipher'
import type { Cipher } from '../port'

/**
 * - `keyring`: seals as the real layer does ("v11"). It opens "v10" bytes too, and asks to seal them again.
 * - `other-keyring`: the same with another key, so that what was sealed before no longer opens.
 * - `fixed-key`: says that it can seal and names the keyring's backend, but seals with a fixed key ("v10").
 * - `plain-text`: the same, under the backend "basic_text".
 * - `no-keyring`: cannot seal.
 * - `refusing`: says that it can seal, and then neither seals nor opens.
 * - `locked`: every call waits until the behaviour is changed.
 * - `left-locked`: the person has declined to unlock the keyring, so it neither seals nor opens.
 */
export type CipherBehaviour =
  'keyring' | 'other-keyring' | 'fixed-key' | 'plain-text' | 'no-keyring' | 'refusing' | 'locked' | 'left-locked'

// The same in every fake layer, so that what one run sealed opens in the next.
const keyOf = (mark: string, filler: string): SealingKey => ({ mark, secret: Buffer.alloc(32, filler) })
const FIXED_KEY = keyOf('v10', 'fixed')

export class FakeCipher implements Cipher {
  #behaviour: CipherBehaviour
  #changed = Promise.withResolvers<void>()

  constructor(behaviour: CipherBehaviour = 'keyring') {
    this.#behaviour = behaviour
  }

  behave(behaviour: CipherBehaviour): void {
    this.#behaviour = behaviour
    this.#changed.resolve()
    this.#changed = Promise.withResolvers()
  }

  async canSeal(): Promise<boolean> {
    return !['no-keyring', 'left-locked'].includes(await this.#unlocked())
  }

  isLocked(): boolean {
    return this.#behaviour === 'left-locked'
  }

  backend(): string {
    return this.#behaviour === 'no-keyring' || this.#behaviour === 'plain-text' ? 'basic_text' : 'gnome_libsecret'
  }

  async seal(text: string): Promise<Uint8Array> {
    return sealWith(await this.#key(), text)
  }

  async open(sealed: Uint8Array): Promise<{ readonly text: string; readonly sealAgain: boolean }> {
    const current = await this.#key()
    const key = markOf(sealed) === FIXED_KEY.mark ? FIXED_KEY : current
    return { text: openWith(key, sealed), sealAgain: key !== current }
  }

  async #unlocked(): Promise<CipherBehaviour> {
    while (this.#behaviour === 'locked') await this.#changed.promise
    return this.#behaviour
  }

  async #key(): Promise<SealingKey> {
    const behaviour = await this.#unlocked()
    if (behaviour === 'no-keyring') throw new Error('there is no keyring to seal with')
    if (behaviour === 'left-locked') throw new Error('the keyring is locked')
    if (behaviour === 'refusing') throw new Error('the keyring refused')
    return behaviour === 'fixed-key' || behaviour === 'plain-text' ? FIXED_KEY : keyOf('v11', behaviour)
  }
}
