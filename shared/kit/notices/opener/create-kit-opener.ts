import type { GlobalSlotKey } from '../../values/global-slot'
import { armWarning, cancelWarning, type WarningOptions } from './no-host-warning'
import { type Entry, firstState, type OpenerHost, slotState } from './slot-state'

interface KitOpenerOptions<Request> extends WarningOptions {
  /** Requests with one key share one answer while it is pending. */
  readonly dedupeKey?: (request: Request) => string | null | undefined
}

export interface OpenOptions<Answer> {
  readonly signal?: AbortSignal
  /** What an abort answers, instead of rejecting. */
  readonly onAbortResolveWith?: Answer
}

export interface KitOpener<Request, Answer> {
  readonly slot: GlobalSlotKey
  open(request: Request, options?: OpenOptions<Answer>): Promise<Answer>
  /** Tells a lazily mounted host that it is needed. Answers the function that ends the listening. */
  onHostWanted(listener: () => void): () => void
  _registerHost(host: OpenerHost<Request, Answer>): void
  _unregisterHost(host: OpenerHost<Request, Answer>): void
  _hasHost(): boolean
  /** Forgets everything. Pending promises stay pending. */
  _reset(): void
}

function abortError(slot: string): Error {
  return Object.assign(new Error(`The ${slot} request was aborted before the user answered it.`), {
    name: 'AbortError',
  })
}

/**
 * Lets code that owns no dialog ask the person something. One host, mounted near the page's root, is shown the
 * requests and settles them; until it registers they wait. Openers of one slot share all that.
 */
export function createKitOpener<Request, Answer>(
  slot: GlobalSlotKey,
  options: KitOpenerOptions<Request> = {},
): KitOpener<Request, Answer> {
  const state = () => slotState<Request, Answer>(slot)

  /** A host or listener that throws must not cost the others their turn. */
  function call(who: string, run: () => void): void {
    try {
      run()
    } catch (error) {
      console.error(`[@quendal/kit/opener] ${who} of "${slot}" threw`, error)
    }
  }

  function show(host: OpenerHost<Request, Answer>, entry: Entry<Request, Answer>): void {
    call('the host', () => host.show(entry.request, entry.settle))
  }

  function tellWanted(listeners: readonly (() => void)[]): void {
    if (listeners.length > 0) state().hostToldAt ??= Date.now()
    for (const listener of listeners) call('a listener', listener)
  }

  function open(request: Request, { signal, onAbortResolveWith }: OpenOptions<Answer> = {}): Promise<Answer> {
    const dedupeKey = options.dedupeKey?.(request) ?? undefined
    const shared = dedupeKey === undefined ? undefined : state().inFlight.get(dedupeKey)
    if (shared) return shared.promise

    const { promise, resolve, reject } = Promise.withResolvers<Answer>()
    const entry: Entry<Request, Answer> = {
      request,
      dedupeKey,
      settled: false,
      settle: (answer) => end(() => resolve(answer)),
    }
    const abort = () =>
      end(() => (onAbortResolveWith === undefined ? reject(abortError(slot)) : resolve(onAbortResolveWith)))

    function end(answerCaller: () => void): void {
      if (entry.settled) return
      entry.settled = true
      signal?.removeEventListener('abort', abort)
      if (dedupeKey !== undefined && state().inFlight.get(dedupeKey)?.entry === entry)
        state().inFlight.delete(dedupeKey)
      state().queue = state().queue.filter((waiting) => waiting !== entry)
      if (state().queue.length === 0) cancelWarning(state())
      answerCaller()
    }

    if (signal?.aborted) {
      abort()
      return promise
    }
    signal?.addEventListener('abort', abort)
    if (dedupeKey !== undefined) state().inFlight.set(dedupeKey, { entry, promise })

    const { host } = state()
    if (host) show(host, entry)
    else {
      state().queue.push(entry)
      armWarning(slot, state(), options)
      tellWanted([...state().wanted])
    }
    return promise
  }

  return {
    slot,
    open,
    onHostWanted(listener) {
      state().wanted.add(listener)
      if (!state().host && state().queue.length > 0) tellWanted([listener])
      return () => void state().wanted.delete(listener)
    },
    _registerHost(host) {
      Object.assign(state(), { host, warned: false, hostToldAt: undefined })
      cancelWarning(state())
      for (const entry of state().queue.splice(0)) if (!entry.settled) show(host, entry)
    },
    _unregisterHost(host) {
      if (state().host === host) state().host = undefined
    },
    _hasHost: () => state().host !== undefined,
    _reset() {
      cancelWarning(state())
      Object.assign(state(), firstState())
    },
  }
}
