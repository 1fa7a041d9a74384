import { afterEach, expect, test, vi } from 'vitest'
import { UNREADABLE_VALUES } from '../../testing/unreadable-values'
import {
  errorMessageText,
  errorSentenceOf,
  FALLBACK_ERROR_SENTENCE as FALLBACK,
  isOfflineError,
  isOfflineOrTimedOutText,
  isRawErrorText,
  peopleErrorSentence,
  TIMED_OUT_SENTENCE,
} from '.'

const SERVER_UNREACHED = "We couldn't reach the server. Try again in a moment."
const NO_INTERNET = "Can't reach the internet. Check the connection and try again."

const SERVER_PROBLEM = 'The server had a problem. Try again in a moment.'
const DISK_FULL = 'The disk is full. Free some space and try again.'

const bothForms = (error: unknown, message?: string) =>
  [false, true].map((card) => peopleErrorSentence(error, message, { card }))

afterEach(() => vi.unstubAllGlobals())

test.for([
  ['', FALLBACK, 'Something went wrong'],
  ['canceling statement due to statement timeout', TIMED_OUT_SENTENCE, 'Took too long. Nothing was lost.'],
  ['invalid input syntax for type uuid: "x"', 'That is not a valid id.', 'Not a valid id'],
  ['Failed to fetch', SERVER_UNREACHED, 'No connection'],
  ['Load failed', SERVER_UNREACHED, 'No connection'],
  ['Importing a module script failed.', SERVER_UNREACHED, 'No connection'],
  ['getaddrinfo ENOTFOUND db', NO_INTERNET, 'No connection'],
  ['Your device is offline', NO_INTERNET, 'No connection'],
  [
    'db.read: The connection timed out.',
    'It took too long to answer. Try again in a moment.',
    'Took too long. Nothing was lost.',
  ],
  [
    'auth.refresh: jwt expired',
    "You're signed out, or the key was refused. Sign in again.",
    'Signed out. Sign in again.',
  ],
  ['[files] Forbidden', "This account isn't allowed to do that.", 'Not allowed for this account'],
  ['read public.apps: not found', "It isn't there any more. Refresh and try again.", 'Not found. Refresh and retry.'],
  [
    'sendMail: rate-limited',
    'Too many requests just now. Wait a moment and try again.',
    'Too many requests. Wait a moment.',
  ],
  ['HttpError: 502', 'The server had a problem. Try again in a moment.', 'Server problem. Try again soon.'],
  ['db.read: The sheet has no header row.', FALLBACK, 'Something went wrong'],
  ['db.read refused: <h1>Oops</h1>', FALLBACK, 'Something went wrong'],
  ['db.read refused a signed-out visitor: Load failed', SERVER_UNREACHED, 'No connection'],
  ['[a] [b] c.d: ', FALLBACK, 'Something went wrong'],
  // A row without a sentence keeps a later one from claiming the text.
  ['run_job: command not found', FALLBACK, 'Something went wrong'],
  ['run_job: port 500: that port is in use', FALLBACK, 'Something went wrong'],
  ['OpenAI: upgrade your plan', 'This needs a paid plan. Upgrade on the Plans page.', 'Needs a paid plan. See Plans.'],
  [
    'gpt-5 is out of points',
    "You've reached your AI usage limit for now. See the Plans page for more.",
    'AI usage limit reached',
  ],
  ['Anthropic answered 500', FALLBACK, 'Something went wrong'],
  // What Node says.
  ['fetch failed', SERVER_UNREACHED, 'No connection'],
  ['read ECONNRESET', SERVER_UNREACHED, 'No connection'],
  ['connect ENETUNREACH 192.0.2.1:443 - Local (0.0.0.0:0)', NO_INTERNET, 'No connection'],
  ["ENOSPC: no space left on device, write '/home/ada/notes.db'", DISK_FULL, 'Disk is full'],
  ["EACCES: permission denied, open '/home/ada/notes.db'", FALLBACK, 'Something went wrong'],
  ['connect ECONNREFUSED 127.0.0.1:5432', FALLBACK, 'Something went wrong'],
  ['POST /api/apps?x=1 failed.', 'this request failed.', 'this request failed.'],
  // What engines, databases and gateways say.
  ['The string did not match the expected pattern.', SERVER_PROBLEM, 'Server problem. Try again soon.'],
  ['JWT expired', "You're signed out, or the key was refused. Sign in again.", 'Signed out. Sign in again.'],
  [
    'Could not find the function public.pay(bill) in the schema cache',
    SERVER_PROBLEM,
    'Server problem. Try again soon.',
  ],
  [
    'value too long for type character varying(20)',
    'The text is too long. Shorten it and try again.',
    'The text is too long',
  ],
  ['Bad Gateway', SERVER_PROBLEM, 'Server problem. Try again soon.'],
  ['deadlock detected', FALLBACK, 'Something went wrong'],
  ['PGRST116', FALLBACK, 'Something went wrong'],
  ['Request failed with status code 502', SERVER_PROBLEM, 'Server problem. Try again soon.'],
  ['Request failed with status code 409', FALLBACK, 'Something went wrong'],
  [
    '<html><head><title>502 Bad Gateway</title></head><body></body></html>',
    SERVER_PROBLEM,
    'Server problem. Try again soon.',
  ],
  ['<!DOCTYPE html><style>b { font-weight: 500 }</style><b>Oops</b>', FALLBACK, 'Something went wrong'],
  ['{"code":"P0001","details":null}', FALLBACK, 'Something went wrong'],
])('%j', ([message, sentence, card]) => {
  expect(bothForms(null, message)).toEqual([sentence, card])
  expect(bothForms(new Error(message))).toEqual([sentence, card])
})

