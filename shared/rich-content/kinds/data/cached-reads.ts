import type { StampedCache } from '@quendal/data/settings-stamp'
import { loadChunk } from '@quendal/kit/chunk-loading'
import { pageWindow } from '@quendal/kit/page-window'

const MOST_ENTRIES = 500

let shared: Promise<StampedCache<unknown>> | undefined

async function createCache(): Promise<StampedCache<unknown>> {
  const { serverSettingsStamp, stampedCache } = await loadChunk(() => import('@quendal/data/settings-stamp'))
  return stampedCache(serverSettingsStamp(), 'kinds', { maxEntries: MOST_ENTRIES })
}

function sharedCache(): Promise<StampedCache<unknown>> {
  shared ??= createCache().catch((error: unknown) => {
    shared = undefined
    throw error
  })
  return shared
}

/**
 * Reads kinds through the cache of a server that draws pages for visitors. In a page, and for whoever may see more than
 * others (`personal`), it only loads.
 */
export async function readKindsThroughCache<Value>(
  personal: boolean,
  key: string,
  load: () => Promise<Value>,
): Promise<Value> {
  if (personal || pageWindow()) return load()
  const cache = await sharedCache()
  // A copy, since the reader may change what it gets.
  return structuredClone((await cache.get(key, load)) as Value)
}

const KIND_READ_CHUNK = 100

/** The keys of each read: an address can't name any number of them. */
export function chunkKindKeys<Key>(keys: readonly Key[]): Key[][] {
  const count = Math.ceil(keys.length / KIND_READ_CHUNK)
  return Array.from({ length: count }, (_, index) => keys.slice(index * KIND_READ_CHUNK, (index + 1) * KIND_READ_CHUNK))
}
