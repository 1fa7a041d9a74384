/*
 * Checks the quiet gate from end to end: which addresses it holds back, how it names the reader of
 * a request, what it answers and when it logs. The gate's state is shared by the whole run, so
 * each test sets its own source and the clean-up removes it. The last table covers the guard that
 * stops test runs from reading live data as anon.
 */
import { settings } from '@quendal/settings'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { isQuietAnswer, QUIET_LINE } from '../quiet-answer'
import { type QuietSource, quietAnswer, quietGatedFetch, quietGateState, quietGates, quietReaderOf } from '.'

/**
 * The capital letters show that ids in a path are found whatever their case.
 */
const ID = '0A1B2C3D-0000-4000-8000-00000000000F'
const quiet = () => true

// Keeps the gate's log lines out of the output and records them for the test of looping readers.
beforeEach(() => void vi.spyOn(console, 'info').mockImplementation(() => {}))
afterEach(() => {
  // Only the source is reset. Counts and logged readers live on from test to test.
  quietGateState().source = null
  vi.restoreAllMocks()
  vi.unstubAllGlobals()
})

// Host names are compared after parsing, which lowers their case, so "LOCALHOST" is still this
// computer. A list of hosts replaces the loopback rule: with it "localhost" is held back and
// "db.test" is not. A relative address cannot be parsed and passes.
test.each<[QuietSource | null, string, boolean]>([
  [null, 'https://db.test/', false],
  [{ quiet: () => false }, 'https://db.test/', false],
  [{ quiet }, 'https://db.test/', true],
  [{ quiet }, 'wss://db.test/', true],
  [{ quiet }, 'http://LOCALHOST:1/', false],
  [{ quiet }, 'ws://127.0.0.1/', false],
  [{ quiet }, 'http://[::1]/', false],
  [{ quiet }, 'ftp://db.test/', false],
  [{ quiet }, '/relative', false],
  [{ quiet, hosts: ['localhost'] }, 'http://localhost/', true],
  [{ quiet, hosts: ['localhost'] }, 'https://db.test/', false],
])('with %j, %s is held back: %s', (source, target, gated) => {
  quietGateState().source = source
  expect(quietGates(target)).toBe(gated)
})

// "public" before "avatars" is skipped as a kind of access, whereas "user-files" has a hyphen and
// is taken as the bucket itself.
test.each([
  ['/rest/v1/notes?id=eq.1', { 'Accept-Profile': 'custom' }, 'db:custom.notes'],
  ['/rest/v1/rpc/list_rows', undefined, 'rpc:public.list_rows'],
  ['/rest/v1/rpc/list_rows', new Headers({ 'content-profile': 'iam' }), 'rpc:iam.list_rows'],
  ['/storage/v1/object/public/avatars/a.png', undefined, 'storage:avatars'],
  ['/storage/v1/object/user-files/a.png', undefined, 'storage:user-files'],
  ['/auth/v1/token?grant_type=password', undefined, 'auth:token'],
  [`/api/apps/${ID}/state/${ID}`, undefined, 'server:/api/apps/<id>/state/<id>'],
])('the reader of %s is named', (path, headers, reader) => {
  expect(quietReaderOf(`https://db.test${path}`, { headers })).toBe(reader)
})

test('a request leaves through the fetch of the moment, unless the application is quiet', async () => {
  // Made before `fetch` is stubbed, which shows that the global is looked up at each call.
  const gated = quietGatedFetch()
  const sent = vi.fn(async () => new Response())
  vi.stubGlobal('fetch', sent)
  await gated('https://db.test/rest/v1/notes', { method: 'HEAD' })
  quietGateState().source = { quiet }
  const answer = await gated(new Request('https://db.test/rest/v1/notes'))

  // One call only: the second request was answered by the gate and never reached `fetch`.
  expect(sent.mock.calls).toEqual([['https://db.test/rest/v1/notes', { method: 'HEAD' }]])
  expect([answer.status, answer.headers.get('x-orvek-quiet'), isQuietAnswer(answer)]).toEqual([
    425,
    'db:public.notes',
    true,
  ])
  // The body carries the error twice, at the top and under `error`.
  const error = { code: 'orvek_quiet', message: `${QUIET_LINE} (db:public.notes)` }
  expect(await answer.json()).toEqual({ ...error, details: 'db:public.notes', hint: '', error })
})

test('a reader is logged once, and warned of once when it loops', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  // "auth:user" must not be answered in an earlier test, or its count would not start at zero. The
  // warning comes at exactly the 25th answer, so answers 24, 25 and 26 see 0, 1 and 1 warnings.
  const warnings = Array.from({ length: 26 }, () => quietAnswer('auth:user') && warn.mock.calls.length)
  expect(warnings.slice(23)).toEqual([0, 1, 1])
  expect(vi.mocked(console.info).mock.calls).toEqual([
    ['[quiet] auth:user: answered by the quiet gate, no request made'],
  ])
})

// A request counts as anon without an authorization, or when its bearer token equals the `apikey`,
// whatever the case and spacing of "bearer  key".
test.each<[string, string, Record<string, string>, boolean]>([
  [settings.productionDatabaseHost, 'associations', {}, true],
  [settings.productionDatabaseHost, 'rpc/block_state_set', { Authorization: 'bearer  key', apikey: 'key' }, true],
  [settings.productionDatabaseHost, 'associations', { Authorization: 'Bearer token', apikey: 'key' }, false],
  [settings.productionDatabaseHost, 'notes', {}, false],
  ['db.test', 'associations', {}, false],
])('a test run that asks %s for %s with %j is stopped: %s', async (host, path, headers, stopped) => {
  const sending = quietGatedFetch(async () => new Response())(`https://${host}/rest/v1/${path}`, { headers })
  if (stopped) await expect(sending).rejects.toThrow('was asked of the live database as anon during a test')
  else expect((await sending).ok).toBe(true)
})
