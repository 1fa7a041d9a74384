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

/**
 * A cache folder for one run of the tests; runs side by side would tread on each other in a common one. It begins with
 * the libraries that an earlier run has bundled.
 */
export function libraryCache(): string {
  const own = mkdtempSync(join(tmpdir(), 'orvek-vitest-'))
  const kept = join(LOCAL_FOLDER, 'bundled-libraries', usedLibraries())
  const isKnown = existsSync(kept)
  if (isKnown) cpSync(kept, own, { recursive: true })

  process.on('exit', () => {
    const hasBundled = globSync('vitest/*/deps/_metadata.json', { cwd: own }).length > 0
    if (hasBundled && !existsSync(kept)) keep(own, kept)
    rmSync(own, { recursive: true, force: true })
  })
  return own
}

/** Moves a whole copy into its place, so that no other run ever reads half of one. */
function keep(folder: string, kept: string): void {
  mkdirSync(dirname(kept), { recursive: true })
  const copy = mkdtempSync(`${kept}-`)
  cpSync(folder, copy, { recursive: true })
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
