import { createServer } from 'node:https'
import { getRequestListener } from '@hono/node-server'
import type { Hono } from 'hono'
import { serverCredentials } from './certificates'
import type { Control } from './control/contract'
import { controlHost, createControl } from './control/service'
import { seenRequest, Traffic } from './control/traffic'
import { openToPages, takesTokens } from './cross-origin'
import { databaseHost } from './database-host'
import { type HostLabel, labelOf } from './hosts'
import { ALPNCallback, alsoServeHttp2 } from './http2'
import { startListening } from './listener'
import { serveRealtime } from './realtime/service'
import { releasesHost } from './releases'
import { openServices } from './services'
import { refuseUnread } from './unread-requests'
import { chatHost, companyHost, outsideHost, webSite } from './web'

export interface PlatformOptions {
  /** Zero takes any free one. */
  readonly port: number
  /** Keeps data, sessions and the token key from one start to the next. Without it everything lives in memory. */
  readonly dataFolder?: string
  readonly releasesFolder: string
}

export interface OpenPlatform {
  readonly port: number
  readonly control: Control
  goOffline(): Promise<void>
  goOnline(): Promise<void>
  close(): Promise<void>
}

/** Runs the whole platform in this process. */
export async function openPlatform({ port, dataFolder, releasesFolder }: PlatformOptions): Promise<OpenPlatform> {
  const services = await openServices(dataFolder)
  const traffic = new Traffic()
  const control = createControl(services, traffic)
  const company = companyHost(services)
  const outside = outsideHost()
  const hosts: Partial<Record<HostLabel, Pick<Hono, 'fetch'>>> = {
    www: webSite(services),
    database: databaseHost(services),
    chat: chatHost(services),
    releases: releasesHost(releasesFolder),
    control: controlHost(control),
    widgets: outside,
    elsewhere: outside,
  }

  async function answer(request: Request): Promise<Response | 'cut'> {
    const label = labelOf(request.url)
    if (!label) return new Response('The local platform has no such host.', { status: 404 })
    const work = async () =>
      request.method === 'OPTIONS' ? new Response(null, { status: 204 }) : (hosts[label] ?? company).fetch(request)
    if (label === 'control') return work()
    const response = await traffic.pass(await seenRequest(request, label), work)
    return response !== 'cut' && takesTokens(request, label) ? openToPages(request, response) : response
  }

  // Long lists of ids travel in the address. No connection is ever closed from here for being slow or idle, since a
  // request that crosses the closing would fail for no reason.
  const server = createServer({
    ...(await serverCredentials()),
    ALPNCallback,
    maxHeaderSize: 65_536,
    keepAliveTimeout: 0,
    headersTimeout: 0,
    requestTimeout: 0,
  })
  alsoServeHttp2(server)
  server.on(
    'request',
    getRequestListener(async (request, { incoming }) => {
      const response = await answer(request)
      if (response !== 'cut') return response
      incoming.socket.destroy()
      return new Response()
    }),
  )
  server.on('clientError', refuseUnread)
  await serveRealtime(server, services, traffic)
  const listener = await startListening(server, port)
  return {
    ...listener,
    control,
    close() {
      listener.close()
      return services.database.close()
    },
  }
}
