import { DEMO_APPS, DEMO_PEOPLE, DEMO_STARTER } from '@quendal/local-platform/demo'
import type { FaultAnswer } from '@quendal/local-platform/start'
import { sharedPlatform } from '@quendal/local-platform/testing/shared-platform'
import { expect, test, vi } from 'vitest'
import { READ_TIMEOUT_MS } from '../requests'
import type { QuickSignIn } from '../sign-in'
import { APPS, quickSignInOn } from '../sign-in/testing/on-platform'
import { inYourApps } from './listed-apps'

const platform = await sharedPlatform()
const { control } = platform
const { ada, ben, cleo } = DEMO_PEOPLE

const BENS_APPS = [DEMO_APPS.orderDesk.id, DEMO_APPS.shiftPlanner.id]
const NOTHING_READ = { listRead: 'refused', builder: null, starters: [], canBuild: true }

const fieldsOf = ({ listRead, builder, starters, canBuild }: QuickSignIn) => ({ listRead, builder, starters, canBuild })
const ownIds = async (signIn: QuickSignIn) =>
  (await signIn.myApps())
    ?.filter(inYourApps)
    .map(({ id }) => id)
    .sort()

/** Starts a read whose answer is ready and held back until `control.release()`. */
async function heldBack<T>(read: () => T): Promise<{ reading: T }> {
  await control.clearRequests()
  await control.addFault({ path: APPS, answer: { kind: 'hang', when: 'after' } })
  const reading = read()
  await expect.poll(() => control.requests({ path: APPS })).toHaveLength(1)
  return { reading }
}

test('callers at once share one read; the next one asks again', async () => {
  const { signIn, signInAs } = quickSignInOn(platform)
  expect({ myApps: await signIn.myApps(), fields: fieldsOf(signIn) }).toEqual({ myApps: null, fields: NOTHING_READ })
  await signInAs(ben)
  await control.clearRequests()

  expect(await Promise.all([ownIds(signIn), ownIds(signIn), ownIds(signIn)])).toEqual([BENS_APPS, BENS_APPS, BENS_APPS])
  expect(await control.requests()).toMatchObject([{ path: APPS, query: '?mine=1' }])
  await signIn.myApps()
  expect(await control.requests()).toHaveLength(2)
})

test('what the last read gave stands until the next one ends, which it does without a response too', async () => {
  const { signIn, signInAs, fake } = quickSignInOn(platform)
  await signInAs(cleo)
  expect(await signIn.myApps()).toEqual([])
  const read = fieldsOf(signIn)
  expect(read).toMatchObject({ listRead: 'listed', builder: expect.any(String), starters: [{ key: DEMO_STARTER.key }] })

  const { reading } = await heldBack(() => signIn.myApps())
  expect(fieldsOf(signIn)).toEqual(read)
  await fake.clock.advance(READ_TIMEOUT_MS)
  expect({ reading: await reading, fields: fieldsOf(signIn) }).toEqual({
    reading: null,
    fields: { ...read, listRead: 'failed', starters: [] },
  })
  expect(await signIn.person()).toBe(cleo.id)
})

test.each<[FaultAnswer, string]>([
  [{ kind: 'status', status: 403 }, 'refused'],
  [{ kind: 'status', status: 500, body: { apps: [] } }, 'failed'],
  [{ kind: 'status', status: 200, body: { apps: 'none' } }, 'failed'],
  [{ kind: 'web-page' }, 'failed'],
  [{ kind: 'security-check' }, 'failed'],
  [{ kind: 'cut', when: 'after' }, 'failed'],
])('the answer %j is no list: %s', async (answer, listRead) => {
  const { signIn } = quickSignInOn(platform)
  await control.addFault({ path: APPS, answer })
  expect({ myApps: await signIn.myApps(), listRead: signIn.listRead }).toEqual({ myApps: null, listRead })
})

test('an older web site’s bare list is read, and a section that is new to this build is told', async () => {
  const { signIn } = quickSignInOn(platform)
  signIn.onUnknownSection = vi.fn()
  const body = [{ id: 'a', name: 'A', kind: 'portal', section: 'partners' }]
  await control.addFault({ path: APPS, answer: { kind: 'status', status: 200, body } })
  expect(await signIn.myApps()).toMatchObject(body)
  expect(fieldsOf(signIn)).toEqual({ ...NOTHING_READ, listRead: 'listed', canBuild: false })
  expect(signIn.onUnknownSection).toHaveBeenCalledWith('partners')
})

test('a failure while the response is read is a failed read, not a rejection', async () => {
  const { signIn } = quickSignInOn(platform)
  signIn.onUnknownSection = () => {
    throw new Error('broken listener')
  }
  const body = [{ id: 'a', name: 'A', section: 'partners' }]
  await control.addFault({ path: APPS, answer: { kind: 'status', status: 200, body } })
  expect({ myApps: await signIn.myApps(), listRead: signIn.listRead }).toEqual({ myApps: null, listRead: 'failed' })
})

test.each(['signInAs', 'signInByPage'] as const)('a read that %s overtakes is asked again', async (way) => {
  const world = quickSignInOn(platform)
  await world.signInAs(ada)
  const { reading } = await heldBack(() => ownIds(world.signIn))
  await world[way](ben)
  await control.release()
  expect(await reading).toEqual(BENS_APPS)
})

test('a sign-out forgets what was read, and a read under way gives no list', async () => {
  const { signIn, signInAs } = quickSignInOn(platform)
  await signInAs(cleo)
  await signIn.myApps()
  const { reading } = await heldBack(() => signIn.myApps())

  const signingOut = signIn.forgetAccount()
  expect(fieldsOf(signIn)).toEqual(NOTHING_READ)
  expect({ reading: await reading, signingOut: await signingOut, fields: fieldsOf(signIn) }).toEqual({
    reading: null,
    signingOut: undefined,
    fields: NOTHING_READ,
  })
})

test('a suggestion becomes the person’s own app, or a sentence says why not', async () => {
  const { signIn, signInAs } = quickSignInOn(platform)
  const { id, suggestion } = DEMO_APPS.expenses
  await signInAs(ada)
  await control.addFault({ path: APPS, answer: { kind: 'status', status: 409, body: { id, error: 'Not today.' } } })
  await control.addFault({ path: APPS, answer: { kind: 'web-page', status: 502 } })
  await control.addFault({ path: APPS, answer: { kind: 'cut', when: 'before' } })

  for (const why of [/^Not today\.$/, /^Couldn’t make this app \(502\)\.$/, /^Couldn’t reach Quendal \(.+\)\.$/]) {
    expect(await signIn.openSuggestion(suggestion)).toMatchObject({ why: expect.stringMatching(why) })
  }
  expect(await signIn.openSuggestion(suggestion)).toEqual({ id })
  expect(await ownIds(signIn)).toContain(id)
})