test.for([
  'Forbidden',
  'The connection timed out.',
  'GET /apps 404',
  'Upload failed because the file is too large.',
  'Import stopped. A service it needed could not be reached.',
])('%j is shown as it is', (message) => {
  expect(bothForms(null, message)).toEqual([message, message])
  expect(isOfflineOrTimedOutText(message)).toBe(false)
})

test('while the browser is offline a failed fetch says so, in the words of any engine', () => {
  vi.stubGlobal('navigator', { onLine: false })
  for (const message of ['Failed to fetch', 'Load failed', 'NetworkError when attempting to fetch resource.']) {
    expect(bothForms(new TypeError(message))).toEqual([NO_INTERNET, 'No connection'])
  }
  expect(isOfflineError(null)).toBe(true)
})

test('a time-out is known by its code, before anything else', () => {
  for (const error of [{ code: '57014' }, { code: 'timed_out' }, { sqlstate: '57014' }]) {
    expect(peopleErrorSentence(error, 'Could not save.')).toBe(TIMED_OUT_SENTENCE)
  }
  expect(peopleErrorSentence(null, 'Could not save.', { code: '57014' })).toBe(TIMED_OUT_SENTENCE)
})

test("the caller's message and fallback come first, unless the message is a record's text form", () => {
  expect(peopleErrorSentence(new Error('Its own.'), ' Given. ')).toBe('Given.')
  expect(peopleErrorSentence(new Error('Its own.'), '[object Object]')).toBe('Its own.')
  expect(peopleErrorSentence('x is not a function', null, { fallback: 'Could not save.' })).toBe('Could not save.')
})

test.for<[unknown, string]>([
  [true, ''],
  [42, '42'],
  [new Error('[object Object]'), ''],
  [{ name: 'DatabaseError', message: 'Outer', cause: { message: 'Inner' } }, 'Inner'],
  [{ name: 'DatabaseError', message: 'Outer', cause: {} }, 'Outer'],
  [{ error: 'invalid_grant', error_description: 'Wrong password' }, 'Wrong password'],
  [{ error: { error: 'Deep' } }, 'Deep'],
  [{ status: 422, message: 'Please check your input', detail: 'Validation error: value error, too long' }, 'Too long'],
  [{ status: 422, message: 'Name taken', detail: 'too long' }, 'Name taken'],
  [{ status: 500, message: 'HTTP 500', detail: 'too long' }, 'HTTP 500'],
])('message of %j', ([error, message]) => {
  expect(errorMessageText(error)).toBe(message)
})

test.for([
  'Somebody set Note to “https://fjord.example/a”.',
  '“report.final”: somebody set Note to “TypeError: undefined is not a function”. “Save” keeps yours.',
  'There is no “Failed to fetch” to choose any more.',
])('%s says what it quotes', (sentence) => expect(bothForms(new Error(sentence))).toEqual([sentence, sentence]))

test('texts that read as code', () => {
  const raw = [
    '[sync] stopped',
    'saveDraft: stopped',
    'boom at Object.run (main:12)',
    'see app.tsx:40',
    'cannot open (/srv/data)',
    "cannot open '/srv/data'",
    'cannot open file:///srv/data',
    String.raw`cannot open C:\Users\Ada`,
    'spawn editor ENOENT',
    'function public.add(uuid, text) does not exist',
    'new row violates row-level security policy',
    'ValueException: no',
    'see https://x.example',
    'Not allowed (42501)',
    'Nothing there (PGRST116) ',
    'upstream connect error or disconnect/reset before headers. reset reason: connection termination',
    'no healthy upstream',
    'Bad Gateway',
    '503 Service Temporarily Unavailable',
    'signal is aborted without reason',
    'The operation was aborted. ',
    'deadlock detected',
    'could not serialize access due to concurrent update',
    'null value in column "name" of relation "orders" violates its rule',
    'PGRST116',
    '42501',
    'SQLITE_BUSY',
  ]
  const plain = [
    'Note: try again',
    'Error: try again',
    'Pick a size (LARGE)',
    'Yes and/or no',
    'Pay by 1/2/2030',
    'The ERASE key is missing',
    'That page does not exist',
    'amount must be above zero',
    'the table changed while it was read',
    'The import was aborted, and nothing was written.',
    'The gateway on floor 2 is closed',
    'STOP',
    '2026',
  ]
  expect([...raw, ...plain].filter(isRawErrorText)).toEqual(raw)
})

test.for<[string, string | null]>([
  ['The name is taken.', 'The name is taken.'],
  ['Error', null],
  ['failed', null],
  ['An error occurred.', null],
  ['502', null],
  ['Could not save. files.upload: broken', null],
  ['duplicate key value violates unique constraint "a"', null],
])('what %j tells a person', ([message, sentence]) => {
  expect(errorSentenceOf(new Error(message))).toBe(sentence)
})

test.for(UNREADABLE_VALUES)('$what gives a sentence', ({ value }) => {
  expect(peopleErrorSentence(value)).toBe(typeof value === 'symbol' ? 'Symbol(odd)' : FALLBACK)
})
