// Loaded after a page's first failed chunk. It tries each failed source again on a rising backoff.

import { isOffline } from '../../failures/net-errors/offline'
import { pageWindow } from '../../pages/page-window'
import { ageOf } from '../../timing/time-since'
import { textFieldOf } from '../../values/unknown-value'
import { announceChunkLoadRecovered } from './events'
import { chunkFileOf, DYNAMIC_IMPORT_FAILURE, isChunkLoadFailure } from './failures'
import {
  CHUNK_RETRY_DELAYS_MS,
  CHUNK_RETRY_GIVE_UP_MS,
  CHUNK_RETRY_MIN_IDLE_MS,
  ONLINE_RETRY_GAP_MS,
} from './retry-times'
import { unloadingSince } from './unloading'

type Retry = () => unknown
type Importer = (address: string) => Promise<unknown>

export interface RetryOptions {
  /** Loads what failed once more. Without it the file that the error names is imported again. */
  readonly retry?: Retry
  /** Retries with one key are one attempt; by default the retry is its own key. */
  readonly retryKey?: unknown
}

interface RetryEntry {
  /**
   * Holds what still has to succeed, by retry key. The source has recovered once this is empty.
   */
  readonly attempts: Map<unknown, Retry>
  /**
   * When the source was first filed. Later failures leave it alone, so they don't put off giving
   * up.
   */
  readonly since: number
  /**
   * Index of the next delay; it may run past the end of the list.
   */
  step: number
  /**
   * When the latest try began, or the time of filing before any try. Early retries measure the
   * rest from here.
   */
  lastAt: number
  timer?: ReturnType<typeof setTimeout>
  running: boolean
}

const plainImport: Importer = (address) => import(/* @vite-ignore */ address)

const entries = new Map<string, RetryEntry>()
let importer = plainImport
let listening = false

/**
 * Files a failure under its source. A source already known only gains the attempt, while its timer
 * and backoff go on unchanged. Nothing is filed when there is neither a `retry` nor a file that
 * can be imported again.
 */
export function retryFailure(source: string, error: unknown, { retry, retryKey }: RetryOptions = {}): void {
  const attempt = retry ? { key: retryKey ?? retry, retry } : fileRetryOf(error)
  if (!attempt) return

  let entry = entries.get(source)
  if (!entry) {
    entry = { attempts: new Map(), since: Date.now(), step: 0, lastAt: Date.now(), running: false }
    entries.set(source, entry)
    schedule(source, entry)
  }
  if (!entry.attempts.has(attempt.key)) entry.attempts.set(attempt.key, attempt.retry)
  listenOnce()
}

export function retryNow(source: string, minIdleMs: number): void {
  const entry = entries.get(source)
  if (entry && ageOf(entry.lastAt) >= minIdleMs) run(source, entry)
}

/**
 * Clearing the map alone would not do: a pending timer holds its entry itself and would still run
 * the attempts.
 */
export function resetRetries(): void {
  for (const { timer } of entries.values()) clearTimeout(timer)
  entries.clear()
}

/** Sets how a file is imported again; nothing restores the plain dynamic import. */
export function setImporter(next?: Importer | null): void {
  importer = next ?? plainImport
}

function fileRetryOf(error: unknown): { key: string; retry: Retry } | undefined {
  const file = chunkFileOf(error)
  if (!file || file.endsWith('.css') || !DYNAMIC_IMPORT_FAILURE.test(textFieldOf(error, 'message'))) return undefined
  const address = URL.parse(file, pageWindow()?.location.href)?.href
  // `importer` is read when the retry runs, so a later `setImporter` also applies to failures
  // already filed.
  return address ? { key: `file:${address}`, retry: () => importer(address) } : undefined
}

/**
 * The listeners stay for good, and the flag keeps them to one set, also after `resetRetries`.
 */
function listenOnce(): void {
  const page = pageWindow()
  if (listening || !page) return
  listening = true
  const retryAll = (minIdleMs: number) => {
    for (const source of [...entries.keys()]) retryNow(source, minIdleMs)
  }
  page.addEventListener('online', () => retryAll(ONLINE_RETRY_GAP_MS))
  page.document.addEventListener('visibilitychange', () => {
    if (page.document.visibilityState === 'visible') retryAll(CHUNK_RETRY_MIN_IDLE_MS)
  })
}

function schedule(source: string, entry: RetryEntry): void {
  clearTimeout(entry.timer)
  // The limit is checked only between tries, so the last one can start after it has passed.
  if (Date.now() - entry.since > CHUNK_RETRY_GIVE_UP_MS) {
    entries.delete(source)
    return
  }
  // Every pass through here uses up a step, also after an early retry or a try skipped offline.
  // Steps 0 to 5 give 2 to 60 seconds; from 6 on the lookup is undefined and the last delay
  // repeats.
  const delay = CHUNK_RETRY_DELAYS_MS[entry.step++] ?? CHUNK_RETRY_DELAYS_MS.at(-1)
  entry.timer = setTimeout(() => run(source, entry), delay)
}

async function run(source: string, entry: RetryEntry): Promise<void> {
  // Keeps an early retry from running the attempts side by side with a try still under way.
  if (entry.running) return
  if (unloadingSince() !== undefined || isOffline()) return schedule(source, entry)
  clearTimeout(entry.timer)
  entry.running = true
  entry.lastAt = Date.now()
  // While a retry is awaited the entry may be removed or replaced; this run must then leave the
  // map alone.
  const isCurrent = () => entries.get(source) === entry

  // The attempts run one after another. One that is filed during an await joins this same pass,
  // because a Map's iteration reaches entries added meanwhile.
  for (const [key, retry] of entry.attempts) {
    try {
      await retry()
      entry.attempts.delete(key)
    } catch (error) {
      // A chunk that is still missing stays in the map for the next round, and the remaining
      // attempts get their turn.
      if (isChunkLoadFailure(error)) continue
      // Asked again, WebKit would hand out the half-built module as if it had loaded.
      if (isCurrent()) entries.delete(source)
      console.error(`[chunk-load-recovery] ${source} loaded on a retry but threw — not trying it again`, error)
      pageWindow()?.reportError?.(error)
      // Ends the source as a whole: attempts not yet reached go with the entry, and no recovery is
      // announced.
      return
    }
  }

  entry.running = false
  if (!isCurrent()) return
  // One attempt left over is enough to put the source back on the backoff; recovery is announced
  // only when none remains.
  if (entry.attempts.size > 0) return schedule(source, entry)
  entries.delete(source)
  announceChunkLoadRecovered(source)
}
