/*
 * Pins down which words of a raw error reach a person and which go to engineers. Most cases sit in
 * one table of raw errors and expected refusals; two further tests cover a write whose answer was
 * lost and errors built from thrown values. The sentences are compared literally, so a change to
 * the fixed words or to a filter pattern shows up here.
 */
import { mapStoreError } from '@quendal/data/results/map-error'
import { LOST_WRITE_SENTENCE } from '@quendal/data/wire/lost-write'
import { TIMED_OUT_SENTENCE } from '@quendal/kit/error-sentences'
import { expect, test } from 'vitest'
import { ownRefusal, ownRefusalFromThrown, type RecordsRefusal, refusalLineText, refusalOf } from '.'

const INTERNAL = 'Nothing you did caused this. Try again, and tell us if it keeps happening.'

// Each row holds a name, a raw error and the part of the refusal that matters; fields left out of
// a row are not checked. In the aside about a function, only the first sentence is read,
// "(REC-51)" is taken out, and the rest splits at ", so ". The clause with `custom.record_update`
// is dropped, which leaves "The total is worked out" plus a full stop.
test.for<[string, object, Partial<RecordsRefusal>]>([
  [
    'nothing known',
    {},
    {
      title: 'Something went wrong at our end',
      sentence: 'Something went wrong at our end.',
      remedy: INTERNAL,
      storeSaid: false,
      forEngineers: '',
    },
  ],
  ['a code from a stranger', { code: 'constructor' }, { title: 'That was refused', remedy: INTERNAL }],
  [
    'words that name a constraint',
    { code: 'already_exists', sqlstate: '23505', message: 'duplicate key value violates "orders_slug_key"' },
    {
      sentence: 'That already exists.',
      remedy: 'Use a different name.',
      storeSaid: false,
      forEngineers: 'SQLSTATE 23505. Dropped from the person\'s view: duplicate key value violates "orders_slug_key"',
    },
  ],
  [
    'an aside about a function',
    { message: 'The total is worked out, so custom.record_update left it (REC-51). See FLD-3: it.' },
    { sentence: 'The total is worked out.', storeSaid: true },
  ],
  [
    'a labelled hint',
    { code: 'refused_by_rule', hint: 'FLD-3: an attached validation Rule, not a behavior.' },
    {
      remedy: 'An attached validation Rule, not a behavior.',
      forEngineers: "Hint: FLD-3: an attached validation Rule, not a behavior. Dropped from the person's view: FLD-3",
    },
  ],
  [
    'a hint of one word',
    { code: 'already_exists', hint: 'Rename.' },
    { remedy: 'Use a different name.', forEngineers: '' },
  ],
  [
    'a stack',
    { hint: 'Broken:\n  at run (x.js)' },
    { remedy: INTERNAL, forEngineers: 'Hint: Broken:\n  at run (x.js)' },
  ],
  ['an example', { detail: { example: '12.50' } }, { remedy: 'Enter it like 12.50.' }],
  [
    'a timeout, whatever it says',
    { code: 'internal', sqlstate: '57014', message: 'Boom.' },
    { title: 'That took too long to answer', sentence: TIMED_OUT_SENTENCE, storeSaid: true, remedy: '' },
  ],
  ['camel case', { message: 'Sorry. readRows failed.' }, { storeSaid: false }],
  [
    'file names',
    { message: 'Nothing came out of May orders_all.csv. It is empty.' },
    { sentence: 'Nothing came out of May orders_all.csv.' },
  ],
  ['abbreviations', { message: 'Ask Dr. M. Silva first. Then go on.' }, { sentence: 'Ask Dr. M. Silva first.' }],
  [
    'the page’s own words',
    ownRefusal('stale_read', 'Nothing was saved. Look at it.'),
    { sentence: 'Nothing was saved. Look at it.' },
  ],
])('%s', ([, error, refusal]) => expect(refusalOf(error)).toMatchObject(refusal))

// The whole line must equal the sentence, so a remedy added behind it, such as the "Nothing was
// changed" of `unreachable`, would fail the test. After a lost answer nobody knows whether the
// write went through.
test('a write whose answer was lost is not called unchanged', () => {
  const lost = mapStoreError({ message: LOST_WRITE_SENTENCE, details: 'Load failed' }, 'record_write')
  expect(refusalLineText(lost)).toBe(LOST_WRITE_SENTENCE)
})

test('a thrown value is kept for engineers', () => {
  // The thrown text appears only in `diagnostic`; the message stays the one the page chose.
  expect(ownRefusalFromThrown(new TypeError('x is not a function'), 'Not saved.')).toEqual({
    code: 'internal',
    message: 'Not saved.',
    ours: true,
    diagnostic: 'Thrown: x is not a function',
  })
  // With nothing thrown there is no diagnostic, rather than one that reads "Thrown: undefined".
  expect(ownRefusalFromThrown(undefined, 'Not saved.', 'Try again.').diagnostic).toBeUndefined()
})
