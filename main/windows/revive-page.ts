import type { Clock, DesktopWindow, Page } from '@quendal/window-layer/port'
import { whicheverWay } from '../steps'

/**
 * A page that dies again this soon may go on dying, so its next load waits until the person comes back to the window.
 */
const DIES_AGAIN_MS = 10_000

/**
 * Loads one of our own pages again when its process has died. Otherwise it would stay an empty area, with nothing to
 * press.
 */
export function reviveWhenStopped(clock: Clock, window: DesktopWindow, page: Page, load: () => unknown): void {
  let revivedAt = Number.NEGATIVE_INFINITY
  function revive(): void {
    revivedAt = clock.now()
    if (!page.isDestroyed()) void whicheverWay(Promise.resolve(load()))
  }
  page.on('process-ended', ({ reason }) => {
    if (reason === 'clean-exit') return
    if (clock.now() - revivedAt < DIES_AGAIN_MS) window.once('focus', revive)
    else revive()
  })
}
