import { once } from 'node:events'
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { createServer } from 'node:https'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { issueCertificates } from '@quendal/local-platform/certificates'
import type { Platform } from '@quendal/local-platform/start'

/**
 * Puts a network between the computer and the platform that answers in its place, as a hotel's does until one has logged
 * in: for the same hosts, with a certificate that nobody trusts. Returns what takes it away again.
 */
export async function enterForeignNetwork(platform: Pick<Platform, 'port' | 'goOffline' | 'goOnline'>) {
  const folder = mkdtempSync(join(tmpdir(), 'orvek-foreign-'))
  await issueCertificates(folder)
  const [cert, key] = ['server.pem', 'server.key'].map((file) => readFileSync(join(folder, file)))
  rmSync(folder, { recursive: true })

  const server = createServer({ cert, key }, (_request, response) => response.end('Welcome to our hotel. Room number?'))
  await platform.goOffline()
  await once(server.listen(platform.port, '127.0.0.1'), 'listening')
  return async () => {
    server.close().closeAllConnections()
    await platform.goOnline()
  }
}
