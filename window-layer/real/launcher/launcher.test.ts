import { execFile } from 'node:child_process'
import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { temporaryFolder } from '@quendal/testing/temporary-folder'
import { expect, onTestFinished, test } from 'vitest'
import { buildLauncher } from '../../../tools/build/host'
import { takeInstanceLock } from '../../core/app/instance-lock'

const ARGUMENTS = ['vivazevora://open?app=a', 'a "b" \\ c', 'ü\n\t', '']

/** Tells what it was started with, and what comes through the pipe from the window process. */
const NODE = `#!/bin/sh
printf 'node %s\\n' "$#"
eval "cat <&\${COMPANY_APP_BEGUN_HOST#*:}"
`
const GJS = `#!/bin/sh
printf '%s\\n' "$@" >&3
`

/** A packaged copy whose programs are scripts, and the way to start it. */
async function smallCopy() {
  const folder = temporaryFolder()
  const file = (name: string, text: string) => writeFileSync(join(folder, name), text, { mode: 0o755 })
  mkdirSync(join(folder, 'resources'))
  file('resources/identity', 'A Name\nits-data\n')
  file('node', NODE)
  file('gjs', GJS)
  await buildLauncher(join(folder, 'launcher'))
  const env = { PATH: `${folder}:${process.env.PATH}`, XDG_CONFIG_HOME: folder }
  const start = async (...args: string[]) =>
    (await promisify(execFile)(join(folder, 'launcher'), [join(folder, 'node'), folder, ...args], { env })).stdout
  return { folder, start, file }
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

test.each([
  ['a failure before anything stands on the screen', 'exit 4', 'cannot-start a b'],
  ['a crash before it', 'kill -SEGV $$', 'cannot-start a b'],
  ['a failure after it', 'eval "echo . >&$COMPANY_APP_START_WATCH"; exit 4', 'ended with 4'],
  ['the quiet end of a copy that had nothing to show', 'exit 0', 'ended with 0'],
  ['whoever ends it in the middle of its start', 'kill -TERM $PPID; exec sleep 60', 'ended with 143'],
])('%s: %s', async (_what, node, outcome) => {
  const { start, file } = await smallCopy()
  file('node', `#!/bin/sh\n${node}\n`)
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
})
