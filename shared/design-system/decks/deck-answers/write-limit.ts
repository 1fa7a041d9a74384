import { joinSignals } from '@quendal/kit/joined-signals'
import type { WriteResult } from './source'

const WRITE_LIMIT_MS = 30_000

const LIMIT_MESSAGE = 'Could not save: the connection did not answer.'
/** A write may set this on its signal, to say what it waits on. */
const WAITING_ON = Symbol.for('orvek.deckWrite.waitingOn')

export class WriteTimeoutError extends Error {
  override name = 'WriteTimeoutError'
  readonly details: { readonly waited_ms: number; readonly waiting_on: string }

  constructor(
    /** Settles when the write that was given up ends after all. */
    readonly stillRunning: Promise<unknown>,
    waitingOn: string,
  ) {
    super(LIMIT_MESSAGE)
    this.details = { waited_ms: WRITE_LIMIT_MS, waiting_on: waitingOn }
  }
}

type Write = (signal: AbortSignal) => Promise<WriteResult>

export const isLater = (result: WriteResult): result is { readonly later: Promise<unknown> } =>
  typeof result === 'object' &&
  result !== null &&
  'later' in result &&
  typeof (result.later as Partial<Promise<unknown>> | null)?.then === 'function'

/** One limit for a write and for all that it calls. It ends the innermost of them first, and the others follow. */
class WriteLimit {
  readonly signal: AbortSignal
  readonly #own = new AbortController()
  readonly #leaveOuter: () => void
  readonly #running: { expire(waitingOn: string | undefined): void }[] = []
  #timer: ReturnType<typeof setTimeout> | undefined
  #startedAt = 0
  /** The writes and receipts that still run. */
  #open = 0

  constructor(outer: AbortSignal | undefined) {
    const { signal, leave } = joinSignals(this.#own.signal, outer)
    this.signal = signal
    this.#leaveOuter = leave
    limits.set(this.signal, this)
    this.renew()
  }

  renew(): void {
    this.#startedAt = performance.now()
    this.#wait(WRITE_LIMIT_MS)
  }

  /** The clock of `performance.now` rests while the computer sleeps; a timer may not. */
  #wait(ms: number): void {
    clearTimeout(this.#timer)
    this.#timer = setTimeout(() => {
      const left = this.#startedAt + WRITE_LIMIT_MS - performance.now()
      if (left > 1) this.#wait(left)
      else this.#expire()
    }, ms)
  }

  #expire(): void {
    this.#own.abort(new Error(LIMIT_MESSAGE))
    const label: unknown = Reflect.get(this.signal, WAITING_ON)
    this.#running.at(-1)?.expire(typeof label === 'string' && label ? label : undefined)
  }

  /** Fails when the limit passes before the work ends. */
  #within<Result>(work: Promise<Result>, waitsOn: string): Promise<Result> {
    const { promise, resolve, reject } = Promise.withResolvers<Result>()
    const entry = {
      expire: (waitingOn = waitsOn) => {
        leave()
        reject(new WriteTimeoutError(work, waitingOn))
      },
    }
    const leave = () => {
      const at = this.#running.indexOf(entry)
      if (at >= 0) this.#running.splice(at, 1)
    }
    this.#running.push(entry)
    work.then(
      (result) => {
        leave()
        resolve(result)
      },
      (error: unknown) => {
        leave()
        reject(error)
      },
    )
    return promise
  }

  async run(write: Write): Promise<WriteResult> {
    this.#open++
    const end = () => {
      this.#open--
      if (this.#open > 0) return
      clearTimeout(this.#timer)
      this.#leaveOuter()
    }
    let result: WriteResult
    try {
      const work = Promise.resolve().then(() => write(this.signal))
      result = await this.#within(work, 'the write (it said nothing of what it waited on)')
    } catch (error) {
      end()
      throw error
    }
    if (!isLater(result)) {
      end()
      return result
    }
    const later = this.#within(Promise.resolve(result.later), 'the later receipt behind the answer')
    later.then(end, end)
    return { ...result, later }
  }
}

const limits = new WeakMap<AbortSignal, WriteLimit>()

/** The signal of an outer write brings that one's limit along. */
export function runWithDeadline(write: Write, outer?: AbortSignal): Promise<WriteResult> {
  return ((outer && limits.get(outer)) ?? new WriteLimit(outer)).run(write)
}

/** For a write of several calls: each has the whole time. */
export const renewLimit = (signal: AbortSignal): void => limits.get(signal)?.renew()
