import { execFile, spawn } from 'node:child_process'
import { once } from 'node:events'
import { chmodSync, linkSync, mkdirSync, renameSync, rmSync, symlinkSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { temporaryFolder } from '@quendal/testing/temporary-folder'
import { expect, onTestFinished, test } from 'vitest'
import { buildLauncher } from '../../../tools/build/host'
import { takeInstanceLock } from '../../core/app/instance-lock'
import { dropMemorySettings } from './memory-settings'

const ARGUMENTS = ['vivazevora://open?app=a', 'a "b" \\ c', 'ü\n\t', '']

/** Tells what it was started with, and what comes through the pipe from the window process. */
const NODE = `#!/bin/sh
printf 'node %s\\n' "$#"
eval "cat <&\${COMPANY_APP_BEGUN_HOST#*:}"
`
const GJS = `#!/bin/sh
printf '%s\\n' "$@" >&3
`

/** Runs it to its end, and answers what it printed. */
async function printedBy(program: string, args: readonly string[] = [], env: NodeJS.ProcessEnv = {}): Promise<string> {
  return (await promisify(execFile)(program, args, { env: { PATH: process.env.PATH, ...env } })).stdout
}

/** A packaged copy whose programs are scripts, and the way to start it. */
async function smallCopy() {
  const folder = join(temporaryFolder(), `Jo's "own" copy`)
  const file = (name: string, text: string) => writeFileSync(join(folder, name), text, { mode: 0o755 })
  for (const name of ['resources', 'runtime']) mkdirSync(join(folder, name), { recursive: true })
  file('resources/identity', 'A Name\nits-data\n')
  file('runtime/node', NODE)
  file('gjs', GJS)
  await buildLauncher(join(folder, 'launch'))
  const env = { PATH: `${folder}:${process.env.PATH}`, XDG_CONFIG_HOME: folder }
  const start = (...args: string[]) => printedBy(join(folder, 'launch'), args, env)
  return { folder, env, start, file }
}

/** What a package leaves: the launcher, and versions that tell what they were started with, and whether they are held. */
async function installed(...versions: string[]) {
  const home = join(temporaryFolder(), 'an "opt"')
  const at = (...path: string[]) => join(home, ...path)
  await buildLauncher(at('launch'))
  for (const version of versions) {
    mkdirSync(at('versions', version, 'runtime'), { recursive: true })
    linkSync(at('launch'), at('versions', version, 'launch'))
    const node = `#!/bin/sh
flock --nonblock "$1" true || held=held
printf '%s|' "\${1##*/}" "$held" "$APPIMAGE" "$COMPANY_APP_FAILED_VERSION" "$2"
`
    writeFileSync(at('versions', version, 'runtime/node'), node, { mode: 0o755 })
  }
  function choose(version: string): void {
    symlinkSync(`versions/${version}`, at('next'))
    renameSync(at('next'), at('current'))
  }
  return { at, choose }
}

test('a first start begins the window process beside Node, which gets the other end of its pipe', async () => {
  const { folder, start } = await smallCopy()
  const printed = (await start(...ARGUMENTS)).split('\n')
  expect(printed).toEqual([
    `node ${1 + ARGUMENTS.length}`,
    '-m',
    `${folder}/dist/host/host.js`,
    'A Name',
    `${folder}/resources/icon.png`,
    '',
  ])
})

test('the window process works neither where a start came from nor at home, where others may have put libraries', async () => {
  const { folder, file, env } = await smallCopy()
  file('gjs', '#!/bin/sh\npwd >&3\n')
  const printed = await printedBy(join(folder, 'launch'), [], { ...env, HOME: folder })
  expect(printed.split('\n')[1]).toBe('/')
})

test.each([
  ['a failure before anything stands on the screen', 'exit 4', 'cannot-start a b'],
  ['a crash before it', 'kill -SEGV $$', 'cannot-start a b'],
  ['a failure after it', 'eval "echo . >&$COMPANY_APP_START_WATCH"; exit 4', 'ended with 4'],
  ['the quiet end of a copy that had nothing to show', 'exit 0', 'ended with 0'],
  ['whoever ends it in the middle of its start', 'kill -TERM $PPID; exec sleep 60', 'ended with 143'],
])('%s: %s', async (_what, node, outcome) => {
  const { start, file } = await smallCopy()
  file('runtime/node', `#!/bin/sh\n${node}\n`)
  file('resources/cannot-start', '#!/bin/sh\necho cannot-start "$2" "$3"\n')
  const ended = ({ code }: { code: number }) => `ended with ${code}`
  const told = await start('a', 'b').then((printed) => printed || 'ended with 0', ended)
  expect(told.trim()).toBe(outcome)
})

test('a copy that runs already is handed the arguments as they are, and nothing else starts', async () => {
  const { folder, start } = await smallCopy()
  const heard: (readonly string[])[] = []
  let takes = true
  const release = await takeInstanceLock(join(folder, 'its-data'), [], (args) => {
    heard.push(args)
    return takes
  })
  onTestFinished(() => release?.())
  expect(await start(...ARGUMENTS)).toBe('')
  expect(heard).toEqual([ARGUMENTS])
  // It is about to quit, so the new start goes on.
  takes = false
  expect(await start()).toMatch(/^node 1\n/)
  // Anybody may answer in a folder that is open to all.
  takes = true
  chmodSync(join(folder, 'its-data'), 0o755)
  expect(await start()).toMatch(/^node 1\n/)
})

test('it starts the installed version, which is held, and takes nothing over from another program or version', async () => {
  const { at, choose } = await installed('1', '2')
  const link = join(temporaryFolder(), 'a link')
  symlinkSync(at('launch'), link)
  const inherited = { APPIMAGE: '/another/program', COMPANY_APP_FAILED_VERSION: '3' }
  choose('1')
  expect(await printedBy(link, ['a b'], inherited)).toBe('1|held|||a b|')
  choose('2')
  expect(await printedBy(link, ['a b'], inherited)).toBe('2|held|||a b|')
  // As one that opens in place of a version that failed.
  expect(await printedBy(at('versions/1/launch'), ['a b'], inherited)).toBe('1|held||3|a b|')
})

test('another account that holds the lock of a version keeps nobody from starting it', async () => {
  const { at, choose } = await installed('1')
  choose('1')
  const holder = spawn('flock', [at('versions/1'), 'sh', '-c', 'echo held; cat'])
  onTestFinished(() => void holder.stdin.end())
  await once(holder.stdout, 'data')
  expect(await printedBy(at('launch'), ['a b'])).toMatch(/^1\|.*\|a b\|$/)
})

test('a version is started by its own launcher while the next one lies half installed beside it', async () => {
  const { at, choose } = await installed('1')
  choose('1')
  rmSync(at('versions/1/launch'))
  writeFileSync(at('versions/1/launch'), '#!/bin/sh\nprintf "%s|" its own "$@"\n', { mode: 0o755 })
  expect(await printedBy(at('launch'), ['a b'])).toBe('its|own|a b|')
})

test('the settings that keep Node small reach Node, and nothing that it starts', async () => {
  const { start, file } = await smallCopy()
  file('runtime/node', '#!/bin/sh\nenv\n')
  const env = Object.fromEntries((await start()).split('\n').map((line) => line.split(/=(.*)/s)))
  const small = { NODE_OPTIONS: expect.stringContaining('--max-semi-space-size'), MALLOC_ARENA_MAX: '1' }
  expect(env).toMatchObject(small)
  dropMemorySettings(env)
  expect(Object.keys(env).filter((name) => /^(NODE_|MALLOC_)/.test(name))).toEqual([])
})
