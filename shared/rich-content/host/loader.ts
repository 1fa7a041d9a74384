import { announceChunkLoadRecovered, loadWithRecovery, reportChunkLoadError } from '@quendal/kit/chunk-loading'
import { formatDuration } from '@quendal/kit/format-time'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { useSyncExternalStore } from 'react'
import { subscribeHost, tellHostChanged } from './store'

export const HOST_LOADER_TIMEOUT_MS = 15_000
export const HOST_LOADER_MIN_TIMEOUT_MS = 1000
const SOURCE = 'rich-content-host-loader'

export interface HostLoaderFailure {
  readonly reason: 'timeout' | 'rejected'
  readonly timeoutMs: number
  readonly error: unknown
}

/** Registers the embedding's capabilities later. The members that may change are kept by rich content. */
export interface RichContentHostLoader {
  /** Resolves once the capabilities are registered. It runs again after a failed load of its code. */
  readonly load: () => Promise<unknown>
  readonly timeoutMs?: number | (() => number)
  readonly onFailure?: (failure: HostLoaderFailure) => void
  /** Of the one run. It never rejects. */
  promise?: Promise<void>
  settled?: boolean
  failed?: boolean
  failure?: HostLoaderFailure
}

// Plain properties instead of `globalSlot`, since their values are replaced.
const LOADER: unique symbol = Symbol.for('quendal.rich-content.host.loader')
const FAILURE_REPORTED: unique symbol = Symbol.for('quendal.rich-content.host.loader.announced')

const slots = globalThis as { [LOADER]?: RichContentHostLoader; [FAILURE_REPORTED]?: boolean }

/** Whoever reads the host waits for this loader, within its limit, before it falls back. */
export function announceHostLoader(loader: RichContentHostLoader): void {
  slots[LOADER] = loader
}

function timeLimitOf({ timeoutMs }: RichContentHostLoader): number {
  const limit = typeof timeoutMs === 'function' ? nullIfThrown(timeoutMs) : timeoutMs
  return Number.isFinite(limit) && Number(limit) >= HOST_LOADER_MIN_TIMEOUT_MS ? Number(limit) : HOST_LOADER_TIMEOUT_MS
}

function timeoutError(limit: number): Error {
  const error = new Error(
    `Loading chunk of the rich-content host failed: it did not load within ${formatDuration(limit, { style: 'compact' })}.`,
  )
  error.name = 'ChunkLoadError'
  return error
}

const COMPLAINTS = {
  timeout: 'The host loader did not settle in time; the engine runs on its bare defaults.',
  rejected: 'The host loader failed; the engine runs on its bare defaults.',
} as const

function run(loader: RichContentHostLoader): Promise<void> {
  const { promise, resolve } = Promise.withResolvers<void>()
  const timeoutMs = timeLimitOf(loader)
  const timer = setTimeout(() => fail('timeout', timeoutError(timeoutMs)), timeoutMs)
  let loading: Promise<void> | undefined

  /** The load that runs or has succeeded, else a new one. */
  function load(): Promise<void> {
    loading ??= loadWithRecovery(loader.load).then(land, (error: unknown) => {
      loading = undefined
      throw error
    })
    return loading
  }

  function land(): void {
    clearTimeout(timer)
    if (slots[FAILURE_REPORTED]) {
      slots[FAILURE_REPORTED] = false
      announceChunkLoadRecovered(SOURCE)
    }
    loader.settled = true
    loader.failed = false
    const current = slots[LOADER]
    // A later loader may have failed meanwhile. What this one has registered serves that one's readers too.
    if (current?.settled) current.failed = false
    tellHostChanged()
    resolve()
  }

  function fail(reason: HostLoaderFailure['reason'], error: unknown): void {
    clearTimeout(timer)
    const failure = { reason, timeoutMs, error }
    Object.assign(loader, { settled: true, failed: true, failure })
    console.error(`[@quendal/rich-content] ${COMPLAINTS[reason]}`, error)
    if (reason === 'timeout' || slots[LOADER] === loader) {
      slots[FAILURE_REPORTED] = true
      reportChunkLoadError(error, { source: SOURCE, standIn: true, retry: load })
    }
    tellHostChanged()
    try {
      loader.onFailure?.(failure)
    } catch (thrown) {
      console.error("[@quendal/rich-content] The host loader's onFailure threw.", thrown)
    }
    resolve()
  }

  // Not at once: the first reader may be a component in the middle of its draw, and what registers tells all others.
  queueMicrotask(() =>
    load().catch((error: unknown) => {
      if (!loader.settled) fail('rejected', error)
    }),
  )
  return promise
}

/** Starts the loader at the first call. Nothing when none is announced or it has settled. */
export function awaitHostLoader(): Promise<void> | undefined {
  const loader = slots[LOADER]
  if (!loader || loader.settled) return undefined
  loader.promise ??= run(loader)
  return loader.promise
}

export function isHostLoaderSettled(): boolean {
  const loader = slots[LOADER]
  return !loader || loader.settled === true
}

/** For React's `use`. Nothing when no loader is announced. */
export function hostLoaderSuspense(): Promise<void> | undefined {
  const pending = awaitHostLoader()
  const loader = slots[LOADER]
  if (pending || !loader) return pending
  loader.promise ??= Promise.resolve()
  // Without this `use` suspends once more, even on a promise that has long been settled.
  return Object.assign(loader.promise, { status: 'fulfilled', value: undefined })
}

export function useHostLoaderSettled(): boolean {
  return useSyncExternalStore(subscribeHost, isHostLoaderSettled, () => false)
}
