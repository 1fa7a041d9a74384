import { createListeners } from '@quendal/kit/listeners'
import { ageOf } from '@quendal/kit/time-since'
import { isPlainRecord, jsonOf } from '@quendal/kit/unknown-value'
import { type BlockStateRow, failureText, getBlockStateDoors, readFailureText, saveBlockState } from './doors'
import { patchOf, withoutKnowing } from './patch'
import { addWriter, type BlockWriter, removeWriter } from './pending-writes'
import { currentPerson, signalOfPerson } from './person'
import { nextMoment, readSavedStates, type SavedStates } from './saved-states'

const BLOCK_STATE_WRITE_DELAY_MS = 500
const BLOCK_STATE_RETRY_MS = 1000
const BLOCK_STATE_MAX_RETRIES = 6
const MOST_PASSES = 4
/** As long as all retries take. In a silent network each takes much longer. */
const LONGEST_UNTOLD_MS = 60_000

export interface BlockPlace {
  readonly person: string
  /** Without a message the state stays in the page. */
  readonly messageId: string | undefined
  readonly blockKey: string
}

interface BlockStateSnapshot {
  /** Nothing before a state was set or read. */
  readonly own?: { readonly state: unknown }
  readonly saveError: string | null
  readonly saved: 'saved' | 'local'
  readonly loaded: boolean
}

export type StateChange = (state: unknown) => unknown

export interface ReadOptions {
  /** Where the state may have been saved before, in the order of preference. */
  readonly fallbackKeys: readonly string[]
  readonly initial: unknown
  onRow?(row: BlockStateRow): unknown
}

/** The state that one person has given one block of a message. It outlives the block while it isn't stored. */
export class BlockState implements BlockWriter {
  snapshot: BlockStateSnapshot
  kind = ''
  /** Given the response to each write. */
  onWritten: ((response: unknown) => unknown) | undefined
  readonly #listeners = createListeners('[rich-content] a reader of block state threw')
  /** What the store holds, as far as it is known. */
  #stored: unknown = {}
  #isUnsaved = false
  #changedAt = 0
  /** When the newest change was made that the store has. */
  #storedAt = 0
  /** When a whole state was last set, which no longer says what has changed. */
  #setAt = 0
  /** Those that the newest read didn't hold yet. */
  #updates: { readonly at: number; readonly change: StateChange }[] = []
  #writing: Promise<void> | undefined
  #timer: ReturnType<typeof setTimeout> | undefined
  #retries = 0
  /** When the first write began that has failed since the last one that did not. */
  #failingSince: number | undefined

  constructor(
    readonly place: BlockPlace,
    private readonly home: { keep(state: BlockState): void; drop(state: BlockState): void },
  ) {
    this.snapshot = { saveError: null, saved: 'local', loaded: !place.messageId }
  }

  readonly subscribe = (listener: () => void): (() => void) => {
    this.home.keep(this)
    const stop = this.#listeners.subscribe(listener)
    return () => {
      stop()
      if (this.#listeners.size > 0) return
      if (this.pending()) void this.flush()
      else this.home.drop(this)
    }
  }

  readonly pending = (): boolean => this.#isUnsaved || this.#writing !== undefined

  readonly set = (state: unknown): void => {
    this.#change(state)
    this.#setAt = this.#changedAt
  }

  /** Changes the newest state. If another window has stored one meanwhile, the change is made to that again. */
  readonly update = (change: StateChange, initial: unknown): void => {
    // The change is written in any case, and whoever can't be reached is told of by that.
    if (!this.pending()) this.#lookForNewer().catch(() => {})
    const { own } = this.snapshot
    this.#change(change(own ? own.state : initial))
    this.#updates.push({ at: this.#changedAt, change })
  }

  #change(state: unknown): void {
    this.#show({ own: { state } })
    this.#markUnsaved()
    this.#retries = 0
    this.#writeAfter(BLOCK_STATE_WRITE_DELAY_MS)
  }

