import { isRecord } from '@quendal/kit/unknown-value'
import type { AuthClient } from './auth-client'

export const isClient = (value: unknown): value is object =>
  typeof value === 'function' || (typeof value === 'object' && value !== null)

/** A member of a client. Returns nothing where reading it throws: some clients switch their auth off in that way. */
export function memberOf(client: unknown, key: PropertyKey): unknown {
  try {
    return isClient(client) ? Reflect.get(client, key) : undefined
  } catch {
    return undefined
  }
}

/** The client's own auth client, when it has a readable one that offers all of these operations. */
export function ownAuthOf<Operation extends keyof AuthClient>(
  client: unknown,
  ...operations: Operation[]
): (Pick<AuthClient, Operation> & Partial<AuthClient>) | null {
  const auth = memberOf(client, 'auth')
  const offersAll = isRecord(auth) && operations.every((name) => typeof memberOf(auth, name) === 'function')
  return offersAll ? (auth as unknown as AuthClient) : null
}
