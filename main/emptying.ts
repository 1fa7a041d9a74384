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

  readonly #underWay = new Set<Work>()

  /** The apps count as being emptied until the work has ended, also when it fails. */
  during(keys: Iterable<string>, emptying: Promise<unknown>): void {
    const ended = Promise.allSettled([emptying]).then(() => this.#change(() => this.#underWay.delete(work)))
    const work: Work = { keys: new Set(keys), ended }
    this.#change(() => this.#underWay.add(work))
  }

  has(key: string): boolean {
    return this.#of(key) !== undefined
  }

  /** Which apps these are, each once. */
  keys(): readonly string[] {
    return [...new Set([...this.#underWay].flatMap(({ keys }) => [...keys]))]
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
