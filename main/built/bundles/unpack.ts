import { closeSync, existsSync, fsync, openSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { constants, gunzip } from 'node:zlib'
import { INDEX_PAGE } from '../paths'
import { sha256 } from '../sha256'
import type { PagesPayload } from './manifest'
import { filesUnder, untar } from './untar'

/** The disk takes flushes that come together in one go. Node has no more threads for them than this. */
const FLUSHES_AT_ONCE = 4
const LARGEST_CHUNK = 2 ** 28

/** Unpacks into a new folder, and ends when that holds the signed files, no others, and all of them on the disk. */
export async function unpackBundle(bytes: Buffer, { bundle, files }: PagesPayload, folder: string): Promise<void> {
  untar(bundle.endsWith('.gz') ? await decompress(bytes) : bytes, folder)
  if (!existsSync(join(folder, INDEX_PAGE))) throw new Error('the bundle has no index.html')
  const checked = checkedFiles(folder, files)
  // All of them are waited for: the caller may delete the folder next.
  const ends = await Promise.allSettled(Array.from({ length: FLUSHES_AT_ONCE }, () => flushEach(checked)))
  for (const end of ends) if (end.status === 'rejected') throw end.reason
}

/** Gives each file as soon as it is checked, so that the disk works while the next ones are. */
function* checkedFiles(folder: string, files: PagesPayload['files']): Generator<string> {
  const unchecked = new Set(filesUnder(folder))
  for (const [file, digest] of Object.entries(files)) {
    const path = join(folder, file)
    const isSigned = unchecked.delete(file) && sha256(readFileSync(path)) === digest
    if (!isSigned) throw new Error(`${file} is not the signed file`)
    yield path
  }
  const [unlisted] = unchecked
  if (unlisted !== undefined) throw new Error(`${unlisted} is not in the signed list`)
}

/** The last four bytes tell the unpacked length. In one piece of that size, the result is never copied. */
function decompress(bytes: Buffer): Promise<Buffer> {
  const length = bytes.length < 4 ? 0 : bytes.readUInt32LE(bytes.length - 4)
  const chunkSize = Math.min(Math.max(length + 1, constants.Z_DEFAULT_CHUNK), LARGEST_CHUNK)
  return promisify(gunzip)(bytes, { chunkSize })
}

/** Off the event loop: on a slow disk it takes seconds, and every key press passes through this process. */
async function flushEach(files: Iterable<string>): Promise<void> {
  for (const file of files) {
    const descriptor = openSync(file, 'r+')
    await promisify(fsync)(descriptor).finally(() => closeSync(descriptor))
  }
}
