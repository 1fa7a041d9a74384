import { forgetOnPersonChange } from '@quendal/auth/custody/person-change'
import type { HostClient } from '@quendal/data/connection/host-clients'

/** What is remembered for the person of each client. It outlives applets, and goes when another person comes. */
export function clientMemory<Value>(): (client: HostClient) => Map<string, Value> {
  const memories = new WeakMap<HostClient, Map<string, Value>>()
  return (client) => {
    const known = memories.get(client)
    if (known) return known
    const memory = new Map<string, Value>()
    memories.set(client, memory)
    forgetOnPersonChange(memory, (all) => all.clear())
    return memory
  }
}
