import { hash, randomBytes } from 'node:crypto'
import { once } from 'node:events'
import {
  globSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import { sharedPlatform } from '@quendal/local-platform/testing/shared-platform'
import { temporaryFolder } from '@quendal/testing/temporary-folder'
import { afterEach, describe, expect, onTestFinished, test } from 'vitest'
import { stringify } from 'yaml'
import { sha512OfFile } from '../../main/updates/update-signature'
import { engineConfiguration } from '../../main/updates/updater'
import { readWholeFile, writeWholeFile } from '../../main/whole-file'
import { createFakeLayer } from '../fake'
import { LinuxUpdates } from '.'
import { DESCRIPTION_FILE, type PackageForm } from './release'
import { SILENCE_LIMIT_MS } from './request'

const platform = await sharedPlatform()
const feedFolder = join(platform.releasesFolder, 'feed')
const RESTART = { silent: false, restart: true }

afterEach(() => rmSync(feedFolder, { recursive: true, force: true }))

/** A program that notes how it was started, in the file "started" beside it. */
const program = (version: string) => `#!/bin/sh\necho "${version} $*" > "$(dirname "$0")/started"\n`

async function publish(version: string, own: { form?: PackageForm; content?: string; [field: string]: unknown } = {}) {
  const { form = 'one-file', content = program(version), ...fields } = own
  const path = `update-${version}`
  mkdirSync(feedFolder, { recursive: true })
  writeFileSync(join(feedFolder, path), content)
  const release = { version, path, size: content.length, sha512: await sha512OfFile(join(feedFolder, path)), ...fields }
  writeFileSync(join(feedFolder, DESCRIPTION_FILE[form]), stringify(release))
  return release
}

const FEED = `${platform.settings.releaseSite}/feed`

function startEngine({
  form = 'one-file' as PackageForm,
  home = temporaryFolder(),
  data = 'data',
  feed = FEED,
  env: own = {},
} = {}) {
  const folder = (name: string) => {
    mkdirSync(join(home, name), { recursive: true })
    return join(home, name)
  }
  const executable = join(folder('programs'), 'My Orvek')
  writeFileSync(executable, program('1.0.0'), { mode: 0o750 })
  const args = ['vivazevora://open?app=a', '--password-store=basic']
  // Menu entries do not always run the one file.
  const run = form === 'one-file' ? join(home, 'unpacked/launch') : executable
  const fake = createFakeLayer({ executable: run, args })
  mkdirSync(fake.layer.app.resourcesFolder, { recursive: true })
  onTestFinished(() => fake.dispose())
  const env = {
    PATH: `${folder('bin')}:${process.env.PATH}`,
    XDG_CACHE_HOME: folder('cache'),
    ...(form === 'one-file' && { APPIMAGE: executable }),
    ...own,
  }
  const engine = new LinuxUpdates({
    app: fake.layer.app,
    clock: fake.clock,
    fetch: platform.fetch,
    env,
    packageName: 'my-orvek',
  })
  const configuration = join(folder(data), 'app-update.yml')
  writeFileSync(configuration, engineConfiguration(feed, 'updater'))
  engine.followConfiguration(configuration)
  engine.autoDownload = false
  const errors: string[] = []
  engine.on('error', ({ message }) => errors.push(message))

  return {
    fake,
    engine,
    home,
    executable,
    errors,
    /** Without the marks of those that arrived damaged. */
    downloads: () =>
      globSync('cache/updater/*/*', { cwd: home, exclude: ['**/*.damaged'] }).map((file) => join(home, file)),
    started: () => readWholeFile(join(home, 'programs/started')),
    async fetchUpdate({ accept = true } = {}) {
      await engine.check()
      await engine.download()
      if (accept) engine.accept()
    },
    /** Quits, and returns what is in the program's file then. */
    quit() {
      fake.layer.app.quit()
      return readFileSync(executable, 'utf8')
    },
  }
}

const asked = async (path: string) => (await platform.control.requests({ path: `/feed/${path}` })).length

describe('checking', () => {
  test.each([
    ['0.9.0', false],
    ['1.0.0', false],
    ['1.0.0-beta', false],
    ['1.0.1', true],
  ])('%s is newer than 1.0.0: %s; one request, no write', async (version, available) => {
    await publish(version)
    const { engine, home } = startEngine()
    const told: string[] = []
    for (const event of ['checking', 'none', 'available'] as const) engine.on(event, () => told.push(event))
    expect(await engine.check()).toMatchObject({ available, version })
    expect(told).toEqual(['checking', available ? 'available' : 'none'])
    expect({ requests: (await platform.control.requests()).length, files: readdirSync(join(home, 'cache')) }).toEqual({
      requests: 1,
      files: [],
    })
  })

  test.each([
    [{ kind: 'status', status: 404 }, /answered 404/],
    [{ kind: 'cut', when: 'before' }, /^net::ERR_FAILED/],
    [{ kind: 'web-page' }, /describes no release/],
    [{ kind: 'status', status: 200, body: 'version: ../2\npath: a\nsize: 1\nsha512: a' }, /describes no release/],
    [
      { kind: 'status', status: 200, body: `version: 2.0.0\npath: a\nsize: ${2 ** 50}\nsha512: a` },
      /describes no release/,
    ],
    [{ kind: 'status', status: 200, body: 'a: [' }, /describes no release/],
    [{ kind: 'status', status: 200, body: '#'.repeat(100_000) }, /larger than/],
  ] as const)('a bad answer (%#) fails the check, and is told once', async (answer, words) => {
    await platform.control.addFault({ host: 'releases', answer })
    const { engine, errors } = startEngine()
    await expect(engine.check()).rejects.toThrow(words)
    expect(errors).toHaveLength(1)
  })

  test('a feed that hangs is given up, and the next check asks afresh', async () => {
    await publish('2.0.0')
    await platform.control.addFault({ host: 'releases', answer: { kind: 'hang' } })
    const { engine, fake } = startEngine()
    const failed = expect(engine.check()).rejects.toThrow('net::ERR_TIMED_OUT')
    await expect.poll(() => asked(DESCRIPTION_FILE['one-file'])).toBe(1)
    await fake.clock.advance(SILENCE_LIMIT_MS)
    await failed
    expect({ available: (await engine.check()).available, timers: fake.clock.pendingTimers }).toEqual({
      available: true,
      timers: 0,
    })
  })
})

describe('downloading', () => {
  test('tells its progress, and then the file with every field of the description', async () => {
    const content = randomBytes(500_000).toString('hex')
    const release = await publish('2.0.0', { content, orvekSignature: 'abc' })
    const { engine, fetchUpdate, downloads } = startEngine()
    const percents: number[] = []
    const landed: unknown[] = []
    engine.on('progress', (percent) => percents.push(percent))
    engine.on('downloaded', (...told) => landed.push(...told))
    await fetchUpdate()
    expect({ several: percents.length > 1, last: percents.at(-1) }).toEqual({ several: true, last: 100 })
    expect(landed).toEqual([release, ...downloads()])
    expect(await sha512OfFile(String(landed[1]))).toBe(release.sha512)
  })

  test.each([
    [{ sha512: 'another' }, /damaged.*digest/],
    [{ size: 5 }, /larger than 5 bytes/],
    [{ path: 'missing' }, /answered 404/],
  ])('a replacement described with %o fails, and costs nothing that was ready', async (fields, words) => {
    const { fetchUpdate, downloads, quit } = startEngine()
    await publish('2.0.0')
    await fetchUpdate()
    await publish('3.0.0', fields)
    await expect(fetchUpdate()).rejects.toThrow(words)
    expect({ downloads: downloads().length, quit: quit() }).toEqual({ downloads: 1, quit: program('2.0.0') })
  })

  test('a release whose file arrives damaged is fetched once a day, also by the next run', async () => {
    await publish('2.0.0', { sha512: 'another' })
    const { home, fetchUpdate } = startEngine()
    await expect(fetchUpdate()).rejects.toThrow('damaged')
    const { fake, fetchUpdate: fetchAgain } = startEngine({ home })
    await expect(fetchAgain()).rejects.toThrow('damaged')
    expect(await asked('update-2.0.0')).toBe(1)
    // A file's time is finer than the clock's, so the file may have been marked within the same millisecond, but later.
    await fake.clock.advance(24 * 60 * 60 * 1000 + 1)
    await expect(fetchAgain()).rejects.toThrow('damaged')
    expect(await asked('update-2.0.0')).toBe(2)
    await publish('2.0.0')
    await fetchAgain()
  })

  test('a server that falls silent half-way is given up, and leaves nothing', async () => {
    const content = program('2.0.0')
    const description = await publish('2.0.0', { content })
    const server = createServer(({ url }, response) => {
      if (url?.endsWith('.yml')) response.end(stringify(description))
      else response.writeHead(200).write(content.slice(0, 20))
    })
    onTestFinished(() => {
      server.close()
      server.closeAllConnections()
    })
    await once(server.listen(0, '127.0.0.1'), 'listening')
    const feed = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
    const { engine, fake, downloads } = startEngine({ feed })
    await engine.check()
    const half = new Promise((resolve) => engine.once('progress', resolve))
    const failed = expect(engine.download()).rejects.toThrow('net::ERR_TIMED_OUT')
    await half
    await expect.poll(() => fake.clock.pendingTimers).toBe(1)
    await fake.clock.advance(SILENCE_LIMIT_MS)
    await failed
    expect(downloads()).toEqual([])
  })

  test('a cancelled download leaves nothing, and is no error', async () => {
    await publish('2.0.0', { content: 'x'.repeat(5_000_000) })
    const { engine, errors, downloads } = startEngine()
    const { cancel } = await engine.check()
    engine.once('progress', cancel)
    await expect(engine.download()).rejects.toThrow()
    expect({ errors, downloads: downloads() }).toEqual({ errors: [], downloads: [] })
  })

  test('the next run takes up a download that was not installed, and clears it away once it is of no use', async () => {
    await publish('2.0.0')
    const { home, fetchUpdate } = startEngine()
    await fetchUpdate()
    const next = startEngine({ home })
    await next.fetchUpdate({ accept: false })
    expect(await asked('update-2.0.0')).toBe(1)
    await publish('1.0.0')
    await next.engine.check()
    expect(next.downloads()).toEqual([])
  })

  test('copies with different data folders leave each other’s downloads alone', async () => {
    await publish('2.0.0')
    const { home, fetchUpdate, quit } = startEngine()
    await fetchUpdate()
    await publish('3.0.0')
    await startEngine({ home, data: 'stamped' }).fetchUpdate()
    expect(quit()).toBe(program('2.0.0'))
  })
})

describe('the one-file form', () => {
  test.each([
    [true, true, '3.0.0'],
    [false, true, '2.0.0'],
    [true, false, '1.0.0'],
  ])('replacement accepted: %s, switch at the quit: %s; then the file is %s', async (accept, switchedOn, version) => {
    const { engine, executable, fetchUpdate, downloads, quit } = startEngine()
    engine.installOnQuit = !switchedOn
    await publish('2.0.0')
    await fetchUpdate()
    await publish('3.0.0')
    await fetchUpdate({ accept })
    expect(downloads()).toHaveLength(accept ? 1 : 2)
    engine.installOnQuit = switchedOn
    expect(quit()).toBe(program(version))
    expect({ files: readdirSync(join(executable, '..')), mode: statSync(executable).mode & 0o777 }).toEqual({
      files: ['My Orvek'],
      mode: 0o750,
    })
  })

  test.each([
    ['1.10.0', '2.0.0'],
    ['2.10.0', '2.10.0'],
  ])('where the person has put version %s meanwhile, version %s lies after the quit', async (put, version) => {
    const oneFile = (of: string) => `#!/bin/sh\nname='my-orvek'\nversion='${of}'\n`
    await publish('2.0.0', { content: oneFile('2.0.0') })
    const { executable, fetchUpdate, downloads, quit } = startEngine()
    await fetchUpdate()
    writeFileSync(executable, oneFile(put))
    expect([quit(), downloads()]).toEqual([oneFile(version), []])
  })

  test('a restart starts the new file, with the switches and without the links', async () => {
    await publish('2.0.0')
    const { fake, engine, fetchUpdate, started, downloads } = startEngine()
    await fetchUpdate()
    expect({
      quitAndInstall: await engine.quitAndInstall(RESTART),
      exitStatus: fake.exitStatus,
      downloads: downloads(),
    }).toEqual({ quitAndInstall: { kind: 'quitting' }, exitStatus: 0, downloads: [] })
    await expect.poll(started).toBe('2.0.0 --password-store=basic\n')
  })

  test('a download that was changed after it was verified is not installed, and the next check fetches it anew', async () => {
    await publish('2.0.0')
    const { engine, fetchUpdate, downloads, errors, quit } = startEngine()
    await fetchUpdate()
    for (const file of downloads()) writeFileSync(file, program('6.6.6'))
    await expect(engine.quitAndInstall(RESTART)).rejects.toThrow('has changed')
    expect({ downloads: downloads(), errors: errors.length }).toEqual({ downloads: [], errors: 1 })
    await fetchUpdate()
    expect(quit()).toBe(program('2.0.0'))
  })

  test('when the download has gone, a restart fails and the copy runs on', async () => {
    await publish('2.0.0')
    const { fake, engine, home, errors, fetchUpdate, quit } = startEngine()
    await fetchUpdate()
    rmSync(join(home, 'cache'), { recursive: true })
    await expect(engine.quitAndInstall(RESTART)).rejects.toThrow('no longer there')
    expect({ exitStatus: fake.exitStatus, quit: quit(), errors: errors.length }).toEqual({
      exitStatus: null,
      quit: program('1.0.0'),
      errors: 2,
    })
  })
})

describe('the .deb', () => {
  async function withReadyDeb() {
    await publish('2.0.0', { form: 'deb', content: 'a package' })
    const rig = startEngine({ form: 'deb' })
    await rig.fetchUpdate()
    const handed = join(rig.home, 'handed')
    return {
      ...rig,
      handed: () => readWholeFile(handed),
      pkexecEndsWith(status: number, said = '') {
        const script = `#!/bin/sh\necho "\${1##*/} $(cat "$2") $3" >> '${handed}'\necho '${said}'\nexit ${status}\n`
        writeFileSync(join(rig.home, 'bin/pkexec'), script, { mode: 0o755 })
      },
    }
  }

  test('the copy runs on after a no or a failure, and restarts only once the package is installed', async () => {
    const { fake, engine, handed, started, pkexecEndsWith } = await withReadyDeb()
    pkexecEndsWith(126)
    expect(await engine.quitAndInstall(RESTART)).toEqual({ kind: 'not-allowed', why: null })
    pkexecEndsWith(2)
    await expect(engine.quitAndInstall(RESTART)).rejects.toThrow('status 2')
    expect(fake.exitStatus).toBeNull()
    pkexecEndsWith(0)
    expect({ quitAndInstall: await engine.quitAndInstall(RESTART), exitStatus: fake.exitStatus }).toEqual({
      quitAndInstall: { kind: 'quitting' },
      exitStatus: 0,
    })
    await expect.poll(started).not.toBeNull()
    expect(handed()).toBe(`install-update a package ${hash('sha512', 'a package')}\n`.repeat(3))
  })

  test('after a long installation the copy runs on, and the restart that follows asks for no password', async () => {
    const { fake, engine, handed, started, pkexecEndsWith } = await withReadyDeb()
    pkexecEndsWith(0, 'Begun at 0')
    expect(await engine.quitAndInstall(RESTART)).toEqual({ kind: 'installed' })
    expect([fake.exitStatus, engine.asksForPassword]).toEqual([null, false])
    expect(await engine.quitAndInstall(RESTART)).toEqual({ kind: 'quitting' })
    await expect.poll(started).not.toBeNull()
    expect(handed()?.split('\n')).toHaveLength(2)
  })

  test('a version that the system installs meanwhile is noticed at once, and needs a restart alone', async () => {
    await publish('1.5.0', { form: 'deb' })
    const { fake, engine, home } = startEngine({ form: 'deb' })
    const install = (version: string) => {
      writeWholeFile(join(home, 'programs/versions', version, 'package.json'), JSON.stringify({ version }))
      symlinkSync(`versions/${version}`, join(home, 'programs/new'))
      renameSync(join(home, 'programs/new'), join(home, 'programs/current'))
    }
    install('1.0.0')
    const replaced: string[] = []
    engine.on('replaced', (version) => replaced.push(version))
    expect((await engine.check()).available).toBe(true)
    install('2.0.0')
    await expect.poll(() => replaced).toEqual(['2.0.0'])
    expect([(await engine.check()).available, engine.asksForPassword]).toEqual([false, false])
    expect(await engine.quitAndInstall(RESTART)).toEqual({ kind: 'quitting' })
    expect(fake.exitStatus).toBe(0)
  })

  test('a copy whose package was removed and installed again offers the restart at each new start', async () => {
    const { fake, engine, home } = startEngine({ form: 'deb' })
    const replaced: unknown[] = []
    engine.on('replaced', (...told) => replaced.push(told))
    const secondStart = () => void fake.secondStart([])
    writeWholeFile(join(home, 'programs/current/package.json'), JSON.stringify({ version: '1.0.0' }))
    secondStart()
    expect(replaced).toEqual([])
    rmSync(fake.layer.app.resourcesFolder, { recursive: true })
    secondStart()
    secondStart()
    expect(replaced).toEqual(Array(2).fill(['1.0.0', true]))
    expect(await engine.quitAndInstall(RESTART)).toEqual({ kind: 'quitting' })
  })

  test('a copy that opened because the newer one cannot start offers only what comes after that', async () => {
    await publish('1.5.0', { form: 'deb' })
    const { engine } = startEngine({ form: 'deb', env: { COMPANY_APP_FAILED_VERSION: '1.5.0' } })
    expect((await engine.check()).available).toBe(false)
    await publish('1.6.0', { form: 'deb' })
    expect((await engine.check()).available).toBe(true)
  })

  test('quitting asks nobody for a password, and the next run has the package still', async () => {
    const { home, engine, handed, pkexecEndsWith, quit } = await withReadyDeb()
    pkexecEndsWith(0)
    quit()
    await startEngine({ form: 'deb', home }).fetchUpdate()
    expect({ asks: engine.asksForPassword, handed: handed(), requests: await asked('update-2.0.0') }).toEqual({
      asks: true,
      handed: null,
      requests: 1,
    })
  })
})
