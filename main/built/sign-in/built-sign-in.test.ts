import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { decodeJwt } from '@quendal/auth/jwt'
import { DEMO_PEOPLE } from '@quendal/local-platform/demo'
import type { FaultAnswer } from '@quendal/local-platform/start'
import { sharedPlatform } from '@quendal/local-platform/testing/shared-platform'
import { Visitor } from '@quendal/local-platform/testing/visitor'
import { statusOfToken } from '@quendal/local-platform/token-status'
import { isPortFree } from '@quendal/testing/free-port'
import { expect, test, vi } from 'vitest'
import { computerOn } from './testing/on-platform'

const platform = await sharedPlatform()
const { control } = platform

const TOKEN = '/auth/v1/oauth/token'
const LOGOUT = '/auth/v1/logout'
const HOUR_MS = 3_600_000

test('a sign-in is sealed, and after a restart it is opened once and needs no request', async () => {
  const { signedIn, start, cipher, fileOf, keysInFile } = await computerOn(platform)
  const token = await (await signedIn()).accessToken()
  expect({ sub: decodeJwt(token)?.sub, status: await statusOfToken(platform, token) }).toEqual({
    sub: DEMO_PEOPLE.ada.id,
    status: 200,
  })
  expect(keysInFile()).toEqual(['auth.session.v1'])
  expect(atob(JSON.parse(readFileSync(fileOf('app'), 'utf8'))['auth.session.v1'])).not.toContain(DEMO_PEOPLE.ada.id)

  await control.clearRequests()
  const open = vi.spyOn(cipher, 'open')
  const restarted = start()
  expect([await restarted.accessToken(), await restarted.accessToken()]).toEqual([token, token])
  expect({
    open: open.mock.calls.length,
    requests: await control.requests(),
    persistent: await restarted.persistent(),
  }).toEqual({ open: 1, requests: [], persistent: true })
})

test('a token that the platform refuses is renewed before its time, and ends the session where that is refused too', async () => {
  const { signedIn } = await computerOn(platform)
  const signIn = await signedIn()
  const token = (await signIn.accessToken()) ?? ''
  const renewed = (await signIn.accessToken(token)) ?? ''
  expect([renewed === token, await signIn.accessToken(), await signIn.accessToken(token)]).toEqual([
    false,
    renewed,
    renewed,
  ])
  const body = { error: 'invalid_grant' }
  await control.addFault({ path: TOKEN, answer: { kind: 'status', status: 400, body } })
  expect([await signIn.accessToken(renewed), await signIn.accessToken()]).toEqual([null, null])
})

test('without a keyring the sign-in lasts until quit, renewals included', async () => {
  const { signedIn, start, cipher, clock, keysInFile } = await computerOn(platform)
  cipher.behave('no-keyring')
  const signIn = await signedIn()
  await clock.advance(HOUR_MS)
  expect(await statusOfToken(platform, await signIn.accessToken())).toBe(200)
  expect({
    persistent: await signIn.persistent(),
    keys: keysInFile(),
    accessToken: await start().accessToken(),
  }).toEqual({ persistent: false, keys: [], accessToken: null })
})

test('a broken file costs one line and that app’s sign-in, no other’s', async () => {
  const { signedIn, start, fileOf, logged } = await computerOn(platform)
  await signedIn(start('other'))
  writeFileSync(fileOf('app'), '{"auth.sess')
  expect({ accessToken: await start().accessToken(), logged }).toEqual({
    accessToken: null,
    logged: ['built sign-in file unreadable'],
  })
  expect(await start('other').accessToken()).not.toBeNull()
})

test('a sign-in that cannot be written lasts until quit, renewals included, and the log says so once', async () => {
  const { signedIn, start, clock, cipher, fileOf, logged } = await computerOn(platform)
  const signIn = await signedIn()
  await signIn.signOut()
  // As on a full disk: the file cannot be replaced.
  mkdirSync(`${fileOf('app')}.writing`)
  const seal = vi.spyOn(cipher, 'seal')
  await signedIn(signIn)
  await clock.advance(HOUR_MS)
  expect(await statusOfToken(platform, await signIn.accessToken())).toBe(200)
  expect({
    sealed: seal.mock.calls.length,
    logged,
    accessToken: await start().accessToken(),
  }).toEqual({
    sealed: 2,
    logged: [
      'auth/desktop: the session could not be written; it is kept only until quit',
      expect.stringContaining('company-app: the end of a sign-out was not written: '),
    ],
    accessToken: null,
  })
})

test('a sign-out leaves no session in a file that cannot be written', async () => {
  const { signedIn, start, fileOf } = await computerOn(platform)
  const signIn = await signedIn()
  mkdirSync(`${fileOf('app')}.writing`)
  await expect(signIn.signOut()).rejects.toThrow()
  expect(await start().heldAccessToken()).toBeNull()
})

test('each renewal’s refresh token outlives a restart', async () => {
  const { signedIn, start, clock } = await computerOn(platform)
  await signedIn()
  await control.clearRequests()
  for (const _run of [1, 2]) {
    await clock.advance(HOUR_MS)
    await start().accessToken()
  }
  expect(await control.requests()).toMatchObject([
    { path: TOKEN, status: 200 },
    { path: TOKEN, status: 200 },
  ])
})

