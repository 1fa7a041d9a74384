import { withinTime } from '@quendal/kit/within-time'
import type { Clock } from '@quendal/window-layer/port'
import type { QuickWindow } from './app-window'

const ONLINE_CHECK_MS = 3000
const PROBE_TIMEOUT_MS = 5000

/** Network trouble, a time-out or a change of network. None of them is the app's fault. */
export function isOfflineCode(code: number): boolean {
  return (code <= -100 && code > -200) || code === -7 || code === -21
}

/** Probes the address that failed until its server answers anything at all. The window's next turn ends the watch. */
export function watchOnline(clock: Clock, entry: QuickWindow, onBack: () => void): void {
  const address = entry.lastAddress
  if (entry.stopWatchingOnline || address === null) return
  let probing = false

  const answers = () =>
    withinTime(clock, PROBE_TIMEOUT_MS, address, (signal) =>
      entry.page.profile.fetch(address, { method: 'HEAD', redirect: 'manual', signal }),
    ).then(
      () => true,
      () => false,
    )

  const cancelTimer = clock.every(ONLINE_CHECK_MS, async () => {
    if (probing) return
    probing = true
    const back = await answers()
    probing = false
    if (back && entry.stopWatchingOnline === stop) onBack()
  })
  const stop = () => {
    cancelTimer()
    entry.stopWatchingOnline = null
  }
  entry.stopWatchingOnline = stop
}
