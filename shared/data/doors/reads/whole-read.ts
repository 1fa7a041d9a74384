// The one way to read a list on whose completeness a decision rests: every row, or an IncompleteReadError.
import { DoorRefusedError, IncompleteReadError } from '../../connection/errors'
import { DEFAULT_PAGE_SIZE, statedTotal } from '../../rest/answer'
import { mapLimit } from './map-limit'
import { isRowCount, type WindowReader } from './windows'

export const DEFAULT_MAX_ROWS = 500_000
const READ_ALL_CONCURRENCY = 4
const MOVED_READ_ATTEMPTS = 3

const CHANGED = 'the table changed while it was read'
const EMPTY_PAGE = 'a page came back empty short of the total'

export interface ReadAllRowsOptions {
  /** Names the read in every error. */
  readonly label: string
  /** Rows per window; never more than the server sends at once. */
  readonly pageSize?: number
  readonly maxRows?: number
  /** Count only once a first window came back full: most lists are short, and counting is not free. */
  readonly countWhenFull?: boolean
  readonly signal?: AbortSignal
}

export async function readAllRows<Row>(query: WindowReader<Row>, options: ReadAllRowsOptions): Promise<Row[]> {
  const { label, pageSize = DEFAULT_PAGE_SIZE, signal } = options
  if (!isRowCount(pageSize)) throw new DoorRefusedError(label, `pageSize ${pageSize}: not a count`)
  for (let attempt = 1; ; attempt++) {
    try {
      return await new Attempt(query, options, Math.min(pageSize, DEFAULT_PAGE_SIZE)).read()
    } catch (failure) {
      // Rows added or deleted between two windows shift the later ones, so only a new start is sound.
      const moved = failure instanceof IncompleteReadError && failure.movedTo !== null
      if (!moved || attempt === MOVED_READ_ATTEMPTS) throw failure
      throwIfAborted(signal)
    }
  }
}

function throwIfAborted(signal: AbortSignal | undefined): void {
  if (!signal?.aborted) return
  if (signal.reason instanceof Error && signal.reason.name === 'AbortError') throw signal.reason
  throw Object.assign(new Error('readAllRows aborted'), { name: 'AbortError' })
}

class Attempt<Row> {
  readonly #query: WindowReader<Row>
  readonly #options: ReadAllRowsOptions
  readonly #size: number
  readonly #rows: Row[] = []

  constructor(query: WindowReader<Row>, options: ReadAllRowsOptions, size: number) {
    this.#query = query
    this.#options = options
    this.#size = size
  }

  async read(): Promise<Row[]> {
    // A window of one row could hold nothing but the overlap.
    const countsLate = this.#options.countWhenFull === true && this.#size > 1
    const first = await this.#window(0, !countsLate)
    this.#rows.push(...first.rows)
    if (first.total !== null) return this.#toTotal(first.total, first.rows.length, false)
    if (first.rows.length < this.#size) return this.#rows
    if (!countsLate) return this.#untilShortWindow()

    // The first window had no total to compare. Reading its last row again shows whether the list has shifted.
    const { rows, total } = await this.#window(this.#size - 1, true)
    if (JSON.stringify(rows[0]) !== JSON.stringify(this.#rows.at(-1))) {
      throw this.#incomplete(CHANGED, total, total ?? this.#rows.length + 1)
    }
    this.#rows.push(...rows.slice(1))
    if (total !== null) return this.#toTotal(total, rows.length - 1, true)
    return rows.length < this.#size ? this.#rows : this.#untilShortWindow()
  }

  async #toTotal(total: number, justAdded: number, countedLate: boolean): Promise<Row[]> {
    if (this.#rows.length < total) {
      if (justAdded === 0) throw this.#incomplete(EMPTY_PAGE, total)
      this.#refuseAboveMaxRows(total, total)
      await this.#plannedWindows(countedLate ? this.#rows.length : this.#size, total)
    }
    if (this.#rows.length === total) return this.#rows
    throw this.#incomplete('final row count does not match the reported total', total, countedLate ? total : null)
  }

  async #plannedWindows(from: number, total: number): Promise<void> {
    const { signal } = this.#options
    const starts = Array.from({ length: Math.ceil((total - from) / this.#size) }, (_, at) => from + at * this.#size)
    let movedTotal: number | null = null
    const read = async (start: number) => {
      throwIfAborted(signal)
      const window = await this.#window(start, true)
      throwIfAborted(signal)
      const moved = window.total === total ? null : window.total
      movedTotal ??= moved
      if (window.rows.length >= Math.min(this.#size, total - start)) return window.rows
      const detail = window.rows.length === 0 ? EMPTY_PAGE : 'a page came back short of the total'
      throw this.#incomplete(detail, total, moved, window.rows.length)
    }
    // A read that may be aborted sends one window before it sends several.
    for (const batch of signal ? [starts.slice(0, 1), starts.slice(1)] : [starts]) {
      for (const rows of await mapLimit(batch, READ_ALL_CONCURRENCY, read)) this.#rows.push(...rows)
    }
    if (movedTotal !== null) throw this.#incomplete(CHANGED, total, movedTotal)
  }

  /** For a server that declines to count: only a short window proves the end. */
  async #untilShortWindow(): Promise<Row[]> {
    for (;;) {
      throwIfAborted(this.#options.signal)
      this.#refuseAboveMaxRows(this.#rows.length, null)
      const { rows, total } = await this.#window(this.#rows.length, true)
      this.#rows.push(...rows)
      if (rows.length >= this.#size) continue
      if (total !== null && total !== this.#rows.length) throw this.#incomplete(CHANGED, total, total)
      return this.#rows
    }
  }

  async #window(from: number, count: boolean): Promise<{ rows: readonly Row[]; total: number | null }> {
    const answer = await this.#query({ from, to: from + this.#size - 1, count })
    if (answer.error) throw new Error(`readAllRows(${this.#options.label}): query failed — ${answer.error.message}`)
    return { rows: answer.data ?? [], total: statedTotal(answer.count) }
  }

  #refuseAboveMaxRows(rows: number, expected: number | null): void {
    const { maxRows = DEFAULT_MAX_ROWS } = this.#options
    if (rows > maxRows) throw this.#incomplete(`exceeded the ${maxRows}-row safety limit`, expected)
  }

  #incomplete(detail: string, expected: number | null, movedTo: number | null = null, alsoRead = 0) {
    return new IncompleteReadError(this.#options.label, this.#rows.length + alsoRead, expected, detail, movedTo)
  }
}
