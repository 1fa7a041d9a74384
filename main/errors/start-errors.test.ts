import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { temporaryFolder } from '@quendal/testing/temporary-folder'
import { createFakeLayer } from '@quendal/window-layer/fake'
import { expect, onTestFinished, test, vi } from 'vitest'
import { profileName } from '../profile-session'
import { READ_TIMEOUT_MS } from '../requests'
import { putSession } from '../testing/session-cookie'
import { startErrors } from '.'

const addresses = {
  web: 'https://www.orvek.example',
  database: 'https://database.orvek.example',
  chat: 'https://chat.orvek.example',
  publishableKey: 'public',
}
const RUN = '0A1B2C3D-0000-4000-8000-00000000000F'

async function setUp(signedIn: Record<string, string>, env: NodeJS.ProcessEnv = {}) {
  const dataFolder = temporaryFolder()
  const fake = createFakeLayer({ now: Date.UTC(2030, 0, 15) })
  onTestFinished(() => fake.dispose())
  for (const [key, id] of Object.entries(signedIn)) {
    await putSession(fake.layer.profile(profileName(key)), addresses.web, { access_token: `${id}-token`, user: { id } })
  }
  const requests: Request[] = []
  const lines: string[] = []
  const answer = vi.fn(async () => Response.json('row-id'))
  const profile = vi.fn(fake.layer.profile)
  const errors = startErrors({
    dataFolder,
    addresses,
    appVersion: '1.2.3',
    profiles: () => ['app-newest', 'app-newer', 'app-old'],
    linkScheme: 'acme',
    env,
    ready: () => fake.layer.app.whenReady(),
    profile,
    fetch: (input, init) => {
      requests.push(new Request(input, init))
      return answer()
    },
    clock: fake.clock,
    echo: (line) => lines.push(line),
  })
  const file = () => readFileSync(join(dataFolder, 'errors.json'), 'utf8')
  const bodies = () => Promise.all(requests.map(async (request) => JSON.parse(await request.text())))
  return { ...errors, clock: fake.clock, requests, bodies, lines, answer, profile, file }
}

test('a record is scrubbed, and delivered by itself as the person of the newest signed-in app', async () => {
  const { record, clock, requests, bodies, lines, file } = await setUp(
    { 'app-old': 'bob', 'app-newer': 'ada' },
    { COMPANY_APP_TEST_RUN: ` ${RUN} ` },
  )
  record({
    what: 'sign-in-failed',
    message: 'acme://signed-in?code=secret failed',
    code: '7',
    route: 'https://a.example/b?secret',
    stack: 'at https://a.example/c#secret',
    context: { pointer: 'p', os: 'overruled' },
  })
  expect(file() + lines.join()).not.toContain('secret')
  await clock.advance(2000)
  await expect.poll(file).toContain('"serverId":"row-id"')

  const seen = '2030-01-15T00:00:00.000Z'
  expect(await bodies()).toEqual([
    {
      p_error: {
        kind: 'company-app:main:sign-in-failed',
        source_app: 'company-app',
        source_feature: 'sign-in-failed',
        route: 'https://a.example/b',
        error_type: '7',
        error_text: 'acme://signed-in failed',
        traceback: 'at https://a.example/c',
        occurred_at: seen,
        user_id: 'ada',
        context: {
          pointer: 'p',
          signature: 'sign-in-failed|7||acme://signed-in failed',
          profile: null,
          app_version: '1.2.3',
          os: process.platform,
          arch: process.arch,
          occurrences: 1,
          total_occurrences: 1,
          first_seen: seen,
          last_seen: seen,
        },
      },
    },
  ])
  expect(requests.map(({ url, headers }) => ({ url, ...Object.fromEntries(headers) }))).toMatchObject([
    {
      url: `${addresses.database}/rest/v1/rpc/record_system_error`,
      authorization: 'Bearer ada-token',
      apikey: 'public',
      'content-profile': 'ops',
      'x-orvek-test-run': RUN.toLowerCase(),
    },
  ])
})

test("a profile's record goes only as that profile's person, and a removed app's profile is not opened", async () => {
  const { record, stop, bodies, requests, profile } = await setUp(
    { 'app-newest': 'ada', 'app-old': 'bob', account: 'eve' },
    { COMPANY_APP_TEST_RUN: 'nightly' },
  )
  for (const key of ['app-old', 'app-newer', 'app-removed', 'account'])
    record({ what: 'forced', message: key, profile: key })
  await stop()
  expect((await bodies()).map(({ p_error }) => [p_error.error_text, p_error.user_id])).toEqual([
    ['app-old', 'bob'],
    ['account', 'eve'],
  ])
  expect(profile).not.toHaveBeenCalledWith('persist:app-removed')
  expect(requests.some(({ headers }) => headers.has('x-orvek-test-run'))).toBe(false)
})

test.for([
  [
    async () => Response.json({ message: 'denied', code: '42501' }, { status: 403 }),
    'record_system_error failed: denied',
  ],
  [async () => Response.json(null), 'record_system_error returned no id: null'],
  [() => Promise.reject(new TypeError('fetch failed')), 'fetch failed'],
] as const)('a send that fails (%#) leaves the row due, and says why', async ([answerWith, words]) => {
  const { record, stop, answer, lines, file } = await setUp({ 'app-old': 'ada' })
  answer.mockImplementation(answerWith)
  record({ what: 'forced', message: 'x' })
  await stop()
  expect(lines.at(-1)).toMatch(new RegExp(`^company-app: warn errors.delivery_failed {"message":".*${words}`))
  expect(file()).toContain('"unsent":1')
})

test('a send that gets no response gives up', async () => {
  const { record, stop, clock, answer, requests, lines } = await setUp({ 'app-old': 'ada' })
  answer.mockReturnValue(new Promise(() => {}))
  record({ what: 'forced', message: 'x' })
  const stopped = stop()
  await expect.poll(() => requests.length).toBe(1)
  await clock.advance(READ_TIMEOUT_MS)
  await stopped
  expect({ lines: lines.at(-1), aborted: requests[0]?.signal.aborted }).toEqual({
    lines: expect.stringContaining('did not answer within 15 s'),
    aborted: true,
  })
})