  /** Writes what isn't stored, and what is changed meanwhile. */
  readonly flush = async (): Promise<void> => {
    for (let pass = 0; pass < MOST_PASSES && this.pending(); pass++) {
      const before = this.#changedAt
      await this.#write()
      // Nothing was stored, and asking again at once would not help.
      if (this.#isUnsaved && this.#changedAt === before) return
    }
  }

  async read({ fallbackKeys, initial, onRow }: ReadOptions): Promise<void> {
    const { messageId } = this.place
    if (!messageId) return
    if (this.pending()) {
      this.#show({ loaded: true })
      return
    }
    try {
      const read = await readSavedStates(messageId)
      if (read && this.#isMine()) await this.#takeRead(read, { fallbackKeys, initial, onRow })
      // Only now, since a view that begins as soon as it may would begin without its state.
      if (this.#isMine()) this.#show({ loaded: true, saveError: null })
    } catch (failure) {
      if (this.#isMine()) this.#show({ loaded: true, saveError: readFailureText(failure) })
    }
  }

  async #takeRead({ rows, beganAt }: SavedStates, { fallbackKeys, initial, onRow }: ReadOptions): Promise<void> {
    // What was set or stored since the read began is newer than its answer.
    const isOutdated = () => this.pending() || this.#changedAt > beganAt
    const rowOf = (key: string) => rows.find((row) => row.block_key === key)
    const row = rowOf(this.place.blockKey)
    if (isOutdated()) {
      this.#updateAgain(row, beganAt)
      return
    }
    if (row) await this.#tell(onRow, row)
    if (this.#isMine() && !isOutdated()) this.#take(row, fallbackKeys.map(rowOf), initial)
  }

  /** A window that was never left has not read what the person has done at another computer since. */
  async #lookForNewer(): Promise<void> {
    const { messageId, blockKey } = this.place
    if (!messageId) return
    const storedAt = this.#storedAt
    const read = await readSavedStates(messageId)
    const row = read?.rows.find((one) => one.block_key === blockKey)
    // The read may have begun before the last change was stored.
    if (read && this.#isMine()) this.#updateAgain(row, Math.min(storedAt, read.beganAt))
  }

  /** Without this, a press right after a look at another window would undo what was done there. */
  #updateAgain(row: BlockStateRow | undefined, since: number): void {
    if (!isPlainRecord(row?.state) || this.#setAt > since) return
    const updates = this.#updates.filter(({ at }) => at > since)
    const state = updates.reduce<unknown>((newest, { change }) => change(newest), row.state)
    if (jsonOf(state) === jsonOf(this.snapshot.own?.state)) return
    this.#stored = row.state
    this.#change(state)
  }

  #take(row: BlockStateRow | undefined, fallbacks: readonly (BlockStateRow | undefined)[], initial: unknown): void {
    this.#updates = []
    if (isPlainRecord(row?.state)) {
      this.#stored = row.state
      this.#show({ own: { state: row.state }, saved: 'saved' })
      return
    }
    const { own } = this.snapshot
    const earlier = fallbacks.find((fallback) => isPlainRecord(fallback?.state))
    if (!own && earlier) this.#show({ own: { state: earlier.state } })
    if (!own || jsonOf(own.state) === jsonOf(initial)) return
    this.#markUnsaved()
    void this.flush()
  }

  readonly #isMine = () => this.place.person === currentPerson()

  #show(changes: Partial<BlockStateSnapshot>): void {
    this.snapshot = { ...this.snapshot, ...changes }
    this.#listeners.tell()
  }

  #markUnsaved(): void {
    this.#changedAt = nextMoment()
    if (!this.place.messageId) return
    this.#isUnsaved = true
    this.home.keep(this)
    addWriter(this)
  }

  #writeAfter(delayMs: number): void {
    clearTimeout(this.#timer)
    if (this.#isUnsaved) this.#timer = setTimeout(this.flush, delayMs)
  }

  #write(): Promise<void> {
    this.#writing ??= this.#send().finally(() => {
      this.#writing = undefined
      if (this.#isUnsaved) return
      removeWriter(this)
      if (this.#listeners.size === 0) this.home.drop(this)
    })
    return this.#writing
  }

  async #send(): Promise<void> {
    const { messageId, blockKey } = this.place
    if (!messageId || !this.#isUnsaved || !this.#isMine()) return
    clearTimeout(this.#timer)
    const signal = signalOfPerson()
    const beganAt = Date.now()
    let patch: unknown
    try {
      const db = await getBlockStateDoors()
      // Until the network is back, the person may have gone on at another computer for hours.
      if (db && this.#failingSince !== undefined) await this.#lookForNewer()
      if (!db || !this.#isMine()) return
      this.#isUnsaved = false
      const sentAt = this.#changedAt
      const state = this.snapshot.own?.state
      patch = patchOf(this.#stored, state)
      const response = await saveBlockState(db, { messageId, blockKey, kind: this.kind, patch }, signal)
      this.#retries = 0
      this.#failingSince = undefined
      this.#stored = state
      this.#storedAt = sentAt
      this.#changedAt = nextMoment()
      this.#show({ saved: 'saved', saveError: null })
      if (response != null) await this.#tell(this.onWritten, response)
    } catch (failure) {
      this.#isUnsaved = true
      this.#stored = withoutKnowing(this.#stored, patch)
      this.#failingSince ??= beganAt
      // If another person has taken over the page, the change waits until this one comes back.
      if (this.#isMine()) this.#retryLater(failure)
    }
  }

  async #tell<Row>(listener: ((row: Row) => unknown) | undefined, row: Row): Promise<void> {
    try {
      await listener?.(row)
    } catch (failure) {
      console.error('[rich-content] a block could not take the response to its saved state', failure)
    }
  }

  #retryLater(failure: unknown): void {
    const isLast = this.#retries >= BLOCK_STATE_MAX_RETRIES
    if (isLast || ageOf(this.#failingSince ?? 0) >= LONGEST_UNTOLD_MS) this.#show({ saveError: failureText(failure) })
    if (!isLast) this.#writeAfter(BLOCK_STATE_RETRY_MS * 2 ** this.#retries++)
  }
}
