import { readFileSync } from 'node:fs'
import type { Socket } from 'node:net'

const ESTABLISHED = '01'
const ROOT = 0

/** Some browsers speak IPv4 through sockets of the newer kind, which have a list of their own. */
const readConnections = () =>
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
 * Whether somebody else with an account on this computer has sent this, or somebody who is gone already. They can read the
 * address of a sign-in from the browser's command line, and finish it as themselves: the person would then work in a
 * stranger's account. Only Linux tells; a connection from outside of it, as from the browser of a virtual machine's host,
 * has nobody listed.
 */
export function isFromOtherAccount({ localAddress, localPort, remoteAddress, remotePort }: Socket): boolean {
  const [here, there] = [listed(localAddress, localPort), listed(remoteAddress, remotePort)]
  const connections = readConnections().map((line) => line.trim().split(/\s+/))
  const between = (from: string, to: string) =>
    connections.find(([, local, remote]) => local?.endsWith(from) && remote?.endsWith(to))
  if (connections.length === 0) return false
  const owner = between(there, here)?.[7]
  const isWaiting = between(here, there)?.[3] === ESTABLISHED
  return !isWaiting || (owner !== undefined && ![ROOT, process.getuid?.()].includes(Number(owner)))
}
