import { quietGateState } from '@quendal/kit/requests-while-quiet'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { neverResponding, outcomeOf, respondingWith } from '../testing/fetches'
import { type BackendRequest, OrvekApiError, type SendOptions, sendBackendRequest } from '.'

const url = 'https://backend.test/ai/runs'
/**
 * `fetch` rejects with a TypeError when the network fails; `failureOfFetch` makes a NetworkError
 * or an OfflineError of it.
 */
const unreached = () => new TypeError('Load failed')
const unavailable = (said: object, headers = {}) =>
  Response.json({ retryable: true, ...said }, { status: 503, headers })

const send = (request: Partial<BackendRequest>, options?: SendOptions) =>
  sendBackendRequest({ url, method: 'GET', ...request }, options).then(({ response }) => response.status)

beforeEach(() => void vi.useFakeTimers({ now: 0 }))
afterEach(() => {
  // A time-out or wait that was not cancelled shows up here. Only fake timers can be counted, so
  // this comes before the real ones return.
  expect(vi.getTimerCount()).toBe(0)
  vi.useRealTimers()
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
  // The source outlives a test; left set, it would keep later tests from sending.
  quietGateState().source = null
})

test('a record goes as JSON; the credential beats the caller’s headers and the over-headers beat both', async () => {
  const { fetchImpl, sent } = respondingWith(new Response())
  const headers = async () => ({ authorization: 'caller', 'x-one': 'caller' })
  // The content type is dropped from these, so the JSON body keeps its own. `X-One` replaces
  // `x-one` because names are compared in lower case, and the winner keeps its spelling.
  const overHeaders = { 'X-One': 'over', 'content-type': 'text/html' }
  await send(
    { method: 'post', body: { a: 1 }, headers, overHeaders, fetchImpl },
    { credentials: { get: () => ({ kind: 'user', accessToken: 't' }) } },
  )
  expect(sent.map(({ method, body, headers }) => ({ method, body, headers }))).toEqual([
    {
      method: 'POST',
      body: '{"a":1}',
      headers: { 'Content-Type': 'application/json', Authorization: 'Bearer t', 'X-One': 'over' },
    },
  ])
})

test('a raw body goes as it is, and a GET has none', async () => {
  const { fetchImpl, sent } = respondingWith(new Response(), new Response())
  const body = new URLSearchParams('a=1')
  // No content type is set for a raw body, as `fetch` derives it from the body itself.
  await send({ method: 'PUT', body, fetchImpl })
  await send({ body: { a: 1 }, fetchImpl })
  expect(sent.map(({ body, headers }) => [body, headers])).toEqual([
    [body, {}],
    [undefined, {}],
  ])
})

test('while the application is quiet nothing is sent', async () => {
  vi.spyOn(console, 'info').mockImplementation(() => {})
  quietGateState().source = { quiet: () => true }
  const { fetchImpl, sent } = respondingWith()
  expect({ status: await send({ fetchImpl }), sent }).toEqual({ status: 425, sent: [] })
})

describe('asking again', () => {
  test.each<[Partial<BackendRequest>, unknown, number[]]>([
    [{}, 200, [0, 250, 750]],
    [{ method: 'POST' }, 'NetworkError', [0]],
    [{ stream: true }, 'NetworkError', [0]],
  ])('only a plain read is tried again when the network fails: %j', async (request, outcome, times) => {
    // A random value of 0.5 makes the jitter zero: 0.5 * 2 - 1 = 0. The waits are then 250 and 500
    // ms, which puts the sends at 0, 250 and 750.
    vi.spyOn(Math, 'random').mockReturnValue(0.5)
    const { fetchImpl, sent } = respondingWith(unreached(), unreached(), new Response())
    expect(await outcomeOf(send({ retryAttempts: 3, fetchImpl, ...request }))).toBe(outcome)
    expect(sent.map(({ at }) => at)).toEqual(times)
  })

  test.each([
    [true, ['Bearer old', 'Bearer new']],
    [false, ['Bearer old']],
  ])('a 401 is sent once more only with a renewed credential (%s)', async (renews, tokens) => {
    let accessToken = 'old'
    const refreshCredentials = async () => {
      // The token changes in both cases, so it is the returned value that decides whether a second
      // request goes out.
      accessToken = 'new'
      return renews
    }
    const { fetchImpl, sent } = respondingWith(new Response('', { status: 401 }), new Response('', { status: 401 }))
    expect(
      await send({ fetchImpl }, { credentials: { get: () => ({ kind: 'user', accessToken }) }, refreshCredentials }),
    ).toBe(401)
    expect(sent.map(({ headers }) => new Headers(headers).get('authorization'))).toEqual(tokens)
  })

  // Without "Retry-After" the pause is 1000 ms; 10 seconds are cut to 3000 ms and 0 is raised to
  // 500 ms. Even a POST is resent, but just once: the second 503 is returned.
  test.each([
    [{ code: 'token_keys_unavailable' }, {}, [0, 1000]],
    [{ error: 'session_authority_unavailable' }, { 'Retry-After': '10' }, [0, 3000]],
    [{ code: 'token_keys_unavailable' }, { 'Retry-After': '0' }, [0, 500]],
    [{ code: 'token_keys_unavailable', retryable: false }, {}, [0]],
    [{ code: 'other' }, {}, [0]],
  ])('a 503 of %j with %j is sent at %j', async (said, headers, times) => {
    const { fetchImpl, sent } = respondingWith(unavailable(said, headers), unavailable(said, headers))
    expect(await outcomeOf(send({ method: 'POST', fetchImpl }))).toBe(503)
    expect(sent.map(({ at }) => at)).toEqual(times)
  })
})

