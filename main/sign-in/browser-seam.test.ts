import { DEMO_APPS, DEMO_PEOPLE } from '@quendal/local-platform/demo'
import type { FaultAnswer } from '@quendal/local-platform/start'
import { sharedPlatform } from '@quendal/local-platform/testing/shared-platform'
import { expect, test } from 'vitest'
import { READ_TIMEOUT_MS } from '../requests'
import { HAND, LAND, quickSignInOn, SCHEME } from './testing/on-platform'

const platform = await sharedPlatform()
const { control } = platform
const { ada, ben } = DEMO_PEOPLE
const [DESK, NOTES] = [DEMO_APPS.orderDesk.id, DEMO_APPS.fieldNotes.id]

const failed = (status: number, state: string) => ({ ok: false, status, state })

test('the connect page is told the app or the account, a challenge, and only a provider of ours', async () => {
  const { signIn, fake } = quickSignInOn(platform)
  signIn.start('desk', DESK, 'evil&account=1')
  signIn.startAccount('github')
  await fake.quiet()
  const connect = `${platform.settings.web}/app/connect`
  expect(fake.opened.map((address) => address.replace(/challenge=[\w-]{43}&/, '…&'))).toEqual([
    `${connect}?app=${DESK}&…&scheme=${SCHEME}`,
    `${connect}?account=1&…&scheme=${SCHEME}&provider=github`,
  ])
})

test('a computer without a browser is reported', async () => {
  const { signIn, reports } = quickSignInOn(platform, { openExternal: () => Promise.reject(new Error('no browser')) })
  signIn.startAccount()
  await expect.poll(() => reports).toEqual(['account not opened: no browser'])
})

test('whichever connect page is finished signs the account in, and from it the app that asked last', async () => {
  const { signIn, finishInBrowser, whoIsIn, fake } = quickSignInOn(platform)
  signIn.startAccount()
  signIn.start('notes', NOTES)
  const code = await finishInBrowser(ada, 0)

  expect(await signIn.finish(code)).toEqual({ key: 'notes', landed: { ok: true } })
  expect(await whoIsIn('account', 'notes')).toEqual([ada.id, ada.id])
  expect({ waiting: signIn.isWaiting('account'), finish: await signIn.finish(code) }).toEqual({
    waiting: false,
    finish: null,
  })

  await fake.clock.advance(29_999)
  expect({ notes: signIn.handedJustNow('notes'), account: signIn.handedJustNow('account') }).toEqual({
    notes: true,
    account: false,
  })
  await fake.clock.advance(1)
  expect(signIn.handedJustNow('notes')).toBe(false)
})

test.each([
  ['a stamped build', false],
  ['a web site without the hand door', true],
])('with %s the code lands in the app’s profile alone', async (_case, accountWide) => {
  const { signIn, finishInBrowser, whoIsIn } = quickSignInOn(platform, { accountWide })
  if (accountWide) await control.addFault({ path: HAND, answer: { kind: 'web-page', status: 404 } })
  signIn.start('desk', DESK)
  expect(await signIn.finish(await finishInBrowser(ada))).toEqual({ key: 'desk', landed: { ok: true } })
  expect(await whoIsIn('account', 'desk')).toEqual([null, ada.id])
})

test('a web site that cannot be asked for its hand door signs in the account too, and not the app alone', async () => {
  const { signIn, finishInBrowser, whoIsIn } = quickSignInOn(platform)
  signIn.start('desk', DESK)
  const code = await finishInBrowser(ada)
  await control.addFault({ path: HAND, answer: { kind: 'cut', when: 'before' } })
  expect(await signIn.finish(code)).toEqual({ key: 'desk', landed: { ok: true } })
  expect(await whoIsIn('account', 'desk')).toEqual([ada.id, ada.id])
})

