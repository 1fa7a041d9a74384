import { createSecureServer } from 'node:http2'
import type { Server } from 'node:https'
import type { TLSSocket } from 'node:tls'
import { hostName } from './hosts'

/**
 * Only the chat's host speaks HTTP/2, like the hosted services: over HTTP/1.1 a page has six connections to a host, and
 * every running answer holds one. The live channels of the database need HTTP/1.1.
 */
export function ALPNCallback({ servername, protocols }: { servername: string; protocols: string[] }) {
  const wanted = servername === hostName('chat') ? ['h2', 'http/1.1'] : ['http/1.1']
  return wanted.find((protocol) => protocols.includes(protocol))
}

/** Hands the connections that chose HTTP/2 to a server of their own, which answers as this one does. */
export function alsoServeHttp2(server: Server): void {
  const http2 = createSecureServer().on('request', (incoming, outgoing) => server.emit('request', incoming, outgoing))
  const serveHttp1 = server.listeners('secureConnection')
  server.removeAllListeners('secureConnection')
  server.on('secureConnection', (socket: TLSSocket) => {
    if (socket.alpnProtocol === 'h2') http2.emit('secureConnection', socket)
    else for (const serve of serveHttp1) serve.call(server, socket)
  })
}
