import { isOffline } from '../../failures/net-errors/offline'
import { pageWindow } from '../../pages/page-window'
import { chunkFileOf, isChunkLoadError, markOffline } from './failures'

export function nextOnlineEvent(): Promise<void> {
  return new Promise((resolve) => pageWindow()?.addEventListener('online', () => resolve(), { once: true }))
}

export async function whenOnline(): Promise<void> {
  if (pageWindow() && isOffline()) await nextOnlineEvent()
}

/**
 * Loads a chunk. It is asked for at once, offline too, since a page's parts mostly lie on the disk. Only when
 * that fails without a network does it take the alternative, or else wait for the network and ask once more.
 */
export async function loadWithRecovery<Loaded>(
  loader: () => Promise<Loaded>,
  alternative?: { offline(): Loaded | Promise<Loaded> },
): Promise<Loaded> {
  try {
    return await loader()
  } catch (error) {
    if (!isChunkLoadError(error)) throw error
    if (!isOffline()) {
      if (await probeChunkFile(error)) markOffline(error)
      throw error
    }
    markOffline(error)
  }
  if (alternative) return alternative.offline()

  await whenOnline()
  try {
    return await loader()
  } catch (error) {
    if (isChunkLoadError(error)) markOffline(error)
    throw error
  }
}

export function loadChunk<Loaded>(loader: () => Promise<Loaded>): Promise<Loaded> {
  return loadWithRecovery(loader)
}

/** Whether the file that failed is there after all, so that the fault was the network's. */
async function probeChunkFile(error: object): Promise<boolean> {
  const file = chunkFileOf(error)
  if (!file?.startsWith('http')) return false
  try {
    return (await fetch(file, { method: 'HEAD', cache: 'no-store' })).ok
  } catch {
    // No answer proves nothing.
    return false
  }
}

/** Stands in for a chunk's loader where there is no window. */
export function browserOnlyLoader(name: string): () => Promise<never> {
  return () =>
    Promise.reject(new Error(`[ssr] ${name} loads only in the browser; its loader was called during a server render.`))
}
