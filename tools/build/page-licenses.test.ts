import { readFileSync, symlinkSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { temporaryFolder } from '@quendal/testing/temporary-folder'
import { build } from 'vite'
import { expect, test } from 'vitest'
import { PROJECT_FOLDER } from '../project'
import { PAGES_LICENSES_FILE, pageLicenses } from './page-licenses'

test('the licences of what only a worker loads are listed too', async () => {
  const [root, out] = [temporaryFolder(), temporaryFolder()]
  const file = (name: string, text: string) => writeFileSync(join(root, name), text)
  symlinkSync(join(PROJECT_FOLDER, 'node_modules'), join(root, 'node_modules'))
  file('index.html', '<script type="module" src="./page.js"></script>')
  file('page.js', "import clsx from 'clsx'\nnew Worker(new URL('./worker.js', import.meta.url), { name: clsx('a') })")
  file('worker.js', "import yaml from 'yaml'\npostMessage(yaml.parse('a'))")
  const { plugin, write } = pageLicenses()
  await build({
    configFile: false,
    root,
    logLevel: 'silent',
    build: { outDir: out },
    plugins: [plugin],
    worker: { plugins: () => [plugin] },
  })
  write(out)
  const headings = readFileSync(join(out, PAGES_LICENSES_FILE), 'utf8').match(/^## \S+ - .*$/gm)
  expect(headings).toEqual([
    expect.stringMatching(/^## clsx - .* \(MIT\)$/),
    expect.stringMatching(/^## yaml - .* \(ISC\)$/),
  ])
})
