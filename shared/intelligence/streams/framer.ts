import { parseRunStreamEnvelope, type RunStreamEnvelope } from './envelope'

interface FramedLine {
  readonly line: string
  /** Counted from 1, with the blank ones. */
  readonly lineNumber: number
  /** The stream ended without a line feed behind it. */
  readonly atCompletion: boolean
}

/** What is heard of single lines. A line that cannot be read never stops the stream. */
export interface FramerCallbacks {
  readonly onValidEnvelope?: (
    line: FramedLine & { readonly raw: unknown; readonly envelope: RunStreamEnvelope },
  ) => void
  readonly onMalformedLine?: (line: FramedLine & { readonly error: unknown }) => void
  readonly onUnknownEnvelope?: (value: unknown) => void
}

export interface NdjsonFramer {
  /** The envelopes that this text completes. */
  pushText(text: string): RunStreamEnvelope[]
  pushBytes(bytes: Uint8Array): RunStreamEnvelope[]
  /** The same as `pushBytes`, one by one as they are parsed. */
  iterateBytes(bytes: Uint8Array): Generator<RunStreamEnvelope, void>
  /** What the last line holds, if it has no line feed. */
  finish(): RunStreamEnvelope[]
}

const DECODE_SLICE = 65_536

/** Cuts a stream into lines, and reads each as an envelope. */
export function createNdjsonFramer(callbacks: FramerCallbacks = {}): NdjsonFramer {
  const decoder = new TextDecoder()
  /** The pieces of the line that has not ended. They are joined once, so that a long line is not read again and again. */
  let unfinished: string[] = []
  let lineNumber = 0
  let isFinished = false

  function refuseAfterFinish() {
    if (isFinished) throw new Error('Orvek NDJSON framer is already finished')
  }

  function readLine(text: string, atCompletion: boolean): RunStreamEnvelope | null {
    lineNumber += 1
    const line = text.trim()
    if (line === '') return null
    const framed = { line, lineNumber, atCompletion }
    let raw: unknown
    try {
      raw = JSON.parse(line)
    } catch (error) {
      callbacks.onMalformedLine?.({ ...framed, error })
      return null
    }
    const envelope = parseRunStreamEnvelope(raw)
    if (envelope) callbacks.onValidEnvelope?.({ ...framed, raw, envelope })
    else callbacks.onUnknownEnvelope?.(raw)
    return envelope
  }

  function* take(text: string) {
    const pieces = text.split('\n')
    const rest = pieces.pop() ?? ''
    for (const piece of pieces) {
      const line = unfinished.join('') + piece
      unfinished = []
      const envelope = readLine(line, false)
      if (envelope) yield envelope
    }
    if (rest !== '') unfinished.push(rest)
  }

  function* iterate(bytes: Uint8Array) {
    for (let start = 0; start < bytes.length; start += DECODE_SLICE) {
      yield* take(decoder.decode(bytes.subarray(start, start + DECODE_SLICE), { stream: true }))
    }
  }

  return {
    pushText(text) {
      refuseAfterFinish()
      return [...take(decoder.decode() + text)]
    },
    pushBytes(bytes) {
      refuseAfterFinish()
      return [...iterate(bytes)]
    },
    iterateBytes(bytes) {
      refuseAfterFinish()
      return iterate(bytes)
    },
    finish() {
      refuseAfterFinish()
      isFinished = true
      const envelopes = [...take(decoder.decode())]
      const last = unfinished.length > 0 ? readLine(unfinished.join(''), true) : null
      unfinished = []
      return last ? [...envelopes, last] : envelopes
    },
  }
}
