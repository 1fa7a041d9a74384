import { readFileSync } from 'node:fs'
import { sharedPlatform } from '@quendal/local-platform/testing/shared-platform'
import { Visitor } from '@quendal/local-platform/testing/visitor'
import { isPortFree, occupyPort } from '@quendal/testing/free-port'
import { expect, test, vi } from 'vitest'
import { openBrowserFor, portBusyLine, type QuietOpener } from '.'
import { computerOn } from './testing/on-platform'

const platform = await sharedPlatform()

const DONE = 'Signed in to My Orvek'
const FAILED = 'Sign-in didn’t finish'
const RAN_OUT = 'did not finish: CallbackTimeoutError: the browser never returned to the app'

/** A computer on which unseen pages are counted, too. */
async function computer() {
  const world = await computerOn(platform)
  const unseen = new Set<string>()
  const openerOf =
    (isLoading: boolean): QuietOpener =>
    (address) => {
      world.opened.push(address)
      unseen.add(address)
      return { isLoading: () => isLoading, close: () => void unseen.delete(address) }
    }
  return { ...world, unseen, openUnseen: openerOf(true), openAndArrive: openerOf(false) }
}

test('further asks join the sign-in under way; a press after 3 s opens its address again', async () => {
  const { start, whenOpened, approve, opened, clock, openUnseen, port } = await computer()
  const signIn = start()
  const outcomes = [signIn.signIn(), signIn.signIn()]
  const address = await whenOpened(1)
  await clock.advance(3000)
  outcomes.push(signIn.signIn())
  await clock.advance(1)
  outcomes.push(signIn.signInQuietly(openUnseen))
  expect(opened).toEqual([address])

  outcomes.push(signIn.signIn(), signIn.signIn())
  expect(opened).toEqual([address, address])
  expect(await approve(address)).toBe(DONE)
  expect(new Set(await Promise.all(outcomes))).toEqual(new Set([true]))
  expect({ portFree: await isPortFree(port), timers: clock.pendingTimers }).toEqual({ portFree: true, timers: 0 })
})

test.each([
  ['error=server_error&state=STATE', 'OAuth error: server_error'],
  ['code=made-up&state=STATE', 'Token exchange failed (400)'],
])('a browser that comes back with %s changes no session', async (query, line) => {
  const { signedIn, whenOpened, comeBack, logged } = await computer()
  const signIn = await signedIn()
  const token = await signIn.accessToken()
  const outcome = signIn.signIn()
  const asked = new URL(await whenOpened(2)).searchParams

  expect(await comeBack(`${asked.get('redirect_uri')}?${query.replace('STATE', `${asked.get('state')}`)}`)).toBe(FAILED)
  expect({ outcome: await outcome, problem: signIn.problem, accessToken: await signIn.accessToken() }).toEqual({
    outcome: false,
    problem: null,
    accessToken: token,
  })
  const prefix = 'company-app: built sign-in did not finish: OrvekOAuthError: '
  expect(logged).toEqual([expect.stringContaining(prefix + line)])
})

test('a web page or an old tab that comes to the port does not end the sign-in that waits there', async () => {
  const { start, whenOpened, comeBack, approve, logged } = await computer()
  const outcome = start().signIn()
  const address = await whenOpened(1)
  const port = new URL(address).searchParams.get('redirect_uri')
  for (const query of ['code=made-up&state=foreign', 'error=access_denied', 'code=made-up']) {
    expect(await comeBack(`${port}?${query}`)).toBe(FAILED)
  }
  expect({ tab: await approve(address), outcome: await outcome, logged }).toEqual({
    tab: DONE,
    outcome: true,
    logged: [],
  })
})

test('Deny is a no, and no failure', async () => {
  const { start, whenOpened, comeBack, logged } = await computer()
  const signIn = start()
  const outcome = signIn.signIn()
  const visitor = new Visitor(platform)
  const consent = await visitor.open(await whenOpened(1))
  const denied = await visitor.open(consent.address, { deny: '1' })
  expect({ tab: await comeBack(denied.address), outcome: await outcome, problem: signIn.problem, logged }).toEqual({
    tab: FAILED,
    outcome: false,
    problem: null,
    logged: [],
  })
})

