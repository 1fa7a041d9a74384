import { withSignals } from '@quendal/kit/joined-signals'
import { nap } from '@quendal/kit/nap'
import { pageWindow } from '@quendal/kit/page'

/** Not every network tells when it is back. */
const LONGEST_WAIT_MS = 30_000

/** Waits until the network may be back. Rejects once the signal is aborted. */
export async function waitForNetwork(signal: AbortSignal): Promise<void> {
  const online = new AbortController()
  pageWindow()?.addEventListener('online', () => online.abort(), { once: true, signal: online.signal })
  try {
    await withSignals([signal, online.signal], (either) => nap(LONGEST_WAIT_MS, either))
  } catch {
    signal.throwIfAborted()
  } finally {
    online.abort()
  }
}
