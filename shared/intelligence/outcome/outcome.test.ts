/*
 * Runs small inputs through the reading of an outcome and the steps that build on it: holds, prose
 * around shapes, the flattening warning and jobs that promise keys. Most tests are tables whose
 * rows pair an input with the part of the result that matters.
 */
import { expect, test } from 'vitest'
import {
  applyWarnedOutput,
  isRunHold,
  outputUnusableSentence,
  proseOutsideEmbeddedShapes,
  readRunOutcome,
  warnedResolutionOf,
} from '.'
import type { ResultOptions, RunOutcomeInput } from './run-outcome'

const IDS = { requestId: 'r', conversationId: 'c', mandateKey: 'quiz' }
const LIMIT = { kind: 'length_limit', label: 'Cut off at its length limit', detail: null } as const

/**
 * A row names just what differs from a completed run with an empty answer; its fields are spread
 * last, so they win over these defaults.
 */
const outcomeOf = (input: Partial<RunOutcomeInput>, options?: ResultOptions) =>
  readRunOutcome({ phase: 'complete', fullResponse: '', ...input }, options, IDS)

/**
 * Plays a caller's `finalize` that rejects the data by throwing; the message becomes the reason.
 */
const refuse = () => {
  throw new Error('Too short')
}
/**
 * Called without an argument it leaves the reason undefined, which leads to the general sentence
 * about the schema.
 */
const failed = (reason?: string) => ({ success: false, data: null, reason })
/**
 * Shared by the rows where nothing usable is left: blank text, no media, a lone value read
 * strictly, and data that `finalize` turned into null.
 */
const noResult = { data: null, errorKind: 'no_result', finishedWithoutStructuredResult: true }

// Several rows are about precedence. Of two failed outputs the last one speaks, so the reason "x"
// is passed over for the general schema sentence. Data found at a limit is kept beside the limit's
// error, and when the caller refuses such data, the problem stays `limit_stop` instead of becoming
// `output_refused`.
test.each<[string, Partial<RunOutcomeInput>, ResultOptions | undefined, object]>([
  ['prose without a wish', { fullResponse: 'Hello' }, undefined, { data: null, error: null }],
  ['a kind without a wish', { fullResponse: ' {"__kind":"quiz"}' }, undefined, { data: { __kind: 'quiz' } }],
  ['text', { fullResponse: 'Hi' }, { format: 'text' }, { data: 'Hi', via: 'text', error: null }],
  ['blank text', { fullResponse: ' \n' }, { format: 'text' }, noResult],
  ['media', { media: [{ id: 1 }] }, { format: 'media' }, { data: [{ id: 1 }], via: 'media' }],
  ['no media', {}, { format: 'media' }, noResult],
  [
    'the last typed output',
    { structured: [{ data: { __kind: 'a' } }, { data: { b: 1 } }, { success: false, data: { __kind: 'c' } }] },
    {},
    { data: { __kind: 'a' }, via: 'structured-output' },
  ],
  ['an answer value', { answerValue: [1] }, {}, { data: [1], via: 'answer-value' }],
  ['JSON in prose', { fullResponse: 'So [1] and {"a":1}.' }, {}, { data: { a: 1 }, via: 'extracted-object' }],
  ['a list in prose', { fullResponse: 'So [1].' }, {}, { data: [1], via: 'extracted-array' }],
  ['a lone value', { fullResponse: '42' }, {}, { data: 42, via: 'fuzzy-request' }],
  ['a lone value, read strictly', { fullResponse: '42' }, { fuzzy: false }, noResult],
  [
    'the record with the keys',
    { fullResponse: '{"a":1} or {"a":1,"b":2}' },
    { requiredKeys: ['a', 'b'] },
    { data: { a: 1, b: 2 }, via: 'required-keys' },
  ],
  ['keys that nothing has', { fullResponse: '{"a":1}' }, { requiredKeys: ['b'] }, { data: { a: 1 }, error: null }],
  [
    'a schema that did not match',
    { structured: [failed('x'), failed()] },
    {},
    { error: expect.stringMatching(/schema/) },
  ],
  ['a reason', { structured: [failed('No title')] }, {}, { error: 'No title', errorDetail: 'No title' }],
  [
    'data that the caller refuses',
    { answerValue: {} },
    { finalize: refuse },
    { data: null, errorKind: 'output_refused', problem: { kind: 'output_refused', reason: 'Too short' } },
  ],
  ['data that the caller drops', { answerValue: {} }, { finalize: () => null }, noResult],
  ['a question', { awaitingPerson: true }, {}, { errorKind: 'awaiting_person', awaitingPerson: true }],
  ['a timeout', { timedOut: true }, {}, { errorKind: 'timed_out', problem: { kind: 'timeout' } }],
  [
    'a limit with data',
    { phase: 'complete', limitStop: LIMIT, fullResponse: '{"a":1}' },
    { finalize: (data) => data },
    { data: { a: 1 }, error: LIMIT.label, problem: { kind: 'limit_stop' } },
  ],
  [
    'a limit whose data is refused',
    { limitStop: LIMIT, answerValue: {} },
    { finalize: refuse },
    { problem: { kind: 'limit_stop' } },
  ],
  [
    'guest credits',
    {
      phase: 'refused',
      problem: { kind: 'guest_ai_allowance_used', message: 'Used up', details: { detail: { used: 5 } } },
    },
    {},
    { error: 'Used up', problem: { kind: 'usage_gate', gate: { fixAction: 'sign_up', used: 5, limit: null } } },
  ],
  [
    'a reader that left',
    { phase: 'running', problem: { kind: 'reader_aborted', message: '' } },
    {},
    { problem: { kind: 'aborted' } },
  ],
  ['an odd end', { phase: 'reconnecting' }, {}, { error: 'The run ended without finishing (reconnecting).' }],
])('the outcome of a run with %s', (_what, input, options, expected) => {
  // Fields that a row leaves out are not compared, so a row proves nothing about them.
  expect(outcomeOf(input, options)).toMatchObject(expected)
})

