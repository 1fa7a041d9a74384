import { withSignals } from '@quendal/kit/joined-signals'
import { nap } from '@quendal/kit/nap'
import { pageWindow } from '@quendal/kit/page-window'

/** Not every network tells when it is back. */
const LONGEST_WAIT_MS = 30_000

const QUICK_TRIES = 3
const ASK_AGAIN_MS = 1000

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

/** Waits before the service is asked again what it hasn't answered in so many tries. Rejects once the signal is aborted. */
export const waitToAskAgain = (tries: number, signal: AbortSignal): Promise<void> =>
  tries > QUICK_TRIES ? waitForNetwork(signal) : nap(ASK_AGAIN_MS * tries, signal)
