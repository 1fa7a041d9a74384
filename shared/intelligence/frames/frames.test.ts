/*
 * Checks applyRunFrame in three ways. A table feeds single lines to a fresh state and compares all
 * the events that come out; three tests run short sequences, where the state left by one line
 * decides what the next one gives; and a property test sends random lines through the reader and
 * on into a turn store, to show that odd input neither throws nor stops later text from being
 * read.
 */
import * as fc from 'fast-check'
import { expect, test } from 'vitest'
import type { RunStreamEnvelope } from '../streams'
import { createTurnStore } from '../turn'
import { applyRunFrame, type FrameResult, initialFrameState, type RunFrameState } from '.'

/** The results of these lines, one after another. */
function resultsOf(lines: readonly RunStreamEnvelope[], first: RunFrameState = initialFrameState('c')): FrameResult[] {
  // Each line gets the state that the line before it returned, as in a live run. The default first
  // state belongs to conversation "c", which the sample data refers to.
  let state = first
  return lines.map((line) => {
    const result = applyRunFrame(state, line)
    state = result.state
    return result
  })
}

/**
 * Has no stream id or number, so these lines are never taken for repeats.
 */
const line = (event: string, data: object): RunStreamEnvelope => ({ event, data })
const ofChat = { parent_refs: { conversation_id: 'c' } }
/**
 * Lacks parent_refs on purpose: each use adds its own, either ofChat or those of another
 * conversation, which has to be ignored.
 */
const answerRow = { table: 'message', record_id: 'm', metadata: { role: 'assistant' } }

// Each row gives a line and only the event lists that aren't empty. Several rows are about what is
// left out: a blank message and a data field that is an array vanish from the tool event, null
// details vanish from the error, and block.open without its "start" gives nothing. The names
// "constructor" and "toString" show that inherited properties aren't mistaken for table entries.
// In the completion row 1.2345 seconds become 1235 milliseconds.
test.each<[RunStreamEnvelope, Partial<Record<'run' | 'message' | 'side', readonly object[]>>]>([
  [line('chunk', { text: 'a' }), { message: [{ type: 'text', delta: 'a' }] }],
  [line('chunk', { text: '' }), {}],
  [
    line('phase', { phase: 'scraping' }),
    { run: [{ type: 'step', text: 'Reading pages…' }], message: [{ type: 'phase', phase: 'scraping' }] },
  ],
  [
    line('phase', { phase: 'constructor' }),
    { run: [{ type: 'step', text: null }], message: [{ type: 'phase', phase: 'constructor' }] },
  ],
  [line('toString', { text: 'a' }), {}],
  [
    line('tool_event', { event: 'tool_step', call_id: 't', tool_name: 'find', message: ' ', timestamp: 2, data: [] }),
    { message: [{ type: 'tool', event: 'tool_step', callId: 't', name: 'find', timestamp: 2 }] },
  ],
  [line('tool_event', { event: 'tool_step', call_id: 't' }), {}],
  [
    line('init', { operation: 'sub_agent', operation_id: 'o', metadata: { label: 'Helper' } }),
    {
      run: [{ type: 'operation', operation: 'sub_agent', operationId: 'o' }],
      message: [{ type: 'child_run', phase: 'open', operationId: 'o', label: 'Helper', childConversationId: null }],
    },
  ],
  [
    line('completion', {
      operation: 'user_request',
      operation_id: 'o',
      status: 'success',
      result: { metadata: { status: 'truncated' }, timing_stats: { first_token_seconds: 1.2345 } },
    }),
    {
      run: [
        {
          type: 'settled',
          operation: 'user_request',
          operationId: 'o',
          status: 'success',
          metadataStatus: 'truncated',
          usage: {
            total: null,
            byModel: null,
            timing: { first_token_seconds: 1.2345 },
            firstTokenMs: 1235,
            finishReason: null,
            toolCallStats: null,
          },
        },
      ],
    },
  ],
  [line('end', {}), { run: [{ type: 'ended' }] }],
  [
    line('error', { code: 'full', message: 'We are full.', details: null }),
    { run: [{ type: 'error', kind: 'full', message: 'We are full.', midStream: true }] },
  ],
  [line('record_reserved', { ...answerRow, parent_refs: { conversation_id: 'other' } }), {}],
  [
    line('provider_retry', {
      next_attempt: 2,
      max_retries: 3,
      retry_at: 10,
      state: 'waiting',
      actions: { cancel: 'cancel', retry_now: 'now' },
      can_cancel: false,
      discard_partial_output: true,
    }),
    {
      run: [
        {
          type: 'retrying',
          attempt: 2,
          maxAttempts: 3,
          message: 'The model had a problem; trying again.',
          state: 'waiting',
          retryAt: 10_000,
          actions: { cancel: null, retryNow: 'now' },
        },
      ],
      message: [{ type: 'discard' }],
    },
  ],
  [
    line('injection_consumed', {
      conversation_id: 'c',
      items: [
        { kind: 'user_message', text: 'And?' },
        { kind: 'user_message', text: 'x', is_visible_to_user: false },
        7,
      ],
    }),
    { message: [{ type: 'delivered', text: 'And?', messageId: null }] },
  ],
  [line('data', { type: 'block.open', message_id: 'm', part: 0, index: 0, block_type: 'code' }), {}],
  [
    line('data', {
      type: 'region.open',
      message_id: 'm',
      part: 0,
      index: 0,
      region: 1,
      start: 2,
      region_kind: 'table',
    }),
    {
      message: [
        {
          type: 'region_open',
          messageId: 'm',
          part: 0,
          index: 0,
          region: 1,
          start: 2,
          kind: 'table',
          display: 'table',
          language: null,
          container: [],
        },
      ],
    },
  ],
  [
    line('data', { type: 'image_output', metadata: { conversation_id: 'd' } }),
    {
      side: [
        {
          kind: 'image_output',
          conversationId: 'd',
          data: { type: 'image_output', metadata: { conversation_id: 'd' } },
        },
      ],
    },
  ],
  [
    line('info', { code: 'usage_state', user_message: 'Nearly used up.' }),
    {
      run: [{ type: 'usage_notice', message: 'Nearly used up.', usage: {} }],
      side: [
        {
          kind: 'info:usage_state',
          conversationId: 'c',
          data: { code: 'usage_state', user_message: 'Nearly used up.' },
        },
      ],
    },
  ],
])('%j', (envelope, expected) => {
  const { run, message, side } = applyRunFrame(initialFrameState('c'), envelope)
  // The lists that a row leaves out are expected to be empty, so an extra event of any sort fails
  // the row.
  expect({ run, message, side }).toEqual({ run: [], message: [], side: [], ...expected })
})

