import type { AuthClient, AuthError } from '../custody/auth-client'
import { ownAuthOf } from '../custody/client'
import { SignInError } from '../sign-in-error'

/** The client's own auth client, for a client whose session is not in custody elsewhere. */
export function authFor<Operation extends keyof AuthClient>(door: string, client: unknown, ...operations: Operation[]) {
  const auth = ownAuthOf(client, ...operations)
  if (!auth) throw new SignInError(door, 'this client has no sign-in')
  return auth
}

export function throwIfRefused(door: string, error: AuthError | null): void {
  if (error) throw new SignInError(door, error.message, error.status, error.code, error)
}

export function dataOf<Data>(door: string, result: { readonly data: Data; readonly error: AuthError | null }): Data {
  throwIfRefused(door, result.error)
  return result.data
}

/** Refuses to handle a refresh token in a page whose session is in custody elsewhere. */
export const custodyRefusal = (door: string, reason: string) => new SignInError(door, reason, 400, 'session_custody')
