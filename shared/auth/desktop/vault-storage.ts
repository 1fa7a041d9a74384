import type { SessionStorage } from '../oauth'
import type { SessionVault } from './session-vault'

/**
 * A vault as the OAuth client's storage. It has room for one session, so keys are ignored. The copy in memory saves
 * deciphering at every request. Where the system cannot seal, or the disk is full, it is all there is, and the session
 * ends at quit.
 */
export function vaultStorage(vault: SessionVault): SessionStorage {
  let held: string | null = null
  let hasToldOfFailure = false
  return {
    async getItem() {
      held ??= await vault.loadSession()
      return held
    },
    async setItem(_key, text) {
      held = text
      try {
        await vault.saveSession(text)
      } catch (failure) {
        if (!hasToldOfFailure) {
          console.error('auth/desktop: the session could not be written; it is kept only until quit', failure)
        }
        hasToldOfFailure = true
      }
    },
    removeItem() {
      held = null
      vault.deleteSession()
    },
  }
}