test('a made-up code, somebody else’s and a used one change no session, and all go on waiting', async () => {
  const { signIn, signInAs, finishInBrowser, whoIsIn } = quickSignInOn(platform)
  const stranger = quickSignInOn(platform)
  stranger.signIn.startAccount()
  await signInAs(ada)
  signIn.start('notes', NOTES)
  signIn.startAccount()

  for (const code of ['made-up-code', await stranger.finishInBrowser(ben)]) {
    expect(await signIn.finish(code)).toEqual({ key: 'account', landed: failed(400, 'refused') })
  }
  await control.setLives({ signInCode: -1 })
  expect(await signIn.finish(await finishInBrowser(ben))).toEqual({ key: 'account', landed: failed(410, 'expired') })
  expect({ account: signIn.isWaiting('account'), notes: signIn.isWaiting('notes') }).toEqual({
    account: true,
    notes: true,
  })
  expect(await whoIsIn('account', 'notes')).toEqual([ada.id, null])
})

test.each<[FaultAnswer, object]>([
  [{ kind: 'cut', when: 'before' }, failed(0, '')],
  [{ kind: 'status', status: 302, headers: { location: '/' } }, failed(0, '')],
  [{ kind: 'web-page' }, failed(200, '')],
  [{ kind: 'status', status: 500, headers: { 'x-orvek-company-app': 'signed-in, again' } }, failed(500, 'signed-in')],
])('a landing that meets %j fails, and the same code lands afterwards', async (answer, landed) => {
  const { signIn, finishInBrowser } = quickSignInOn(platform)
  signIn.startAccount()
  const code = await finishInBrowser(ada)
  await control.addFault({ path: LAND, answer })
  expect(await signIn.finish(code)).toEqual({ key: 'account', landed })
  expect(await signIn.finish(code)).toEqual({ key: 'account', landed: { ok: true } })
})

test('a code that is traded in without a response is given up', async () => {
  const { signIn, fake } = quickSignInOn(platform)
  signIn.startAccount()
  await control.addFault({ path: LAND, answer: { kind: 'hang' } })
  const finishing = signIn.finish('some-code')
  await expect.poll(() => control.requests({ path: LAND })).toHaveLength(1)
  await fake.clock.advance(READ_TIMEOUT_MS)
  expect({ finishing: await finishing, waiting: signIn.isWaiting('account') }).toEqual({
    finishing: { key: 'account', landed: failed(0, '') },
    waiting: true,
  })
})

test.each([HAND, LAND])(
  'when only signing the app in from the account fails, at %s, the account is signed in',
  async (path) => {
    const { signIn, finishInBrowser, whoIsIn } = quickSignInOn(platform)
    signIn.start('desk', DESK)
    const code = await finishInBrowser(ada)
    await control.addFault({ path, skip: 1, answer: { kind: 'cut', when: 'before' } })

    const why = 'You are signed in to My Orvek, but this app could not be opened signed in. Try again.'
    expect(await signIn.finish(code)).toEqual({ key: 'desk', landed: { ...failed(0, 'hand'), why } })
    expect(await whoIsIn('account', 'desk')).toEqual([ada.id, null])
  },
)

test('no app is signed in from the account without a session there, nor somebody else’s app', async () => {
  const { signIn, signInAs } = quickSignInOn(platform)
  expect(await signIn.hand('desk', DESK)).toBeNull()
  await signInAs(ben)
  expect({ hand: await signIn.hand('notes', NOTES), handedJustNow: signIn.handedJustNow('notes') }).toEqual({
    hand: null,
    handedJustNow: false,
  })
  expect((await control.requests({ path: HAND })).map(({ status }) => status)).toEqual([401, 403])
})

test('when trading a code in fails, the error quotes neither code nor verifier', async () => {
  const fetch: typeof platform.fetch = (address, request) =>
    String(address).includes(LAND)
      ? Promise.reject(new Error(`cannot load ${address}`))
      : platform.fetch(address, request)
  const { signIn, signInAs } = quickSignInOn({ ...platform, fetch })
  await signInAs(ada)
  await expect(signIn.hand('desk', DESK)).rejects.toEqual(new Error(`cannot load ${platform.settings.web}${LAND}`))
})

test('forgetting the carry check removes that cookie of the company’s host, and no other', async () => {
  const { signIn, profile } = quickSignInOn(platform)
  const { cookies } = profile('desk')
  const address = 'https://acme.example:8443/'
  for (const name of ['orvek_carry_checked', 'other']) await cookies.set({ address, name, value: '1' })
  await signIn.forgetCarryCheck('desk', 'acme.example:8443')
  expect(await cookies.get(address)).toMatchObject([{ name: 'other' }])
})
