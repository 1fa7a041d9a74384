// The real packages in the hands of the real package manager, as an installed copy meets them.
import { execFile, execFileSync, spawn } from 'node:child_process'
import { hash } from 'node:crypto'
import { once } from 'node:events'
import { appendFileSync, existsSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { promisify } from 'node:util'
import { installDeb } from '@quendal/window-layer/updates/install'
import { expect, onTestFinished, test } from 'vitest'
import { signedUpdateText } from '../../main/updates/update-signature'
import { newKeys } from '../releasing/keys'
import { otherSystem } from './testing/other-system'
import { smallDeb } from './testing/small-deb'

const keys = newKeys()
const BRAND = { app: 'orders', name: 'Orders', app_id: 'com.northwind.orders', scheme: 'northwind', feed: 'https://a' }

/** What a caller hands to `install-update`: the file, and whatever signature they have. */
function handed(file: string, version: string, signer = keys) {
  const sha512 = hash('sha512', readFileSync(file), 'base64')
  return { file, sha512, signature: signer.sign(signedUpdateText(version, sha512)) }
}

async function withInstalled(version: string) {
  const system = otherSystem()
  const deb = await smallDeb(version, { keys })
  system.bringDependenciesOf(deb)
  system.install(deb)
  const home = system.at('opt/my-orvek')
  return {
    ...system,
    home,
    version: () => system.installed('my-orvek'),
    update: (update: ReturnType<typeof handed>) => installDeb(update, `${home}/resources/install-update`, system.env),
  }
}

test('install-update takes a newer version of ours, and nothing else that any program hands to it', async () => {
  const { update, version } = await withInstalled('1.1.0')
  const newer = await smallDeb('1.2.0', { keys })
  const refusals = [
    [handed(newer, '1.2.0', newKeys()), 'signature'],
    [handed(newer, '1.3.0'), 'signature'],
    [{ ...handed(newer, '1.2.0'), signature: 'no signature' }, 'signature'],
    [handed(await smallDeb('1.2.0', { keys, brand: BRAND }), '1.2.0'), 'another application'],
    [handed(await smallDeb('1.0.0', { keys }), '1.0.0'), 'older than the installed version'],
  ] as const
  for (const [given, words] of refusals) await expect(update(given)).rejects.toThrow(words)
  expect(version()).toBe('1.1.0')
  expect(await update(handed(newer, '1.2.0'))).toMatchObject({ kind: 'installed' })
  expect(version()).toBe('1.2.0')

  const next = await smallDeb('1.3.0', { keys })
  const verified = handed(next, '1.3.0')
  appendFileSync(next, 'changed')
  await expect(update(verified)).rejects.toThrow('has changed')
  // Whoever changed the file can name its new digest too, but not sign it.
  const again = await smallDeb('1.3.0', { keys })
  const { signature } = handed(again, '1.3.0')
  appendFileSync(again, 'changed')
  await expect(update({ ...handed(again, '1.3.0', newKeys()), signature })).rejects.toThrow('signature')
  expect(version()).toBe('1.2.0')
})

test('after a power cut during an update the next one gets in, and clears what the cut one left', async () => {
  const { update, version, cutPower } = await withInstalled('1.1.0')
  const [cut, underWay] = ['/var/tmp/my-orvek.XXXXXX', '/var/tmp/my-orvek.XXXXXX'].map((name) => {
    const folder = execFileSync('mktemp', ['--directory', name]).toString().trim()
    onTestFinished(() => rmSync(folder, { recursive: true, force: true }))
    writeFileSync(`${folder}/update.deb`, '')
    return folder
  }) as [string, string]
  const holder = spawn('flock', [underWay, 'sh', '-c', 'echo held; cat'])
  onTestFinished(() => void holder.stdin.end())
  await once(holder.stdout, 'data')
  cutPower('my-orvek')

  expect(await update(handed(await smallDeb('1.2.0', { keys }), '1.2.0'))).toMatchObject({ kind: 'installed' })
  expect(version()).toBe('1.2.0')
  expect([existsSync(cut), existsSync(underWay)]).toEqual([false, true])
})

test('a copy that runs while its package is replaced keeps its files until it ends', async () => {
  const { home, install, remove } = await withInstalled('1.0.0')
  const start = () => {
    const copy = spawn(`${home}/launch`)
    onTestFinished(() => void copy.kill())
    return copy
  }
  const running = start()
  const [printed] = await once(running.stdout, 'data')
  expect(String(printed)).toMatch(/^1\.0\.0\n/)
  const versions = () =>
    readdirSync(`${home}/versions`)
      .map((name) => name.replace(/\.[^.]*$/, ''))
      .sort()
  const [first = ''] = readdirSync(`${home}/versions`)

  install(await smallDeb('2.0.0', { keys }))
  expect(versions()).toEqual(['1.0.0', '2.0.0'])
  expect(JSON.parse(readFileSync(`${home}/versions/${first}/package.json`, 'utf8'))).toEqual({ version: '1.0.0' })
  const next = start()
  expect(String((await once(next.stdout, 'data'))[0])).toMatch(/^2\.0\.0\n/)

  for (const copy of [running, next]) {
    copy.stdin.end()
    await once(copy, 'exit')
  }
  install(await smallDeb('3.0.0', { keys }))
  expect(versions()).toEqual(['3.0.0'])
  remove('my-orvek')
  expect(existsSync(home)).toBe(false)
})

test('a version that cannot start says so, and opens the one before it where that still lies there', async () => {
  const { home, install, at } = await withInstalled('1.0.0')
  const shown = at('shown')
  writeFileSync(at('bin/zenity'), `#!/bin/sh\nprintf '%s\\n' "$@" >>'${shown}'\n`, { mode: 0o755 })
  const env = { PATH: `${at('bin')}:${process.env.PATH}`, DISPLAY: ':0', XDG_CONFIG_HOME: at('etc') }
  const start = () => promisify(execFile)(`${home}/launch`, ['a b'], { env })

  const running = spawn(`${home}/launch`)
  onTestFinished(() => void running.kill())
  await once(running.stdout, 'data')
  install(await smallDeb('2.0.0', { keys, cannotStart: true }))
  running.stdin.end()
  await once(running, 'exit')
  const opened = start()
  opened.child.stdin?.end()
  expect((await opened).stdout).toBe('1.0.0\n\na b\ninstead of 2.0.0\n')

  // The next package clears away what nobody runs.
  install(await smallDeb('3.0.0', { keys, cannotStart: true }))
  const words = 'Version 3.0.0 can’t start. Please install the newest one from https://www.b.example/desktop/download?'
  await expect(start()).rejects.toThrow(words)
  expect(readFileSync(shown, 'utf8')).toContain(`--title=Jo's Orders\n--text=${words}`)
})
