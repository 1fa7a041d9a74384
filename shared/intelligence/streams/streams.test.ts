/*
 * These tests drive the line parser, the framer, the reader and the request helpers through the
 * folder's index. Hand-made byte streams and a transport with one fixed response stand in for the
 * network. The reader tests watch both ends at once: the envelopes that come out, and how often
 * the source was pulled or whether it was cancelled.
 */
import { OrvekApiError } from '@quendal/backend'
import { expect, test, vi } from 'vitest'
import {
  createNdjsonFramer,
  openRunStream,
  parseRunStreamEnvelope,
  postForStream,
  readRunStreamEnvelopes,
  requestAgentJson,
} from '.'

// A full `event` wins over the short form, and its `data` is kept even when null. Optional fields
// of the wrong type are dropped without costing the line, while a short event needs a string `t`,
// which may be empty. The `constructor` row holds because short names are looked up in a Map,
// where inherited object keys are not found.
test.each<[unknown, unknown]>([
  [
    { event: 'chunk', e: 'r', t: 'a', data: null },
    { event: 'chunk', data: null },
  ],
  [{ event: 'end', more: 1 }, { event: 'end' }],
  [
    { e: 'c', t: 'a', stream_id: 7, stream_seq: 3 },
    { event: 'chunk', data: { text: 'a' }, stream_seq: 3 },
  ],
  [
    { e: 'r', t: '', stream_id: 's', stream_seq: '3', latency_mark: 'm' },
    { event: 'reasoning_chunk', data: { text: '' }, stream_id: 's', latency_mark: 'm' },
  ],
  [{ e: 'c', t: 1 }, null],
  [{ e: 'constructor', t: 'a' }, null],
  [{ event: 5 }, null],
  [[], null],
  [null, null],
])('the line %j', (line, envelope) => expect(parseRunStreamEnvelope(line)).toEqual(envelope))

test('lines are read one by one, whatever is wrong with their neighbours', () => {
  const told: unknown[] = []
  const framer = createNdjsonFramer({
    onMalformedLine: ({ line, lineNumber, atCompletion }) => told.push([line, lineNumber, atCompletion]),
    onUnknownEnvelope: (value) => told.push(value),
  })
  // Six lines: the first ends in a carriage return, which is trimmed, the second is blank, and the
  // last has no line feed, so only `finish` gives it out.
  const bytes = new TextEncoder().encode('{"e":"c","t":"é"}\r\n\n{nonsense\n[1]\n{"e":"c","t":"💧"}\n{"event":"end"}')
  // Pushing single bytes splits the two bytes of é and the four of the emoji, so the decoder has
  // to keep partial characters between calls.
  const envelopes = Array.from(bytes, (_, at) => framer.pushBytes(bytes.subarray(at, at + 1))).flat()
  expect([...envelopes, ...framer.finish()]).toEqual([
    { event: 'chunk', data: { text: 'é' } },
    { event: 'chunk', data: { text: '💧' } },
    { event: 'end' },
  ])
  expect(told).toEqual([['{nonsense', 3, false], [1]])
  expect(() => framer.finish()).toThrow('Orvek NDJSON framer is already finished')
})

const encoder = new TextEncoder()
const line = (text: string) => encoder.encode(`{"e":"c","t":"${text}"}\n`)

/** A stream that hands out these chunks, one for each time it is asked. */
function streamOf(chunks: readonly (Uint8Array | Error)[], { endless = false } = {}) {
  // With a high-water mark of 0 the source is pulled only for a waiting read, so `pulled` counts
  // reads, including the one that finds the end.
  const seen = { pulled: 0, cancelled: undefined as unknown }
  const stream = new ReadableStream<Uint8Array>(
    {
      pull(controller) {
        const chunk = chunks[seen.pulled++]
        if (chunk instanceof Error) controller.error(chunk)
        else if (chunk) controller.enqueue(chunk)
        else if (!endless) controller.close()
        // A pull that never settles keeps the stream open and silent, so that only a cancel can
        // end it.
        return chunk || !endless ? undefined : new Promise(() => {})
      },
      cancel(reason) {
        seen.cancelled = reason ?? 'cancelled'
      },
    },
    { highWaterMark: 0 },
  )
  return { stream, seen }
}

