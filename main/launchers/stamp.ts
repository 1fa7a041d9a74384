import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'
import { fieldsOf } from '../outside-values'

const STAMP_FIELDS = ['version', 'name', 'bundle', 'icon', 'link', 'realBundle'] as const

/** What a launcher was made from. While all of it stands, the launcher is not made again. */
export type Stamp = Readonly<Record<(typeof STAMP_FIELDS)[number], string>>

export function readStamp(file: string): Stamp | null {
  try {
    const stamp = fieldsOf(JSON.parse(readFileSync(file, 'utf8')))
    return STAMP_FIELDS.every((field) => typeof stamp[field] === 'string') ? (stamp as Stamp) : null
  } catch {
    // A stamp that is missing or unreadable counts as no launcher, which is then made again.
    return null
  }
}

export function writeStamp(file: string, stamp: Stamp): void {
  mkdirSync(dirname(file), { recursive: true })
  writeFileSync(file, `${JSON.stringify(stamp, [...STAMP_FIELDS])}\n`)
}

export function sameStamp(one: Stamp, other: Stamp): boolean {
  return STAMP_FIELDS.every((field) => one[field] === other[field])
}

/** Only tells whether the icon changed. */
export function iconSignature(file: string): string {
  try {
    const bytes = readFileSync(file)
    let hash = 0
    for (const byte of bytes) hash = (hash * 31 + byte) >>> 0
    return `${bytes.length}:${hash}`
  } catch {
    // The make that follows says what is wrong with the file.
    return 'none'
  }
}