describe('giving up', () => {
  // A Blob counts as bulk, so its wait is the larger of 15,000 and 600,000 ms. The last two cases
  // end at 0 because the signals are checked before anything is sent.
  test.each<[Partial<BackendRequest>, string, number]>([
    [{}, 'ConnectTimeoutError', 15_000],
    [{ totalTimeoutMs: 2500 }, 'TotalTimeoutError', 2500],
    [{ method: 'PUT', body: new Blob(['x']) }, 'ConnectTimeoutError', 600_000],
    [{ headers: () => new Promise(() => {}) }, 'HeadersTimeoutError', 3000],
    [{ signal: AbortSignal.abort() }, 'AbortedError', 0],
    [{ sendGate: AbortSignal.abort() }, 'AbortedError', 0],
  ])('a request without a response ends (%#)', async (request, name, afterMs) => {
    expect(await outcomeOf(send({ fetchImpl: neverResponding, ...request }))).toBe(name)
    expect(Date.now()).toBe(afterMs)
  })

  // The first slice ends 1000 ms after waking. After a sleep of 10 seconds it counts as 2000 ms at
  // most, so 13 slices remain: 14,000 ms in all. After an hour the clock is past twice the budget
  // of 15,000 ms, so the time-out fires at that first slice.
  test.each([
    [10_000, 14_000],
    [3_600_000, 1000],
  ])('after the computer slept for %i ms, the time-out takes %i ms more', async (sleptMs, moreMs) => {
    const sending = send({ fetchImpl: neverResponding })
    sending.catch(() => {})
    // Lets the request get as far as starting its timer; otherwise the sleep would fall before the
    // first slice.
    await vi.advanceTimersByTimeAsync(0)
    vi.setSystemTime(sleptMs)
    expect(await outcomeOf(sending)).toBe('ConnectTimeoutError')
    expect(Date.now() - sleptMs).toBe(moreMs)
  })

  test('credentials that never get ready hold the request back for three seconds', async () => {
    const { fetchImpl, sent } = respondingWith(new Response())
    await outcomeOf(send({ fetchImpl }, { credentials: { get: () => null, ready: () => new Promise(() => {}) } }))
    expect(sent).toMatchObject([{ at: 3000 }])
  })

  test('an abort ends the wait before a resend', async () => {
    const stop = new AbortController()
    // The first wait is 250 ms give or take a quarter, so at least 188 ms, and the abort at 100
    // falls within it.
    setTimeout(() => stop.abort('enough'), 100)
    const { fetchImpl } = respondingWith(unreached())
    expect(await outcomeOf(send({ fetchImpl, retryAttempts: 2, signal: stop.signal }))).toBe('AbortedError')
    expect(Date.now()).toBe(100)
  })

  test('without a network the failure says so', async () => {
    vi.stubGlobal('navigator', { onLine: false })
    expect(await outcomeOf(send(respondingWith(unreached())))).toBe('OfflineError')
  })
})

// A generic sentence loses to any other, but is still used when it is the only one. "Bad Request"
// is no code, since the pattern allows neither capitals nor spaces.
test.each([
  [
    { message: 'Something went wrong.', detail: 'The run has ended.', error: 'run_ended' },
    'The run has ended.',
    'run_ended',
  ],
  [{ message: 'Internal server error', error: 'Bad Request' }, 'Internal server error', null],
  [
    { details: [{ field: 'name', message: 'is missing' }, { message: 'too long' }] },
    'name: is missing; too long',
    null,
  ],
  [{ detail: { code: 'closed', user_message: 'It is closed.' } }, 'It is closed.', 'closed'],
  [{ detail: [{ msg: 'a' }, { msg: 'b' }] }, 'a; b', null],
  ['<html>', 'HTTP 400', null],
])('a refusal of %j reads "%s"', (serverDetail, message, code) => {
  expect(new OrvekApiError({ status: 400, path: '/', serverDetail })).toMatchObject({ message, code })
})
