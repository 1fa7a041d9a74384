import type { DesktopWindow } from '@quendal/window-layer/port'

/**
 * False when one has not saved everything, and the person would rather keep that than go on. Whoever has said already that
 * it may be lost is not asked again.
 */
export async function mayAllClose(windows: readonly DesktopWindow[], mayLose?: boolean): Promise<boolean> {
  const answers = await Promise.all(windows.map((window) => window.mayClose(mayLose)))
  return answers.every(Boolean)
}
