import tailwindcss from '@tailwindcss/vite'
import react from '@vitejs/plugin-react'
import { webdriverio } from '@vitest/browser-webdriverio'
import { defineConfig } from 'vitest/config'
import { pageTrees } from './tools/build/page-files/page-trees.ts'
import { WORKER_LIBRARIES } from './tools/build/worker-libraries.ts'
import { agentsForPages } from './tools/testing/agents-for-pages.ts'
import capabilities from './tools/testing/browser-capabilities.json' with { type: 'json' }
import { EvenShards } from './tools/testing/even-shards.ts'
import { keptLibraries, ownCacheFolder } from './tools/testing/library-cache.ts'
import { strangersForPages } from './tools/testing/strangers-for-pages.ts'

// `npm run bench` runs the `*.bench.*` files in the same surroundings as tests.
const kind = process.env.ORVEK_BENCH ? 'bench' : 'test'

/** Projects run side by side, but no timing may share the machine, and no measured memory a test browser's libraries. */
const inTurn = (groupOrder: number) => (kind === 'bench' ? { sequence: { groupOrder } } : {})

const exclude = ['**/node_modules/**', '.*/**', 'dist/**']

// Time limits only end a test that hangs. They are generous, since tests share a busy machine: there, the code of a dialog has
// taken 54 seconds to load.
export default defineConfig({
  cacheDir: ownCacheFolder(),
  resolve: { tsconfigPaths: true },
  test: {
    testTimeout: 180_000,
    hookTimeout: 180_000,
    expect: { poll: { timeout: 90_000, interval: 25 } },
    sequence: { sequencer: EvenShards },
    projects: [
      {
        extends: true,
        test: {
          name: 'node',
          // Whatever has no other place, so that no test is left out for its name.
          include: [`**/*.${kind}.{ts,tsx}`],
          exclude: [...exclude, '**/*.{page,window}.*'],
          // Only what is measured needs a process of its own.
          isolate: kind === 'bench',
          setupFiles: ['tools/testing/node-setup.ts'],
          ...inTurn(2),
        },
      },
      {
        extends: true,
        plugins: [pageTrees(), react(), tailwindcss(), agentsForPages(), strangersForPages(), keptLibraries()],
        // A library found only in the middle of a run would load the page again under the running test.
        optimizeDeps: {
          entries: [`{shared,renderer,bridges,tools}/**/*.page.${kind}.{ts,tsx}`],
          // The last one is found by no scan.
          include: [...WORKER_LIBRARIES, 'fast-check'],
        },
        test: {
          name: 'page',
          include: [`**/*.page.${kind}.{ts,tsx}`],
          exclude,
          setupFiles: ['tools/testing/page-setup.ts'],
          fileParallelism: false,
          ...inTurn(3),
          browser: {
            enabled: true,
            connectTimeout: 180_000,
            headless: false,
            ui: false,
            screenshotFailures: false,
            viewport: { width: 1000, height: 700 },
            // The driver sends what takes longer once more, and would load a page anew under its tests.
            provider: webdriverio({ capabilities, connectionRetryTimeout: 180_000 }),
            instances: [{ browser: 'safari' }],
          },
        },
      },
      {
        extends: true,
        test: { name: 'window', include: [`**/*.window.${kind}.ts`], exclude, ...inTurn(1) },
      },
    ],
  },
})
