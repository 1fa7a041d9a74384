/*
 * Checks how refusals are classified, and how a runner from createSessionRetry renews the session
 * and repeats a request at most once. Most tests call the runner directly, with a counted run and
 * refresh; the last goes through schemaOf to see what is really sent.
 */
import { bindTokenSession } from '@quendal/auth/custody'
import { tokenFor } from '@quendal/auth/testing/tokens'
import { afterEach, expect, test, vi } from 'vitest'
import { consoleLines } from '../testing/console'
import { refusal, scriptedDb, wireAnswer, wireError } from '../testing/scripted-db'
import { schemaOf } from './schema-of'
import { createSessionRetry, isExpiredTokenError, isMissingSessionError } from './session-retry'

afterEach(() => void vi.useRealTimers())

// A code such as PGRST303 decides under any status, but the text "jwt expired" counts only with
// 401. 42501 means a missing session only with 401 and for a function or schema: a refused table
// may be a plain lack of rights.
test.for([
  ['PGRST303', '', 200, true, true],
  ['PGRST301', '', 401, true, false],
  ['28000', '', 403, true, false],
  ['', 'JWT EXPIRED', 401, false, true],
  ['P0001', 'jwt expired', 403, false, false],
  ['', 'Not Authenticated here', 400, true, false],
  ['42501', 'permission denied for function f', 401, true, false],
  ['42501', 'permission denied for schema s', 401, true, false],
  ['42501', 'permission denied for function f', 403, false, false],
  ['42501', 'permission denied for table t', 401, false, false],
] as const)('%s "%s" with status %s: no session %s, expired %s', ([code, message, status, noSession, expired]) => {
  const error = wireError({ code, message })
  expect(isMissingSessionError(error, status)).toBe(noSession)
  expect(isExpiredTokenError(error, status)).toBe(expired)
})

const EXPIRED = wireAnswer({ error: wireError({ code: 'PGRST303' }), status: 401 })

/**
 * A null token stands for nobody signed in: there is no session to read, and a renewal brings none
 * either.
 */
function runnerWith(token: string | null) {
  const client = {}
  const refresh = vi.fn(async () => token)
  const log = vi.fn()
  bindTokenSession(client, { accessToken: () => token, refresh })
  return { retry: createSessionRetry({ client: () => client, log }), refresh, log }
}

test('refusals of one expiry share one renewal; only a request sent after it renews again', async () => {
  // Only Date is faked, because the runner compares the time of sending with the time at which the
  // last renewal ended. Promises run as usual.
  vi.useFakeTimers({ now: 1000, toFake: ['Date'] })
  const { retry, refresh } = runnerWith(tokenFor('ada'))
  const run = vi.fn(async () => EXPIRED)

  // The first call starts the renewal and the other 99 wait for it. It ends at 1000, and each call
  // then repeats its own request.
  const answers = await Promise.all(Array.from({ length: 100 }, () => retry(run, EXPIRED, 900)))
  expect(answers).toEqual(Array(100).fill({ ...EXPIRED, retried: true, sessionRecovered: true }))
  expect(run).toHaveBeenCalledTimes(100)

  vi.setSystemTime(5000)
  // Sent at 1000, no later than the end of the renewal, so the token from then is used again
  // although the clock shows 5000. Sent at 1001, the request had the renewed token already, and a
  // new renewal is due.
  await retry(run, EXPIRED, 1000)
  expect(refresh).toHaveBeenCalledTimes(1)
  await retry(run, EXPIRED, 1001)
  expect(refresh).toHaveBeenCalledTimes(2)
})

test('without a session nothing is sent, or sent again', async () => {
  const { retry, log } = runnerWith(null)
  const run = vi.fn(async () => EXPIRED)
  await expect(retry(run)).rejects.toMatchObject({ name: 'SessionUnavailableError', code: 'PGRST301' })
  // A call that brings its answer skips the check for a session, so it gets the refusal back
  // instead of a throw.
  expect(await retry(run, EXPIRED)).toEqual({ ...EXPIRED, retried: false, sessionRecovered: false })
  expect(log.mock.calls).toEqual([[expect.stringContaining('could NOT be recovered'), EXPIRED.error]])
  expect(run).not.toHaveBeenCalled()
  await expect(createSessionRetry({})(run)).rejects.toThrow('createSessionRetry needs `client` or `auth`')
})

test('a runner over an auth alone asks again once the session is back', async () => {
  // Without a client there is no renewal, so the runner can only read the session again and repeat
  // with what it finds.
  const auth = { getSession: async () => ({ data: { session: { access_token: 'back' } } }) }
  const run = vi
    .fn()
    .mockResolvedValueOnce(EXPIRED)
    .mockResolvedValue(wireAnswer({ data: 1 }))
  expect(await createSessionRetry({ auth, log() {} })(run)).toMatchObject({ data: 1, retried: true })
})

test.for([
  ['user', 2],
  ['service', 1],
] as const)("a %s connection's expired request goes out %s times, with its whole chain", async ([role, times]) => {
  consoleLines('warn')
  const { db, sent } = scriptedDb(() => refusal(401, 'PGRST303'), { role, headers: { 'x-extra': '1' } })
  const answer = await schemaOf(db, 'app').from('notes').update({ text: 'a\u0000' }).eq('id', 1).select('id')
  // The runner's own fields, retried and sessionRecovered, must not reach the caller.
  expect(Object.keys(answer)).toEqual(['data', 'error', 'count', 'status', 'statusText'])
  expect(sent).toMatchObject(
    Array(times).fill({ query: 'id=eq.1&select=id', body: { text: 'a' }, headers: { 'x-extra': '1' } }),
  )
})
