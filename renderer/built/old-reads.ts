import { ageOf } from '@quendal/kit/age'
import { nap } from '@quendal/kit/nap'

/** How often a page that shows something old asks the network again. */
const ASK_AGAIN_MS = 5000
/** A read whose response changes each time, and takes long each time, must not keep the page reading. */
const REREAD_GAP_MS = 60_000

/**
 * Sends a read once more. "soon" gives up early, since what was sent into a silent network stays unanswered after it.
 * "late" waits for as long as a read may take at all, and settles it. It rejects when the network does not respond in
 * time.
 */
type AskAgain = (answer: 'soon' | 'late') => Promise<unknown>

/**
 * The reads for which the page got a stored response. One of them is asked again until the network responds, and then
 * the page reads its views anew.
 */
export class OldReads {
  readonly #reread: () => unknown
  readonly #waiting = new Map<string, AskAgain>()
  #isWatching = false
  #isAskingPatiently = false
  #hasChanged = false
  #changeReadAt = Number.NEGATIVE_INFINITY

  constructor(reread: () => unknown) {
    this.#reread = reread
  }

  get isEmpty(): boolean {
    return this.#waiting.size === 0
  }

  add(key: string, ask: AskAgain): void {
    this.#waiting.set(key, ask)
    if (!this.#isWatching) void this.#watch()
  }

  /** To be called when the network's own response to that read has come after all. */
  settle(key: string, hasChanged: boolean): void {
    this.#waiting.delete(key)
    this.#hasChanged ||= hasChanged
  }

  async #watch(): Promise<void> {
    this.#isWatching = true
    while (!this.isEmpty || this.#hasChanged) {
      await nap(ASK_AGAIN_MS)
      if (await this.#isOver()) this.#rereadOldViews()
    }
    this.#isWatching = false
  }

  #rereadOldViews(): void {
    if (this.isEmpty) {
      // What only changed may have to wait, but is never forgotten: its view would stay old.
      if (!this.#hasChanged || ageOf(this.#changeReadAt) <= REREAD_GAP_MS) return
      this.#changeReadAt = Date.now()
    }
    this.#waiting.clear()
    this.#hasChanged = false
    this.#reread()
  }

  async #isOver(): Promise<boolean> {
    const [ask] = this.#waiting.values()
    if (!ask) return true
    return ask('soon').then(
      () => true,
      () => {
        this.#askPatiently(ask)
        return false
      },
    )
  }

  /** The network may be well, and only this read slow. One at a time, as each may keep a connection for long. */
  #askPatiently(ask: AskAgain): void {
    if (this.#isAskingPatiently) return
    this.#isAskingPatiently = true
    ask('late')
      // The page goes on asking.
      .catch(() => {})
      .finally(() => {
        this.#isAskingPatiently = false
      })
  }
}
