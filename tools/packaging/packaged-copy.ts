import { cpSync, globSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { shellQuoted } from '@quendal/kit/shell-quoted'
import { TELL_ON_SCREEN } from '@quendal/window-layer/real/tell-on-screen'
import type { Brand } from '../../main/brand'
import { linuxDownloadPage } from '../../main/start/sandbox'
import { FEEDS_PATH, UPDATE_CACHE_NAME, updateFeed } from '../../main/updates/feed'
import { CONFIGURATION_FILE, engineConfiguration } from '../../main/updates/updater'
import { buildCopy, type CopyOptions } from '../build/copy'
import { NATIVE_PACKAGE } from '../build/desktop'
import { buildLauncher } from '../build/host'
import { outputOf } from '../command'
import { PROJECT_FOLDER } from '../project'
import { fullPagesIn } from '../releasing/pages'
import { filledIn } from './filled-in'
import { identityOf } from './identity'
import { collectLicenses, LICENSES_FILE } from './licenses'

export interface PackagedCopyOptions extends CopyOptions {
  /** Makes it a stamped build. */
  readonly brand: Brand | null
  /** A PNG that a stamped build carries in place of the application's own. */
  readonly icon?: Uint8Array
  /** Where the full bundle of its pages goes. The copy holds only their core. */
  readonly pagesTo: string
}

/** Builds a copy that needs nothing of the source tree, in an empty folder. Its `launch` starts it. */
export async function buildPackagedCopy(options: PackagedCopyOptions): Promise<void> {
  const { folder, pagesTo } = options
  await buildCopy(options)
  rmSync(pagesTo, { recursive: true, force: true })
  cpSync(fullPagesIn(folder), pagesTo, { recursive: true })
  addResources(options)
  writeFileSync(join(folder, LICENSES_FILE), collectLicenses(folder))
  for (const unneeded of [fullPagesIn(folder), join(folder, 'build'), join(folder, 'node_modules')]) {
    rmSync(unneeded, { recursive: true })
  }
  // Only the demonstration opens this plain browser.
  rmSync(join(folder, 'dist/host/browser.js'))
  await addRuntime(folder)
}

/** The address at which a packaged copy looks for its updates. */
export const feedOf = (brand: Pick<Brand, 'feed'> | null, releaseSite: string): string =>
  updateFeed({}, 'linux', brand, `${releaseSite}/${FEEDS_PATH}`) ?? ''

function addResources({ folder, settings, brand, icon }: PackagedCopyOptions): void {
  const resources = join(folder, 'resources')
  mkdirSync(resources)
  writeFileSync(join(resources, 'icon.png'), icon ?? readFileSync(join(folder, 'build/icons/icon.png')))
  // A copy knows by this file that it is packaged.
  writeFileSync(
    join(resources, CONFIGURATION_FILE),
    engineConfiguration(feedOf(brand, settings.releaseSite), UPDATE_CACHE_NAME),
  )
  if (brand) writeFileSync(join(resources, 'brand.json'), `${JSON.stringify(brand, null, 2)}\n`)
  // The copy finds its own updates by `name`. People see `productName`.
  const facts = join(folder, 'package.json')
  const { name, title } = identityOf(brand)
  const named = { ...JSON.parse(readFileSync(facts, 'utf8')), name, productName: title }
  writeFileSync(facts, `${JSON.stringify(named, null, 2)}\n`)
  // For the launcher, which reads no JSON: the application's name, and that of its data folder.
  writeFileSync(join(resources, 'identity'), `${title}\n${brand?.app_id ?? title}\n`)
  writeFileSync(join(resources, 'cannot-start'), cannotStart(title, settings.web), { mode: 0o755 })
}

/** The script that the launcher runs in place of a version that fails. */
export function cannotStart(title: string, web: string): string {
  const script = readFileSync(join(import.meta.dirname, 'cannot-start.sh'), 'utf8')
  const values = { TITLE: shellQuoted(title), DOWNLOAD_PAGE: linuxDownloadPage(web), TELL_ON_SCREEN }
  return filledIn(script, values)
}

async function addRuntime(folder: string): Promise<void> {
  for (const name of [NATIVE_PACKAGE, `${NATIVE_PACKAGE}-linux-x64-gnu`]) {
    const filter = (file: string) => !file.endsWith('.d.ts')
    cpSync(join(PROJECT_FOLDER, 'node_modules', name), join(folder, 'node_modules', name), { recursive: true, filter })
  }
  // The tools run on the pinned Node.
  cpSync(process.execPath, join(folder, 'runtime/node'))
  await buildLauncher(join(folder, 'launch'))
  // Nobody debugs them with a person's copy, and a fifth of Node is symbols.
  const binaries = globSync(['launch', 'runtime/node', 'dist/host/**/*.so'], { cwd: folder }).map((file) =>
    join(folder, file),
  )
  await outputOf(['strip', ...binaries])
  cpSync(join(dirname(process.execPath), '../LICENSE'), join(folder, 'runtime/LICENSE'))
}
