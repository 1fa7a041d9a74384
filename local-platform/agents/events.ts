import type { Log } from './log'

const encoder = new TextEncoder()

/**
 * A log as server-sent events, from behind the last one that the reader has seen. An entry's number is its place in the
 * log, counted from 1. The last frame is "end".
 */
export function eventStreamOf<Entry>(
  log: Log<Entry>,
  request: Request,
  name: string,
  { dataOf, endData }: { readonly dataOf: (entry: Entry) => unknown; readonly endData: () => unknown },
): Response {
  const seen = Number(request.headers.get('last-event-id') ?? 0)
  let seq = seen
  const events = log.stream((entry) => `event: ${name}\nid: ${++seq}\ndata: ${JSON.stringify(dataOf(entry))}\n\n`, seen)
  const end = new TransformStream<Uint8Array, Uint8Array>({
    flush: (controller) => controller.enqueue(encoder.encode(`event: end\ndata: ${JSON.stringify(endData())}\n\n`)),
  })
  return new Response(events.pipeThrough(end), { headers: { 'content-type': 'text/event-stream' } })
}
