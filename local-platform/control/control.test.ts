/*
 * Tests the control of a running platform: faults, the list of seen requests, release, reset and
 * the remote client. All tests share one platform, one session and one REST path. They cause a
 * fault through `control`, send a real request, and then compare what the client saw with what the
 * database holds.
 */
import { expect, test } from 'vitest'
import { DEMO_ORGANIZATIONS, DEMO_PEOPLE } from '../demo'
import { posting, restClient } from '../testing/clients'
import { sharedPlatform } from '../testing/shared-platform'
import { connectControl } from './client'
import type { FaultAnswer } from './contract'

const platform = await sharedPlatform()
const { control, settings } = platform
const { access_token } = await control.session(DEMO_PEOPLE.ada)
const path = '/rest/v1/projects'
/**
 * `count=exact` asks for the total, so a real answer is 206 with a range such as `0-0/5`. The
 * origin makes the request look like a page's, which brings out the CORS headers.
 */
const headers = {
  apikey: settings.publishableKey,
  authorization: `Bearer ${access_token}`,
  'accept-profile': 'projects',
  prefer: 'count=exact',
  origin: 'orvek-app://pages',
}
const read = () => platform.fetch(`${settings.database}${path}?limit=1`, { headers })
const insert = (name: string) =>
  restClient(platform, 'projects', access_token)
    .from('projects')
    .insert({ name, organization_id: DEMO_ORGANIZATIONS.harbor.id })
/**
 * A select without columns still gives one empty row per match, so the length is the count. It
 * goes through `control`, so no fault on the REST path can touch it.
 */
const saved = async (name: string) =>
  (await control.sql('select from projects.projects where name = $1', [name])).length

// Each row holds a fault, the status, the headers that must be among those sent, and a piece of
// the body.
test.each<[FaultAnswer, number, Record<string, string>, string]>([
  [
    { kind: 'status', status: 429, body: { code: 'slow' }, headers: { 'retry-after': '3' } },
    429,
    { 'retry-after': '3' },
    '{"code":"slow"}',
  ],
  [{ kind: 'web-page' }, 200, { 'content-type': 'text/html; charset=utf-8' }, '<h1>'],
  [{ kind: 'security-check' }, 403, { 'x-vercel-mitigated': 'challenge' }, '<h1>'],
  [{ kind: 'drain' }, 503, { 'x-orvek-drain': 'deployment' }, ''],
  [{ kind: 'unknown-total' }, 206, { 'content-range': '0-0/*' }, '"name"'],
  [{ kind: 'database-error', code: 'PGRST303' }, 401, {}, 'JWT expired'],
  [{ kind: 'database-error', code: 'PGRST002' }, 503, {}, 'schema cache'],
  [{ kind: 'database-error', code: '42501' }, 403, {}, 'permission denied for table projects'],
  [{ kind: 'database-error', code: 'PT409', details: 'given' }, 409, {}, '"details":"given"'],
])('%j is answered once, and a page may read it', async (answer, status, sent, text) => {
  await control.addFault({ path, answer })
  const response = await read()
  expect([response.status, Object.fromEntries(response.headers), await response.text()]).toMatchObject([
    status,
    { ...sent, 'access-control-allow-origin': headers.origin },
    expect.stringContaining(text),
  ])
  // The second read shows that the fault is used up: the range ends in a real total, where
  // `unknown-total` would put `*`.
  expect((await read()).headers.get('content-range')).toMatch(/^0-0\/\d+$/)
})

test('a fault goes by host, whole path, method and count, and spares preflights', async () => {
  const answer = { kind: 'status', status: 500 } as const
  // None of these may touch the reads below: the first path stops in the middle of a segment, the
  // second wants another method, the third another host.
  for (const other of [{ path: '/rest/v1/proj' }, { path, method: 'POST' }, { host: 'www' } as const])
    await control.addFault({ ...other, answer })
  // One request passes, two fail, and the rest pass again, so four reads give 206, 500, 500, 206.
  await control.addFault({ path: '/rest', skip: 1, times: 2, answer })
  // Its path matches the fault too. If preflights counted, this one would use up the `skip` and
  // the first read would already get 500.
  const preflight = await platform.fetch(settings.database + path, {
    method: 'OPTIONS',
    headers: { 'access-control-request-headers': 'x-orvek-op-id' },
  })
  expect([preflight.status, preflight.headers.get('access-control-allow-headers')]).toEqual([204, 'x-orvek-op-id'])
  for (let turn = 0; turn < 4; turn++) await read()
  // A match without a method leaves out `OPTIONS` here as well, hence four entries and not five.
  expect((await control.requests({ path })).map(({ status }) => status)).toEqual([206, 500, 500, 206])
})

test.each([
  ['before', 0],
  ['after', 1],
] as const)('a connection is cut %s the work', async (when, rows) => {
  await control.addFault({ path, answer: { kind: 'cut', when } })
  // The client sees status 0 either way. Only the saved rows tell whether the work was done before
  // the cut.
  expect((await insert(`cut ${when}`)).status).toBe(0)
  expect(await saved(`cut ${when}`)).toBe(rows)
})

test('a request hangs until it is released', async () => {
  await control.addFault({ path, answer: { kind: 'hang' } })
  // Not awaited here, since it can't settle before `release()` below.
  const status = insert('held').then((answer) => answer.status)
  await expect
    .poll(() => control.requests())
    .toMatchObject([{ method: 'POST', status: null, body: expect.stringContaining('held') }])
  // The poll has shown that the request arrived, so no row means that it is held before the work,
  // which is the default for `hang`.
  expect(await saved('held')).toBe(0)
  await control.release()
  expect(await status).toBe(201)
})

test('what still hangs at a reset is cut, and never done', async () => {
  await control.addFault({ path, answer: { kind: 'hang' } })
  const status = insert('left over').then((answer) => answer.status)
  // Without this wait the reset could come first and clear the fault, and the insert would then go
  // through.
  await expect.poll(() => control.requests()).toHaveLength(1)
  await control.reset()
  expect([await status, await saved('left over')]).toEqual([0, 0])
})

test('the control address serves tools, and no page', async () => {
  const remote = connectControl(settings, platform.fetch)
  expect(await remote.sql('select $1::integer as one', [1])).toEqual([{ one: 1 }])
  // The database's message travels as the answer's `error` text, and the client throws it again
  // inside its own sentence.
  await expect(remote.sql('nonsense')).rejects.toThrow('syntax error')
  // The same kind of call as above, but with an `Origin` header, as a browser sends with a page's
  // post.
  const fromPage = await platform.fetch(
    platform.origin('control'),
    posting({ name: 'mails', parameters: [] }, { origin: settings.web }),
  )
  expect(fromPage.status).toBe(403)
})
