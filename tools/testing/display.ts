import { randomBytes } from 'node:crypto'
import { once } from 'node:events'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Readable } from 'node:stream'
import { spawnDependent } from './spawn-dependent'

export interface VirtualDisplay {
  /** With these, a program finds it and is let in. */
  readonly env: { readonly DISPLAY: string; readonly XAUTHORITY: string }
  stop(): void
}

const ANY_HOST = 0xffff
const KEY_KIND = 'MIT-MAGIC-COOKIE-1'

/** The content of an authority file: a new key, for whichever display it is shown to. */
function newAuthority(): Buffer {
  const field = (content: string | Buffer) => {
    const length = Buffer.alloc(2)
    length.writeUInt16BE(content.length)
    return [length, Buffer.from(content)]
  }
  const host = Buffer.alloc(2)
  host.writeUInt16BE(ANY_HOST)
  return Buffer.concat([host, ...['', '', KEY_KIND, randomBytes(16)].flatMap(field)])
}

/**
 * Starts a virtual display on a free number. The server picks the number, so that two starts never race for one.
 * Without a key, every account on the computer could look at it, and type there.
 */
export async function startDisplay(size = '1600x1100'): Promise<VirtualDisplay> {
  const folder = mkdtempSync(join(tmpdir(), 'orvek-display-'))
  const forget = () => rmSync(folder, { recursive: true, force: true })
  process.once('exit', forget)
  const XAUTHORITY = join(folder, 'authority')
  writeFileSync(XAUTHORITY, newAuthority())
  const server = spawnDependent(
    'Xvfb',
    ['-displayfd', '3', '-screen', '0', `${size}x24`, '-nolisten', 'tcp', '-noreset', '-auth', XAUTHORITY],
    {
      stdio: ['ignore', 'ignore', 'ignore', 'pipe'],
    },
  )
  const ended = once(server, 'exit').then(() => Promise.reject(new Error('the virtual display did not start')))
  const [number] = await Promise.race([once(server.stdio[3] as Readable, 'data'), ended])
  return {
    env: { DISPLAY: `:${String(number).trim()}`, XAUTHORITY },
    stop() {
      server.kill()
      forget()
      process.off('exit', forget)
    },
  }
}
