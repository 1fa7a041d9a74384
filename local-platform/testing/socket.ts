import { connect } from 'node:tls'
import { WebSocket } from 'ws'
import type { Platform } from '../start'

/** A `WebSocket` class that reaches the platform. Node's own knows neither its names nor its certificate. */
export function socketClassOf({ port, settings }: Pick<Platform, 'port' | 'settings'>): typeof globalThis.WebSocket {
  const servername = new URL(settings.database).hostname
  class PlatformSocket extends WebSocket {
    constructor(address: string, protocols?: string | string[]) {
      super(address, protocols, {
        createConnection: () => connect({ host: '127.0.0.1', port, servername, ca: settings.localTrust.authority }),
      })
    }
  }
  // The library's class follows the standard, but is not declared as it.
  return PlatformSocket as unknown as typeof globalThis.WebSocket
}
