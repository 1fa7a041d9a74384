import { readdirSync, rmSync, type Stats, statSync } from 'node:fs'
import { join } from 'node:path'
import type { KeptAnswer } from '@quendal/bridges/contract'
import { isRecord } from '@quendal/kit/unknown-value'
import { fieldsOf } from '../outside-values'
import { writeWholeFile } from '../whole-file'
import { readFields } from './read-fields'
import { sha256 } from './sha256'

/** Counted as the page counts text. */
export const MAX_ANSWER_BYTES = 5_242_880

function isKeptAnswer(value: unknown): value is KeptAnswer {
  const { status, headers, body } = fieldsOf(value)
  return typeof status === 'number' && typeof body === 'string' && isRecord(headers)
}

/** Anybody's page inside an app can ask for the same rows in endless ways, and each time the response is stored. */
const MOST_BYTES = 200 * 2 ** 20
/** A file takes up to so much more than it holds. */
export const BLOCK_BYTES = 4096

const roomOf = ({ size }: Stats) => size + BLOCK_BYTES

/** What each file takes, the one that was written longest ago first. */
function filesIn(folder: string): Map<string, number> {
  const files = readdirSync(folder).map((name) => {
    const file = join(folder, name)
    return { file, stats: statSync(file) }
  })
  files.sort((one, other) => one.stats.mtimeMs - other.stats.mtimeMs)
  return new Map(files.map(({ file, stats }) => [file, roomOf(stats)]))
}

/**
 * What one app's database reads gave, stored for when the network is gone. It all comes from a page, which can send
 * anything.
 */
export class KeptReads {
  readonly dir: string
  readonly #mostBytes: number
  /** As `filesIn` gives them, once something was stored. */
  #files: Map<string, number> | undefined

  constructor(dir: string, mostBytes = MOST_BYTES) {
    this.dir = dir
    this.#mostBytes = mostBytes
  }

  file(key: string): string {
    return join(this.dir, `${sha256(key)}.json`)
  }

  /**
   * Ignores what is ill formed or too long. When the write fails it throws, and what was stored before stays. Once there is
   * too much, the oldest goes.
   */
  keep(key: unknown, answer: unknown): void {
    if (typeof key !== 'string' || !isKeptAnswer(answer) || answer.body.length > MAX_ANSWER_BYTES) return
    const { status, headers, body } = answer
    // Without a flush, or this process would wait for the disk at each of a page's reads. A file that was cut off
    // counts as none.
    const how = { temporaryEnding: '.writing', mode: 0o600, folderMode: 0o700, flush: false }
    const file = this.file(key)
    writeWholeFile(file, JSON.stringify({ key, answer: { status, headers, body } }), how)
    this.#makeRoomFor(file)
  }

  kept(key: unknown): KeptAnswer | null {
    if (typeof key !== 'string') return null
    const stored = readFields(this.file(key))
    return stored.key === key && isKeptAnswer(stored.answer) ? stored.answer : null
  }

  #makeRoomFor(written: string): void {
    this.#files ??= filesIn(this.dir)
    this.#files.delete(written)
    this.#files.set(written, roomOf(statSync(written)))
    let taken = this.#files.values().reduce((sum, room) => sum + room, 0)
    for (const [file, room] of this.#files) {
      if (taken <= this.#mostBytes) return
      rmSync(file, { force: true })
      this.#files.delete(file)
      taken -= room
    }
  }
}
