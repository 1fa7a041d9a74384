import { execFileSync } from 'node:child_process'
import { join } from 'node:path'
import { temporaryFolder } from '@quendal/testing/temporary-folder'

/** Builds a library from its source beside this file. GTK loads it into the window process. */
export function libraryOf(source: string): string {
  const library = join(temporaryFolder(), 'library.so')
  const flags = execFileSync('pkg-config', ['--cflags', 'gtk+-3.0'], { encoding: 'utf8' }).trim().split(' ')
  execFileSync('gcc', ['-shared', '-fPIC', join(import.meta.dirname, source), '-o', library, ...flags])
  return library
}
