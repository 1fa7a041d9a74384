import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import type { ScreenName } from '@quendal/bridges/contract'
import { brandFields } from '@quendal/kit/brand-in-address'
import type { App } from '@quendal/window-layer/port'
import type { Brand } from './brand'

/** Where this copy's own files lie. */
export interface ShellFiles {
  /** The folder of the desktop code. */
  readonly mainFolder: string
  readonly pagesFolder: string
  /** The picture that an app without a face of its own wears. */
  readonly neutralIcon: string
  /** For the query of each page in an app's window. Empty in the general application. */
  readonly look: Readonly<Record<string, string>>
  page(name: 'index' | 'frame' | 'strip' | ScreenName): string
  bridge(name: 'first-screen' | 'screens' | 'strip'): string
}

export function shellFiles(
  app: Pick<App, 'folder' | 'packaged' | 'resourcesFolder'>,
  brand: Brand | null = null,
): ShellFiles {
  const built = join(app.folder, 'dist')
  const pagesFolder = join(built, 'renderer')
  const neutralIcon = join(app.packaged ? app.resourcesFolder : join(app.folder, 'build', 'icons'), 'icon.png')
  return {
    mainFolder: join(built, 'desktop'),
    pagesFolder,
    neutralIcon,
    look: brand ? brandFields({ name: brand.name, icon: pathToFileURL(neutralIcon).pathname }) : {},
    page: (name) => join(pagesFolder, `${name}.html`),
    bridge: (name) => join(built, 'bridges', `${name}.js`),
  }
}
