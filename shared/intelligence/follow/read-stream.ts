/*
 * Pulls one stream line by line, hands each envelope to a listener and reports how the reading
 * ended: aborted, dropped with details for diagnosis, or stopped by a listener that threw. Each
 * wait for a line races the iterator against the abort signal, the silence watch and the offline
 * event, which share one settle function. When the reader gives up first, it cuts the request and
 * leaves the iterator; its own listeners and timer are removed on every way out.
 */
import type { RunStreamEnvelope } from '../streams/envelope'
import { isPageHidden, onPageOffline, onVisibility } from './page-signs'
import { isLate, type Silence, watchSilence } from './silence'

export type StreamSource = 'first' | 'rejoin'

export type DropReason = 'silent' | 'offline' | 'closed' | 'failed'

export interface DropInfo {
  /** How late the timer of the silence fired. */
  readonly lateMs: number | null
  /** How often a late timer was given more time. */
  readonly graces: number
  /**
   * True when the final timer was late or an earlier late one had already earned a grace.
   */
  readonly late: boolean
  /** Since the last line, or since the reading began. */
  readonly sinceFrameMs: number
  readonly hidden: boolean | null
  readonly hiddenSinceFrame: boolean
  readonly frames: number
  readonly lastEvent: string | null
  readonly source: StreamSource
  readonly silenceMs: number
}

/** One stream of a run, and what cuts its request. */
export interface OpenStream {
  readonly events: AsyncIterable<RunStreamEnvelope>
  readonly wire?: AbortController
}

interface StreamReading {
  readonly source: StreamSource
  /** 0 watches neither silence nor network. */
  readonly silenceMs: number
  readonly signal: AbortSignal | undefined
  readonly onEnvelope: (envelope: RunStreamEnvelope) => void
}

type StreamEnd =
  | { readonly kind: 'aborted' }
  | { readonly kind: 'dropped'; readonly reason: DropReason; readonly info: DropInfo }
  | { readonly kind: 'threw'; readonly error: unknown }

type Next =
  | { readonly kind: 'line'; readonly envelope: RunStreamEnvelope }
  | { readonly kind: 'aborted' }
  | { readonly kind: DropReason; readonly silence?: Silence }

const CUT_BECAUSE = {
  aborted: 'The follower was stopped.',
  silent: 'The stream went silent.',
  offline: 'The browser lost its network.',
} as const

/** Reads one stream until it ends, breaks, falls silent or isn't wanted any more. */
export async function readStream(stream: OpenStream, reading: StreamReading): Promise<StreamEnd> {
  const { source, silenceMs, signal, onEnvelope } = reading
  const events = stream.events[Symbol.asyncIterator]()
  let frames = 0
  let lastEvent: string | null = null
  let frameAt = performance.now()
  let hiddenSinceFrame = isPageHidden() === true
  /** Ends the wait for the next line. */
  let settle: (next: Next) => void = () => {}
  // The first interruption is kept and wins over later ones. It may come while no wait is open,
  // when settle belongs to a finished promise; the next wait then returns it at once.
  let interruption: Next | undefined

  function interrupt(next: Next) {
    interruption ??= next
    settle(interruption)
  }
  const abort = () => interrupt({ kind: 'aborted' })
  const watch = silenceMs > 0 ? watchSilence(silenceMs, (silence) => interrupt({ kind: 'silent', silence })) : undefined
  const leave = [
    silenceMs > 0 ? onPageOffline(() => interrupt({ kind: 'offline' })) : () => {},
    onVisibility(() => {
      hiddenSinceFrame ||= isPageHidden() === true
    }),
    () => signal?.removeEventListener('abort', abort),
    () => watch?.stop(),
  ]
  signal?.addEventListener('abort', abort, { once: true })
  // A signal that is already aborted fires no event, so it is asked here; the first wait then ends
  // without pulling a line.
  if (signal?.aborted) abort()

  function next(): Promise<Next> {
    return new Promise((resolve) => {
      settle = resolve
      if (interruption) return resolve(interruption)
      watch?.restart()
      // After an interruption this call may still finish or reject. Its resolve then has no
      // effect, and the rejection counts as handled.
      events.next().then(
        ({ done, value }) => resolve(done ? { kind: 'closed' } : { kind: 'line', envelope: value }),
        () => resolve({ kind: 'failed' }),
      )
    })
  }

  function cut(reason: string) {
    // The request goes first: an async generator queues return() behind a pending next(), which
    // has to end before the generator can be left.
    stream.wire?.abort(new Error(reason))
    // The generator frees its connection when it is left.
    events.return?.()?.catch(() => {})
  }

  try {
    for (;;) {
      const come = await next()
      if (come.kind === 'line') {
        try {
          onEnvelope(come.envelope)
        } catch (error) {
          cut('A frame listener threw.')
          return { kind: 'threw', error }
        }
        frames += 1
        lastEvent = come.envelope.event
        frameAt = performance.now()
        hiddenSinceFrame = isPageHidden() === true
        continue
      }
      // An abort can also show up as a closed or failed stream, so the signal is asked again
      // before anything is called a drop.
      if (come.kind === 'aborted' || signal?.aborted) {
        cut(CUT_BECAUSE.aborted)
        return { kind: 'aborted' }
      }
      // A closed or failed stream has ended by itself and needs no cut.
      if (come.kind === 'silent' || come.kind === 'offline') cut(CUT_BECAUSE[come.kind])
      const { silence } = come
      const hidden = isPageHidden()
      const info: DropInfo = {
        lateMs: silence?.lateMs ?? null,
        graces: silence?.graces ?? 0,
        late: silence !== undefined && (silence.graces > 0 || isLate(silence)),
        sinceFrameMs: Math.round(performance.now() - frameAt),
        hidden,
        hiddenSinceFrame: hiddenSinceFrame || hidden === true,
        frames,
        lastEvent,
        source,
        silenceMs,
      }
      return { kind: 'dropped', reason: come.kind, info }
    }
  } finally {
    for (const stop of leave) stop()
  }
}
