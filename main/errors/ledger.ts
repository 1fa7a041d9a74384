import { textOf } from '@quendal/kit/unknown-value'
import { type Clock, systemClock, type Unlisten } from '@quendal/window-layer/port'
import { elementsOf, fieldsOf } from '../outside-values'
import { readWholeFile, writeWholeFile } from '../whole-file'
import { type DeliveryLedger, type DueRow, ROWS_PER_PASS } from './error-delivery'
import { counted, dueRowOf, isLedgerEntry, type LedgerEntry, signatureOf } from './ledger-entry'
import type { ErrorRecord } from './record'

/** The file is written whole at every record, so it has to stay small. */
export const KEEP_SIGNATURES = 200

/** A failure can quote what a server or a page has sent, which may be megabytes. */
const MOST_LETTERS = { message: 2000, route: 2000, stack: 10_000 }

/** A page can fail on purpose, thousands of times in a second, and no window gets a key while the file is written. */
const MOST_WRITES = 20
const WRITES_WITHIN_MS = 1000

/** Writes one line to the error console. */
export type Echo = (line: string) => void

/** The desktop process's own failures, counted by signature, and stored until they are delivered. */
export class FileErrorLedger implements DeliveryLedger {
  readonly #file: string
  readonly #appVersion: string
  readonly #clock: Pick<Clock, 'now' | 'after'>
  #writes = 0
  readonly #listeners = new Set<(signature: string) => void>()
  #entries: readonly LedgerEntry[] = []
  readonly echo: Echo

  constructor(
    file: string,
    appVersion: string,
    echo: Echo = console.error,
    clock: Pick<Clock, 'now' | 'after'> = systemClock,
  ) {
    this.#file = file
    this.#appVersion = appVersion
    this.#clock = clock
    this.echo = echo
    try {
      this.#entries = readEntries(file)
    } catch (error) {
      this.record({ what: 'error-ledger-unreadable', message: textOf(error) })
    }
  }

  /** Never throws, also not when `prepare` does. */
  record(given: ErrorRecord, prepare = (input: ErrorRecord) => input): void {
    try {
      const input = prepare(shortened(given))
      const signature = signatureOf(input)
      this.#put(counted(this.#find(signature), input, this.#appVersion, this.#clock.now()))
      this.echo(`company-app: ${input.what}: ${input.message}`)
      this.#save()
      for (const listener of this.#listeners) listener(signature)
    } catch (error) {
      this.echo(`company-app: could not record an error: ${textOf(error)}`)
    }
  }

  due(nowMs: number, resendAfterMs: number, limit = ROWS_PER_PASS): DueRow[] {
    const waiting = this.#entries.filter(
      ({ unsent, sentAt }) => unsent > 0 && (typeof sentAt !== 'number' || nowMs - sentAt >= resendAfterMs),
    )
    return newestFirst(waiting, limit).map((entry) => dueRowOf(entry, this.#appVersion))
  }

  /** Only what the row covered is taken off: what was recorded while it was on its way stays unsent. */
  markSent(signature: string, serverId: string, covered: number, nowMs: number): void {
    const entry = this.#find(signature)
    if (!entry) return
    this.#put({ ...entry, unsent: Math.max(0, entry.unsent - covered), sentAt: nowMs, serverId })
    this.#save()
  }

  onChange(listener: (signature: string) => void): Unlisten {
    this.#listeners.add(listener)
    return () => void this.#listeners.delete(listener)
  }

  #find(signature: string): LedgerEntry | undefined {
    return this.#entries.find((entry) => entry.signature === signature)
  }

  #put(entry: LedgerEntry): void {
    const index = this.#entries.findIndex(({ signature }) => signature === entry.signature)
    if (index >= 0) this.#entries = this.#entries.with(index, entry)
    else if (this.#entries.length < KEEP_SIGNATURES) this.#entries = [...this.#entries, entry]
    // In front, so that it is not the one to go when others were seen in the same millisecond.
    else this.#entries = newestFirst([entry, ...this.#entries], KEEP_SIGNATURES)
  }

  #save(): void {
    this.#writes++
    if (this.#writes === 1) this.#clock.after(WRITES_WITHIN_MS, () => this.#catchUp())
    if (this.#writes <= MOST_WRITES) writeWholeFile(this.#file, JSON.stringify({ entries: this.#entries }))
  }

  #catchUp(): void {
    const isBehind = this.#writes > MOST_WRITES
    this.#writes = 0
    try {
      if (isBehind) this.#save()
    } catch (error) {
      this.echo(`company-app: could not record an error: ${textOf(error)}`)
    }
  }
}

function shortened(input: ErrorRecord): ErrorRecord {
  const { message, route, stack } = input
  return {
    ...input,
    message: message.slice(0, MOST_LETTERS.message),
    ...(route && { route: route.slice(0, MOST_LETTERS.route) }),
    ...(stack && { stack: stack.slice(0, MOST_LETTERS.stack) }),
  }
}

function readEntries(file: string): readonly LedgerEntry[] {
  const entries = elementsOf(fieldsOf(JSON.parse(readWholeFile(file) ?? '{}')).entries)
  if (!entries.every(isLedgerEntry)) throw new Error('an entry is damaged')
  return entries
}

function newestFirst(entries: readonly LedgerEntry[], limit: number): LedgerEntry[] {
  return entries.toSorted((a, b) => b.lastSeen - a.lastSeen).slice(0, limit)
}
