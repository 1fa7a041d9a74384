import { nap } from '@quendal/kit/nap'
import { ageOf } from '@quendal/kit/time-since'
import { offlineFlag } from './offline-flag'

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
  /** Those of them that the page still shows. */
  readonly #shown = new Set<string>()
  #isWatching = false
  #isAskingPatiently = false
  #hasChanged = false
  #changeReadAt = Number.NEGATIVE_INFINITY

  constructor(reread: () => unknown) {
    this.#reread = reread
  }

  /** That another read has its response says nothing of these: the page would show old rows as if they were current. */
  updateFlag(): void {
    offlineFlag.set(this.#shown.size > 0 || this.#hasChanged)
  }

  add(key: string, ask: AskAgain): void {
    this.#waiting.set(key, ask)
    this.#shown.add(key)
    this.updateFlag()
    if (!this.#isWatching) void this.#watch()
  }

  /** To be called when the network's own response to that read has come after all. */
  settle(key: string, hasChanged: boolean): void {
    // Otherwise its view has been read anew since, and shows the change.
    if (this.#waiting.delete(key)) this.#hasChanged ||= hasChanged
    this.#shown.delete(key)
    this.updateFlag()
  }

  /** To be called when the page got a failure from the server instead. The read is still asked again. */
  replaceByFailure(key: string): void {
    this.#shown.delete(key)
    this.updateFlag()
  }

  async #watch(): Promise<void> {
    this.#isWatching = true
    while (this.#waiting.size > 0 || this.#hasChanged) {
      await nap(ASK_AGAIN_MS)
      if (await this.#isOver()) this.#rereadOldViews()
    }
    this.#isWatching = false
  }

  #rereadOldViews(): void {
    if (this.#waiting.size === 0) {
      // What only changed may have to wait, but is never forgotten: its view would stay old.
      if (!this.#hasChanged || ageOf(this.#changeReadAt) <= REREAD_GAP_MS) return
      this.#changeReadAt = Date.now()
    }
    this.#waiting.clear()
    this.#shown.clear()
    this.#hasChanged = false
    this.updateFlag()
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
