/*
 * Plays sequences of run events through `jobStateStep` from `IDLE_JOB` and checks the state they
 * leave. Separately it checks whether `endsRun` sees an end in them, since an error state alone
 * does not mean that the run is over. The last test covers an answer read in one piece instead of
 * from events.
 */
import { expect, test } from 'vitest'
import type { JobInput, JobRunEvent } from '../contract'
import { endsRun, IDLE_JOB, type JobState, jobStateStep } from './job-state'

const text = (delta: string): JobRunEvent => ({ type: 'text', delta })
const status = (word: string): JobRunEvent => ({ type: 'status', status: word })
const failed = (code: string): JobRunEvent => ({ type: 'error', error: { code, message: 'No.', retryable: false } })
const input: JobInput = { name: 'day', label: 'Day', kind: 'text', required: true }
const asks: JobRunEvent = { type: 'needs_input', inputs: [input] }
const result: JobRunEvent = { type: 'result', envelope: { __kind: 'note' } }

// Order matters in these rows: 'rejoined' empties the text, so "He" and the "Hello" told anew
// don't become "HeHello". A failed status keeps an error that came before it, so 'cancelled' does
// not replace `run_cancelled` with the general `run_failed`.
test.for<[what: string, events: JobRunEvent[], state: Partial<JobState>, ended: boolean]>([
  [
    'text arrives piece by piece',
    [text('He'), status('thinking'), text('llo')],
    { text: 'Hello', status: 'running' },
    false,
  ],
  [
    'a run joined again tells all anew',
    [text('He'), failed('stream_ended'), status('rejoined'), text('Hello')],
    { text: 'Hello', status: 'running', error: null },
    false,
  ],
  [
    'a question stays open while the run waits',
    [asks, status('waiting_input')],
    { status: 'needs_input', inputs: [input] },
    false,
  ],
  [
    'what comes after the result changes nothing',
    [result, status('tidying')],
    { status: 'done', result: { __kind: 'note' } },
    true,
  ],
  [
    'a cancelled run does not go on',
    [failed('run_cancelled'), status('cancelled')],
    { status: 'error', error: { code: 'run_cancelled', message: 'No.', retryable: false } },
    true,
  ],
  ['a lost stream is not the end', [failed('stream_ended')], { status: 'error' }, false],
  ['it is done with the last status too', [text('Hi'), status('completed')], { status: 'done', text: 'Hi' }, true],
])('%s', ([, events, expected, ended]) => {
  const state = events.reduce((now, event) => jobStateStep(now, { type: 'event', event }), IDLE_JOB)
  expect(state).toMatchObject(expected)
  // One ending event anywhere is enough, as with the result that 'tidying' follows.
  expect(events.some(endsRun)).toBe(ended)
})

test('a run that is caught up with has its whole answer', () => {
  const caughtUp = (state: JobState) => jobStateStep(state, { type: 'catch-up', text: 'All', envelope: null })
  expect(caughtUp(IDLE_JOB)).toMatchObject({ status: 'done', text: 'All' })
  // The whole answer replaces the part that had arrived; appending would give "AAll".
  expect(caughtUp({ ...IDLE_JOB, text: 'A' }).text).toBe('All')
  const done: JobState = { ...IDLE_JOB, status: 'done' }
  // The very same object comes back, so catching up late cannot overwrite a finished answer.
  expect(caughtUp(done)).toBe(done)
})
