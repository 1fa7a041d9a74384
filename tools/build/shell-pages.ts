import { join } from 'node:path'
import { SCREEN_NAMES } from '@quendal/bridges/contract'
import { build, type InlineConfig, mergeConfig, type Plugin } from 'vite'
import { PROJECT_FOLDER } from '../project'
import { licensesFile, pageConfigFor, type Target } from './target'

export const SHELL_FOLDER = join(PROJECT_FOLDER, 'renderer')

export const SCREENS_PAGE = 'screens.html'

/** An app window's four screens are one page, which tells them apart by the name it was loaded under. */
const screensUnderTheirNames: Plugin = {
  name: 'screens-under-their-names',
  enforce: 'post',
  generateBundle(_options, bundle) {
    const page = bundle[SCREENS_PAGE]
    if (page?.type !== 'asset') return this.error(`${SCREENS_PAGE} was not built`)
    for (const name of SCREEN_NAMES) this.emitFile({ type: 'asset', fileName: `${name}.html`, source: page.source })
    delete bundle[SCREENS_PAGE]
  },
}

function buildPages(target: Target, pages: readonly string[], own: InlineConfig) {
  const input = pages.map((page) => join(SHELL_FOLDER, page))
  const license = { fileName: licensesFile(pages[0]) }
  const common: InlineConfig = { root: SHELL_FOLDER, build: { license, rolldownOptions: { input } } }
  return build(pageConfigFor(target, mergeConfig(common, own)))
}

/** The application's own pages. The screens bridge knows them by their folder, which must be named `renderer`. */
export async function buildShellPages(target: Target): Promise<void> {
  await buildPages(target, ['index.html', SCREENS_PAGE], { plugins: [screensUnderTheirNames] })
  // Every app window loads these two. Built on their own, they share no chunk and the strip stays one script.
  await buildPages(target, ['strip.html', 'frame.html'], { build: { emptyOutDir: false } })
}
