import { once } from 'node:events'
import { join } from 'node:path'
import { type Desktop, until } from '@quendal/testing/desktop'
import { spawnDependent } from '@quendal/testing/spawn-dependent'
import { onTestFinished } from 'vitest'

export interface ReadNode {
  readonly role: string
  readonly name: string
  readonly lines: readonly string[]
}

interface Reading {
  /** Every node of every window, from the outside in. */
  readonly found: readonly ReadNode[]
  /** Set when a page gave no answer, as when its process has died. */
  readonly failed?: string
}

/** What a host needs in its environment to be heard: test desktops are silent by themselves. */
export const HEARD = { NO_AT_BRIDGE: '0' }

const SCRIPT = join(import.meta.dirname, 'reader-program.js')

/** Starts the service through which programs tell screen readers what they show. */
export async function startAccessibility(desktop: Desktop): Promise<void> {
  const service = spawnDependent('/usr/libexec/at-spi-bus-launcher', [], { env: desktop.env, stdio: 'ignore' })
  const ended = once(service, 'exit')
  onTestFinished(async () => {
    service.kill()
    // As long as it runs, the next one would end at once.
    await ended
  })
  const ask = ['--print-reply', '--dest=org.a11y.Bus', '/org/a11y/bus', 'org.a11y.Bus.GetAddress']
  await until('the accessibility service', () =>
    desktop.run('dbus-send', ...ask).then(
      () => true,
      () => undefined,
    ),
  )
}

/** Asks for all that the desktop's windows say, line by line. */
export async function readAll({ env }: Desktop): Promise<Reading> {
  const reader = spawnDependent('gjs', ['-m', SCRIPT, 'read'], { env, stdio: ['ignore', 'pipe', 'inherit'] })
  const pieces = await reader.stdout?.setEncoding('utf8').toArray()
  return JSON.parse(pieces?.join('') ?? '')
}

/** A screen reader that stays, and notes what it is told: the lines that the script prints. */
export async function startScreenReader(
  { env }: Desktop,
  notes: 'messages' | 'keys' = 'messages',
): Promise<readonly unknown[]> {
  const reader = spawnDependent('gjs', ['-m', SCRIPT, notes], { env, stdio: ['ignore', 'pipe', 'inherit'] })
  onTestFinished(() => void reader.kill())
  const heard: unknown[] = []
  reader.stdout?.setEncoding('utf8').on('data', (text: string) => {
    for (const line of text.trim().split('\n')) heard.push(JSON.parse(line))
  })
  await until('the screen reader', async () => heard.length > 0 || undefined)
  return heard
}