/**
 * Breaking out at `upTo` calls the generator's `return`, which runs the reader's clean-up before
 * the loop is left.
 */
const textsOf = async (events: AsyncIterable<{ data?: unknown }>, upTo = Number.POSITIVE_INFINITY) => {
  const texts: unknown[] = []
  for await (const { data } of events) {
    texts.push((data as { text: string }).text)
    if (texts.length === upTo) break
  }
  return texts
}

test('what was read before a failure is handed out before it', async () => {
  const { stream } = streamOf([line('a'), new Error('gone')])
  const events = readRunStreamEnvelopes(stream)
  expect((await events.next()).value).toMatchObject({ data: { text: 'a' } })
  await expect(events.next()).rejects.toThrow('gone')
})

test('an abort hands out what was read and ends without a failure', async () => {
  const { stream, seen } = streamOf([encoder.encode('{"e":"c","t":"a"}\n'.repeat(10))], { endless: true })
  const stop = new AbortController()
  const read = vi.fn()
  const events = readRunStreamEnvelopes(stream, { signal: stop.signal, onValidEnvelope: read })
  await events.next()
  await expect.poll(() => read).toHaveBeenCalledTimes(10)
  // The callback fires when a line is parsed, just before its envelope is queued. This turn of the
  // timer lets the tenth one reach the queue.
  await new Promise((resolve) => setTimeout(resolve))
  stop.abort('enough')
  // Ten were read and one was taken above, so nine are left.
  expect(await textsOf(events)).toHaveLength(9)
  expect(seen.cancelled).toBe('enough')
})

test('a reader that leaves cancels the stream, and no more is read ahead than allowed', async () => {
  const { stream, seen } = streamOf(Array.from({ length: 50 }, () => line('a')))
  const events = readRunStreamEnvelopes(stream, { maxReadAhead: 3 })
  expect(await textsOf(events, 2)).toEqual(['a', 'a'])
  // Two envelopes taken and three queued make at most five pulls, so the bound leaves one to
  // spare. The lock is already gone because leaving waits for the producing side to finish.
  expect([seen.cancelled, seen.pulled <= 6, stream.locked]).toEqual(['cancelled', true, false])
  // The range is checked in a plain function, so the error comes from the call itself and not from
  // the first `next`.
  expect(() => readRunStreamEnvelopes(stream, { maxReadAhead: 0 })).toThrow(RangeError)
})

const transportWith = (response: Response) => ({ fetch: async () => response })

test('a stream names its run and its conversation', async () => {
  const headers = { 'X-Request-ID': 'r', 'x-conversation-id': 'c' }
  const response = await postForStream(transportWith(new Response('{"e":"c","t":"a"}', { headers })), '/ai', {
    body: {},
  })
  const { requestId, conversationId, events } = openRunStream(response)
  expect([requestId, conversationId, await textsOf(events)]).toEqual(['r', 'c', ['a']])
})

test('a refusal carries what the server said, and a stream needs a body', async () => {
  const refusal = Response.json({ error: 'run_in_flight', message: 'One at a time.' }, { status: 409 })
  const refused = await requestAgentJson(transportWith(refusal), '/ai').catch((failure) => failure)
  expect(refused).toBeInstanceOf(OrvekApiError)
  expect(refused).toMatchObject({ status: 409, code: 'run_in_flight', message: 'One at a time.', path: '/ai' })
  // The status is 200 here, so it is the null body alone that is refused.
  await expect(postForStream(transportWith(new Response(null)), '/ai')).rejects.toMatchObject({
    code: 'missing_response_body',
    message: 'The streaming response carried no body.',
  })
})
