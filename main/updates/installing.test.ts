// The updater over its real engine: from a signed release on the feed to the program's own file.
import { readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { sharedPlatform } from '@quendal/local-platform/testing/shared-platform'
import { temporaryFolder } from '@quendal/testing/temporary-folder'
import { createFakeLayer } from '@quendal/window-layer/fake'
import { LinuxUpdates } from '@quendal/window-layer/updates'
import { DESCRIPTION_FILE } from '@quendal/window-layer/updates/release'
import { afterEach, expect, onTestFinished, test } from 'vitest'
import { identityOf } from '../../tools/packaging/identity'
import { makeOneFile } from '../../tools/packaging/one-file'
import { smallCopy } from '../../tools/packaging/testing/small-copy'
import { smallDeb } from '../../tools/packaging/testing/small-deb'
import { newKeys } from '../../tools/releasing/keys'
import { releaseUpdate } from '../../tools/releasing/update'
import { smallDisk } from '../testing/small-disk'
import { startUpdates } from './updates'

const keys = newKeys()
const platform = await sharedPlatform()
const feedFolder = join(platform.releasesFolder, 'feed')
const release = (file: string, version: string) => releaseUpdate({ file, version, to: feedFolder, keys })
afterEach(() => rmSync(feedFolder, { recursive: true, force: true }))

async function oneFile(version: string, brand: Parameters<typeof identityOf>[0] = null): Promise<string> {
  const packing = { ...(await smallCopy(version, 'one-file')), identity: identityOf(brand) }
  await makeOneFile(packing)
  return packing.out
}

/** A person's computer with version 1.0.0 on it. */
function computer(disk = temporaryFolder()) {
  const program = join(disk, 'My Orvek.AppImage')
  const cache = temporaryFolder()
  writeFileSync(program, 'version 1.0.0')
  return {
    program,
    start() {
      const fake = createFakeLayer({
        packaged: true,
        executable: program,
        dataFolder: disk,
        computer: { notifications: true },
      })
      onTestFinished(() => fake.dispose())
      const env = {
        APPIMAGE: program,
        XDG_CACHE_HOME: cache,
        COMPANY_APP_UPDATE_FEED: `${platform.settings.releaseSite}/feed`,
        COMPANY_APP_UPDATE_KEY: keys.pageKey,
      }
      const { app, clock } = fake.layer
      const updates = new LinuxUpdates({ app, clock, fetch: platform.fetch, env, packageName: 'my-orvek' })
      const console = { log() {}, error() {} }
      const updater = startUpdates({ layer: { ...fake.layer, updates }, env, console }, null, () => {})
      return {
        check: (asked: boolean) => updater.check(asked),
        state: () => updater.current.kind,
        quit: () => app.quit(),
        /** In dialogs and in notifications. */
        async said() {
          fake.layer.windows.create({ title: 'My Orvek' }).show()
          // A box waits until the windows are in their order, which takes a turn of its own.
          await fake.quiet()
          await fake.quiet()
          return [...fake.dialogs.map(({ detail }) => detail), ...fake.notifications.map(({ title }) => title)]
        },
      }
    },
  }
}

const BRAND = {
  app: 'orders',
  name: 'Order Desk',
  app_id: 'com.northwind.orders',
  scheme: 'northwind',
  feed: 'https://a',
}

test.each([
  [
    'a .deb under the description of the one-file form',
    'it is made for copies that were installed in another way',
    async () => {
      await release(await smallDeb('2.0.0'), '2.0.0')
      renameSync(join(feedFolder, DESCRIPTION_FILE.deb), join(feedFolder, DESCRIPTION_FILE['one-file']))
    },
  ],
  [
    'the build for one company',
    'it is another application (com.northwind.orders)',
    async () => void (await release(await oneFile('2.0.0', BRAND), '2.0.0')),
  ],
])('a signed update that is %s is refused in words, and quitting installs nothing', async (_what, why, publish) => {
  await publish()
  const { program, start } = computer()
  const copy = start()
  await copy.check(true)
  expect(await copy.said()).toEqual([`The update to 2.0.0 was refused: ${why}`])
  copy.quit()
  expect(readFileSync(program, 'utf8')).toBe('version 1.0.0')
})

test('on a full disk the update waits: the next start says why, once, and promises nothing until there is room', async () => {
  const file = await oneFile('2.0.0')
  await release(file, '2.0.0')
  const disk = await smallDisk(1024)
  const { program, start } = computer(disk)
  const filling = join(disk, 'holiday.mp4')

  async function run(): Promise<unknown[]> {
    const copy = start()
    await copy.check(false)
    expect(copy.state()).toBe('ready')
    const said = await copy.said()
    copy.quit()
    return said
  }
  const first = start()
  await first.check(false)
  expect(() => writeFileSync(filling, Buffer.alloc(2 ** 21))).toThrow('ENOSPC')
  first.quit()
  expect(readFileSync(program, 'utf8')).toBe('version 1.0.0')

  expect(await run()).toEqual(["The update to 2.0.0 was not installed: There isn't enough room on the disk."])
  expect(await run()).toEqual([])
  rmSync(filling)
  expect(await run()).toEqual([])
  expect(readFileSync(program)).toEqual(readFileSync(file))
})
