import { existsSync, writeFileSync } from 'node:fs'
import { readFields } from '../built/read-fields'
import { filledText } from '../outside-values'
import { compareVersions } from './updater'

/** One block of a disk. */
const FILE_BYTES = 4096
const MOST_WORDS = 500

export interface Missed {
  readonly version: string
  /** In words for the person; null when they refused it themselves. */
  readonly why: string | null
  readonly told: boolean
}

/** The last update that could not be installed. The person hears of it once, and is promised it no more. */
export class MissedUpdate {
  readonly #file: string
  readonly #report: (error: unknown) => void
  #missed: Missed | null

  constructor(file: string, runningVersion: string, report: (error: unknown) => void) {
    this.#file = file
    this.#report = report
    const missed = readMissed(file)
    this.#missed = missed && compareVersions(missed.version, runningVersion) > 0 ? missed : null
  }

  is(version: string): boolean {
    return this.#missed?.version === version
  }

  /** What the person has not heard yet; from now on they have. */
  takeUntold(): Missed | null {
    const missed = this.#missed
    // Written also when there is nothing to keep, so that the file is there on the day when the disk is full.
    this.#keep(missed && { ...missed, told: true })
    return missed?.told === false ? missed : null
  }

  add({ version, why, told }: Missed): void {
    const isKnown = this.is(version) && this.#missed?.why === why
    this.#keep({ version, why: why?.slice(0, MOST_WORDS) ?? null, told: told || isKnown })
  }

  /** In the old content's place and at its length, since a full disk takes no new file. */
  #keep(missed: Missed | null): void {
    this.#missed = missed
    const content = Buffer.alloc(FILE_BYTES, ' ')
    content.write(JSON.stringify(missed))
    try {
      writeFileSync(this.#file, content, { flag: existsSync(this.#file) ? 'r+' : 'w' })
    } catch (error) {
      this.#report(error)
    }
  }
}

function readMissed(file: string): Missed | null {
  const { version, why, told } = readFields(file)
  const missed = filledText(version)
  return missed === null ? null : { version: missed, why: filledText(why), told: told === true }
}
