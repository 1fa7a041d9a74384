import type { App, DesktopWindow } from '@quendal/window-layer/port'

/** Brings a window back over the browser, after a sign-in there. */
export function comeForward(app: Pick<App, 'comeToFront'>, window: DesktopWindow | null | undefined): void {
  if (!window || window.isDestroyed()) return
  if (window.isMinimized()) window.restore()
  if (!window.isVisible()) window.show()
  app.comeToFront()
  window.focus()
  window.moveToTop()
}

/**
 * Brings a window forward that the person has asked for again. One that is still hidden comes forward when it shows.
 */
export function focusAgain(window: DesktopWindow): void {
  if (window.isMinimized()) window.restore()
  window.focus()
}
