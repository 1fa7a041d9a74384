import { createTokenClient } from '@quendal/data/rest/token-client'
import { pageStorage, storedJson } from '@quendal/kit/page-storage'

export type Network = 'online' | 'slow' | 'offline'

const SLOW_MS = 3000
/** The claims {"sub":"ada","exp":…} of a person who is signed in until the year 2100. */
const TOKEN = 'e30.eyJzdWIiOiJhZGEiLCJleHAiOjQxMDI0NDQ4MDB9.x'

/**
 * A database in the page that stores the states of blocks, over a network that can be slow or gone. Under a name it is
 * there again after a reload, and in other windows.
 */
export function createPretendBlockStore(name?: string) {
  const storage = name === undefined ? undefined : pageStorage('localStorage')
  let rows: Record<string, object> = {}
  const newestRows = () => {
    if (storage && name !== undefined) rows = (storedJson(storage, name) as typeof rows | undefined) ?? {}
    return rows
  }
  const listeners = new Set<() => void>()
  let saves = 0
  let network: Network = 'online'

  function save({ p_block_key: key, p_patch: patch }: { p_block_key: string; p_patch: object }) {
    const before = newestRows()
    const state = Object.fromEntries(Object.entries({ ...before[key], ...patch }).filter(([, value]) => value !== null))
    rows = { ...before, [key]: state }
    if (name !== undefined) storage?.setItem(name, JSON.stringify(rows))
    saves += 1
    for (const listener of listeners) listener()
    return { block_key: key, state }
  }

  async function respond(address: string, init?: RequestInit): Promise<Response> {
    if (network === 'slow') await new Promise((resolve) => setTimeout(resolve, SLOW_MS))
    if (network === 'offline') throw new TypeError('Load failed')
    if (address.includes('block_state_set')) return Response.json(save(JSON.parse(String(init?.body))))
    const isOfStates = address.includes('block_state_list')
    const stored = isOfStates ? Object.entries(newestRows()) : []
    return Response.json(stored.map(([block_key, state]) => ({ block_key, state })))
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
