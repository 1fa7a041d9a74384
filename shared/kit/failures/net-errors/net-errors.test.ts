/*
 * Checks the error classes, the test for network failures and the one-line summary through the
 * folder's index. The tables pair a thrown value with the expected answer, and several rows are
 * there for the order in which the checks run. Values that refuse to be read must not cause a
 * second error.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { UNREADABLE_VALUES } from '../../testing/unreadable-values'
import {
  AbortedError,
  ConnectTimeoutError,
  HeadersTimeoutError,
  HttpError,
  isNetError,
  isNetworkFailure,
  type NetError,
  NetworkError,
  OfflineError,
  summarizeError,
  TotalTimeoutError,
} from '.'

// A stubbed `navigator` left behind would turn each later value into a network failure.
afterEach(() => vi.unstubAllGlobals())

test.for<[NetError, string, string, boolean]>([
  [new NetworkError('No route'), 'network', 'NetworkError: No route', true],
  [new HttpError(404, 'Gone'), 'http', 'HttpError: Gone', false],
  [new HttpError(408, 'Slow'), 'http', 'HttpError: Slow', true],
  [new HttpError(429, 'Busy'), 'http', 'HttpError: Busy', true],
  [new HttpError(500, 'Down'), 'http', 'HttpError: Down', true],
  [new ConnectTimeoutError(50), 'connect-timeout', 'ConnectTimeoutError: Connection timed out after 50ms', true],
  [
    new HeadersTimeoutError(9),
    'headers-timeout',
    'HeadersTimeoutError: Request headers were not ready after 9ms',
    true,
  ],
  [new TotalTimeoutError(70), 'total-timeout', 'TotalTimeoutError: Request exceeded 70ms total budget', false],
  [new AbortedError(), 'aborted', 'AbortedError: Request was aborted', false],
  [new OfflineError(), 'offline', 'OfflineError: Browser is offline', true],
])('%s', ([error, code, text, retryable]) => {
  expect([isNetError(error), error.code, String(error), error.retryable]).toEqual([true, code, text, retryable])
  // The connect and headers timeouts are retryable and still no network failure: their own code is
  // not among the unreached ones, and any other code counts as an answer.
  expect(isNetworkFailure(error)).toBe(code === 'network' || code === 'offline')
})

test('cause, status and target are there only when given', () => {
  // `in` also sees a key whose value is undefined, so this fails if a field is merely declared or
  // an empty cause is passed on.
  expect(['cause', 'status', 'target'].filter((field) => field in new ConnectTimeoutError(5))).toEqual([])
  const target = { host: 'a.example' }
  expect(new ConnectTimeoutError(5, 'why', target)).toMatchObject({ timeoutMs: 5, cause: 'why', target })
  expect(new HttpError(503, 'Down').status).toBe(503)
})

// A code or status outweighs the message, so PGRST301 with "Failed to fetch" is false, while
// status 0 and an empty code say nothing and leave it to the name. "Failed to fetch
// (db.example.com)." ends in a mere remark; "Failed to fetch user" does not.
test.for<[unknown, boolean]>([
  [new TypeError('anything'), true],
  [{ code: 'ECONNRESET' }, true],
  [{ code: 'PGRST301', message: 'Failed to fetch' }, false],
  [{ status: 502, name: 'AuthRetryableFetchError' }, false],
  [{ status: 0, code: '', name: 'AuthRetryableFetchError' }, true],
  [{ message: ' TypeError: Failed to fetch (db.example.com). ' }, true],
  [{ message: 'Load failed' }, true],
  [{ message: 'Network request failed for https://db.example.com/rest.' }, true],
  [{ message: '503: upstream connect error or disconnect/reset before headers. reset reason' }, true],
  [{ message: 'Failed to fetch user' }, false],
  ['Failed to fetch', false],
])('network failure: %j is %s', ([value, expected]) => {
  expect(isNetworkFailure(value)).toBe(expected)
})

test('while the browser is offline everything is a network failure', () => {
  vi.stubGlobal('navigator', { onLine: false })
  // The offline check runs before the value is looked at, so even null and an answered 404 count.
  expect([null, new HttpError(404, 'Gone')].map(isNetworkFailure)).toEqual([true, true])
})

/**
 * Wraps the message in that many `cause` fields. The search goes five levels deep: `nested(5)`
 * still yields "Deep", and `nested(6)` falls through to its JSON.
 */
const nested = (levels: number): unknown => (levels === 0 ? { message: 'Deep' } : { cause: nested(levels - 1) })

test.for<[unknown, string]>([
  [0, 'Unknown error'],
  [7, 'Fallback'],
  ['As it is', 'As it is'],
  [Object.assign(new Error('Only this'), { code: 'X' }), 'Only this'],
  [new Error(''), 'Fallback'],
  [
    { message: 'Denied', detail: 'unused', hint: 'Ask an admin', code: '42501' },
    'Denied · Hint: Ask an admin · Code: 42501',
  ],
  [{ detail: { message: 'Inner' }, details: 'More' }, 'Inner · More'],
  [{ error: {}, exception: { detail: 'Second' }, cause: 'Third' }, 'Second'],
  [nested(5), 'Deep'],
  [nested(6), JSON.stringify(nested(6))],
  [{}, 'Fallback'],
])('summary of %j', ([value, summary]) => {
  expect(summarizeError(value, 'Fallback')).toBe(summary)
})

test.for(UNREADABLE_VALUES)('$what gives no second error', ({ value }) => {
  expect(isNetworkFailure(value)).toBe(false)
  expect(summarizeError(value)).toBe('An unexpected error occurred')
})
