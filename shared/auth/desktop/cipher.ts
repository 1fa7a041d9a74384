import type { Cipher } from '@quendal/window-layer/port'

/** Sealed bytes begin so when their key lies in a keyring. With a fixed key, which anybody has, it is "v10". */
const KEYRING_MARK = 'v11'

export interface SecretCipher {
  /** Whether a sealed value is safe from somebody who merely has the file. */
  available(): Promise<boolean>
  /** Why it is not: the keyring was left locked, and may open what it has sealed in a later run. */
  isLocked(): boolean
  encrypt(plain: string): Promise<Uint8Array>
  /** `reseal`: the system wants the value sealed again. */
  decrypt(sealed: Uint8Array): Promise<{ readonly plain: string; readonly reseal: boolean }>
}

export function osSecretCipher(cipher: Cipher, system: NodeJS.Platform): SecretCipher {
  let usesKeyring: Promise<boolean> | undefined
  return {
    async available() {
      if (!(await cipher.canSeal())) return false
      if (system !== 'linux') return true
      if (cipher.backend() === 'basic_text') return false
      usesKeyring ??= probeKeyring(cipher)
      return usesKeyring
    },
    isLocked: () => cipher.isLocked(),
    encrypt: (plain) => cipher.seal(plain),
    async decrypt(sealed) {
      const { text, sealAgain } = await cipher.open(sealed)
      return { plain: text, reseal: sealAgain }
    },
  }
}

/** The backend may have the keyring's name although no keyring works. Only bytes that it has sealed prove one. */
async function probeKeyring(cipher: Cipher): Promise<boolean> {
  try {
    const sealed = await cipher.seal('custody-probe')
    return Buffer.from(sealed).toString('latin1', 0, KEYRING_MARK.length) === KEYRING_MARK
  } catch (failure) {
    console.error('auth/desktop: the keyring probe failed; the sign-in is kept only until quit', failure)
    return false
  }
}
