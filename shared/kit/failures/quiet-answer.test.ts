/*
 * Checks which values count as an answer of the quiet gate, whether bare or wrapped, and that
 * unreadable ones do not.
 */
import { expect, test } from 'vitest'
import { UNREADABLE_VALUES } from '../testing/unreadable-values'
import { isQuietAnswer, QUIET_LINE } from './quiet-answer'

// Each wrapping field uses up one of three levels: under `error.cause.body` the status is still
// read, one field deeper it is not. `details` is no wrapping field, so the line inside it goes
// unnoticed.
test.for<[string, unknown, boolean]>([
  ['a text with the line', `${QUIET_LINE} (db:public.apps)`, true],
  ['an error with the line', new Error(QUIET_LINE), true],
  ['a response with the header', new Response('', { headers: { 'x-orvek-quiet': 'db:public.apps' } }), true],
  ['the code', { code: 'orvek_quiet' }, true],
  ['the status', { status: 425 }, true],
  ['three levels down', { error: { cause: { body: { status: 425 } } } }, true],
  ['a text three levels down', { data: { serverDetail: { detail: QUIET_LINE } } }, true],
  ['four levels down', { error: { cause: { body: { data: { status: 425 } } } } }, false],
  ['under another field', { details: QUIET_LINE }, false],
  ['another response', new Response('', { status: 500 }), false],
  ['nothing', null, false],
])('%s', ([, value, quiet]) => {
  expect(isQuietAnswer(value)).toBe(quiet)
})

test.for(UNREADABLE_VALUES)('$what is no quiet answer', ({ value }) => {
  expect(isQuietAnswer(value)).toBe(false)
})
