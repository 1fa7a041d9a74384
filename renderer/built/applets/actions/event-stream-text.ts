// The server may answer an action with a stream of events, in either of two forms. It is short, and read as a whole.
import { readEventFrames } from '@quendal/intelligence/operations/event-frames'
import { parseRunStreamEnvelope, type RunStreamEnvelope } from '@quendal/intelligence/streams/envelope'
import { createNdjsonFramer } from '@quendal/intelligence/streams/framer'
import { parseJson } from '@quendal/kit/parse-json'

const SERVER_SENT = /^\s*(?:event|data|id|retry)?:/

const firstLineOf = (body: string) => body.trimStart().split('\n', 1)[0] ?? ''

export function isEventStream(contentType: string | null, body: string): boolean {
  if (/ndjson|event-stream/i.test(contentType ?? '') || SERVER_SENT.test(body)) return true
  return parseRunStreamEnvelope(parseJson(firstLineOf(body))) !== null
}

export async function readEnvelopes(body: string): Promise<readonly RunStreamEnvelope[]> {
  if (!SERVER_SENT.test(body)) {
    const framer = createNdjsonFramer()
    return [...framer.pushText(body), ...framer.finish()]
  }
  const envelopes: RunStreamEnvelope[] = []
  // Its last frame may lack the blank line.
  for await (const { event, data } of readEventFrames(new Blob([body, '\n\n']).stream())) {
    const parsed = parseJson(data ?? '')
    envelopes.push(parseRunStreamEnvelope(parsed) ?? { event, data: parsed })
  }
  return envelopes
}
