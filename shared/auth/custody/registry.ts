import { globalSlot } from '@quendal/kit/global-slot'
import { isRecord } from '@quendal/kit/unknown-value'
import { isClient, memberOf } from './client'
import { followPersonOf } from './person-change'
import type { SessionCustodyStore } from './store'

/** A bound client also carries its store under this key, where a proxy of the client finds it. */
export const CUSTODY_STAMP = Symbol.for('quendal.auth.session-custody-store')

export const custodyClients = () =>
  globalSlot('quendal.auth.session-custody-clients', () => new WeakMap<object, SessionCustodyStore>())

/** From now on the client's session is read from this store, even if it had another one. */
export function bindCustodyClient(client: object, store: SessionCustodyStore): void {
  custodyClients().set(client, store)
  followPersonOf(store)
  // A frozen client cannot take the stamp, which does not throw. It is still found through the registry.
  Reflect.defineProperty(client, CUSTODY_STAMP, { value: store, configurable: true })
}

export function custodyStoreOf(client: unknown): SessionCustodyStore | undefined {
  if (!isClient(client)) return undefined
  const bound = custodyClients().get(client)
  if (bound) return bound
  const stamped = memberOf(client, CUSTODY_STAMP)
  return isRecord(stamped) ? (stamped as unknown as SessionCustodyStore) : undefined
}
