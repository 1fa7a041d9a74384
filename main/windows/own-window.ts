import type { DesktopWindow, WindowOptions } from '@quendal/window-layer/port'
import { applicationId } from '../brand'
import { groundColor } from '../ground-color'
import { type GuardOptions, guardWindow } from '../safety'
import type { Services } from '../services'

/** A window of the application itself, not of an app. It shows once its own page has something to show. */
export function makeOwnWindow(
  { layer, brand, files }: Pick<Services, 'layer' | 'brand' | 'files'>,
  options: WindowOptions,
  guard: GuardOptions,
): DesktopWindow {
  const window = layer.windows.create({
    minimumSize: { width: 760, height: 540 },
    background: groundColor(layer.app),
    iconFile: files.neutralIcon,
    taskbarId: applicationId(brand),
    ...options,
  })
  guardWindow(layer.app, window, guard)
  window.once('ready-to-show', () => window.show())
  return window
}
