import { createHash } from 'node:crypto'
import {
  cpSync,
  existsSync,
  globSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
} from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import type { Plugin } from 'vite'
import { LOCAL_FOLDER, PROJECT_FOLDER } from '../project.ts'

const A_DAY_MS = 86_400_000

/**
 * Changes with the installed libraries and with every import of one, since a page's libraries are bundled before it loads.
 * A new test in a page may be the first that reaches one. Benchmarks begin with other files than tests, and so with other
 * libraries.
 */
function usedLibraries(): string {
  const hash = createHash('sha256').update(readFileSync(join(PROJECT_FOLDER, 'package-lock.json')))
  hash.update(process.env.ORVEK_BENCH ? 'benchmarks' : 'tests')
  const files = globSync('{shared,renderer,bridges,tools}/**/*.{ts,tsx}', { cwd: PROJECT_FOLDER })
  hash.update(
    files
      .filter((file) => file.includes('.page.'))
      .sort()
      .join(),
  )
  const texts = files.map((file) => readFileSync(join(PROJECT_FOLDER, file), 'utf8'))
  const ofLibraries = /(?<=\b(?:from |import |import\())'(?!@quendal\/)[^'.\n][^'\n]*'/g
  const imports = texts.flatMap((text) => text.match(ofLibraries) ?? [])
  return hash.update([...new Set(imports)].sort().join()).digest('hex')
}

const keptFolder = () => join(LOCAL_FOLDER, 'bundled-libraries', usedLibraries())

/** Whether an earlier run has bundled all libraries that the pages under test need. */
export const hasKeptLibraries = () => existsSync(keptFolder())

/** A cache folder for one run of the tests. Runs side by side would tread on each other in a common one. */
export function ownCacheFolder(): string {
  const folder = mkdtempSync(join(tmpdir(), 'orvek-vitest-'))
  process.on('exit', () => rmSync(folder, { recursive: true, force: true }))
  return folder
}

/** Begins with the libraries that an earlier run has bundled, or keeps those of this one. */
export const keptLibraries = (): Plugin => ({
  name: 'kept-libraries',
  configResolved({ cacheDir }) {
    const [own, kept] = [join(cacheDir, 'deps'), keptFolder()]
    if (existsSync(own)) return
    if (existsSync(kept)) return cpSync(kept, own, { recursive: true })
    // Before the cache folder is removed.
    process.prependListener('exit', () => {
      if (existsSync(join(own, '_metadata.json')) && !existsSync(kept)) keep(own, kept)
    })
  },
})

/** Moves a whole copy into its place, so that no other run ever reads half of one. */
function keep(folder: string, kept: string): void {
  mkdirSync(dirname(kept), { recursive: true })
  const copy = mkdtempSync(`${kept}-`)
  // Nobody looks into the source maps of libraries, which are most of what each run would copy.
  cpSync(folder, copy, { recursive: true, filter: (path) => !path.endsWith('.map') })
  try {
    renameSync(copy, kept)
  } catch {
    // Another run has just kept the same.
    rmSync(copy, { recursive: true, force: true })
  }
  for (const name of readdirSync(dirname(kept))) {
    const other = join(dirname(kept), name)
    const ageMs = Date.now() - (statSync(other, { throwIfNoEntry: false })?.mtimeMs ?? Date.now())
    if (ageMs > A_DAY_MS) rmSync(other, { recursive: true, force: true })
  }
}
