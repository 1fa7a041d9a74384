import { wasNeverSent } from '@quendal/data/wire/ask-again'
import { createListeners } from '@quendal/kit/listeners'
import { toast } from '@quendal/kit/notify'
import { fieldOf, jsonOf, textOf } from '@quendal/kit/unknown-value'
import { failure, type RecordsClient, type RecordsError, type RecordsResult } from '@quendal/records'
import { refusalSentence } from '../refusals'
import { changedCells, tellChangedCells } from './changed-cells'

export interface ReadSnapshot<Data> {
  readonly data?: Data
  readonly loading: boolean
  readonly error?: RecordsError
}

export type RunRead<Data> = (client: RecordsClient) => Promise<RecordsResult<Data>>

const REREAD_NOTICE = 'records-reread-failed'
const NOT_REFRESHED = 'The latest changes could not be read. What you see may be out of date.'
const UNREAD = { loading: true } as const

const isSame = (one: unknown, other: unknown): boolean => {
  if (one === other) return true
  const text = jsonOf(one)
  return text !== undefined && text === jsonOf(other)
}

/** Decides how long entries stay, and knows which of them are out of date. */
export interface EntryKeeper {
  /** Those whose last read again failed. */
  readonly notRefreshed: Set<ReadEntry>
  keep(entry: ReadEntry): void
  makeIdle(entry: ReadEntry): void
  /** The entry no longer shows something out of date. */
  refreshed(entry: ReadEntry): void
}

/** One read of the store, and its answer for every component that shows it. */
export class ReadEntry<Data = unknown> {
  snapshot: ReadSnapshot<Data> = UNREAD
  holders = 0
  isClosed = false
  releaseTimer: ReturnType<typeof setTimeout> | undefined
  #hasStarted = false
  /** The number of the newest read. The answers of older ones are thrown away. */
  #newest = 0
  #stopSessionWait: (() => void) | undefined
  readonly #listeners = createListeners('[records-ui] a reader of records threw')

  constructor(
    private readonly keeper: EntryKeeper,
    readonly key: string,
    /** The entries of one person in one organization. */
    readonly siblings: Map<string, ReadEntry>,
    public run: RunRead<Data>,
    public client: RecordsClient,
  ) {}

  readonly subscribe = this.#listeners.subscribe

  #show(snapshot: ReadSnapshot<Data>): void {
    this.snapshot = snapshot
    this.#listeners.tell()
  }

  /** A component shows the entry. Returns what to call when it leaves. */
  readonly hold = (): (() => void) => {
    if (this.isClosed) {
      this.isClosed = false
      this.#hasStarted = false
      this.siblings.set(this.key, this as ReadEntry)
    }
    this.holders++
    this.keeper.keep(this as ReadEntry)
    const { error, loading } = this.snapshot
    if (!this.#hasStarted || (this.holders === 1 && error && !loading)) void this.read()
    return () => {
      this.holders = Math.max(0, this.holders - 1)
      if (this.holders === 0) this.keeper.makeIdle(this as ReadEntry)
    }
  }

  readonly read = async (): Promise<void> => {
    this.#hasStarted = true
    const own = ++this.#newest
    if (!this.snapshot.loading) this.#show({ ...this.snapshot, loading: true })
    const answer = await this.#ask()
    if (own !== this.#newest) return
    if (answer.ok) this.#succeed(answer.data)
    else this.#fail(answer.error)
  }

  async #ask(): Promise<RecordsResult<Data>> {
    try {
      return await this.run(this.client)
    } catch (thrown) {
      const words = fieldOf(thrown, 'message') ?? thrown
      return failure({ code: 'not_supported', message: `The record store could not be asked: ${textOf(words)}` })
    }
  }

  #succeed(answer: Data): void {
    const { data } = this.snapshot
    const isUnchanged = data !== undefined && isSame(data, answer)
    if (data !== undefined && !isUnchanged) tellChangedCells(changedCells(data, answer))
    this.#endSessionWait()
    this.keeper.refreshed(this as ReadEntry)
    this.#show({ data: isUnchanged ? data : answer, loading: false })
  }

  #fail(error: RecordsError): void {
    const { data } = this.snapshot
    if (data !== undefined) {
      console.error('records: a read again failed; what is on screen was kept', error)
      this.keeper.notRefreshed.add(this as ReadEntry)
      toast.error('Not refreshed', {
        id: REREAD_NOTICE,
        description: error.message ? refusalSentence(error) : NOT_REFRESHED,
      })
      this.#show({ data, loading: false })
      return
    }
    this.#endSessionWait()
    this.#show({ loading: false, error })
    // Last, since a session that is there by now is told at once.
    if (wasNeverSent({ code: error.code, message: `${error.diagnostic ?? ''} ${error.message}` }))
      this.#waitForSession()
  }

  #endSessionWait(): void {
    this.#stopSessionWait?.()
    this.#stopSessionWait = undefined
  }

  #waitForSession(): void {
    const failed = this.#newest
    this.#stopSessionWait = this.client.config.dataSource.onSession?.(() => {
      this.#endSessionWait()
      if (!this.isClosed && failed === this.#newest && this.snapshot.error) void this.read()
    })
  }

  setData(update: (data: Data | undefined) => Data | undefined): void {
    this.#show({ ...this.snapshot, data: update(this.snapshot.data) })
  }

  close(): void {
    this.isClosed = true
    this.#endSessionWait()
    if (this.siblings.get(this.key) === (this as ReadEntry)) this.siblings.delete(this.key)
  }

  /** What it holds was read for somebody else. */
  forget(): void {
    this.#newest++
    this.#hasStarted = false
    this.#endSessionWait()
    this.#show(UNREAD)
    if (this.holders > 0) void this.read()
  }
}

export const dismissRereadNotice = (): void => void toast.dismiss(REREAD_NOTICE)
