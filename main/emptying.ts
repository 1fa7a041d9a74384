import { rmSync } from 'node:fs'
import { readFields } from './built/read-fields'
import { elementsOf } from './outside-values'
import { writeWholeFile } from './whole-file'

interface Work {
  readonly keys: readonly string[]
  /** Null for what has not begun. */
  readonly ended: Promise<void> | null
}

/**
 * Which apps are being emptied of a person: by a sign-out, a removal, a change of person, or after a sign-in that came
 * too late. They stand in a file until that has ended, and the next start does it again where a crash, a power cut or a quit
 * came first. So nothing may be loaded or signed in there before then.
 */
export class Emptying {
  readonly #file: string
  readonly #onNotWritten: (error: unknown) => void
  readonly #underWay = new Set<Work>()
  #written = ''

  constructor(file: string, onNotWritten: (error: unknown) => void) {
    this.#file = file
    this.#onNotWritten = onNotWritten
  }

  /** The apps count as being emptied until the work has ended, also when it fails. It begins at once. */
  async during(keys: readonly string[], work: () => Promise<void>): Promise<void> {
    const { promise: ended, resolve: end } = Promise.withResolvers<void>()
    await this.#noted({ keys, ended }, work).finally(end)
  }

  /**
   * For what has to come first once the person has decided on it, such as a page that is still saving. They go on in the apps
   * meanwhile. Where the application ends before that, the next start empties them.
   */
  before<Result>(keys: readonly string[], wait: () => Promise<Result>): Promise<Result> {
    return this.#noted({ keys, ended: null }, wait)
  }

  has(key: string): boolean {
    return this.#of(key) !== undefined
  }

  /** Ends when nothing empties the app any more. Without an app it waits for all of them. */
  async ended(key?: string): Promise<void> {
    for (let work = this.#of(key); work; work = this.#of(key)) await work.ended
  }

  /** What the last run left half done. */
  unfinished(): readonly string[] {
    return elementsOf(readFields(this.#file).keys).filter((key) => typeof key === 'string')
  }

  #of(key?: string): Work | undefined {
    return [...this.#underWay].find(({ keys, ended }) => ended && (key === undefined || keys.includes(key)))
  }

  async #noted<Result>(entry: Work, work: () => Promise<Result>): Promise<Result> {
    this.#underWay.add(entry)
    this.#writeDown()
    try {
      return await work()
    } finally {
      this.#underWay.delete(entry)
      this.#writeDown()
    }
  }

  #writeDown(): void {
    const keys = new Set([...this.#underWay].flatMap((work) => work.keys))
    const text = keys.size === 0 ? '' : JSON.stringify({ keys: [...keys] })
    if (text === this.#written) return
    try {
      if (text === '') rmSync(this.#file, { force: true })
      else writeWholeFile(this.#file, text)
      this.#written = text
    } catch (error) {
      this.#onNotWritten(error)
    }
  }
}
