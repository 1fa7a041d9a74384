// A packaged copy, far from the source tree, updates itself through its real menu.
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { copyFileSync, globSync, mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout as pause } from 'node:timers/promises'
import { startPlatform } from '@quendal/local-platform/start'
import { type Desktop, type ScreenWindow, startDesktop, until } from '@quendal/testing/desktop'
import { temporaryFolder } from '@quendal/testing/temporary-folder'
import { expect, onTestFailed, onTestFinished, test } from 'vitest'
import { sha512OfFile } from '../main/updates/update-signature'
import { writeWholeFile } from '../main/whole-file'
import { identityOf } from '../tools/packaging/identity'
import { makeOneFile } from '../tools/packaging/one-file'
import { buildPackagedCopy } from '../tools/packaging/packaged-copy'
import { newKeys } from '../tools/releasing/keys'
import { releaseUpdate, UPDATE_FEED_FOLDER } from '../tools/releasing/update'

const PRESS_AGAIN_MS = 5000
/** The first menu, and so the one whose place does not depend on the font. To its left comes Help. */
const FILE_MENU = { x: 15, y: 10 }

/** A started file, with all that it and the copies that it restarts into write to the console. */
class Started {
  output = ''
  readonly ended: Promise<unknown[]>

  constructor(
    readonly desktop: Desktop,
    file: string,
  ) {
    const env = { ...desktop.env, COMPANY_APP_BROWSER: 'true' }
    const child = spawn(file, [], { env, cwd: desktop.home, stdio: ['ignore', 'pipe', 'pipe'] })
    for (const stream of [child.stdout, child.stderr]) {
      stream.on('data', (piece) => {
        this.output += piece
      })
    }
    this.ended = once(child, 'exit')
  }

  times(words: string): number {
    return this.output.split(words).length - 1
  }

  async says(words: string, times = 1): Promise<void> {
    await until(`"${words}" on the console`, async () => this.times(words) >= times || undefined)
  }

  /** The last row of Help. The console runs a little ahead of the menu, so the row may still be grey at first. */
  async pressUpdateRow(window: ScreenWindow, effect: string): Promise<void> {
    const before = this.times(effect)
    await until('the update row', async () => {
      await this.desktop.activate(window)
      await this.desktop.click(window, FILE_MENU)
      await this.desktop.press('Left', 'Down', 'End', 'Return')
      for (const end = Date.now() + PRESS_AGAIN_MS; Date.now() < end; await pause(25)) {
        if (this.times(effect) > before) return true
      }
      return undefined
    })
  }
}

/** Waits for a message box over the window, reads its detail by selecting it, and closes it. */
async function expectDetail(desktop: Desktop, window: ScreenWindow, detail: string): Promise<void> {
  const box = await until('a message box', async () => (await desktop.windows()).find(({ id }) => id !== window.id))
  await desktop.activate(box)
  const selectNext = async () => {
    await desktop.press('shift+Tab')
    return desktop.run('xclip', '-o').catch(() => '')
  }
  await expect.poll(selectNext).toBe(detail)
  await desktop.close(box)
  await expect.poll(() => desktop.windows()).toEqual([window])
}

test('a forged update is refused in words, and a signed one is restarted into', { timeout: 400_000 }, async () => {
  const workshop = temporaryFolder()
  const platform = await startPlatform()
  onTestFinished(() => platform.stop())
  const desktop = await startDesktop()
  onTestFinished(() => desktop.stop())
  // With the caret on, as for a person who reads by keyboard, the words of a message box can be selected.
  writeWholeFile(join(desktop.home, '.config/gtk-3.0/settings.ini'), '[Settings]\ngtk-keynav-use-caret=true\n')
  const keys = newKeys()
  const to = join(platform.releasesFolder, UPDATE_FEED_FOLDER)

  const folder = join(workshop, 'copy')
  await buildPackagedCopy({
    folder,
    version: '1.0.0',
    settings: { ...platform.settings, pageKey: keys.pageKey },
    pages: { version: 'first', sequence: 1 },
    pagesTo: join(workshop, 'pages'),
    brand: null,
  })
  async function pack(version: string): Promise<string> {
    const facts = join(folder, 'package.json')
    const out = join(workshop, version)
    writeFileSync(facts, JSON.stringify({ ...JSON.parse(readFileSync(facts, 'utf8')), version }))
    await makeOneFile({ folder, identity: identityOf(null), version, out, quick: true })
    return out
  }
  const first = await pack('1.0.0')
  const forged = await pack('1.1.0')
  const genuine = await pack('1.2.0')
  rmSync(folder, { recursive: true })
  const file = join(desktop.home, 'My Programs', 'My Orvek.AppImage')
  mkdirSync(join(file, '..'))
  copyFileSync(first, file)

  await releaseUpdate({ file: forged, version: '1.1.0', to, keys: newKeys() })

  const started = new Started(desktop, file)
  onTestFailed(() => console.error(started.output))
  const window = await desktop.window('My Orvek')

  // The check that nobody asked for refuses it without a word; the person's own check says why.
  await started.says('update.refused')
  expect(await desktop.windows()).toEqual([window])
  await started.pressUpdateRow(window, 'update.check_requested {"asked":true}')
  await expectDetail(desktop, window, 'The update to 1.1.0 was refused: its signature does not match the file')
  expect(globSync('.cache/company-app-updater/*/*', { cwd: desktop.home })).toEqual([])
  expect(await sha512OfFile(file)).toBe(await sha512OfFile(first))

  rmSync(to, { recursive: true })
  const { sha512 } = await releaseUpdate({ file: genuine, version: '1.2.0', to, keys })
  await started.pressUpdateRow(window, 'update.check_requested {"asked":true}')
  await started.says('update.ready {"version":"1.2.0"}')
  await expectDetail(desktop, window, 'Version 1.2.0. Choose “Restart to Update” to use it.')
  await started.pressUpdateRow(window, 'update.install {"version":"1.2.0"}')
  expect(await started.ended).toEqual([0, null])
  expect(await sha512OfFile(file)).toBe(sha512)

  await started.says('update.background_check', 2)
  const restarted = await desktop.window('My Orvek')
  await started.pressUpdateRow(restarted, 'update.check_requested {"asked":true}')
  await expectDetail(desktop, restarted, 'Version 1.2.0')
  expect(readdirSync(join(desktop.home, '.cache/my-orvek/copies'))).toEqual([expect.stringMatching(/^1\.2\.0-/)])
  const links = readFileSync(join(desktop.home, '.local/share/applications/vivazevora-links.desktop'), 'utf8')
  expect(links).toContain(`Exec="${file}" %u`)
})
