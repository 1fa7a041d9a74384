import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto'
import type { Cipher } from '../port'
import type { KeyringAnswer } from '../wire'

const ALGORITHM = 'aes-256-gcm'
const MARK_BYTES = 3
const NONCE_BYTES = 12
const TAG_BYTES = 16

export interface SealingKey {
  /** What bytes sealed with it begin with. */
  readonly mark: string
  readonly secret: Uint8Array
}

/** Sealed bytes are the mark, a nonce, the tag, and the text. */
export function sealWith({ mark, secret }: SealingKey, text: string): Uint8Array {
  const nonce = randomBytes(NONCE_BYTES)
  const cipher = createCipheriv(ALGORITHM, secret, nonce).setAAD(Buffer.from(mark))
  const body = Buffer.concat([cipher.update(text, 'utf8'), cipher.final()])
  return Buffer.concat([Buffer.from(mark), nonce, cipher.getAuthTag(), body])
}

export const markOf = (sealed: Uint8Array) => Buffer.from(sealed.subarray(0, MARK_BYTES)).toString('latin1')

export function openWith({ mark, secret }: SealingKey, sealed: Uint8Array): string {
  if (markOf(sealed) !== mark) throw new Error('these bytes were not sealed with this key')
  const tagAt = MARK_BYTES + NONCE_BYTES
  const cipher = createDecipheriv(ALGORITHM, secret, sealed.subarray(MARK_BYTES, tagAt), { authTagLength: TAG_BYTES })
  cipher.setAAD(Buffer.from(mark)).setAuthTag(sealed.subarray(tagAt, tagAt + TAG_BYTES))
  return Buffer.concat([cipher.update(sealed.subarray(tagAt + TAG_BYTES)), cipher.final()]).toString('utf8')
}

/** Seals with a random key that the keyring holds. */
export function keyringCipher(askKeyring: () => Promise<KeyringAnswer>): Cipher {
  // "No" is remembered too: a person who declined to unlock their keyring is not asked again and again.
  let asked: Promise<SealingKey | null> | undefined
  let backend = 'gnome_libsecret'
  let locked = false

  function findKey(): Promise<SealingKey | null> {
    asked ??= askKeyring().then(
      (answer) => {
        if (typeof answer === 'object') return { mark: 'v11', secret: Buffer.from(answer.key, 'base64') }
        if (answer === 'locked') locked = true
        else backend = 'basic_text'
        return null
      },
      // The host died before it answered. That says nothing of the keyring, so the next one is asked.
      (error: unknown) => {
        asked = undefined
        throw error
      },
    )
    return asked
  }

  const neededKey = async () => (await findKey()) ?? Promise.reject(new Error('there is no keyring to seal with'))

  return {
    canSeal: async () => (await findKey()) !== null,
    isLocked: () => locked,
    backend: () => backend,
    seal: async (text) => sealWith(await neededKey(), text),
    open: async (sealed) => ({ text: openWith(await neededKey(), sealed), sealAgain: false }),
  }
}
