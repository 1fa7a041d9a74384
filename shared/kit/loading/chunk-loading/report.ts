import { isOffline } from '../../failures/net-errors/offline'
import { pageWindow } from '../../pages/page-window'
import { textFieldOf, textOf } from '../../values/unknown-value'
import { announce } from './events'
import { chunkSourceOf, isChunkLoadFailure, isOfflineChunkFailure } from './failures'
import { nextOnlineEvent } from './load'
import type { RetryOptions } from './retry-queue'
import { CHUNK_RETRY_MIN_IDLE_MS } from './retry-times'
import { unloadingSince } from './unloading'

interface ChunkReportOptions extends RetryOptions {
  /** What failed; by default the file that the error names, else its message. */
  readonly source?: string
  /** Whether a stand-in holds the place of what failed. */
  readonly standIn?: boolean
}

type RetryQueue = typeof import('./retry-queue')

let queue: RetryQueue | undefined
let loadingQueue = false
/** The failures that came before the queue, which is no part of a page's first load. */
const unfiled: ((queue: RetryQueue) => void)[] = []

function loadQueue(): void {
  if (loadingQueue) return
  loadingQueue = true
  import('./retry-queue').then(
    (loaded) => {
      queue = loaded
      for (const file of unfiled.splice(0)) file(loaded)
    },
    () => {
      // What kept the part away kept the queue away too. The next failure asks again, or the network's return.
      loadingQueue = false
      nextOnlineEvent().then(loadQueue)
    },
  )
}

/** Files a failed load for retries and, unless the browser is offline, announces it to the page. */
export function reportChunkLoadError(error: unknown, options: ChunkReportOptions = {}): void {
  if (!pageWindow() || unloadingSince() !== undefined || !isChunkLoadFailure(error)) return
  const source = options.source ?? chunkSourceOf(error)

  if (queue) queue.retryFailure(source, error, options)
  else {
    unfiled.push((loaded) => loaded.retryFailure(source, error, options))
    loadQueue()
  }

  if (isOffline()) return
  announce('orvek:chunk-load-error', {
    message: textFieldOf(error, 'message') || textOf(error) || 'ChunkLoadError',
    offline: isOfflineChunkFailure(error),
    standIn: options.standIn === true,
    source,
  })
}

/** Retries the source ahead of its time, when it has rested long enough. */
export function retrySourceNow(source: string, minIdleMs = CHUNK_RETRY_MIN_IDLE_MS): void {
  queue?.retryNow(source, minIdleMs)
}
