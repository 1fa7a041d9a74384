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

/**
 * What one app's database reads gave, stored for when the network is gone. It all comes from a page, which can send
 * anything.
 */
export class KeptReads {
  readonly dir: string

  constructor(dir: string) {
    this.dir = dir
  }

  file(key: string): string {
    return join(this.dir, `${sha256(key)}.json`)
  }

  /** Ignores what is ill formed or too long. When the write fails it throws, and what was stored before stays. */
  keep(key: unknown, answer: unknown): void {
    if (typeof key !== 'string' || !isKeptAnswer(answer) || answer.body.length > MAX_ANSWER_BYTES) return
    const { status, headers, body } = answer
    // Without a flush, or this process would wait for the disk at each of a page's reads. A file that was cut off
    // counts as none.
    const how = { temporaryEnding: '.writing', mode: 0o600, folderMode: 0o700, flush: false }
    writeWholeFile(this.file(key), JSON.stringify({ key, answer: { status, headers, body } }), how)
  }

  kept(key: unknown): KeptAnswer | null {
    if (typeof key !== 'string') return null
    const stored = readFields(this.file(key))
    return stored.key === key && isKeptAnswer(stored.answer) ? stored.answer : null
  }
}
