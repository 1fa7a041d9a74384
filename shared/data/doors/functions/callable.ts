/*
 * Compares a function's roles with those of the connection and throws the fitting refusal, before
 * a request is made.
 */
import { type Db, isKnownSignedOut } from '../../connection/db'
import { DoorRefusedError } from '../../connection/errors'
import type { AnyFunction } from '../declarations'

export const signedOutRefusal = (door: string) =>
  new DoorRefusedError(door, 'needs a session: the visitor is signed out (it runs for signed-in callers only)', {
    signedOut: true,
  })

/** Throws when this connection may not run the function. */
export function callable(db: Db, { roles }: AnyFunction, door: string): void {
  // Must come before the signed-out check, so that visitors can run what `anon` may run. A service
  // connection gets no such pass: it needs `service_role` in the list.
  if (db.role === 'user' && roles.includes('anon')) return
  if (isKnownSignedOut(db)) throw signedOutRefusal(door)
  const role = db.role === 'service' ? 'service_role' : 'authenticated'
  if (roles.includes(role)) return
  throw new DoorRefusedError(door, `not executable by ${role} (executable by: ${roles.join(', ') || 'nobody'})`)
}
