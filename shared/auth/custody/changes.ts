import { ownAuthOf } from './client'
import { custodyStoreOf } from './registry'
import type { SessionListener } from './store'

/** Listens to the session changes of a client. Returns nothing when the client cannot tell of any. */
export function hearSessionChanges(client: unknown, listener: SessionListener): (() => void) | undefined {
  const store = custodyStoreOf(client)
  if (store) return store.onChange(listener)
  const subscription = ownAuthOf(client, 'onAuthStateChange')?.onAuthStateChange(listener).data.subscription
  return subscription && (() => subscription.unsubscribe())
}
