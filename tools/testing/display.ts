import { once } from 'node:events'
import type { Readable } from 'node:stream'
import { spawnDependent } from './spawn-dependent'

export interface VirtualDisplay {
  /** The value of `DISPLAY`. */
  readonly name: string
  stop(): void
}

/** Starts a virtual display on a free number. The server picks the number, so that two starts never race for one. */
export async function startDisplay(size = '1600x1100'): Promise<VirtualDisplay> {
  const server = spawnDependent(
    'Xvfb',
    ['-displayfd', '3', '-screen', '0', `${size}x24`, '-nolisten', 'tcp', '-noreset'],
    {
      stdio: ['ignore', 'ignore', 'ignore', 'pipe'],
    },
  )
  const ended = once(server, 'exit').then(() => Promise.reject(new Error('the virtual display did not start')))
  const [number] = await Promise.race([once(server.stdio[3] as Readable, 'data'), ended])
  return { name: `:${String(number).trim()}`, stop: () => void server.kill() }
}