// The stream id "__proto__" makes sure that ids are kept as plain keys, which a Map does and an
// ordinary object would not.
test('a line that comes twice, or late, is dropped; one without a stream never is', () => {
  const numbered = (id: string, seq: number) => ({
    ...line('chunk', { text: `${id}${seq}` }),
    stream_id: id,
    stream_seq: seq,
  })
  const lines = [numbered('__proto__', 5), numbered('__proto__', 5), numbered('__proto__', 4), numbered('b', 1)]
  const results = resultsOf([...lines, line('chunk', { text: 'x' }), line('chunk', { text: 'x' })])
  // In order: 5 is new, the second 5 and the late 4 are dropped, "b" counts from its own start,
  // and the two equal lines without a number both pass.
  expect(results.map(({ message }) => message.length)).toEqual([1, 0, 0, 1, 1, 1])
  // Four of the six lines were accepted; the two dropped ones didn't raise the count.
  expect(results.at(-1)?.state.frames).toBe(4)
})

test('an error after which the answer goes on is followed by "output" once', () => {
  const results = resultsOf([
    line('error', {}),
    line('phase', { phase: 'a' }),
    line('chunk', { text: 'a' }),
    line('chunk', { text: 'b' }),
  ])
  // The phase change isn't output, so the error stays held. The first chunk releases it, and the
  // second finds nothing held and gives no run event.
  expect(results.map(({ run }) => run.map(({ type }) => type))).toEqual([['error'], ['step'], ['output'], []])
})

