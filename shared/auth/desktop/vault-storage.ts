import type { SessionStorage } from '../oauth'
import type { SessionVault } from './session-vault'

/**
 * A vault as the OAuth client's storage. It holds one session, so keys are ignored. The copy in memory spares the
 * cipher at every ask for a token, and carries the session until quit where the system cannot seal.
 */
export function vaultStorage(vault: SessionVault): SessionStorage {
  let held: string | null = null
  return {
    async getItem() {
      held ??= await vault.loadSession()
      return held
    },
    async setItem(_key, text) {
      held = text
      await vault.saveSession(text)
    },
    removeItem() {
      held = null
      vault.deleteSession()
    },
  }
}
