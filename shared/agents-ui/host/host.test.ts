/*
 * Checks how failures become sentences, when comments are taken, and how the names, addresses and
 * fields of references are read. The first two go through tables with one row for each case, and
 * the rest are single tests. freshHost runs before each test, and those that need a host of their
 * own register it.
 */
import { heardConsole } from '@quendal/kit/testing/console'
import { registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { beforeEach, expect, test } from 'vitest'
import { type AnnotationAccess, canComment, commentListFunction } from './annotation-access'
import { sidecarErrorOf } from './failure-sentences'
import { firstLine } from './first-line'
import { referenceDisplayName, referenceTextFields } from './references'
import { SidecarError } from './sidecar-error'
import { webHrefOf } from './web-href'

beforeEach(freshHost)

/**
 * The default message matches none of the patterns in failure-sentences, so the code, status or
 * name in `fields` decides the case. Object.assign gives the error its own name, which is how
 * 'OddError' replaces 'Error'.
 */
const failure = (fields: object, message = 'refused') => Object.assign(new Error(message), fields)

// A row holds the action, the raw failure, the beginning of the sentence, and just the facts that
// differ from the defaults. test.for hands over the row as one array, hence the destructuring.
test.for<[string, unknown, string, object?]>([
  [
    'saving the link',
    failure({}, 'Unknown association type: hr_review_cycle -> image'),
    "Linking an hr review cycle to an image isn't set up yet, so saving the link did not go through.",
    { retryable: false },
  ],
  ['saving the note', failure({ code: 'PGRST301' }), "You're signed out, so saving the note", { signedOut: true }],
  ['saving the note', failure({ code: '42501', status: 401 }), "You're signed out", { signedOut: true }],
  ['saving the note', failure({ code: '42501', status: 403 }), 'You can’t do this here', { retryable: false }],
  [
    'saving the note',
    failure({ code: 'internal', detail: { code: 'PT409' } }),
    'Someone changed this text',
    { retryable: false },
  ],
  ['saving the note', failure({ code: '23514' }), 'The text changed while you were working'],
  ['saving the note', failure({}, 'x is not a registered entity type'), "This kind of record can't take links"],
  ['saving the note', failure({ code: '42883' }), "This part isn't switched on yet", { retryable: false }],
  [
    'loading the comments',
    failure({ code: '' }),
    "We couldn't reach the server while loading the comments. Nothing was changed — try again.",
  ],
  [
    'saving the note',
    failure({ status: 503 }),
    "We couldn't reach the server while saving the note. It may or may not have been saved — Retry is safe",
  ],
  [
    'saving the note',
    failure({ code: '22023' }),
    'Saving the note did not go through — the server refused it (error 22023).',
  ],
  [
    'saving the note',
    failure({ status: 418 }),
    'Saving the note did not go through — the server refused it (HTTP 418).',
  ],
  [
    'saving the note',
    failure({ name: 'OddError' }),
    'Saving the note did not go through — the server refused it (OddError).',
  ],
  ['saving the note', null, 'Saving the note did not go through — the server refused it without saying why.'],
])('%s, after %s: %s', ([action, raw, sentence, facts]) => {
  heardConsole()
  const error = sidecarErrorOf(action, raw)
  // Only as much of the message as the row spells out is compared.
  expect(error.message.slice(0, sentence.length)).toBe(sentence)
  expect(error).toMatchObject({ raw, retryable: true, signedOut: false, ...facts })
  // A second pass under another action has to give back the same object, not a new sentence.
  expect(sidecarErrorOf('reading it', error)).toBe(error)
})

const LETS_IN = { sessionAttached: () => true, hasSession: () => true }
// Answers may be plain values or promises. For a note, 'yes' is not true and refuses, while a
// rejected canActOn lets the comment through. The record takes comments although canActOn says
// false.
test.for<[string, Partial<AnnotationAccess>, boolean]>([
  ['note', { ...LETS_IN, sessionAttached: () => false }, false],
  ['note', { ...LETS_IN, hasSession: async () => false }, false],
  ['note', LETS_IN, true],
  ['note', { ...LETS_IN, canActOn: (_type, _id, role) => role === 'commenter' }, true],
  ['note', { ...LETS_IN, canActOn: () => 'yes' }, false],
  ['record', { ...LETS_IN, canActOn: () => false }, true],
  ['note', { ...LETS_IN, canActOn: () => Promise.reject(new Error('offline')) }, true],
])('a %s over %o takes comments: %s', async ([type, annotations, takes]) => {
  heardConsole()
  registerKindHost({ annotations })
  expect(await canComment(type, '1')).toBe(takes)
})

test('without a host, names and addresses are those that are written', () => {
  expect(webHrefOf('/a')).toEqual({ href: '/a', external: false })
  // The check above needs the time before this host, and the one below needs the host. The address
  // is external because it now begins with https.
  registerKindHost({ app: { webHref: (path) => `https://orvek.test${path}` }, adminLaneOpen: () => true })
  expect(webHrefOf('/a')).toEqual({ href: 'https://orvek.test/a', external: true })
  expect(commentListFunction()).toBe('cmt_list_admin')

  // A label of blanks is passed over, and the name that is found is trimmed. In the next check the
  // label is no text at all, so the type is made readable instead.
  expect(referenceDisplayName({ label: ' ', table_name: ' Orders ' }, 'table')).toBe('Orders')
  expect(referenceDisplayName({ label: 3 }, 'pick_list')).toBe('Pick List')
  expect([firstLine('\n  \n a b \nc'), firstLine(' ')]).toEqual(['a b', ''])
})

test('the fields of a reference are texts', () => {
  const { warn } = heardConsole()
  expect(referenceTextFields({ id: 7, label: 'A', open: true, more: {}, none: null }, 'task chip')).toEqual({
    id: '7',
    label: 'A',
    open: 'true',
  })
  // What is no record gives no fields and no warning either: the list below still has just the two
  // from the first call.
  expect(referenceTextFields('A', 'task chip')).toEqual({})
  expect(warn).toEqual([
    '[orvek-reference] task chip: ref.id was number, coerced to string',
    '[orvek-reference] task chip: ref.open was boolean, coerced to string',
  ])
})

test('a failure of ours is told as it is', () => {
  const own = new SidecarError('No.', { raw: null, retryable: false })
  expect(sidecarErrorOf('saving', own)).toBe(own)
})
