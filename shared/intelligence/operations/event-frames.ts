/** One frame of a stream of server-sent events. */
export interface RunEventsFrame {
  readonly event: string
  readonly id: string | null
  /** The id, when it is a whole number. */
  readonly seq: number | null
  /** Null for a frame that only shows that the stream is alive. */
  readonly data: string | null
}

const FRAME_END = /\r\n\r\n|\n\n|\r\r/g
const LONGEST_FRAME_END = 4

function parseFrame(text: string): RunEventsFrame {
  let event = 'message'
  let id: string | null = null
  const data: string[] = []
  for (const line of text.split(/\r\n|\n|\r/)) {
    if (line.startsWith('event:')) event = line.slice('event:'.length).trim()
    if (line.startsWith('id:')) id = line.slice('id:'.length).trim()
    if (line.startsWith('data:')) data.push(line.slice('data:'.length).replace(/^ /, ''))
  }
  const seq = id !== null && /^\d+$/.test(id) ? Number(id) : null
  return { event, id, seq, data: data.length > 0 ? data.join('\n') : null }
}

/**
 * The frames of a stream, as soon as each is whole. The libraries for this drop frames without data, and the last frame
 * of a run may have none.
 */
export async function* readEventFrames(
  stream: ReadableStream<Uint8Array>,
  { onIncomplete }: { readonly onIncomplete?: (rest: string) => void } = {},
): AsyncGenerator<RunEventsFrame, void> {
  const reader = stream.getReader()
  const decoder = new TextDecoder()
  let rest = ''
  let hasEnded = false
  try {
    while (!hasEnded) {
      const { done, value } = await reader.read()
      hasEnded = done
      const end = new RegExp(FRAME_END)
      // The end of a frame may have begun with the last piece.
      end.lastIndex = Math.max(0, rest.length - LONGEST_FRAME_END)
      rest += done ? decoder.decode() : decoder.decode(value, { stream: true })
      let read = 0
      for (let found = end.exec(rest); found; found = end.exec(rest)) {
        const frame = parseFrame(rest.slice(read, found.index))
        read = found.index + found[0].length
        yield frame
      }
      rest = rest.slice(read)
    }
    if (rest !== '') onIncomplete?.(rest)
  } finally {
    // Whoever leaves early frees the connection.
    if (!hasEnded) reader.cancel().catch(() => {})
    reader.releaseLock()
  }
}
