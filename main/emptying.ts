import { whicheverWay } from './steps'

interface Work {
  readonly keys: ReadonlySet<string>
  readonly ended: Promise<unknown>
}

/**
 * Which apps are being emptied of a person: by a sign-out, a removal, a change of person, or after a sign-in that came
 * too late. Nothing may be loaded into such an app or signed in to it before that has ended, or it would be wiped.
 */
export class Emptying {
  /** More apps are being emptied, or fewer. */
  onChanged: () => void = () => {}
  /**
   * Has the next start go on with it, however soon this run dies. To be called before anything tells that somebody is
   * gone: what was left of them would then stay for good.
   */
  writeDown: () => void = () => {}
  /** Takes from an app, or the account, what was left when emptying it failed. */
  emptyAgain: (key: string) => Promise<void> = () => Promise.reject(new Error('the application has not started yet'))

  readonly #underWay = new Set<Work>()
  /** What is still there of a person who has signed out. */
  readonly #failed = new Set<string>()

  /** The apps count as being emptied until the work has ended, also when it fails. */
  during(keys: Iterable<string>, emptying: Promise<unknown>): void {
    const ended = Promise.allSettled([emptying]).then(() => this.#change(() => this.#underWay.delete(work)))
    const work: Work = { keys: new Set(keys), ended }
    this.#change(() => this.#underWay.add(work))
  }

  /** The emptying of one app, or of the account. Where it fails, `finish` does it again. */
  async emptyOne(key: string, emptying: Promise<unknown>): Promise<void> {
    const outcome = emptying.then(
      () => void this.#failed.delete(key),
      (error: unknown) => {
        this.#failed.add(key)
        throw error
      },
    )
    this.during([key], outcome)
    await outcome
  }

  has(key: string): boolean {
    return this.#of(key) !== undefined
  }

  /** Which apps these are, and those where it has failed, each once. */
  keys(): readonly string[] {
    return [...new Set([...this.#failed, ...[...this.#underWay].flatMap(({ keys }) => [...keys])])]
  }

  /**
   * To be called before an app shows its page or takes a sign-in. Returns false when somebody's data is still there, since
   * emptying it has failed, and now once more.
   */
  async finish(key: string): Promise<boolean> {
    await this.ended(key)
    // Of several who wait, the first does it. Whoever empties it records why that fails.
    if (this.#failed.has(key) && !this.has(key)) void whicheverWay(this.emptyOne(key, this.emptyAgain(key)))
    await this.ended(key)
    return !this.#failed.has(key)
  }

  /** Ends when nothing empties the app any more. Without an app it waits for all of them. */
  async ended(key?: string): Promise<void> {
    for (let work = this.#of(key); work; work = this.#of(key)) await work.ended
  }

  #change(change: () => void): void {
    const before = this.keys().length
    change()
    if (this.keys().length !== before) this.onChanged()
  }

  #of(key?: string): Work | undefined {
    return [...this.#underWay].find(({ keys }) => key === undefined || keys.has(key))
  }
}
