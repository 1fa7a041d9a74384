import type { Socket } from 'node:net'

const LINGER_MS = 2000

/**
 * Responds to a request whose head could not be read, most often because it is too long. The connection stays open until
 * the client has sent the rest: closed at once, it would lose the response, and a refusal would look like no network.
 */
export function refuseUnread({ code }: NodeJS.ErrnoException, socket: Socket): void {
  if (!socket.writable) return void socket.destroy()
  const status = code === 'HPE_HEADER_OVERFLOW' ? '431 Request Header Fields Too Large' : '400 Bad Request'
  // Any page may read it, as any other response of the database host.
  socket.end(`HTTP/1.1 ${status}\r\naccess-control-allow-origin: *\r\ncontent-length: 0\r\nconnection: close\r\n\r\n`)
  socket
    .removeAllListeners('data')
    .on('data', () => {})
    .resume()
  setTimeout(() => socket.destroy(), LINGER_MS).unref()
}
