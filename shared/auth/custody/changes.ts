import { ownAuthOf } from './client'
import { custodyStoreOf } from './registry'
import type { SessionListener } from './store'

/** Listens to the session changes of either kind of client. Nothing comes back for a client that tells none. */
export function hearSessionChanges(client: unknown, listener: SessionListener): (() => void) | undefined {
  const store = custodyStoreOf(client)
  if (store) return store.onChange(listener)
  const subscription = ownAuthOf(client, 'onAuthStateChange')?.onAuthStateChange(listener).data.subscription
  return subscription && (() => subscription.unsubscribe())
}