test.each<FaultAnswer>([
  { kind: 'cut', when: 'before' },
  { kind: 'web-page' },
  { kind: 'security-check' },
  { kind: 'status', status: 500, body: { error: 'invalid_grant' } },
])('%j signs nobody out', async (answer) => {
  const { signedIn, start, clock } = await computerOn(platform)
  const signIn = await signedIn()
  const token = await signIn.accessToken()
  await control.addFault({ path: TOKEN, answer, times: 2 })

  await clock.advance(HOUR_MS - 30_000)
  expect(await signIn.accessToken()).toBe(token)
  await clock.advance(30_000)
  await expect(signIn.accessToken()).rejects.toMatchObject({ code: 'transient' })
  expect(await start().heldAccessToken()).toBe(token)
  expect(await statusOfToken(platform, await signIn.accessToken())).toBe(200)
})

test('a session that was ended elsewhere signs out at its next renewal', async () => {
  const { signedIn, start, clock } = await computerOn(platform)
  await signedIn()
  const copy = start()
  await copy.accessToken()
  const elsewhere = start()
  await elsewhere.signOut()
  // Nobody who signs out waits for the platform.
  await elsewhere.sessionsEnded()
  await clock.advance(HOUR_MS)
  expect({ accessToken: await copy.accessToken(), heldAccessToken: await copy.heldAccessToken() }).toEqual({
    accessToken: null,
    heldAccessToken: null,
  })
})

test('a sign-out empties the file and ends the session on the platform', async () => {
  const { signedIn, keysInFile } = await computerOn(platform)
  const signIn = await signedIn()
  const token = await signIn.accessToken()
  await signIn.signOut()
  await signIn.sessionsEnded()
  expect({
    keys: keysInFile(),
    accessToken: await signIn.accessToken(),
    status: await statusOfToken(platform, token),
  }).toEqual({ keys: ['auth.signed-out.v1'], accessToken: null, status: 403 })
})

test('the first sign-in after a sign-out asks for the account, also after a restart', async () => {
  const { signedIn, start, whenOpened, comeBack, opened } = await computerOn(platform)
  const browser = new Visitor(platform)
  await (await signedIn()).signOut()
  const signingIn = start().signIn()
  const address = await whenOpened(2)
  await browser.signIn(platform.settings.web, DEMO_PEOPLE.ada)
  expect((await browser.open(address)).address).toContain('/oauth/consent')
  await comeBack(await browser.signIn(address, DEMO_PEOPLE.cleo))
  expect(await signingIn).toBe(true)
  expect(decodeJwt(await start().accessToken())?.sub).toBe(DEMO_PEOPLE.cleo.id)
  const last = start()
  void last.signIn()
  await whenOpened(3)
  await last.signOut()
  expect(opened.map((each) => new URL(each).searchParams.get('prompt'))).toEqual([null, 'login', null])
})

test('a sign-out with an expired token ends the session too', async () => {
  const { signedIn, clock } = await computerOn(platform)
  await control.setLives({ accessToken: -60 })
  const signIn = await signedIn()
  await clock.advance(HOUR_MS)
  await control.reset()
  await signIn.signOut()
  await signIn.sessionsEnded()
  expect(await control.requests()).toMatchObject([{ path: TOKEN }, { path: LOGOUT, status: 204 }])
})

test('a sign-out calls off the sign-in that waits, and frees the port', async () => {
  const { start, whenOpened, port, logged, clock } = await computerOn(platform)
  const signIn = start()
  const waiting = signIn.signIn()
  await whenOpened(1)
  await signIn.signOut()
  expect({ portFree: await isPortFree(port), waiting: await waiting, logged, timers: clock.pendingTimers }).toEqual({
    portFree: true,
    waiting: false,
    logged: [],
    timers: 0,
  })
})

test('a code that is being exchanged during a sign-out signs nobody in', async () => {
  const { start, whenOpened, approve, keysInFile } = await computerOn(platform)
  await control.addFault({ path: TOKEN, answer: { kind: 'hang' } })
  const signIn = start()
  const outcome = Promise.all([signIn.signIn(), whenOpened(1).then(approve)])
  await expect.poll(() => control.requests({ path: TOKEN })).toHaveLength(1)

  await Promise.all([signIn.signOut(), control.release()])
  expect({ outcome: await outcome, accessToken: await signIn.accessToken(), keys: keysInFile() }).toEqual({
    outcome: [false, 'Sign-in didn’t finish'],
    accessToken: null,
    keys: ['auth.signed-out.v1'],
  })
  await expect.poll(() => control.requests({ path: LOGOUT })).toMatchObject([{ status: 204 }])
})

test('a sign-in begun during a slow sign-out does not wait for it, and is not ended by it', async () => {
  const { signedIn, start } = await computerOn(platform)
  const signIn = await signedIn()
  await control.addFault({ path: LOGOUT, answer: { kind: 'hang' } })
  await Promise.all([signIn.signOut(), signedIn(signIn)])
  await control.release()
  await signIn.sessionsEnded()
  expect(await start().accessToken()).not.toBeNull()
})
