/*
 * Pins the wording of the connection errors and the way `answered` turns a rejection into a
 * returned answer. The first tests build errors directly and compare whole messages, since
 * readers' sentences are chosen by their form. The later table sends one failure of each kind
 * through `answered` and checks the answer along with what was logged. A programming error is the
 * exception: it must stay a rejection.
 */
import { expect, test } from 'vitest'
import { consoleLines } from '../testing/console'
import { wireError } from '../testing/scripted-db'
import { answered } from './answered'
import { DatabaseError, DoorRefusedError, IncompleteReadError } from './errors'

const GATEWAY = (status: string) =>
  `the gateway answered with a web error page (HTTP ${status}): the database was not reached`

// Blank texts are passed over: with message `'  '` and details `' the details '`, the words are
// `the details`. Status 0 counts as no answer, so a web page then gets `status unknown`.
test.for([
  [{ message: ' no ', code: '42501' }, 403, 'no (42501)'],
  [{ message: '  ', details: ' the details ', hint: 'hint', code: '' }, 400, 'the details'],
  [{ message: '\n<!DOCTYPE HTML><html>' }, 502, GATEWAY('502')],
  [{ message: '<html lang="en">' }, 0, GATEWAY('status unknown')],
  [{ message: '<!--[if IE]>' }, undefined, GATEWAY('status unknown')],
  [{ message: '<htmlish' }, 400, '<htmlish'],
  [{}, 503, 'HTTP 503 with no message from the database'],
  [{}, undefined, 'no answer and no message from the database'],
] as const)('the words of %j with status %s', ([fields, status, words]) => {
  const error = new DatabaseError('read a.b', wireError(fields), status)
  expect(error.message).toBe(`read a.b: ${words}`)
  // The key itself must be absent without a status, because `toStrictEqual` further down tells a
  // missing key from an undefined one.
  expect('status' in error).toBe(status !== undefined)
  expect(error.code).toBe(error.cause.code)
})

test('an incomplete read says how far it came', () => {
  const end = '. Refusing to return a partial list (a truncated read decides wrongly).'
  expect(new IncompleteReadError('x', 3, null, 'why').message).toBe(`readAllRows(x): why — collected 3${end}`)
  // An expected total of 0 is still printed as `of 0`; only null leaves it out.
  expect(new IncompleteReadError('x', 3, 0, 'why', 7).message).toBe(
    `readAllRows(x): why — collected 3 of 0, the total moved to 7 during the read${end}`,
  )
})

const cause = wireError({ message: 'no', code: '42501' })
const incomplete = new IncompleteReadError('x', 1, 2, 'short')

// The last column says whether the failure is logged as a defect. Either flag makes a refusal an
// ordinary state.
test.for([
  ['a database error', new DatabaseError('d', cause, 403), { error: cause, status: 403 }, false],
  [
    'an abort',
    new DOMException('stop', 'AbortError'),
    { error: wireError({ message: 'AbortError: stop', code: '' }) },
    false,
  ],
  [
    'a refusal with both flags',
    new DoorRefusedError('d', 'r', { signedOut: true, noOrganization: true }),
    { error: wireError({ message: 'd: r', code: 'organization_context_required' }) },
    false,
  ],
  [
    'a signed-out refusal',
    new DoorRefusedError('d', 'r', { signedOut: true }),
    { error: wireError({ message: 'd: r', code: 'DOOR', details: 'signed_out' }) },
    false,
  ],
  ['any other refusal', new DoorRefusedError('d', 'r'), { error: wireError({ message: 'd: r', code: 'DOOR' }) }, true],
  ['an incomplete read', incomplete, { error: wireError({ message: incomplete.message, code: 'DOOR' }) }, true],
] as const)('%s as an answer', async ([, failure, answer, isDefect]) => {
  const logged = consoleLines('error')
  expect(await answered(() => Promise.reject(failure))).toStrictEqual({ data: null, ...answer })
  expect(logged).toEqual(isDefect ? [['[@quendal/data] door defect', failure]] : [])
})

test('a programming error is thrown', async () => {
  await expect(answered(() => Promise.reject(new TypeError('bug')))).rejects.toThrow(TypeError)
})
