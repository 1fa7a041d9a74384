import { tellEach } from '@quendal/kit/listeners'
import { afterDrag } from '@quendal/kit/presses/after-press'
import type { QueryClient } from '@tanstack/react-query'
import { type BatchTimer, batchTimer } from '../live/batch-timer'
import { getOrMake } from '../remember'
import { addToBatch, emptyBatch } from './batch'
import { QUERY_LOG, stateOf } from './cache'
import { heldWholeList } from './held-whole-list'
import { joinLiveGroup } from './live-groups'
import { settleBatch } from './settle'
import type { LiveEvent, SourceOf } from './source'

const LIVE_BATCH_MS = 40
/** A source with a window of its own waits for quiet, but no longer than this. */
const LIVE_BATCH_MAX_MS = 2000
/** Going from a list to one of its rows and back must not cost a new channel. */
const LIVE_LINGER_MS = 30_000

type Listener = (event: LiveEvent) => void

/** One source's live feed, and everyone who shows its rows. */
class Feed {
  readonly readers = new Set<{ readonly listener?: Listener }>()
  /** Those that share this feed, by their keys. */
  readonly sources = new Map<string, SourceOf<unknown>>()
  linger: ReturnType<typeof setTimeout> | undefined
  readonly #stopped = new AbortController()
  readonly #timer: BatchTimer
  readonly #unsubscribe: (() => void) | undefined
  #batch = emptyBatch()

  constructor(
    private readonly client: QueryClient,
    private readonly source: SourceOf<unknown>,
  ) {
    const windowMs = source.liveBatchMs ?? LIVE_BATCH_MS
    this.#timer = batchTimer(
      () => afterDrag(() => this.#flush()),
      windowMs,
      windowMs === LIVE_BATCH_MS ? windowMs : LIVE_BATCH_MAX_MS,
    )
    const hear = (event: LiveEvent) => this.#hear(event)
    const held = () => heldWholeList(client, source, this.#stopped.signal)
    this.#unsubscribe = source.liveGroup
      ? joinLiveGroup(client, source.liveGroup, hear)
      : source.subscribe?.(hear, { held })
  }

  stop(): void {
    this.#stopped.abort()
    this.#timer.cancel()
    this.#unsubscribe?.()
  }

  #hear(event: LiveEvent): void {
    if (this.#stopped.signal.aborted) return
    tellEach(this.readers, `${QUERY_LOG} a listener for live events threw`, ({ listener }) => listener?.(event))
    if (event.shape) {
      for (const { key } of this.sources.values()) void this.client.invalidateQueries({ queryKey: key })
      return
    }
    addToBatch(this.#batch, event, (row) => this.source.version(row))
    this.#timer.poke()
  }

  #flush(): void {
    const batch = this.#batch
    this.#batch = emptyBatch()
    for (const source of this.sources.values()) {
      settleBatch(this.client, source, batch).catch((failure) =>
        console.error(`${QUERY_LOG} live changes could not be shown; they appear on the next read`, failure),
      )
    }
  }
}

/**
 * Keeps the source's lists and rows up to date until the returned function is called. The listener gets every event as
 * it comes.
 */
export function joinLive<Row>(client: QueryClient, source: SourceOf<Row>, listener?: Listener): () => void {
  const feeds = stateOf(client, 'live', () => new Map<string, Feed>())
  const key = JSON.stringify(source.liveKey ?? source.key)
  const feed = getOrMake(feeds, key, () => new Feed(client, source))
  const reader = { listener }
  feed.sources.set(JSON.stringify(source.key), source)
  feed.readers.add(reader)
  clearTimeout(feed.linger)
  return () => {
    if (!feed.readers.delete(reader) || feed.readers.size > 0) return
    feed.linger = setTimeout(() => {
      feeds.delete(key)
      feed.stop()
    }, LIVE_LINGER_MS)
  }
}
