import { buffer } from 'node:stream/consumers'
import { pack } from 'tar-stream'

const NAME_BYTES = 100
const PREFIX_BYTES = 155

/**
 * Whether a plain header holds the path. For any other, and for any beyond ASCII, the library writes an extended
 * header, which the application does not read.
 */
export function fitsTarHeader(path: string): boolean {
  if (Buffer.byteLength(path) !== path.length) return false
  const cut = path.indexOf('/', path.length - NAME_BYTES - 1)
  return path.length <= NAME_BYTES || (cut > 0 && cut <= PREFIX_BYTES)
}

/** The files in their order, without times or owners: the same files give the same bytes. */
export async function tarOf(files: Iterable<readonly [path: string, content: Buffer]>): Promise<Buffer> {
  const archive = pack()
  for (const [name, content] of files) archive.entry({ name, mtime: new Date(0) }, content)
  archive.finalize()
  return buffer(archive)
}
