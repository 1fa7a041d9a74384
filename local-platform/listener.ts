import { once } from 'node:events'
import type { Server } from 'node:https'
import { type AddressInfo, connect, createServer, type Server as PlainServer, type Socket } from 'node:net'

const LOOPBACK = '127.0.0.1'

async function listen(server: PlainServer, port: number): Promise<number> {
  await once(server.listen(port, LOOPBACK), 'listening').catch((cause: NodeJS.ErrnoException) => {
    throw cause.code === 'EADDRINUSE'
      ? new Error(`Port ${port} is in use. Is a local platform running already?`, { cause })
      : cause
  })
  return (server.address() as AddressInfo).port
}

/** Holds a port that nobody listens on: the system hands it to no other program while a connection to it lasts. */
async function reserve(port: number): Promise<Socket> {
  // Whoever else gets in during this moment is cut off at its first word.
  const holder = createServer((socket) => socket.on('data', () => socket.destroy()).on('error', () => socket.destroy()))
  await listen(holder, port)
  const reservation = connect(port, LOOPBACK)
  await once(holder, 'connection')
  holder.close()
  return reservation.on('error', () => reservation.destroy())
}

/** A server on the loopback address that can be taken off the network and put back on the same port. */
export async function startListening(server: Server, wantedPort: number) {
  const sockets = new Set<Socket>()
  server.on('connection', (socket: Socket) => {
    sockets.add(socket.once('close', () => sockets.delete(socket)))
  })
  const port = await listen(server, wantedPort)
  let reservation: Socket | undefined
  const close = () => {
    server.close()
    for (const socket of sockets) socket.destroy()
  }
  return {
    port,
    close,
    async goOffline() {
      if (!server.listening) return
      close()
      reservation = await reserve(port)
    },
    async goOnline() {
      if (!server.listening) await listen(server, port)
      reservation?.destroy()
    },
  }
}
