import { fieldOf } from '@quendal/kit/unknown-value'
import type { RunStreamEnvelope } from './envelope'
import { createNdjsonFramer, type FramerCallbacks } from './framer'
import { yieldToPage } from './yield-to-page'

export interface ReadOptions extends FramerCallbacks {
  /** Ends the reading. What was read already is still handed out. */
  readonly signal?: AbortSignal
  /** How many envelopes are read ahead of whoever takes them. */
  readonly maxReadAhead?: number
}

const READ_AHEAD = 64
const LONGEST_WORK_MS = 8

/** One side waits here for the other. */
class Turnstile {
  #pass = () => {}

  wait(): Promise<void> {
    return new Promise((resolve) => {
      this.#pass = resolve
    })
  }

  open(): void {
    this.#pass()
  }
}

/** The envelopes of a stream, read as fast as they are taken and never for so long that the page stands still. */
export function readRunStreamEnvelopes(
  stream: ReadableStream<Uint8Array>,
  options: ReadOptions = {},
): AsyncGenerator<RunStreamEnvelope, void> {
  const { maxReadAhead = READ_AHEAD } = options
  if (!Number.isSafeInteger(maxReadAhead) || maxReadAhead < 1) {
    throw new RangeError('maxReadAhead must be a positive safe integer')
  }
  return read(stream, { ...options, maxReadAhead })
}

async function* read(
  stream: ReadableStream<Uint8Array>,
  { signal, maxReadAhead, ...callbacks }: ReadOptions & { readonly maxReadAhead: number },
): AsyncGenerator<RunStreamEnvelope, void> {
  const framer = createNdjsonFramer(callbacks)
  // The page engine cannot iterate over a stream, so it is read by its reader.
  const reader = stream.getReader()
  const queue: RunStreamEnvelope[] = []
  const [room, news] = [new Turnstile(), new Turnstile()]
  let failure: { readonly error: unknown } | undefined
  let hasLeft = false
  let hasEnded = false
  const isOver = () => hasLeft || signal?.aborted === true

  /** False when nobody wants any more. */
  async function hasRoom() {
    while (queue.length >= maxReadAhead && !isOver()) await room.wait()
    return !isOver()
  }

  async function produce() {
    while (await hasRoom()) {
      const { done, value } = await reader.read()
      if (isOver()) return
      let workingSince = performance.now()
      for (const envelope of done ? framer.finish() : framer.iterateBytes(value)) {
        if (!(await hasRoom())) return
        queue.push(envelope)
        news.open()
        if (performance.now() - workingSince < LONGEST_WORK_MS) continue
        await yieldToPage()
        workingSince = performance.now()
      }
      if (done) return
    }
  }

  function cancel(reason?: unknown) {
    // A stream that has failed or ended needs no cancelling.
    reader.cancel(reason).catch(() => {})
    room.open()
    news.open()
  }
  const abort = () => cancel(signal?.reason)
  if (signal?.aborted) abort()
  signal?.addEventListener('abort', abort, { once: true })

  const producing = produce()
    .catch((error: unknown) => {
      if (!isOver() && fieldOf(error, 'name') !== 'AbortError') failure = { error }
    })
    .finally(() => {
      hasEnded = true
      reader.releaseLock()
      news.open()
    })
  try {
    for (;;) {
      const envelope = queue.shift()
      if (envelope) {
        room.open()
        yield envelope
      } else if (hasEnded) break
      else await news.wait()
    }
    if (failure) throw failure.error
  } finally {
    hasLeft = true
    signal?.removeEventListener('abort', abort)
    if (!hasEnded) cancel()
    await producing
  }
}
