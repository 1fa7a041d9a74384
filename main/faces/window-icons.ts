import type { DesktopWindow, WindowLayer } from '@quendal/window-layer/port'
import type { FaceFiles } from './face-files'

interface WindowIconsHost {
  readonly layer: Pick<WindowLayer, 'app'>
  readonly faceFiles: FaceFiles
}

/** Puts an app's face on its window; on macOS, whose windows have no icon, on the Dock while it is in front. */
export class WindowIcons {
  readonly #host: WindowIconsHost
  readonly #onTheDock = new WeakSet<DesktopWindow>()

  constructor(host: WindowIconsHost) {
    this.#host = host
  }

  showIcon(key: string, window: DesktopWindow | undefined): void {
    const { layer, faceFiles } = this.#host
    if (!window || !faceFiles.has(key)) return
    if (layer.app.system === 'darwin') this.#showOnDock(window, faceFiles.macFile(key))
    else window.setIcon(faceFiles.file(key))
  }

  #showOnDock(window: DesktopWindow, file: string): void {
    const showOnDock = () => this.#host.layer.app.setDockIcon(file)
    if (!this.#onTheDock.has(window)) window.on('focus', showOnDock)
    this.#onTheDock.add(window)
    if (window.isFocused()) showOnDock()
  }
}
