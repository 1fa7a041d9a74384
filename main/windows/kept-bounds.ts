import type { Bounds, CancelTimer, Clock, DesktopWindow } from '@quendal/window-layer/port'

const SETTLED_AFTER_MS = 400

/** Tells where the window stands once a move or resize has settled, and when the person closes it. */
export function keepBounds(clock: Clock, window: DesktopWindow, save: (bounds: Bounds) => void): void {
  let cancelTimer: CancelTimer | undefined
  const saveNow = () => {
    cancelTimer?.()
    if (!window.isMinimized() && !window.isFullScreen()) save(window.normalBounds())
  }
  const saveSoon = () => {
    cancelTimer?.()
    cancelTimer = clock.after(SETTLED_AFTER_MS, saveNow)
  }
  window.on('moved', saveSoon)
  window.on('resized', saveSoon)
  window.on('closing', saveNow)
  window.once('closed', () => cancelTimer?.())
}
