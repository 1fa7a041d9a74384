import type { JobRunEvent } from '@quendal/applets/contract'
import { applyRunFrame, initialFrameState } from '@quendal/intelligence/frames'
import type { RunStreamEnvelope } from '@quendal/intelligence/streams'
import { createTurnStore, turnVisibleText } from '@quendal/intelligence/turn'
import { expect, test } from 'vitest'
import { jsonPrefixTest } from './json-prefix'
import { RunTranslator } from './run-translator'

const STREAM_CLOSED: RunStreamEnvelope = { event: 'closed' }

/** Takes the lines of a run as the engine does, and tells what applets hear of each. */
function translated(): (line: RunStreamEnvelope) => readonly JobRunEvent[] {
  const translator = new RunTranslator()
  const message = createTurnStore()
  let frames = initialFrameState(null)
  return (line) => {
    if (line === STREAM_CLOSED) return translator.close()
    const read = applyRunFrame(frames, line)
    if (read.state === frames) return []
    frames = read.state
    for (const event of read.message) message.apply(event)
    if (read.run.some(({ type }) => type === 'settled')) message.apply({ type: 'complete' })
    return [...translator.grow(turnVisibleText(message.getSnapshot())), ...translator.translate(line)]
  }
}

const chunk = (text: string): RunStreamEnvelope => ({ event: 'chunk', data: { text } })
const line = (event: string, data: object): RunStreamEnvelope => ({ event, data })
const completion = (status = 'success', result: object = {}) =>
  line('completion', { operation: 'user_request', operation_id: 'o', status, result })
const question = line('data', { type: 'mandate_input_required', run_id: 'r', inputs: [{ name: 'city' }] })
const failure = line('error', { error_type: 'server_error', user_message: 'The model stopped.' })

const text = (delta: string): JobRunEvent => ({ type: 'text', delta })
const status = (word: string): JobRunEvent => ({ type: 'status', status: word })
const result = (envelope: object | null) => ({ type: 'result', envelope }) as JobRunEvent
const error = (code: string, message: string): JobRunEvent => ({
  type: 'error',
  error: { code, message, retryable: false },
})
const asked = {
  type: 'needs_input',
  inputs: [{ name: 'city', label: 'City', kind: 'text', required: false }],
} as const
const completed = [result(null), status('completed')]
const chart = { __kind: 'chart', title: 'Orders' }

