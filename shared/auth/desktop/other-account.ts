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

/**
 * Whether somebody else with an account on this computer has sent this, or somebody who is gone already. With the address
 * of a sign-in they could finish it as themselves: the person would then work in a stranger's account. Only Linux tells; a
 * connection from outside of it, as from the browser of a virtual machine's host, has nobody listed.
 */
export function isFromOtherAccount(
  { localAddress, localPort, remoteAddress, remotePort }: Pick<Socket, `${'local' | 'remote'}${'Address' | 'Port'}`>,
  readConnections = readFromKernel,
): boolean {
  const [here, there] = [listed(localAddress, localPort), listed(remoteAddress, remotePort)]
  const read = () => readConnections().map((line) => line.trim().split(/\s+/))
  const between = (connections: readonly string[][], from: string, to: string) =>
    connections.find(([, local, remote]) => local?.endsWith(from) && remote?.endsWith(to))
  const before = read()
  if (before.length === 0) return false
  // Whoever leaves while the list is being read is missing in it, beside our own end that still looks as if they waited.
  const after = read()
  if (between(after, here, there)?.[3] !== ESTABLISHED) return true
  const sender = between([...before, ...after], there, here)
  const [owner, , inode] = sender?.slice(7) ?? []
  // A closed socket belongs to nobody, and older kernels list it as root's.
  return sender !== undefined && (inode === NONE || ![ROOT, process.getuid?.()].includes(Number(owner)))
}