test('a browser that never comes back is waited for ten minutes', async () => {
  const { start, whenOpened, clock, logged, port } = await computer()
  const outcome = start().signIn()
  await whenOpened(1)
  await clock.advance(599_999)
  expect(await isPortFree(port)).toBe(false)
  await clock.advance(1)
  expect({ outcome: await outcome, logged }).toEqual({
    outcome: false,
    logged: [`company-app: built sign-in ${RAN_OUT}`],
  })
})

test('without a browser the sign-in fails at once, and nothing is left waiting', async () => {
  const { start, clock, logged, port } = await computer()
  const signIn = start('app', { openBrowser: () => Promise.reject(new Error('no browser')) })
  expect({
    signIn: await signIn.signIn(),
    problem: signIn.problem,
    timers: clock.pendingTimers,
    portFree: await isPortFree(port),
  }).toEqual({ signIn: false, problem: null, timers: 0, portFree: true })
  expect(logged).toEqual(['company-app: built sign-in did not finish: Error: no browser'])
})

test('a test run is given the authorize address in a file', async () => {
  const { start, fileOf, approve } = await computer()
  const [file, systemOpener] = [fileOf('address'), vi.fn()]
  const outcome = start('app', {
    openBrowser: openBrowserFor(systemOpener, { COMPANY_APP_TEST_AUTHORIZE_FILE: file }),
  }).signIn()
  await expect
    .poll(() => readFileSync(file, 'utf8'))
    .toContain(`${platform.settings.database}/auth/v1/oauth/authorize?`)
  await approve(readFileSync(file, 'utf8'))
  expect({ outcome: await outcome, systemOpener: systemOpener.mock.calls }).toEqual({ outcome: true, systemOpener: [] })
})

test('another program on the port is named, until it is gone', async () => {
  const { start, signedIn, port, openUnseen, opened } = await computer()
  const leave = await occupyPort(port)
  const signIn = start()
  expect({ signInQuietly: await signIn.signInQuietly(openUnseen), problem: signIn.problem }).toEqual({
    signInQuietly: false,
    problem: portBusyLine(port),
  })
  expect({ signIn: await signIn.signIn(), problem: signIn.problem, opened }).toEqual({
    signIn: false,
    problem: portBusyLine(port),
    opened: [],
  })
  await leave()
  expect((await signedIn(signIn)).problem).toBeNull()
})

test.each([
  ['openUnseen', 'has reached nobody where its page never came', 'unreached'],
  ['openAndArrive', 'has its answer where a page waits for a person', 'refused'],
] as const)(
  'a quiet sign-in runs out after 20 s, with the press that has joined it (%s): it %s',
  async (opener, _what, failure) => {
    const { start, whenOpened, clock, unseen, logged, opened, ...openers } = await computer()
    const signIn = start()
    const quiet = signIn.signInQuietly(openers[opener])
    await whenOpened(1)
    await clock.advance(19_999)
    const press = signIn.signIn()
    await clock.advance(1)
    expect({
      quiet: await quiet,
      press: await press,
      problem: signIn.problem,
      failure: signIn.failure,
      unseen: unseen.size,
      opened: opened.length,
    }).toEqual({ quiet: false, press: false, problem: null, failure, unseen: 0, opened: 1 })
    expect(logged).toEqual([`company-app: built quiet sign-in ${RAN_OUT}`])
  },
)

test('the quiet sign-ins of apps that open together take the port one after another', async () => {
  const { start, whenOpened, approve, openUnseen, unseen, clock } = await computer()
  const outcomes = Promise.all(['a', 'b', 'c'].map((app) => start(app).signInQuietly(openUnseen)))
  for (const turn of [1, 2, 3]) {
    const address = await whenOpened(turn)
    // Each has its own 20 s, from when its turn comes.
    await clock.advance(15_000)
    await approve(address)
  }
  expect({ outcomes: await outcomes, unseen: unseen.size }).toEqual({ outcomes: [true, true, true], unseen: 0 })
})
