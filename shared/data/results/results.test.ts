/*
 * Checks what pages get to read when the store refuses, cannot be reached or throws. Most cases
 * are rows of a table, with the input first and the expected outcome after it, and `list` stands
 * for the place that asked.
 */
import { DatabaseError } from '@quendal/data/connection/errors'
import { wireError } from '@quendal/data/testing/scripted-db'
import { expect, test } from 'vitest'
import type { RecordsError, StoreError } from '../types'
import { errorOfThrown, mapStoreError, plainDoorWords, staleWriteFacts } from '.'

/**
 * Shared by the mapped and the thrown cases. The diagnostic is not part of it, because it differs
 * with the raw code and the message.
 */
const UNREACHED = {
  code: 'unreachable',
  message: 'We could not reach your data.',
  hint: 'Try again.',
  unmapped: true,
} as const
const NEVER = '@quendal/records never reached the store from list:'

// Each row holds only what differs from the defaults in the test body. In the row with the hint
// 'list needs a role', `list` is replaced because it is the label of the caller, not because it
// looks like a door.
test.for<[Partial<StoreError>, Partial<RecordsError>]>([
  [
    { code: '', hint: null },
    { ...UNREACHED, diagnostic: `${NEVER} no response — said` },
  ],
  [{ code: 'PGRST001' }, { ...UNREACHED, diagnostic: `${NEVER} the transport answered PGRST001 — said` }],
  [
    { code: '23505', details: 'Key exists.' },
    { code: 'already_exists', hint: 'do', detail: 'Key exists.' },
  ],
  [
    { code: 'PT409', details: '{"a":1}', hint: '' },
    { code: 'stale_write', detail: { a: 1 } },
  ],
  [{ code: '42501' }, { code: 'door', hint: 'do' }],
  [
    { code: '42501', message: 'No, so custom.read_record may not write to it.', hint: 'list needs a role' },
    {
      code: 'door',
      message: 'No, so you cannot change it.',
      hint: 'That needs a role',
      diagnostic: 'list refused: No, so custom.read_record may not write to it.',
    },
  ],
  [
    { code: '57014' },
    {
      code: 'timed_out',
      message: expect.any(String),
      diagnostic: "list was canceled at the store's statement timeout: said",
    },
  ],
  [
    { code: '40P01' },
    {
      code: 'timed_out',
      message: expect.any(String),
      diagnostic: 'list could not get a lock it needed (40P01) after every retry: said',
    },
  ],
  [
    { code: '40001' },
    {
      code: 'internal',
      hint: 'do',
      unmapped: true,
      diagnostic:
        "@quendal/records did not recognize SQLSTATE 40001 from list; the store's own message is the thing to act on.",
    },
  ],
])('the store error %j', ([said, expected]) => {
  // The row is spread last, so it can override the defaults: `hint: null` or `hint: ''` takes the
  // hint 'do' away.
  const error = mapStoreError({ message: 'said', hint: 'do', ...said }, 'list')
  // `toEqual` takes an undefined member for an absent one, which lets the row without a code pass.
  // A member that the row does not expect fails it, so the 57014 and 40P01 rows also prove that
  // the hint is dropped.
  expect(error).toEqual({ message: 'said', sqlstate: said.code || undefined, ...expected })
})

// The last row shows the limits of the bare name: `recordReader` goes on after the label and
// `RecordRead` differs in case, so both stay.
test.for([
  [
    'Gone, so recordRead has nothing to do there until an owner restores it.',
    'Gone, so there is nothing for you to do there until an owner restores it.',
  ],
  ['Gone, so custom.x has nothing to do there.', 'Gone, so there is nothing for you to do there.'],
  ['Hidden, so custom.a_1 has nothing to show you.', 'Hidden, so there is nothing to show you.'],
  ['You view, and custom.x needs editor.', 'You view, and changing it needs editor.'],
  ['Frozen, so custom.recordRead is not taking writes.', 'Frozen, so it is not taking changes.'],
  [
    'custom: x was called without an organization, and the store is keyed (organization_id, id). So.',
    'Say which organization you are working in. So.',
  ],
  ['Ask custom.x or recordRead, not recordReader or RecordRead.', 'Ask that or that, not recordReader or RecordRead.'],
])('%s', ([words = '', plain]) => {
  expect(plainDoorWords(words, 'custom.recordRead')).toBe(plain)
})

// Unescaped, the dot of `a.b` would match the X and turn 'aXb' into 'that'. The labels '.*' and ''
// are left out of the pattern altogether.
test('a label is never read as a pattern', () => {
  expect(plainDoorWords('aXb', 'a.b')).toBe('aXb')
  expect(plainDoorWords('a b', '.*')).toBe('a b')
  expect(plainDoorWords('a b', '')).toBe('a b')
})

// These rows are compared with `toMatchObject`, so they name only the members that matter. The two
// in the middle differ from a failed fetch in one respect each: one has other words, the other is
// no `TypeError`.
test.for<[unknown, Partial<RecordsError>]>([
  [new TypeError('Failed to fetch'), UNREACHED],
  [new TypeError('Load failed'), UNREACHED],
  [new TypeError('x is not a function'), { code: 'internal', message: 'x is not a function' }],
  [new Error('could not fetch the list'), { code: 'internal' }],
  ['plain', { message: 'plain', unmapped: true, diagnostic: '@quendal/records: list threw outside the store.' }],
  [null, { code: 'internal', message: 'Unknown error' }],
  [
    { code: '23505', message: 'twice' },
    { code: 'already_exists', sqlstate: '23505' },
  ],
  [
    new DatabaseError('call x', wireError({ code: '02000', message: 'gone', details: '{"a":1}' })),
    { code: 'not_found', message: 'gone', detail: { a: 1 } },
  ],
])('thrown: %s', ([thrown, expected]) => {
  expect(errorOfThrown(thrown, 'list')).toMatchObject(expected)
})

// The code and the version are both valid here, so only the other `record_id` can be the reason
// for the refusal.
test("the facts of another record's stale write are not this one's", () => {
  expect(staleWriteFacts({ code: 'stale_write', detail: { record_id: 'b', current_version: 2 } }, 'a')).toBeUndefined()
})
