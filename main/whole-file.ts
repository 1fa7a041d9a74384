import { closeSync, fsyncSync, mkdirSync, openSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'
import { textFieldOf } from '@quendal/kit/unknown-value'

interface WholeFileOptions {
  /** Added to the file's name while it is being written; ".tmp" without one. */
  readonly temporaryEnding?: string
  readonly mode?: number
  /** For folders that have to be made. */
  readonly folderMode?: number
  /** False does not wait for the disk, for a file that may be lost: a power cut can then leave a part. */
  readonly flush?: boolean
}

/**
 * Replaces a file, making its folder when needed. Whatever happens on the way (a full disk, a power cut),
 * a reader finds the old content or the new, never a part.
 */
export function writeWholeFile(file: string, content: string | Uint8Array, options: WholeFileOptions = {}): void {
  const temporary = file + (options.temporaryEnding ?? '.tmp')
  mkdirSync(dirname(file), { recursive: true, mode: options.folderMode })
  // A leftover would keep its old permissions: the mode only counts for a file that is made now.
  rmSync(temporary, { force: true })
  try {
    if (options.flush === false) writeFileSync(temporary, content, { mode: options.mode })
    else writeFlushed(temporary, content, options.mode)
    renameSync(temporary, file)
  } catch (error) {
    rmSync(temporary, { force: true })
    throw error
  }
}

/** Ends when the content is on the disk. Without the flush, a later rename can reach the disk before it. */
export function writeFlushed(file: string, content: string | Uint8Array, mode?: number): void {
  const descriptor = openSync(file, 'w', mode)
  try {
    writeFileSync(descriptor, content)
    fsyncSync(descriptor)
  } finally {
    closeSync(descriptor)
  }
}

/** The file as UTF-8 text, or null when no file is there. A file that is there and cannot be read throws. */
export function readWholeFile(file: string): string | null {
  try {
    return readFileSync(file, 'utf8')
  } catch (error) {
    if (['ENOENT', 'ENOTDIR'].includes(textFieldOf(error, 'code'))) return null
    throw error
  }
}
