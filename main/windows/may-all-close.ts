import type { DesktopWindow } from '@quendal/window-layer/port'

/** False when one has not saved everything, and the person would rather keep that than go on. */
export async function mayAllClose(windows: readonly DesktopWindow[]): Promise<boolean> {
  const answers = await Promise.all(windows.map((window) => window.mayClose()))
  return answers.every(Boolean)
}
