/*
 * Checks how refusals are read, and runs the log, the live stream and cancelling against agents
 * within the process, reached through an injected `fetch`. The last test asks the seen set
 * directly. `startedRun` gives the stream tests a run that has already been named.
 */
import { OrvekApiError } from '@quendal/backend'
import { createOrvekTransport } from '@quendal/backend/transport'
import { textFieldOf } from '@quendal/kit/unknown-value'
import { agentsInProcess } from '@quendal/local-platform/agents/in-process'
import { expect, test } from 'vitest'
import { eventUserMessage, isResumeConflict, readLiveStreamUnavailable, readServerCode } from '../requests'
import { postAndOpenStream } from '../streams'
import { cancelWorkflowRun, createSeenSet, rejoinWorkflowRun, streamRunEvents } from '.'

const refusal = (status: number, serverDetail: unknown) => new OrvekApiError({ status, path: '/', serverDetail })

test('a refusal is read from the inside out', () => {
  // The blank inner code has to be passed over and the outer `code` preferred to `details.error`,
  // while the run id comes from inside, with its blanks trimmed.
  const body = {
    detail: { code: ' ', run_id: ' r ' },
    details: { error: 'inner' },
    code: 'live_stream_unavailable',
    is_terminal: true,
  }
  expect(readServerCode(refusal(409, body))).toBe('live_stream_unavailable')
  expect(readLiveStreamUnavailable(refusal(409, body))).toEqual({ runId: 'r', reason: null, ended: true })
  // The same body under a 500 is not this refusal, and neither are a plain error or null.
  expect([refusal(500, body), new Error('no'), null].map(readLiveStreamUnavailable)).toEqual([null, null, null])
  expect(isResumeConflict(refusal(409, { error: 'resume_conflict' }))).toBe(true)
  // The message is found in a whole envelope or in bare data, and `user_message` goes before
  // `message`.
  expect(
    [{ event: 'error', data: { message: 'a' } }, { user_message: 'b', message: 'a' }, 5].map(eventUserMessage),
  ).toEqual(['a', 'b', null])
})

async function startedRun(lives = {}) {
  // `lives` is spread last, so a test can override the `answerLine` of 0.
  const { fetch: fetchImpl } = agentsInProcess({ answerLine: 0, ...lives })
  const credentials = { kind: 'scoped', token: 'ada' } as const
  const transport = createOrvekTransport({ baseUrl: 'https://agents.test', credentials, fetchImpl })
  const { events } = await postAndOpenStream(transport, '/workflows/demo/runs', { body: {} })
  let id = ''
  for await (const { data } of events) id = textFieldOf(data, 'run_id') || id
  return { transport, id }
}

test("a workflow's events are the same from its log and from its live stream, each handed on once", async () => {
  const { transport, id } = await startedRun()
  const [logged, live]: unknown[][] = [[], []]
  const collect = (list: unknown[] | undefined) => (event: unknown, seq: number | null) => void list?.push([seq, event])
  expect(await streamRunEvents(transport, id, { onEvent: collect(logged) })).toEqual({ ended: true })
  // One set serves both rejoins. The second brings the same events again, so `live` equals
  // `logged` only if the repeats are dropped.
  const seen = createSeenSet()
  for (let turn = 0; turn < 2; turn++) {
    const ended = await rejoinWorkflowRun(transport, id, { seen, onEvent: collect(live) })
    expect(ended).toEqual({ kind: 'ended', reason: 'complete', runStatus: 'completed' })
  }
  expect(live).toEqual(logged)
  expect(logged).toHaveLength(8)
  const rest: unknown[] = []
  // Of the eight events seven count as seen, so just the last one, at index 7, may arrive.
  await streamRunEvents(transport, id, { lastEventId: 7, onEvent: collect(rest) })
  expect(rest).toEqual(logged?.slice(7))
  expect(await rejoinWorkflowRun(transport, 'none', { seen })).toEqual({ kind: 'unavailable' })
})

test('a cancelled workflow ends, and whoever leaves is told of no failure', async () => {
  const { transport, id } = await startedRun({ answerLine: 1 })
  const leave = new AbortController()
  // Leaves at the first frame, from inside the reading; the promise must still resolve, not
  // reject.
  const left = streamRunEvents(transport, id, { signal: leave.signal, onFrame: () => leave.abort() })
  expect(await left).toEqual({ ended: false })
  const events: string[] = []
  // Not awaited yet, so that the cancelling happens while the reading is under way.
  const reading = streamRunEvents(transport, id, { onEvent: ({ event }) => events.push(String(event)) })
  await cancelWorkflowRun(transport, id, { mode: 'immediate' })
  // The array is filled from left to right: the reading has ended before the last event is looked
  // up.
  expect([await reading, events.at(-1)]).toEqual([{ ended: true }, 'run_cancelled'])
})

test('tokens are told apart by all that they name', () => {
  const seen = createSeenSet()
  const token = (item: number) => ({ event: 'node_stream', node_id: 'n', item_index: item, stream_seq: 1 })
  // All three carry the number 5, yet items 0 and 1 are both new; only the second token of item 0
  // is a repeat.
  expect([token(0), token(1), token(0)].map((event) => seen.isNewEvent(event, 5))).toEqual([true, true, false])
  // Without a number nothing can be recognized, so null is new both times, while the second 5 is
  // not.
  expect([null, null, 5, 5].map((seq) => seen.isNewEvent({}, seq))).toEqual([true, true, true, false])
})
