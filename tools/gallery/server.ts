import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { agentListener } from '@quendal/local-platform/agents/listener'
import tailwindcss from '@tailwindcss/vite'
import react from '@vitejs/plugin-react'
import { createServer, type Plugin } from 'vite'

export interface GalleryServer {
  readonly address: string
  close(): Promise<void>
}

interface GalleryOptions {
  /** 0 takes any free port; of another one that is taken, the next free one is used. */
  readonly port: number
  /** Serves one section as it is now: nothing is watched, and no other section has to be in order. */
  readonly only?: string
}

/** The chat on the page talks to agents of its own. */
const agents: Plugin = {
  name: 'agents',
  configureServer: ({ middlewares }) => void middlewares.use('/agents', agentListener()),
}

export async function startGallery({ port, only }: GalleryOptions): Promise<GalleryServer> {
  // Galleries side by side would tread on each other in one cache.
  const cacheDir = mkdtempSync(join(tmpdir(), 'orvek-gallery-'))
  process.once('exit', () => rmSync(cacheDir, { recursive: true, force: true }))

  const server = await createServer({
    configFile: false,
    root: import.meta.dirname,
    cacheDir,
    logLevel: 'warn',
    plugins: [react(), tailwindcss(), agents],
    resolve: { tsconfigPaths: true },
    server: { host: '127.0.0.1', port, ...(only && { watch: null, hmr: false }) },
    ...(only && {
      optimizeDeps: {
        entries: [`sections/*/${only}.tsx`, 'gallery.tsx'],
        include: ['react-dom/client', 'clsx', 'radix-ui', 'tailwind-merge'],
      },
    }),
  })
  await server.listen()
  const [address] = server.resolvedUrls?.local ?? []
  if (!address) throw new Error('The gallery got no address.')
  return { address, close: () => server.close() }
}
