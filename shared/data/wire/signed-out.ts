import type { Db } from '../connection/db'
import { DatabaseError } from '../connection/errors'

function isRefusalOfVisitor(failure: unknown): boolean {
  if (!(failure instanceof DatabaseError)) return false
  return (
    failure.status === 401 && failure.code === '42501' && /^permission denied for /i.test(failure.cause.message ?? '')
  )
}

/** Runs `ask`. When the database refuses a visitor what only members may read, it returns the result of `none`. */
export async function orSignedOut<Answer>(
  db: Db,
  signedInOnly: boolean,
  ask: () => Promise<Answer>,
  none: () => Answer,
): Promise<Answer> {
  try {
    return await ask()
  } catch (failure) {
    if (db.role !== 'user' || !signedInOnly || !isRefusalOfVisitor(failure)) throw failure
    // A session may have arrived after the request left. One that cannot be read counts as none.
    const credential = await db.credentials.get().catch(() => null)
    return credential ? ask() : none()
  }
}
