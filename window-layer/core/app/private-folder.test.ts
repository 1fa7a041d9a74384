import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { chmodSync, lchownSync, mkdirSync, readdirSync, statSync, symlinkSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { temporaryFolder } from '@quendal/testing/temporary-folder'
import { expect, onTestFinished, test } from 'vitest'
import { takeInstanceLock } from './instance-lock'

const STRANGER = 12_345

/** Keeps a file within reach by a further name, hears of the person's links, and says that the application runs already. */
const LISTENER = `require('fs').linkSync('apps.json', process.argv[1] + '/kept')
  require('net')
  .createServer((socket) => socket.end('taken'))
  .listen('instance.socket', () => console.log('listens'))`

test.skipIf(process.getuid?.() !== 0)(
  'a data folder that was open to others is closed, and what somebody else has put there is not taken for ours',
  async () => {
    const folder = temporaryFolder()
    const pages = join(folder, 'pages')
    mkdirSync(pages)
    for (const name of ['apps.json', 'pages/own', 'pages/current.json']) writeFileSync(join(folder, name), '')
    symlinkSync('/tmp', join(folder, 'Partitions'))
    for (const name of ['pages/current.json', 'Partitions']) lchownSync(join(folder, name), STRANGER, STRANGER)
    const theirs = temporaryFolder()
    for (const open of [folder, pages, theirs]) chmodSync(open, 0o777)
    chmodSync(join(folder, 'apps.json'), 0o666)
    const asStranger = [`--reuid=${STRANGER}`, '--clear-groups', process.execPath, '-e', LISTENER, theirs]
    const stranger = spawn('setpriv', asStranger, { cwd: folder, stdio: ['ignore', 'pipe', 'inherit'] })
    onTestFinished(() => void stranger.kill())
    await once(stranger.stdout, 'data')

    const release = await takeInstanceLock(folder, ['a link'], () => true)
    release?.()
    expect(release).not.toBeNull()
    const foreign = (name: string) => name.replace(/(?<=\.foreign-).+/, '…')
    expect({ folder: readdirSync(folder).map(foreign).sort(), pages: readdirSync(pages).map(foreign).sort() }).toEqual({
      folder: ['Partitions.foreign-…', 'apps.json', 'instance.socket.foreign-…', 'pages'],
      pages: ['current.json.foreign-…', 'own'],
    })
    const modes = [folder, pages, join(theirs, 'kept')].map((at) => statSync(at).mode & 0o777)
    expect(modes).toEqual([0o700, 0o700, 0o600])
  },
)
