import type { BuiltBridge } from '@quendal/bridges/contract'
import { batchTimer } from '@quendal/data/live/batch-timer'
import type { ReadForHost, StoringHost } from '@quendal/data/query/storing-host'
import { lacksChanges, offlineFlag } from './offline-flag'

type StoringBridge = Pick<BuiltBridge, 'keep' | 'kept'>

/** Whoever saves something and then quits takes longer than this. */
const QUIET_MS = 300
const MOST_WAIT_MS = 3000
/** Where many people work on one table, each of their pages hears of every change. */
const QUIET_ELSEWHERE_MS = 10_000
const MOST_WAIT_ELSEWHERE_MS = 60_000
/** Stored beside the reads, and deleted with them. */
const MARK = 'lacks-changes'

/**
 * Has the lists in which something was changed read once more, so that they are stored with the change. Until the
 * person's own changes are, a mark beside them says so. It outlasts the page, which may be closed in a tunnel.
 */
export class EditedLists implements StoringHost {
  readonly #bridge: StoringBridge
  /** By their sources. */
  readonly #behind = new Map<string, ReadForHost>()
  readonly #timer = batchTimer(() => void this.#store(), QUIET_MS, MOST_WAIT_MS)
  readonly #slowTimer = batchTimer(() => void this.#store(), QUIET_ELSEWHERE_MS, MOST_WAIT_ELSEWHERE_MS)
  #isMarked = false
  #isStoring = false

  constructor(bridge: StoringBridge) {
    this.#bridge = bridge
    offlineFlag.subscribe(() => {
      if (!offlineFlag.get() && this.#behind.size > 0) this.#timer.poke()
    })
  }

  /** Tells the page whether an earlier one has left the mark. */
  async readMark(): Promise<void> {
    const stored = await this.#bridge.kept(MARK).catch(() => null)
    this.#isMarked ||= Boolean(stored?.body)
    lacksChanges.set(this.#isMarked)
  }

  /** To be called when the network has responded: the page then reads its lists anew. */
  networkResponded(): void {
    if (!lacksChanges.get()) return
    lacksChanges.set(false)
    if (this.#behind.size === 0) this.#mark(false)
  }

  listsEdited(sourceKey: string, readAgain: ReadForHost, whose: 'own' | 'elsewhere'): void {
    this.#behind.set(sourceKey, readAgain)
    if (whose === 'own') {
      this.#mark(true)
      this.#timer.poke()
    } else this.#slowTimer.poke()
  }

  mayShowOld(): boolean {
    return offlineFlag.get()
  }

  #mark(isMarked: boolean): void {
    if (this.#isMarked === isMarked) return
    this.#isMarked = isMarked
    const answer = { status: 200, headers: {}, body: isMarked ? 'yes' : '' }
    this.#bridge.keep(MARK, answer).catch((failure) => {
      console.error('company-app: noting which changes are kept for offline failed', failure)
    })
  }

  async #store(): Promise<void> {
    // On a slow line, one round at a time.
    if (this.#isStoring) return this.#timer.poke()
    this.#isStoring = true
    for (const [sourceKey, readAgain] of [...this.#behind]) {
      this.#behind.delete(sourceKey)
      const isStored = await readAgain(() => !offlineFlag.get())
      if (!isStored && !this.#behind.has(sourceKey)) this.#behind.set(sourceKey, readAgain)
    }
    this.#isStoring = false
    if (this.#behind.size === 0) this.#mark(false)
  }
}