test.for<[string, RunStreamEnvelope[], JobRunEvent[]]>([
  [
    'words, and what the model thinks between them',
    [chunk('Hello <th'), chunk('ink>Hm</think>'), chunk('you'), completion()],
    [text('Hello '), text('you'), ...completed],
  ],
  [
    'an object that nobody should read as JSON',
    [chunk('{'), chunk('"due_date": "Monday"'), chunk('}'), completion()],
    [text('Due date: Monday'), ...completed],
  ],
  [
    'one that holds others, of which nothing is left out',
    [chunk('{"cake": {"for": 4, "of": [{"what": "flour", "how": {"g": 200}}, "salt"]}}'), completion()],
    [text('Cake: 4 · (flour · (200)), salt'), ...completed],
  ],
  [
    'a value that names its kind',
    [chunk('{"__kind": "chart", '), chunk('"title": "Orders"}'), completion()],
    [result(chart), status('completed')],
  ],
  ['a list with words behind it', [chunk('[1] '), chunk('See the list')], [text('[1] See the list')]],
  ['a brace after words', [chunk('Use '), chunk('{name}')], [text('Use '), text('{name}')]],
  [
    'a typed answer',
    [chunk('Here it is.'), line('structured_output', { success: true, data: chart }), completion()],
    [text('Here it is.'), result(chart), status('completed')],
  ],
  [
    'a typed answer that was refused is no success',
    [line('structured_output', { success: false, reason: 'No title.' }), completion()],
    [error('structured_output_failed', 'No title.')],
  ],
  [
    'an answer that comes with the end',
    [completion('success', { output: 'Done it.' })],
    [text('Done it.'), ...completed],
  ],
  ['a typed one', [completion('success', { output: JSON.stringify(chart) })], [result(chart), status('completed')]],
  [
    'a question stays open',
    [chunk('First:'), question, completion()],
    [text('First:'), asked, status('waiting_input')],
  ],
  [
    'an error is told once',
    [chunk('{"a"'), failure, failure, completion('failed', { error: 'Again.' })],
    [text('{"a"'), error('server_error', 'The model stopped.')],
  ],
  [
    'an answer that only comes with the end, and is half of one',
    [completion('success', { output: 'Panels: R 18 4', metadata: { status: 'truncated' } })],
    [text('Panels: R 18 4'), error('cut_off', 'Cut off at its length limit')],
  ],
  [
    'the same, with a reason for engineers',
    [completion('success', { output: 'Half', error: 'Provider 503: max_tokens', metadata: { status: 'truncated' } })],
    [text('Half'), error('cut_off', 'Cut off at its length limit')],
  ],
  [
    'a value that is whole, though the model would have gone on',
    [completion('success', { output: chart, metadata: { status: 'max_iterations_exceeded' } })],
    [result(chart), status('completed')],
  ],
  ['a run that was stopped', [completion('cancelled')], [error('run_cancelled', 'The run cancelled.')]],
  [
    'a part of the run has ended',
    [line('completion', { operation: 'sub_agent', operation_id: 'x', status: 'success' })],
    [],
  ],
  [
    'an answer that begins again',
    [chunk('One'), line('provider_retry', { discard_partial_output: true }), chunk('Two')],
    [text('One'), text('Two')],
  ],
  [
    'the same with a new beginning',
    [
      line('record_reserved', { table: 'message', record_id: 'm', metadata: { role: 'assistant' } }),
      chunk('One'),
      line('provider_retry', { discard_partial_output: true }),
      chunk('Two'),
    ],
    [text('One'), status('rejoined'), text('Two')],
  ],
  ['a stream that breaks off', [chunk('{"a": 1}'), STREAM_CLOSED], [text('A: 1')]],
  [
    'lines that come twice',
    [1, 1, 2, 2].map((seq) => ({ ...(seq === 1 ? chunk('One') : completion()), stream_id: 's', stream_seq: seq })),
    [text('One'), ...completed],
  ],
  ['a phase', [line('phase', { phase: 'generating' })], [status('generating')]],
  ['anything else', [line('constructor', {}), { event: 'data' }], []],
])('%s', ([, envelopes, events]) => {
  const translate = translated()
  expect(envelopes.flatMap((envelope) => translate(envelope))).toEqual(events)
})

test.for<[string, boolean]>([
  ['{"a": [1.5e-3, true, null, "x\\"]"], "b": {}} ', true],
  [' [{"a', true],
  ['[-', true],
  ['{', true],
  ['{a', false],
  ['{1', false],
  ['{"a": tru}', false],
  ['{"a": nul!', false],
  ['[see', false],
  ['{"a": 1 "b', false],
  ['[1,]', false],
  ['{} more', false],
  ['word', false],
])('%j may become a value: %s', ([json, may]) => {
  const whole = jsonPrefixTest()
  expect(whole.feed(json)).toBe(may)
  const { feed } = jsonPrefixTest()
  expect([...json].map(feed).at(-1)).toBe(may)
})

test('a value that never ends is shown at last', () => {
  const { feed } = jsonPrefixTest()
  expect(feed(`["${'a'.repeat(100_000)}`)).toBe(true)
  expect([feed('a'.repeat(100_000)), feed('"]')]).toEqual([false, false])
})

// Cut wherever a stream may cut it, each must come out the same.
test.for<[string, string]>([
  ['a < b and <table> and </td>', 'a < b and <table> and </td>'],
  ['One<think>two < three</think> four <reasoning a="1">five</reasoning>six', 'One four six'],
  ['One\n\n\n\ntwo', 'One\n\ntwo'],
  ['Write `<think>` before it', 'Write `<think>` before it'],
  ['It ends in <t', 'It ends in <t'],
])('%j is shown without thinking, however it is cut', ([written, shown]) => {
  for (const size of [1, 2, 3, 7, 100]) {
    const translate = translated()
    const pieces = written.match(new RegExp(`[^]{1,${size}}`, 'g')) ?? []
    let seen = ''
    for (const event of [...pieces.map(chunk), completion()].flatMap(translate)) {
      if (event.type === 'text') seen += event.delta
      if (event.type === 'status' && event.status === 'rejoined') seen = ''
    }
    expect(seen).toBe(shown)
  }
})