// Both outcomes carry the same problem and differ in phase alone, so it is the phase `refused`
// that makes the hold.
test('a refusal that waits for approval is a hold', () => {
  const problem = { kind: 'automation_guardrail', message: 'Ask first' }
  expect([outcomeOf({ phase: 'refused', problem }), outcomeOf({ phase: 'failed', problem })].map(isRunHold)).toEqual([
    true,
    false,
  ])
})

// Shapes go and plain markup stays: a closed element vanishes with its content, while `<br>` and
// an `<a>` that nothing closes remain. A fence left open takes the rest of the text with it, and
// the gap that a removed shape leaves shrinks to one space, as in "Look: and".
test.each([
  ['{"a": "<b>"}', ''],
  ['Look: ```json\n{}\n``` and ```open', 'Look: and'],
  ['One <quiz a="1">two</quiz> three <br> four <a><b>x</b>', 'One three <br> four <a>'],
  ['<a>x</a><a>y</a> z', 'z'],
  ['a < b > c', 'a < b > c'],
])('the prose in %j', (text, prose) => expect(proseOutsideEmbeddedShapes(text)).toBe(prose))

const SHAPE = '{"__kind":"quiz"}'

// The signal is `declared` when the caller names a kind with a shape, even padded as " quiz ", and
// `harvested` when the text itself turns out to be one. A short introduction before the shape
// still counts as harvested, a longer one does not. `markdown` is prose and gives no warning, nor
// does a request that never asked for text.
test.each<[string, ResultOptions, string | null, string | undefined]>([
  [SHAPE, { format: 'text' }, null, 'harvested'],
  [`Here is your quiz: ${SHAPE}`, { format: 'text' }, null, 'harvested'],
  [`Here is your quiz, and some more words about it, since you asked: ${SHAPE}`, { format: 'text' }, null, undefined],
  ['Hi', { format: 'text', outputKind: ' quiz ' }, 'k', 'declared'],
  ['Hi', { format: 'text', outputKind: 'markdown' }, 'k', undefined],
  [SHAPE, {}, 'k', undefined],
])('a shape that is asked for as text: %j with %j', (fullResponse, options, mandateKey, signal) => {
  // The row's key replaces the one in `IDS`, so that the harvested rows run without a mandate.
  const outcome = readRunOutcome({ phase: 'complete', fullResponse }, options, { ...IDS, mandateKey })
  expect(outcome.flattening?.signal).toBe(signal)
})

/**
 * Of the promised keys just "a" and "toString" are expected to count; the empty string and the
 * number are dropped. Among the warnings, null and the rung "other" are passed over, and the one
 * with the rung "org" makes the holder a workflow.
 */
const resolution = warnedResolutionOf({
  agent_id: 'agent',
  contract: { required_output_keys: ['a', 'toString', '', 5] },
  output_warnings: [{ rung: 'other' }, null, { rung: 'org', holder_type: 'workflow' }],
})

// "toString" is a name that objects inherit, so these rows fail if a key is looked up without
// asking whether the record owns it. The first row finds it under `answers`, the second in a later
// record of the text, and the third nowhere, which makes the answer unusable.
test.each<[string, object]>([
  ['{"a":1,"answers":{"toString":2}}', { data: { a: 1 }, error: null, via: 'extracted-object' }],
  ['{"a":1} or {"a":1,"toString":2}', { data: { a: 1, toString: 2 }, via: 'required-keys', error: null }],
  [
    '{"a":1}',
    {
      data: null,
      error: expect.stringMatching(/^The chosen workflow ran, but its answer is missing toString this job needs/),
      errorDetail: 'mandate_output_unusable: missing toString',
      problem: { reason: 'missing_keys', holderId: 'agent', holderType: 'workflow' },
      finishedWithoutStructuredResult: false,
    },
  ],
  ['```json\n{"a" 1 nonsense', { data: null, problem: { reason: 'broken_json', missingKeys: ['a', 'toString'] } }],
  ['Sorry', { data: null, problem: { reason: 'missing_keys' }, finishedWithoutStructuredResult: true }],
])('a job that promises keys is answered with %j', (fullResponse, expected) => {
  // The empty options pass no required keys, so the first reading picks `{"a":1}` and the promised
  // keys come into play in `applyWarnedOutput`.
  const outcome = applyWarnedOutput(outcomeOf({ fullResponse }, {}), resolution)
  expect(outcome).toMatchObject(expected)
  // Holds for the usable answers too, where both sides are null.
  expect(outputUnusableSentence(outcome)).toBe(outcome.error)
})
