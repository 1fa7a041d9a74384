import { EventEmitter, once } from 'node:events'
import type { IncomingHttpHeaders, IncomingMessage, ServerResponse } from 'node:http'
import { createServer } from 'node:https'
import type { AddressInfo } from 'node:net'
import { text } from 'node:stream/consumers'
import { setTimeout as sleep } from 'node:timers/promises'
import { serverCredentials } from '@quendal/local-platform/certificates'
import { DISTANT_HOST, FOREIGN_HOST, hostName } from '@quendal/local-platform/hosts'
import { WebSocketServer } from 'ws'

interface SiteRequest {
  readonly path: string
  /** With its question mark. */
  readonly query: string
  readonly method: string | undefined
  readonly headers: IncomingHttpHeaders
  readonly body: string
  /** By `performance.now`. */
  readonly at: number
}

export type Site = Awaited<ReturnType<typeof startSite>>

/**
 * The query says how to respond: `status`, `to` (a redirect), `cookie`, `realm` (asks for a password, until it is told any),
 * `question` (asks for another sign-in), `html`, `type`, `cache` (whether the engine may keep it), `delay` in milliseconds,
 * `held` (until the test calls `release`: "all" of the answer, or the "half" that says the same once more), and `fault` (hang, cut,
 * stall, or break, which cuts the answer in its middle).
 */
async function answer(
  query: URLSearchParams,
  request: IncomingMessage,
  response: ServerResponse,
  release: EventEmitter,
): Promise<void> {
  const fault = query.get('fault')
  if (fault === 'hang') return
  if (fault === 'cut') return void request.socket.destroy()
  if (query.get('held') === 'all') await once(release, 'all')
  await sleep(Number(query.get('delay') ?? 0))
  const to = query.get('to')
  const realm = request.headers.authorization ? null : query.get('realm')
  const question = realm ? `Basic realm="${realm}"` : query.get('question')
  const usual = to ? 302 : 200
  response.writeHead(Number(query.get('status') ?? (realm ? 401 : usual)), {
    'Content-Type': query.get('type') ?? 'text/html; charset=utf-8',
    'Cache-Control': query.get('cache') ?? 'no-store',
    'Access-Control-Allow-Origin': '*',
    'Access-Control-Allow-Headers': 'Authorization',
    'Set-Cookie': query.getAll('cookie'),
    ...(question && { [query.get('status') === '407' ? 'Proxy-Authenticate' : 'WWW-Authenticate']: question }),
    ...(to && { Location: to }),
  })
  const content = query.get('html') ?? '<!doctype html><title>A page</title><input autofocus>'
  response.write(content)
  if (query.get('held') === 'half') {
    await once(release, 'all')
    response.write(content)
  }
  if (fault === 'break') response.write('', () => request.socket.destroy())
  else if (fault !== 'stall') response.end()
}

const OTHER_HOSTS: Readonly<Record<string, string>> = { foreign: FOREIGN_HOST, distant: DISTANT_HOST }

/** An https server under the local platform's names, which responds as it is asked to and remembers each request. */
export async function startSite() {
  const requests: SiteRequest[] = []
  const release = new EventEmitter()
  let connections = 0
  const server = createServer(await serverCredentials(), async (request, response) => {
    const { pathname, search, searchParams } = new URL(request.url ?? '/', 'https://site')
    // The engine gives up requests in the middle.
    const body = await text(request).catch(() => '')
    const { method, headers } = request
    requests.push({ path: pathname, query: search, method, headers, body, at: performance.now() })
    await answer(searchParams, request, response, release)
  })
  // Whoever only connects has already told its name.
  server.on('connection', () => {
    connections += 1
  })
  new WebSocketServer({ server }).on('connection', (socket) => socket.on('error', () => {}).send('hello'))
  await once(server.listen(0, '127.0.0.1'), 'listening')
  const { port } = server.address() as AddressInfo

  return {
    requests,
    connections: () => connections,
    /** Lets go of all answers that are held. */
    release: () => void release.emit('all'),
    requestsFor: (path: string) => requests.filter((request) => request.path === path),
    address(path: string, query: Record<string, string> | string[][] = {}, label = 'www'): string {
      const host = OTHER_HOSTS[label] ?? hostName(label)
      const address = new URL(path, `https://${host}:${port}`)
      address.search = new URLSearchParams(query).toString()
      return address.href
    },
    stop(): void {
      server.close().closeAllConnections()
    },
  }
}
