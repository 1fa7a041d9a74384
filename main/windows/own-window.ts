import type { DesktopWindow, WindowLayer, WindowOptions } from '@quendal/window-layer/port'
import { applicationId, type Brand } from '../brand'
import { type GuardOptions, guardWindow, type Outside } from '../safety'
import type { ShellFiles } from '../shell-files'
import { groundColor } from './ground-color'
import { noteTyping } from './typing'

interface OwnWindowHost {
  readonly layer: Outside & Pick<WindowLayer, 'app'>
  readonly brand: Brand | null
  readonly files: ShellFiles
}

/** A window of the application itself, not of an app. It is shown at the latest once its own page has been drawn. */
export function makeOwnWindow(
  { layer, brand, files }: OwnWindowHost,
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
  guardWindow(layer, window, guard)
  noteTyping(window.page)
  window.once('ready-to-show', () => window.isVisible() || window.show())
  return window
}
