import { readdirSync } from 'node:fs'
import { basename, join } from 'node:path'
import { build } from 'vite'
import { PROJECT_FOLDER } from '../project'
import { configFor, licensesFile, type Target } from './target'

/** A native library cannot be bundled; a copy carries it in its `node_modules`. */
export const NATIVE_PACKAGE = '@napi-rs/image'

/** The desktop process with its libraries, in few files: finding and reading modules is most of Node's start. */
export async function buildDesktop(target: Target, entry = join(PROJECT_FOLDER, 'main/index.ts')): Promise<void> {
  await build(
    configFor(target, {
      ssr: { noExternal: true, external: [NATIVE_PACKAGE] },
      build: {
        ssr: true,
        target: 'node24',
        license: { fileName: licensesFile() },
        rolldownOptions: {
          input: { main: entry },
          output: { entryFileNames: '[name].js', chunkFileNames: '[name]-[hash].js' },
        },
      },
    }),
  )
}

/** Each bridge as one classic script, which is all that the engine can put into a page. */
export async function buildBridges(target: Target): Promise<void> {
  const folder = join(PROJECT_FOLDER, 'bridges/scripts')
  const scripts = readdirSync(folder).filter((file) => /^[a-z-]+\.ts$/.test(file))
  for (const [index, script] of scripts.entries()) {
    const output = { format: 'iife', entryFileNames: `${basename(script, '.ts')}.js` } as const
    await build(
      configFor(target, {
        build: {
          emptyOutDir: index === 0,
          license: { fileName: licensesFile(basename(script, '.ts')) },
          rolldownOptions: { input: join(folder, script), output },
        },
      }),
    )
  }
}
