import { readFileSync, statSync } from 'node:fs'
import { join } from 'node:path'
import { settings } from '@quendal/settings'
import { benchmark } from '@quendal/testing/benchmark'
import { bundleOf } from '@quendal/testing/bundle-of'
import { temporaryFolder } from '@quendal/testing/temporary-folder'
import { buildShellPages } from '../tools/build/shell-pages'

const WHEN_NEEDED = {
  'press answer': /press\/answer/,
  notices: /kit\/src\/notify|notices\/banner/,
  menus: /-menu\b|menu-parts/,
  tooltips: /tooltip/,
}

benchmark('Shell pages: what they load before they draw', async (row) => {
  const outFolder = temporaryFolder()
  await buildShellPages({ outFolder, settings })
  const filesOf = (page: string) => readFileSync(join(outFolder, page), 'utf8').match(/assets\/[^"]+/g) ?? []
  const bytesOf = (files: readonly string[]) =>
    files.reduce((sum, file) => sum + statSync(join(outFolder, file)).size, 0)

  const shared = bytesOf(
    filesOf('index.html').filter((file) => filesOf('offline.html').some((other) => other === file)),
  )
  const strip = ['strip.html', ...filesOf('strip.html')]
  row('the strip: files', strip.length, 3)
  row('the strip: share of the shell’s shared code', `${((100 * bytesOf(strip)) / shared).toFixed(1)} %`, 'under 5 %')
  row('the first screen: kB of scripts and styles', Math.round(bytesOf(filesOf('index.html')) / 1000))

  const { modules } = await bundleOf(`import '${join(import.meta.dirname, 'first-screen/main.tsx')}'`)
  for (const [what, files] of Object.entries(WHEN_NEEDED)) {
    row(`the first screen: modules of ${what}`, modules.filter((file) => files.test(file)).length, 0)
  }
})
