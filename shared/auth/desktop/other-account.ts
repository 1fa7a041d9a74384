import { readFileSync } from 'node:fs'
import type { Socket } from 'node:net'

const ESTABLISHED = '01'
const ROOT = 0
const NONE = '0'

/** By line. Some browsers speak IPv4 through sockets of the newer kind, which have a list of their own. */
const readFromKernel = (): readonly string[] =>
  ['/proc/net/tcp', '/proc/net/tcp6'].flatMap((list) => {
    try {
      return readFileSync(list, 'utf8').split('\n')
    } catch {
      return []
    }
  })

/** A loopback address and its port as the kernel's lists end with them: the last four bytes from the last to the first. */
function listed(address = '', port = 0): string {
  const bytes = Buffer.from((address === '::1' ? '0.0.0.1' : address).split('.').map(Number)).reverse()
  return `${bytes.toString('hex')}:${port.toString(16).padStart(4, '0')}`.toUpperCase()
}

type Ends = Pick<Socket, `${'local' | 'remote'}${'Address' | 'Port'}`>

/** By its two ends, the first line of each connection. */
function connectionsIn(lines: readonly string[]): ReadonlyMap<string, readonly string[]> {
  const connections = new Map<string, readonly string[]>()
  for (const line of lines) {
    const fields = line.trim().split(/\s+/)
    const ends = between(fields[1] ?? '', fields[2] ?? '')
    if (!connections.has(ends)) connections.set(ends, fields)
  }
  return connections
}

const LISTED_LETTERS = listed('0.0.0.0').length
const between = (from: string, to: string) => `${from.slice(-LISTED_LETTERS)} ${to.slice(-LISTED_LETTERS)}`

/**
 * Those that somebody else with an account on this computer has sent, or somebody who is gone already. With the address
 * of a sign-in they could finish it as themselves: the person would then work in a stranger's account. Only Linux tells; a
 * connection from outside of it, as from the browser of a virtual machine's host, has nobody listed.
 */
export function fromOtherAccounts<Sent extends Ends>(all: readonly Sent[], readConnections = readFromKernel): Sent[] {
  const before = connectionsIn(readConnections())
  if (before.size === 0) return []
  // Whoever leaves while the list is being read is missing in it, beside our own end that still looks as if they waited.
  const after = connectionsIn(readConnections())
  return all.filter(({ localAddress, localPort, remoteAddress, remotePort }) => {
    const [here, there] = [listed(localAddress, localPort), listed(remoteAddress, remotePort)]
    if (after.get(between(here, there))?.[3] !== ESTABLISHED) return true
    const sender = before.get(between(there, here)) ?? after.get(between(there, here))
    const [owner, , inode] = sender?.slice(7) ?? []
    // A closed socket belongs to nobody, and older kernels list it as root's.
    return sender !== undefined && (inode === NONE || ![ROOT, process.getuid?.()].includes(Number(owner)))
  })
}

export const isFromOtherAccount = (sent: Ends, readConnections?: typeof readFromKernel): boolean =>
  fromOtherAccounts([sent], readConnections).length > 0
