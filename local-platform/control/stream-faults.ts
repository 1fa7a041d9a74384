export type StreamFaultKind =
  /** The connection is cut, between two lines, within one, or within a character. */
  | 'cut'
  | 'cut-in-line'
  | 'cut-in-character'
  /** It ends well, but for the lines that are missing. */
  | 'end'
  /** Nothing more comes, until `release()`. */
  | 'silence'
  /** Every further line comes twice. */
  | 'twice'
  /** The next two lines change places. */
  | 'swapped'
  /** Lines that nobody can read come in between. */
  | 'noise'

export interface StreamFault {
  readonly kind: 'stream'
  readonly fault: StreamFaultKind
  /** How many lines come through first. */
  readonly after: number
}

const NOISE = '{"event":\n[1,2]\n\n{"event":"no-such-event","data":7}\nnonsense\n'
const LINE_FEED = 10
const encoder = new TextEncoder()

/** Cuts the bytes into lines, each with its line feed. */
function lineCutter(): TransformStream<Uint8Array, Uint8Array> {
  let rest = new Uint8Array()
  return new TransformStream({
    transform(chunk, controller) {
      const bytes = new Uint8Array([...rest, ...chunk])
      let start = 0
      for (let end = bytes.indexOf(LINE_FEED); end !== -1; end = bytes.indexOf(LINE_FEED, start)) {
        controller.enqueue(bytes.slice(start, end + 1))
        start = end + 1
      }
      rest = bytes.slice(start)
    },
    flush: (controller) => void (rest.length > 0 && controller.enqueue(rest)),
  })
}

const CUT = new TypeError('The connection was cut')

/** Where a line can be cut so that half a character is left; its middle when all its characters are short. */
function insideCharacter(line: Uint8Array): number {
  const first = line.findIndex((byte) => byte >= 0xc0)
  return first === -1 ? line.length >> 1 : first + 1
}

/** A stream on its way. A fault that it gets later holds from there on. */
export interface StreamOnItsWay {
  /** How many lines have come through. */
  lines: number
  fault?: Pick<StreamFault, 'fault' | 'after'>
  /** What follows a silence. */
  readonly released: () => Promise<'go-on' | 'cut'>
  readonly onEnd?: () => void
}

/** The response with its lines spoilt. */
export const withStreamFault = (response: Response, fault: StreamFault, released: Promise<'go-on' | 'cut'>): Response =>
  spoiltStream(response, { lines: 0, fault, released: () => released })

export function spoiltStream(response: Response, stream: StreamOnItsWay): Response {
  if (!response.body) return response
  let heldBack: Uint8Array | undefined
  const spoil = new TransformStream<Uint8Array, Uint8Array>({
    async transform(line, controller) {
      stream.lines += 1
      const { lines: count, fault: { fault, after } = { fault: null, after: 0 } } = stream
      if (fault === null || count <= after) return controller.enqueue(line)
      switch (fault) {
        case 'end':
          return controller.terminate()
        case 'cut-in-line':
          controller.enqueue(line.slice(0, line.length >> 1))
          break
        case 'cut-in-character':
          controller.enqueue(line.slice(0, insideCharacter(line)))
          break
        case 'silence':
          if (count === after + 1 && (await stream.released()) === 'cut') return controller.error(CUT)
          return controller.enqueue(line)
        case 'twice':
          controller.enqueue(line)
          return controller.enqueue(line)
        case 'noise':
          if (count === after + 1) controller.enqueue(encoder.encode(NOISE))
          return controller.enqueue(line)
        case 'swapped':
          if (count === after + 1) heldBack = line
          else controller.enqueue(line)
          if (count === after + 2 && heldBack) controller.enqueue(heldBack)
          return
      }
      // What was sent before the cut has to leave first.
      await new Promise((resolve) => setTimeout(resolve))
      controller.error(CUT)
    },
    flush(controller) {
      if (heldBack && stream.lines === (stream.fault?.after ?? 0) + 1) controller.enqueue(heldBack)
      stream.onEnd?.()
    },
  })
  return new Response(response.body.pipeThrough(lineCutter()).pipeThrough(spoil), response)
}
