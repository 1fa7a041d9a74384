// Serves the shell's pages to a plain browser, with scripted stand-ins for their bridges.
import { join } from 'node:path'
import { SCREEN_NAMES } from '@quendal/bridges/contract'
import tailwindcss from '@tailwindcss/vite'
import react from '@vitejs/plugin-react'
import { createServer, type Plugin } from 'vite'
import { SCREENS_PAGE, SHELL_FOLDER } from './build/shell-pages'
import { PROJECT_FOLDER } from './project'

const STAND_INS = `<script type="module" src="/@fs${join(PROJECT_FOLDER, 'bridges/testing/in-browser.ts')}"></script>`

const standIns: Plugin = {
  name: 'stand-ins',
  configureServer: ({ middlewares }) =>
    void middlewares.use((request, _response, next) => {
      if (SCREEN_NAMES.some((name) => request.url?.startsWith(`/${name}.html`))) request.url = `/${SCREENS_PAGE}`
      next()
    }),
  // They take the place of the content policy, which would refuse the style elements of a development server.
  transformIndexHtml: (html) => html.replace(/<meta\s+http-equiv="Content-Security-Policy"[^>]*>/, STAND_INS),
}

const server = await createServer({
  configFile: false,
  root: SHELL_FOLDER,
  cacheDir: join(PROJECT_FOLDER, 'node_modules/.vite/shell'),
  resolve: { tsconfigPaths: true },
  optimizeDeps: { entries: ['*.html'] },
  plugins: [react(), tailwindcss(), standIns],
})
await server.listen()
for (const page of ['index', 'strip', ...SCREEN_NAMES]) console.log(`${server.resolvedUrls?.local[0]}${page}.html`)
