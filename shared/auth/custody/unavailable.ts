import type { SessionView } from './session-view'
import type { SessionCustodyStore } from './store'

export const CUSTODY_UNAVAILABLE_CODE = 'custody_unavailable'

/** Custody is unavailable. Status and code tell every reader that this is no refusal, so that nobody is signed out. */
export class SessionCustodyUnavailableError extends Error {
  override readonly name = 'SessionCustodyUnavailableError'
  readonly status = 503
  readonly code = CUSTODY_UNAVAILABLE_CODE

  constructor(action: string, detail: string) {
    super(`session custody ${action}: unavailable (${detail}); nobody was signed out`)
  }
}

/** The store's session. Null only means that nobody is signed in: when custody is unavailable, this throws. */
export async function heldOrUnavailable(store: SessionCustodyStore, action: string): Promise<SessionView | null> {
  const session = await (store.settledSession ? store.settledSession() : store.session())
  if (session || store.status !== 'unavailable') return session
  throw new SessionCustodyUnavailableError(action, store.problem?.detail ?? store.lastFailure ?? 'no answer yet')
}
