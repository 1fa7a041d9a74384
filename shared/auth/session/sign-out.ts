import { pageStorage, storedJson } from '@quendal/kit/page-storage'
import { custodyStoreOf } from '../custody/registry'
import type { SignOutScope } from '../custody/store'
import { changingPerson } from './person'
import { authFor, throwIfRefused } from './refusals'

export const DELIBERATE_SIGN_OUT_KEY = 'orvek-auth:deliberate-sign-out-at'
export const DELIBERATE_SIGN_OUT_WINDOW_MS = 30_000

/** When the person last asked this page to sign out. Local storage tells the other pages of the origin. */
let markedAt: number | undefined

function setMark(at: number | undefined): void {
  markedAt = at
  try {
    const storage = pageStorage('localStorage')
    if (at === undefined) storage?.removeItem(DELIBERATE_SIGN_OUT_KEY)
    else storage?.setItem(DELIBERATE_SIGN_OUT_KEY, String(at))
  } catch {
    // A full storage must not stop a sign-out; this page still has the mark in memory.
  }
}

/** Whether a session that has just ended did so because the person signed out. */
export function endedByDeliberateSignOut(now = Date.now()): boolean {
  const marks = [markedAt, storedJson(pageStorage('localStorage'), DELIBERATE_SIGN_OUT_KEY)]
  const age = now - Math.max(...marks.filter((mark): mark is number => Number.isFinite(mark)))
  return age >= 0 && age <= DELIBERATE_SIGN_OUT_WINDOW_MS
}

export async function signOut(client: object, scope: SignOutScope = 'local'): Promise<void> {
  // Marked first, because listeners hear of the session's end before the sign-out has finished.
  if (scope === 'local') setMark(Date.now())
  try {
    const store = custodyStoreOf(client)
    if (store) return await changingPerson(client, store.signOut({ scope }))
    const { error } = await changingPerson(client, authFor('signOut', client, 'signOut').signOut({ scope }))
    throwIfRefused('signOut', error)
  } catch (failure) {
    if (scope === 'local') setMark(undefined)
    throw failure
  }
}
