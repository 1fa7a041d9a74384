import { join } from 'node:path'
import type { ScreenName } from '@quendal/bridges/contract'
import type { App } from '@quendal/window-layer/port'

/** Where this copy's own files lie. */
export interface ShellFiles {
  /** The folder of the desktop code. */
  readonly mainFolder: string
  readonly pagesFolder: string
  /** The picture that an app without a face of its own wears. */
  readonly neutralIcon: string
  page(name: 'index' | 'frame' | 'strip' | ScreenName): string
  bridge(name: 'first-screen' | 'screens' | 'strip'): string
}

export function shellFiles(app: Pick<App, 'folder' | 'packaged' | 'resourcesFolder'>): ShellFiles {
  const built = join(app.folder, 'dist')
  const pagesFolder = join(built, 'renderer')
  return {
    mainFolder: join(built, 'desktop'),
    pagesFolder,
    neutralIcon: join(app.packaged ? app.resourcesFolder : join(app.folder, 'build', 'icons'), 'icon.png'),
    page: (name) => join(pagesFolder, `${name}.html`),
    bridge: (name) => join(built, 'bridges', `${name}.js`),
  }
}
