// The two small files that say which pages lie on this computer.
import { join } from 'node:path'
import { writeWholeFile } from '../../whole-file'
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

export function writeState(root: string, state: PagesState): void {
  writeWholeFile(join(root, STATE_FILE), JSON.stringify(state), { temporaryEnding: '.writing' })
}

export function readStamp(folder: string): PagesStamp {
  const { version, sequence } = readFields(join(folder, STAMP_FILE))
  return { version: typeof version === 'string' ? version : null, sequence: wholeOrZero(sequence) }
}
