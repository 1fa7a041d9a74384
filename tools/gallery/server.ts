import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { getRequestListener } from '@hono/node-server'
import { agentListener } from '@quendal/local-platform/agents/listener'
import { localTrust } from '@quendal/local-platform/certificates'
import { LOCAL_PLATFORM_PORT, localSettings } from '@quendal/settings'
import { createFetch } from '@quendal/window-layer/requests/fetch'
import tailwindcss from '@tailwindcss/vite'
import react from '@vitejs/plugin-react'
import { createServer, type Plugin } from 'vite'
import { documentFonts } from '../build/document-fonts'
import { pageTrees } from '../build/page-files'
import { WORKER_LIBRARIES } from '../build/worker-libraries'
import { faultIn } from './late-engine-faults'

export interface GalleryServer {
  readonly address: string
  close(): Promise<void>
}

interface GalleryOptions {
  /** 0 takes any free port; of another one that is taken, the next free one is used. */
  readonly port: number
  /** Serves one section as it is now: nothing is watched, and no other section has to be in order. */
  readonly only?: string
  /** Whether pages load again when a file changes. Not by default with `only`. */
  readonly watches?: boolean
}

/** The chat on the page talks to agents of its own. */
const agents: Plugin = {
  name: 'agents',
  configureServer: ({ middlewares }) => void middlewares.use('/agents', agentListener()),
}

/** The demonstration's database, and the service that acts in it, in this process. They start when a page first asks. */
const database: Plugin = {
  name: 'database',
  configureServer({ middlewares, httpServer }) {
    async function start() {
      const [{ databaseHost }, { chatHost }, { openServices }] = await Promise.all([
        import('@quendal/local-platform/database-host'),
        import('@quendal/local-platform/web'),
        import('@quendal/local-platform/services'),
      ])
      const services = await openServices(undefined)
      httpServer?.once('close', () => void services.database.close())
      return { '/database': databaseHost(services), '/database-actions': chatHost(services) }
    }
    let hosts: ReturnType<typeof start> | undefined
    for (const path of ['/database', '/database-actions'] as const) {
      middlewares.use(
        path,
        getRequestListener(async (request) => {
          hosts ??= start()
          return (await hosts)[path].fetch(request)
        }),
      )
    }
  },
}

/** Database and actions of a running `./start`. Its certificate is trusted here, so that no browser has to. */
const runningPlatform: Plugin = {
  name: 'running-platform',
  configureServer({ middlewares }) {
    const { database, chat } = localSettings(LOCAL_PLATFORM_PORT)
    let send: Promise<typeof fetch> | undefined
    for (const [path, origin] of [
      ['/running-platform', database],
      ['/running-platform-actions', chat],
    ] as const) {
      middlewares.use(
        path,
        getRequestListener(async (request) => {
          send ??= localTrust().then((trust) => createFetch(trust))
          const { pathname, search } = new URL(request.url)
          const headers = new Headers(request.headers)
          for (const name of ['host', 'origin', 'referer', 'accept-encoding', 'connection']) headers.delete(name)
          const body = ['GET', 'HEAD'].includes(request.method) ? undefined : await request.arrayBuffer()
          const answer = await (await send)(origin + pathname + search, { method: request.method, headers, body })
          return new Response(answer.body, { status: answer.status, headers: { 'content-type': 'application/json' } })
        }),
      )
    }
  },
}

const LATE_ENGINE = /late-engines\/(?:math\/typesetter|emoji\/emoji-table|raw-html\/raw-html-passes)\./
const SLOW_MS = 4000

/** Lets the large parts of the markdown pipeline come as the page has chosen. */
const lateEngines: Plugin = {
  name: 'late-engines',
  configureServer: ({ middlewares }) =>
    void middlewares.use((request, response, next) => {
      const fault = LATE_ENGINE.test(request.url ?? '') ? faultIn(request.headers.cookie ?? '') : 'none'
      if (fault === 'slow') setTimeout(next, SLOW_MS)
      else if (fault === 'failing') response.writeHead(503).end()
      else if (fault === 'away') request.socket.destroy()
      else next()
    }),
}

export async function startGallery({ port, only, watches = !only }: GalleryOptions): Promise<GalleryServer> {
  // Galleries side by side would tread on each other in one cache.
  const cacheDir = mkdtempSync(join(tmpdir(), 'orvek-gallery-'))
  process.once('exit', () => rmSync(cacheDir, { recursive: true, force: true }))

  const server = await createServer({
    configFile: false,
    root: import.meta.dirname,
    cacheDir,
    logLevel: 'warn',
    plugins: [pageTrees(), react(), tailwindcss(), agents, database, runningPlatform, lateEngines, documentFonts],
    resolve: { tsconfigPaths: true },
    server: { host: '127.0.0.1', port, ...(!watches && { watch: null, hmr: false }) },
    optimizeDeps: {
      ...(only && { entries: [`sections/*/${only}.tsx`, 'gallery.tsx', 'stage.tsx'] }),
      // Found late, a library would load the page again.
      include: [
        ...WORKER_LIBRARIES,
        ...(only ? ['react-dom/client', 'clsx', 'jsonc-parser', 'radix-ui', 'tailwind-merge'] : []),
      ],
    },
  })
  await server.listen()
  const [address] = server.resolvedUrls?.local ?? []
  if (!address) throw new Error('The gallery got no address.')
  return { address, close: () => server.close() }
}
