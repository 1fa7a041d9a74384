// The two small files that say which pages lie on this computer.
import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { fieldsOf } from '../../outside-values'
import { writeWholeFile } from '../../whole-file'
import { INDEX_PAGE } from '../paths'
import { readFields } from '../read-fields'
import { isPagesVersion } from './manifest'

export const STATE_FILE = 'current.json'
export const STAMP_FILE = 'pages-version.json'

export interface PagesState {
  readonly current: string | null
  /** The last good one. */
  readonly previous: string | null
  /** The current version's. */
  readonly sequence: number
}

/** Which release a folder of pages holds. */
export interface PagesStamp {
  readonly version: string | null
  readonly sequence: number
}

const wholeOrZero = (value: unknown) => (Number.isSafeInteger(value) ? Number(value) : 0)

export function readState(root: string): PagesState {
  const { current, previous, sequence } = readFields(join(root, STATE_FILE))
  // These name folders, so any other text could lead out of the root.
  const versionOrNull = (value: unknown) => (isPagesVersion(value) ? value : null)
  return { current: versionOrNull(current), previous: versionOrNull(previous), sequence: wholeOrZero(sequence) }
}

/** `files` are those of the current version. */
export function writeState(root: string, state: PagesState, files: readonly string[]): void {
  const { current, previous } = state
  const lists = { ...(previous !== null && { [previous]: filesOf(root, previous) }), [String(current)]: files }
  writeWholeFile(join(root, STATE_FILE), JSON.stringify({ ...state, files: lists }), { temporaryEnding: '.writing' })
}

function filesOf(root: string, version: string): readonly string[] {
  const listed = fieldsOf(readFields(join(root, STATE_FILE)).files)[version]
  // Copies before this one wrote no lists.
  return Array.isArray(listed) ? listed.map(String) : []
}

/** Whether the version still has every file that it was unpacked with. */
export function isWhole(root: string, version: string): boolean {
  return [INDEX_PAGE, ...filesOf(root, version)].every((file) => existsSync(join(root, version, file)))
}

export function readStamp(folder: string): PagesStamp {
  const { version, sequence } = readFields(join(folder, STAMP_FILE))
  return { version: typeof version === 'string' ? version : null, sequence: wholeOrZero(sequence) }
}
