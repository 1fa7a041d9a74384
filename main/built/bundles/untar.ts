import { mkdirSync, readdirSync, writeFileSync } from 'node:fs'
import { dirname, isAbsolute, join, relative } from 'node:path'

const BLOCK = 512
const PLAIN_FILE_TYPES: readonly unknown[] = [0, '0'.charCodeAt(0)]

/** The file's path from the folder; null when it lies outside. */
export function pathInside(folder: string, file: string): string | null {
  const path = relative(folder, file)
  return path.startsWith('..') || isAbsolute(path) ? null : path
}

/**
 * Unpacks the plain files of a ustar archive. It is our own so that nothing else can ever come out of a bundle: no
 * link, no mode, no name from an extended header. When it throws, the files written so far stay.
 */
export function untar(bytes: Buffer, dir: string): void {
  const made = new Set<string>()
  for (let offset = 0; offset + BLOCK <= bytes.length; ) {
    const header = bytes.subarray(offset, offset + BLOCK)
    if (header.every((byte) => byte === 0)) return
    const { path, size, isPlainFile } = readHeader(header)
    const target = join(dir, path)
    if (pathInside(dir, target) === null) throw new Error(`the bundle names a path outside its folder: ${path}`)
    offset += BLOCK
    if (isPlainFile) {
      if (!made.has(dirname(target))) mkdirSync(dirname(target), { recursive: true })
      made.add(dirname(target))
      writeFileSync(target, bytes.subarray(offset, offset + size))
    }
    offset += Math.ceil(size / BLOCK) * BLOCK
  }
}

function readHeader(header: Buffer) {
  const text = (start: number, end: number) => header.toString('utf8', start, end).split('\0', 1).join('')
  const path = [text(345, 500), text(0, 100)].filter(Boolean).join('/')
  const digits = text(124, 136).trim()
  if (!/^[0-7]*$/.test(digits)) throw new Error(`the bundle gives a size that is no octal number: ${path}`)
  return { path, size: Number.parseInt(digits || '0', 8), isPlainFile: PLAIN_FILE_TYPES.includes(header[156]) }
}

/** All that is no folder, at any depth, as paths with forward slashes. A link is listed, not followed. */
export function filesUnder(dir: string): string[] {
  return readdirSync(dir, { withFileTypes: true }).flatMap((entry) =>
    entry.isDirectory() ? filesUnder(join(dir, entry.name)).map((file) => `${entry.name}/${file}`) : entry.name,
  )
}