// Follows the request id, the answer row and the model from the line that names them to a later
// line that depends on them.
test('what one line names is known to the next', () => {
  const results = resultsOf([
    line('record_reserved', { table: 'user_request', record_id: 'r' }),
    line('record_reserved', { table: 'user_request', record_id: 'other' }),
    line('record_reserved', { ...answerRow, ...ofChat }),
    line('context_analysis', { model: 'Sketch' }),
    line('info', { code: 'image_generating' }),
    line('record_update', { table: 'message', record_id: 'm', status: 'active' }),
    line('data', { content_ir: { __kind: 'chart' } }),
    line('record_update', { table: 'user_request', record_id: 'other', status: 'failed' }),
  ])
  // Eight lines give seven events. The second request is ignored because "r" was already accepted,
  // and for the same reason the failure of "other" at the end is silent. context_analysis sends
  // nothing itself, but its model appears in the job and in the step text. The content block is
  // the seventh line, hence the 7 in its id.
  expect(results.flatMap(({ run, message }) => [...run, ...message])).toEqual([
    { type: 'accepted', requestId: 'r' },
    { type: 'reserved', rowId: 'm' },
    { type: 'job', job: { kind: 'image', model: 'Sketch' } },
    { type: 'step', text: 'Generating an image with Sketch' },
    { type: 'saved', rowId: 'm' },
    { type: 'content_ir', block: { blockId: 'progress_content_ir_7', kind: 'chart', value: { __kind: 'chart' } } },
  ])
})

/**
 * Includes "__proto__", an event name without a rule that a careless lookup could still find on an
 * object.
 */
const EVENTS =
  'chunk reasoning_chunk reasoning phase tool_event resource_changed init completion end error record_reserved warning ' +
  'context_analysis info injection_consumed data context_state context_trimmed citation provider_retry record_update __proto__'
/**
 * Real field names, so that random records get past the first checks often enough to reach the
 * deeper ones.
 */
const FIELDS =
  'text state phase event call_id tool_name message data operation operation_id status result reason record_id table metadata ' +
  'parent_refs code user_message items type message_id part index start end region reasoning parts block block_type region_kind ' +
  'content_ir kind directive run_id rows actions citation receipt'
/**
 * Values that rules compare with, such as types, statuses and table names, mixed with an empty
 * string and "__proto__".
 */
const WORDS = [
  'a',
  '',
  '__proto__',
  'tool_started',
  'success',
  'user_request',
  'sub_agent',
  'message',
  'usage_state',
].concat(
  ['blocks.ack', 'reasoning.open', 'reasoning.grow', 'reasoning.close', 'message_blocks', 'part.open', 'block.open'],
  ['block.partial', 'block.close', 'block.grow', 'region.open', 'region.partial', 'region.close', 'page_changes'],
)

test('no line, whatever its fields hold, breaks the reading of the next', async () => {
  // Small whole numbers from 0 to 3 suit fields such as part and index, and make repeated and
  // clashing positions likely.
  const value = fc.oneof(fc.constantFrom(...WORDS), fc.nat(3), fc.constant(null), fc.jsonValue({ maxDepth: 2 }))
  // The data is sometimes not a record at all but a bare word, number, null or other JSON value.
  const data = fc.oneof(fc.dictionary(fc.constantFrom(...FIELDS.split(' ')), value, { maxKeys: 20 }), value)
  const lines = fc.array(fc.record({ event: fc.constantFrom(...EVENTS.split(' ')), data }), { maxLength: 12 })
  // The fixed seed makes each run of the test try the same 3000 sequences, so a failure can be
  // repeated.
  await fc.assert(
    fc.property(lines, (sent) => {
      const store = createTurnStore()
      // The events are applied to a real store, so one that the store can't take fails the test as
      // well, not just a throw in the reader.
      for (const { message } of resultsOf(sent)) for (const event of message) store.apply(event)
      // The sequence is read again from a fresh state with one plain chunk at the end. Only its
      // message is compared, because an earlier error may rightly add "output" to its run events.
      const last = resultsOf([...sent, line('chunk', { text: 'next' })]).at(-1)
      expect(last?.message).toEqual([{ type: 'text', delta: 'next' }])
    }),
    { seed: 1, numRuns: 3000 },
  )
})
