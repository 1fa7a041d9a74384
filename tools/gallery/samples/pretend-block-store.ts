import { createTokenClient } from '@quendal/data/rest/token-client'

export type Network = 'online' | 'slow' | 'offline'

const SLOW_MS = 3000
/** The claims {"sub":"ada","exp":…} of a person who is signed in until the year 2100. */
const TOKEN = 'e30.eyJzdWIiOiJhZGEiLCJleHAiOjQxMDI0NDQ4MDB9.x'

/** A database in the page that stores the states of blocks, over a network that can be slow or gone. */
export function createPretendBlockStore() {
  const rows = new Map<string, object>()
  const listeners = new Set<() => void>()
  let saves = 0
  let network: Network = 'online'

  function save({ p_block_key: key, p_patch: patch }: { p_block_key: string; p_patch: object }) {
    const state = Object.entries({ ...rows.get(key), ...patch }).filter(([, value]) => value !== null)
    rows.set(key, Object.fromEntries(state))
    saves += 1
    for (const listener of listeners) listener()
    return {}
  }

  async function respond(address: string, init?: RequestInit): Promise<Response> {
    if (network === 'slow') await new Promise((resolve) => setTimeout(resolve, SLOW_MS))
    if (network === 'offline') throw new TypeError('Load failed')
    const isRead = address.includes('block_state_list')
    return Response.json(
      isRead ? [...rows].map(([block_key, state]) => ({ block_key, state })) : save(JSON.parse(String(init?.body))),
    )
  }

  return {
    client: createTokenClient({
      url: 'https://database.invalid',
      publishableKey: 'pretend',
      accessToken: () => TOKEN,
      fetch: (address, init) => respond(String(address), init),
    }),
    setNetwork(next: Network) {
      network = next
      if (next !== 'offline') window.dispatchEvent(new Event('online'))
    },
    saves: () => saves,
    subscribe(listener: () => void) {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
  }
}
