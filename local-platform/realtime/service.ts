/*
 * Serves the realtime socket on the platform's HTTPS server. An upgrade request is checked for
 * host, path and key, passes through the traffic like other requests, and then becomes a
 * `Connection` that speaks the protocol version the client asked for. What the database announces
 * is handed to every open connection, and each picks out the topics it has joined. Rights to a
 * topic are checked per join and per message, not at the handshake.
 */
import { type IncomingMessage, STATUS_CODES } from 'node:http'
import type { Server } from 'node:https'
import type { Duplex } from 'node:stream'
import { type WebSocket, WebSocketServer } from 'ws'
import { callerOf, PUBLISHABLE_KEY, VISITOR } from '../auth/caller'
import type { Traffic } from '../control/traffic'
import { labelOf } from '../hosts'
import type { Services } from '../services'
import { type Broadcast, Connection } from './connection'
import { decodeFrame, encodeFrame, type Version } from './frames'

const PATH = '/realtime/v1/websocket'

export async function serveRealtime(server: Server, { database, tokens }: Services, traffic: Traffic): Promise<void> {
  // The upgrade listener below decides which sockets get here, so this server listens to nothing
  // itself. Open connections are tracked in the set that follows.
  const sockets = new WebSocketServer({ noServer: true, clientTracking: false })
  const connections = new Set<Connection>()

  async function refusalOf(topic: string, token: string | undefined): Promise<string | undefined> {
    const caller = await callerOf(tokens, token)
    if (caller === 'expired') return 'InvalidJWTToken: Token has expired'
    if (caller === 'foreign') return 'JwtSignatureError: Failed to validate JWT signature'
    // A visitor is refused without a query. For anyone else the query runs as that caller.
    const asked =
      caller === VISITOR
        ? undefined
        : await database.as(caller, 'read', (transaction) =>
            transaction.query('select where realtime.may_listen($1)', [topic]),
          )
    // The select names no columns, so the row count is the whole answer: one row when the function
    // says true, none when it says false or null.
    return asked?.rows.length
      ? undefined
      : `Unauthorized: You do not have permissions to read from this Channel topic: ${topic}`
  }

  function accept(socket: WebSocket, version: Version): void {
    const connection = new Connection({ refusalOf, send: (frame) => socket.send(encodeFrame(frame, version)) })
    connections.add(connection)
    socket.on('close', () => connections.delete(connection))
    socket.on('error', () => socket.terminate())
    socket.on('message', (data) => {
      // Text that is no frame is dropped without a reply, and the socket stays open.
      const frame = decodeFrame(String(data))
      if (frame) connection.receive(frame)
    })
  }

  server.on('upgrade', async (incoming: IncomingMessage, socket: Duplex, head: Buffer) => {
    // Set before anything is awaited: an `error` event without a listener would end the whole
    // process.
    socket.on('error', () => socket.destroy())
    const address = URL.parse(`https://${incoming.headers.host}${incoming.url}`)
    // An address that cannot be parsed is null here, so it fails the path comparison and is cut
    // off as well.
    if (address?.pathname !== PATH || labelOf(address.href) !== 'database') return socket.destroy()
    const headers = Object.fromEntries(Object.entries(incoming.headers).map(([name, value]) => [name, String(value)]))
    // The handshake passes like any request, so that it is counted and can meet a fault.
    const answer = await traffic.pass(
      { host: 'database', method: 'GET', path: PATH, query: address.search, headers, body: '', status: null },
      async () => new Response(null, { status: address.searchParams.get('apikey') === PUBLISHABLE_KEY ? 204 : 401 }),
    )
    if (answer === 'cut') return socket.destroy()
    // 204 stands for a handshake that may go on. Any other status, be it 401 for a wrong key or
    // one from a fault, is written by hand, because no response object exists for an upgrade.
    if (answer.status !== 204) return socket.end(`HTTP/1.1 ${answer.status} ${STATUS_CODES[answer.status]}\r\n\r\n`)
    const version = address.searchParams.get('vsn') === '2.0.0' ? '2.0.0' : '1.0.0'
    return sockets.handleUpgrade(incoming, socket, head, (opened) => accept(opened, version))
  })

  await database.listen('realtime', (message) => {
    const broadcast: Broadcast = JSON.parse(message)
    for (const connection of connections) connection.deliver(broadcast)
  })
}
