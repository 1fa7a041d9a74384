import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { join, relative } from 'node:path'
import { build, type Rolldown } from 'vite'
import { PROJECT_FOLDER } from '../project'

interface Bundle {
  /** The files whose code loads at once (not lazily), from the project's root. */
  readonly modules: readonly string[]
  readonly bytes: number
  /** The files of each lazily loaded chunk. */
  readonly lazyChunks: readonly (readonly string[])[]
}

/** What a page loads that consists of this source, such as `export { cn } from '@quendal/design-system/cn'`. */
export async function bundleOf(source: string): Promise<Bundle> {
  // Inside the project, where the table of packages holds.
  const scratch = join(PROJECT_FOLDER, 'tools', 'scratch')
  mkdirSync(scratch, { recursive: true })
  const folder = mkdtempSync(join(scratch, 'bundle-'))
  const input = join(folder, 'entry.ts')
  writeFileSync(input, source)
  try {
    const { output } = (await build({
      configFile: false,
      root: PROJECT_FOLDER,
      logLevel: 'error',
      resolve: { tsconfigPaths: true },
      define: { 'process.env.NODE_ENV': '"production"' },
      build: { write: false, rolldownOptions: { input, preserveEntrySignatures: 'strict' } },
    })) as Rolldown.RolldownOutput
    const chunks = output.filter((file) => file.type === 'chunk')
    const eager = new Set(chunks.filter((chunk) => chunk.isEntry))
    for (const { imports } of eager) for (const chunk of chunks) if (imports.includes(chunk.fileName)) eager.add(chunk)
    const filesOf = (chunk: Rolldown.OutputChunk) =>
      Object.entries(chunk.modules)
        .filter(([id, { renderedLength }]) => id !== input && renderedLength > 0)
        .map(([id]) => relative(PROJECT_FOLDER, id))
    return {
      modules: [...eager].flatMap(filesOf),
      bytes: [...eager].reduce((sum, { code }) => sum + Buffer.byteLength(code), 0),
      lazyChunks: chunks.filter((chunk) => !eager.has(chunk)).map(filesOf),
    }
  } finally {
    rmSync(folder, { recursive: true })
  }
}
