import { execFileSync } from 'node:child_process'
import { randomBytes } from 'node:crypto'
import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { setFlagsFromString } from 'node:v8'
import { runInNewContext } from 'node:vm'
import { gunzipSync } from 'node:zlib'
import { DEMO_PEOPLE } from '@quendal/local-platform/demo'
import { startPlatform } from '@quendal/local-platform/start'
import { benchmark, ratio, timeOf } from '@quendal/testing/benchmark'
import { temporaryFolder } from '@quendal/testing/temporary-folder'
import { systemClock } from '@quendal/window-layer/port'
import { folderWith } from '@quendal/window-layer/testing/stage'
import { onTestFinished, vi } from 'vitest'
import { newKeys } from '../../tools/releasing/keys'
import { releasePages } from '../../tools/releasing/pages'
import { filesUnder, PageBundles } from './bundles'
import { sha256 } from './sha256'
import { signInProfile, startComputer, startComputerOn } from './testing/computer'

const disk = vi.hoisted(() => ({ uses: 0, atEachUse: () => {} }))

vi.mock('node:fs', async (original) => {
  const fs = await original<typeof import('node:fs')>()
  const counted =
    <Args extends unknown[]>(use: (...args: Args) => unknown) =>
    (...args: Args) => {
      disk.uses += 1
      disk.atEachUse()
      return use(...args)
    }
  return { ...fs, readFileSync: counted(fs.readFileSync), writeFileSync: counted(fs.writeFileSync) }
})

const megabytes = (bytes: number) => (bytes / 2 ** 20).toFixed(1)

benchmark('Opening built pages', async (row) => {
  const { feed, fake, built, dataFolder, open } = await startComputer()
  const letGo = feed.hold()
  const apps = await Promise.all(Array.from({ length: 5 }, () => open()))
  row('pages loaded, of 5, while the feed has not answered', apps.filter(({ page }) => !page.isLoading()).length, 5)
  letGo()
  await fake.clock.advance(0)
  row('requests of their check, with nothing new', feed.requests.length, 1)
  row(
    'files written by it',
    existsSync(join(dataFolder, 'pages')) ? filesUnder(join(dataFolder, 'pages')).length : 0,
    0,
  )
  disk.uses = 0
  built.defaultBuiltPaths()
  row('files read to choose the folder', disk.uses, 'a few')
})

benchmark('Installing a page bundle of 11 MB in 400 files', async (row) => {
  // Half noise, so that it compresses about as well as code does.
  const code = () => randomBytes(10_500).toString('base64') + 'export const part = 1;'.repeat(670)
  const files = Array.from(
    { length: 400 },
    (_, index) => [index ? `assets/${index}.js` : 'index.html', code()] as const,
  )
  const [to, keys] = [temporaryFolder(), newKeys()]
  const { bundle, size } = await releasePages({
    folder: folderWith(Object.fromEntries(files)),
    version: 'v2',
    sequence: 2,
    to,
    keys,
  })

  async function install(): Promise<void> {
    const result = await new PageBundles({
      dataFolder: temporaryFolder(),
      installerFolder: to,
      feed: `file://${to}/manifest.json`,
      fetchBytes: async (address) => readFileSync(new URL(address)),
      record: () => {},
      clock: systemClock,
      key: keys.pageKey,
    }).sync()
    if (result.status !== 'installed') throw new Error(JSON.stringify(result))
  }
  function withTar(): void {
    sha256(readFileSync(join(to, bundle)))
    execFileSync('tar', ['-xzf', join(to, bundle), '-C', temporaryFolder()])
  }
  row(
    'time, against tar and one hash (which flush nothing)',
    ratio(await timeOf(install), await timeOf(withTar)),
    '≤ 2×',
  )

  setFlagsFromString('--expose-gc')
  const collectGarbage: () => void = runInNewContext('gc')
  const held = () => {
    // The second round ends only when the first has given its buffers back.
    collectGarbage()
    collectGarbage()
    return process.memoryUsage().arrayBuffers
  }
  const before = held()
  let most = before
  disk.atEachUse = () => {
    if (disk.uses % 50 === 0) most = Math.max(most, held())
  }
  await install()
  disk.atEachUse = () => {}
  const allowed = size + gunzipSync(readFileSync(join(to, bundle))).length + code().length
  row(
    'most megabytes held while its files are written and checked',
    megabytes(most - before),
    `≤ ${megabytes(allowed)}`,
  )
})

benchmark('Ten pages of one app ask for a session at once', async (row) => {
  const platform = await startPlatform()
  onTestFinished(() => platform.stop())
  const { layer, fake, open } = await startComputerOn(platform)
  await signInProfile(layer, platform.settings.web, DEMO_PEOPLE.ada)
  const pages = await Promise.all(Array.from({ length: 10 }, () => open()))
  async function requestsTo(path: string): Promise<number> {
    await platform.control.clearRequests()
    await Promise.all(pages.map(({ ask }) => ask('session')))
    return (await platform.control.requests({ path })).length
  }
  row('unseen sign-ins', await requestsTo('/auth/v1/oauth/authorize'), 1)
  fake.clock.jumpTo(Date.now() + 3_600_000)
  row('renewals, an hour later', await requestsTo('/auth/v1/oauth/token'), 1)
})
