/*
 * Tests a running platform from outside, over its ports and as a process of its own. Most tests
 * use one shared platform, so a test that changes its state has to put it back; those that need
 * their own data folder start another, which is stopped when the test finishes. The last two run
 * real commands and judge them by their output and by when they end.
 */
import { spawn } from 'node:child_process'
import { on, once } from 'node:events'
import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { createInterface } from 'node:readline'
import { temporaryFolder } from '@quendal/testing/temporary-folder'
import { createFetch } from '@quendal/window-layer/requests/fetch'
import { expect, onTestFinished, test } from 'vitest'
import { PROJECT_FOLDER } from '../tools/project'
import { localTrust } from './certificates'
import { DEMO_PEOPLE } from './demo'
import { type Platform, startPlatform } from './start'
import { askAuth } from './testing/clients'
import { sharedPlatform } from './testing/shared-platform'

const platform = await sharedPlatform()
const userStatus = async (asked: Platform, token: string) => (await askAuth(asked, '/user', undefined, token)).status

async function another(options: Parameters<typeof startPlatform>[0]) {
  const started = await startPlatform(options)
  onTestFinished(() => started.stop())
  return started
}

test('off the network it refuses connections, and back on it knows what it knew', async () => {
  const { access_token } = await platform.control.session(DEMO_PEOPLE.ada)
  await platform.goOffline()
  await expect(userStatus(platform, access_token)).rejects.toMatchObject({ cause: { code: 'ECONNREFUSED' } })
  // Later tests ask the same shared platform, so it has to be back on the network.
  await platform.goOnline()
  expect(await userStatus(platform, access_token)).toBe(200)
})

test.each([70_000, 300_000])('a head of %i characters is refused, and whoever sent it hears so', async (length) => {
  const ask = createFetch(await localTrust())
  const response = await ask(platform.settings.database, { headers: { 'x-long': 'x'.repeat(length) } })
  // Without the allow-origin header a page in a browser could not read the 431. The request after
  // it shows that the server still answers others.
  expect([response.status, response.headers.get('access-control-allow-origin')]).toEqual([431, '*'])
  expect((await ask(platform.settings.web)).status).toBe(200)
})

test('a data folder belongs to one platform, and keeps its sessions through a kill', async () => {
  const dataFolder = temporaryFolder()
  const first = await another({ dataFolder })
  const { access_token } = await first.control.session(DEMO_PEOPLE.ada)
  // The shared platform does not know this session, so the 200 at the end can only come from the
  // data folder.
  expect(await userStatus(platform, access_token)).toBe(403)
  await expect(startPlatform({ dataFolder })).rejects.toThrow('Another local platform keeps its data')
  // A kill leaves no time for an orderly close, so the session must already be in the folder, and
  // the folder must be free to open again.
  await first.kill()
  expect(await userStatus(await another({ dataFolder }), access_token)).toBe(200)
})

test('a taken port is named', async () => {
  await expect(startPlatform({ port: platform.port })).rejects.toThrow(`Port ${platform.port} is in use`)
})

test('releases are served as they lie, and nothing beside them', async () => {
  mkdirSync(join(platform.releasesFolder, 'releases'))
  writeFileSync(join(platform.releasesFolder, 'releases/manifest.json'), '{"size":1}')
  const ask = (path: string) => platform.fetch(platform.settings.releaseSite + path)
  expect(await (await ask('/releases/manifest.json')).json()).toEqual({ size: 1 })
  // The slashes are written as `%2f` because a plain `../` would be resolved away while the
  // address is parsed, before the server saw it.
  for (const path of ['/releases', '/missing', `/${'..%2f'.repeat(9)}etc/passwd`])
    expect((await ask(path)).status).toBe(404)
})

test('the command tells its addresses and people, and ends when its parent is killed', async () => {
  // The trailing `true` keeps the shell alive as the parent; with a single command a shell may
  // replace itself by it, and there would be no parent to kill.
  const parent = spawn('sh', ['-c', 'tools/run local-platform/serve.ts --port 0; true'], {
    cwd: PROJECT_FOLDER,
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  onTestFinished(() => void parent.kill('SIGKILL'))
  const told = String(await once(parent.stdout, 'data'))
  expect(told).toContain(DEMO_PEOPLE.ada.password)
  expect((await platform.fetch(/Web site +(\S+)/.exec(told)?.[1] ?? '')).status).toBe(200)
  // SIGKILL cannot be caught, so the shell passes nothing on and the command has to notice by
  // itself that its parent is gone.
  parent.kill('SIGKILL')
  // The output closes when the last process that holds it is gone.
  await once(parent.stdout.resume(), 'close')
})

test('Ctrl+C leaves it to whoever started it, so that it is there until all else has ended', async () => {
  // The script answers an interrupt by waiting 300 ms and asking the platform once more, and only
  // then ends it. A platform that had stopped at the interrupt could not give the same answer
  // again.
  const script = join(temporaryFolder(), 'starts.ts')
  writeFileSync(
    script,
    `import { startProcess } from '${PROJECT_FOLDER}/local-platform/process/parent'
    const platform = startProcess()
    const ask = async () => console.log((await platform.ask({ kind: 'network', on: true })).error)
    process.once('SIGINT', () => setTimeout(() => ask().then(() => platform.end('SIGTERM')), 300))
    void ask()`,
  )
  // Its process group is what a terminal interrupts.
  const terminal = spawn('tools/run', [script], {
    cwd: PROJECT_FOLDER,
    stdio: ['ignore', 'pipe', 'inherit'],
    detached: true,
  })
  // The iterator keeps lines that arrive between two calls of `next`, so none is missed.
  const lines = on(createInterface({ input: terminal.stdout }), 'line')
  const next = async () => String((await lines.next()).value)
  expect(await next()).toBe('The platform is not open yet.')
  // A negative number addresses the whole process group, which `detached` gave the child as its
  // leader. The platform's process is thus interrupted along with the script.
  process.kill(-(terminal.pid ?? 0), 'SIGINT')
  expect(await next()).toBe('The platform is not open yet.')
})
