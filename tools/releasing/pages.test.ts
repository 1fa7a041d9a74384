import { execFileSync } from 'node:child_process'
import { readdirSync, readFileSync, statSync, utimesSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { temporaryFolder } from '@quendal/testing/temporary-folder'
import { folderWith } from '@quendal/window-layer/testing/stage'
import { expect, test } from 'vitest'
import { verifyPagesManifest } from '../../main/built/bundles'
import { contentOf } from '../../main/built/testing/folder-content'
import { finished } from '../command'
import { newKeys } from './keys'
import { releasePages } from './pages'

const keys = newKeys()
const LONGEST_PATH = `${'p'.repeat(100)}/${'q'.repeat(54)}/${'n'.repeat(100)}`
const PAGES = { 'index.html': 'page', [LONGEST_PATH]: 'deep', 'assets/empty.js': '' }

test('the command makes keys once, and signs a release that the application and tar both read', async () => {
  const [folder, to, keysFolder, unpacked] = [
    folderWith(PAGES),
    temporaryFolder(),
    temporaryFolder(),
    temporaryFolder(),
  ]
  const release = (...args: string[]) => finished(['tools/release', ...args, '--keys', keysFolder])
  const pages = () => release('pages', folder, '--version', '1.0', '--sequence', '7', '--to', to)
  const [made, madeAgain] = await Promise.all([release('keys'), release('keys')])
  expect(madeAgain).toEqual(made)
  expect(readdirSync(keysFolder).map((file) => statSync(join(keysFolder, file)).mode & 0o777)).toEqual([0o600])

  expect(await pages()).toMatchObject({ ok: true })
  const verdict = verifyPagesManifest(readFileSync(join(to, 'manifest.json'), 'utf8'), made.output.trim())
  if (!verdict.ok) throw new Error(verdict.reason)
  execFileSync('tar', ['-xzf', join(to, verdict.payload.bundle), '-C', unpacked])
  const stamped = { ...PAGES, 'pages-version.json': '{"version":"1.0","sequence":7}\n' }
  expect([contentOf(unpacked), contentOf(folder)]).toEqual([stamped, stamped])
  // The copy with a brand names the same step once more.
  const before = contentOf(to)
  expect(await pages()).toMatchObject({ ok: true })
  expect(contentOf(to)).toEqual(before)
  writeFileSync(join(folder, 'index.html'), 'other pages')
  expect(await pages()).toEqual({ ok: false, output: 'The sequence must rise: the feed is at 7.\n' })
})

test('the same files give the same bytes, whenever they were written', async () => {
  const manifestOf = async (folder: string) => {
    const to = temporaryFolder()
    await releasePages({ folder, to, keys, version: 'a', sequence: 1 })
    return readFileSync(join(to, 'manifest.json'), 'utf8')
  }
  const older = folderWith(Object.fromEntries(Object.entries(PAGES).reverse()))
  utimesSync(join(older, 'index.html'), 1, 1)
  expect(await manifestOf(older)).toBe(await manifestOf(folderWith(PAGES)))
})

test.for<[object, Record<string, string>, string]>([
  [{ version: 'a/b' }, PAGES, '"a/b" is no version'],
  [{ version: 'current.json' }, PAGES, '"current.json" is no version'],
  [{ version: 'first' }, PAGES, 'The feed has first already'],
  [{ keys: newKeys() }, PAGES, 'Another key signed'],
  [{ sequence: 4 }, PAGES, 'The sequence must rise'],
  [{ sequence: 6.5 }, PAGES, 'The sequence must be a whole number'],
  [{}, { 'app.js': '' }, 'the bundle has no index.html'],
  ...['n'.repeat(101), `p${LONGEST_PATH}`, `${LONGEST_PATH}n`, 'größe.js', 'a..b.js'].map(
    (path): [object, Record<string, string>, string] => [
      {},
      { ...PAGES, [path]: '' },
      'A bundle cannot hold this path',
    ],
  ),
])('a release that no application would take changes nothing (%#)', async ([change, files, message]) => {
  const [folder, to] = [folderWith(files), temporaryFolder()]
  await releasePages({ folder: folderWith(PAGES), to, keys, version: 'first', sequence: 5 })
  const before = contentOf(to)
  await expect(releasePages({ folder, to, keys, version: 'second', sequence: 6, ...change })).rejects.toThrow(message)
  expect([contentOf(to), contentOf(folder)]).toEqual([before, files])
})
