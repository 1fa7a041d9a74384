import { join } from 'node:path'
import type { BuildSettings } from '@quendal/settings'
import tailwindcss from '@tailwindcss/vite'
import react from '@vitejs/plugin-react'
import { type InlineConfig, mergeConfig } from 'vite'
import { PROJECT_FOLDER } from '../project'

/** One output of the bundler. */
export interface Target {
  readonly outFolder: string
  readonly settings: BuildSettings
}

/** What the bundler lists the licences of one build's libraries in. Builds that share a folder need a word each. */
export const licensesFile = (word = 'all') => `licenses-${word.replace(/\W/g, '-')}.json`

/**
 * What nobody needs to hear at every build. Small pages load some modules late that the large page has from its start,
 * and a library marks its modules for a compiler that runs before the bundler.
 */
const UNSAID = { ineffectiveDynamicImport: false, moduleLevelDirective: false, bundlerTimings: false }

/** What every build has in common, with what one adds. */
export function configFor({ outFolder, settings }: Target, own: InlineConfig): InlineConfig {
  const common: InlineConfig = {
    configFile: false,
    root: PROJECT_FOLDER,
    mode: 'production',
    logLevel: 'warn',
    publicDir: false,
    resolve: { tsconfigPaths: true },
    // NODE_ENV is named because a test that builds runs under "test", which would bring React's development build.
    define: { __BUILD_SETTINGS__: JSON.stringify(settings), 'process.env.NODE_ENV': '"production"' },
    oxc: { jsx: { development: false } },
    build: {
      outDir: outFolder,
      emptyOutDir: true,
      reportCompressedSize: false,
      rolldownOptions: { checks: UNSAID },
    },
  }
  return mergeConfig(common, own)
}

/**
 * The PDF writer offers to draw pages and SVG itself. Other libraries do that here. The graph layout has a form for where
 * there are no workers, and every page has them.
 */
const LEFT_OUT = {
  find: /^(?:html2canvas|canvg|elkjs\/lib\/elk\.bundled\.js)$/,
  replacement: join(import.meta.dirname, 'left-out.ts'),
}

/** The compiler of applets' code is one library of this size, and loads only with an applet. */
const LARGEST_CHUNK_KB = 2200

/** For pages, which are loaded from whichever folder holds them, by one known engine. */
export function pageConfigFor(target: Target, own: InlineConfig): InlineConfig {
  const page: InlineConfig = {
    base: './',
    plugins: [react(), tailwindcss()],
    resolve: { alias: [LEFT_OUT] },
    // Otherwise a worker would be one file with all that it may ever load.
    worker: { format: 'es', rolldownOptions: { checks: UNSAID } },
    build: {
      target: 'safari18',
      modulePreload: { polyfill: false },
      chunkSizeWarningLimit: LARGEST_CHUNK_KB,
    },
  }
  return configFor(target, mergeConfig(page, own))
}
