import { brandInAddress } from '@quendal/kit/brand-in-address'
import { DEMO_PEOPLE, type DemoPerson } from '@quendal/local-platform/demo'
import { describe, expect, test, vi } from 'vitest'
import type { AppForm } from '../pointer'
import { PLATFORM_SIGN_OUT } from '../sign-in'
import { appLink, type RunningCopy } from '../testing/running-copy'
import { copiesOnPlatform, ORDER_DESK_BRAND } from '../testing/start-copy'

const { start, withAda, restart, platform } = copiesOnPlatform()
const { ada, ben, cleo } = DEMO_PEOPLE
const THREE = ['order-desk', 'field-notes', 'harbor-portal']

/** As when the person signs out everywhere on another computer. */
async function endSessionsOf(person: DemoPerson): Promise<void> {
  const { control, settings, fetch } = platform()
  const { access_token } = await control.session(person)
  const headers = { apikey: settings.publishableKey, authorization: `Bearer ${access_token}` }
  await fetch(`${settings.database}/auth/v1/logout?scope=global`, { method: 'POST', headers })
}

describe.each<AppForm>(['quick', 'built'])('whoever signs in gets the app, in the %s form', (form) => {
  /** "<app> for <email>", or whatever stands there instead. */
  async function seen(copy: RunningCopy, id: string): Promise<string> {
    const shows = copy.shows(id)
    if (form === 'quick') return shows.replace(' as ', ' for ')
    if (!/^index (applet|company)=/.test(shows)) return shows
    const person = await copy.builtPerson(id)
    return `${id} for ${Object.values(DEMO_PEOPLE).find((one) => one.id === person)?.email}`
  }
  const allSeen = (copy: RunningCopy, ids: readonly string[]) => Promise.all(ids.map((id) => seen(copy, id)))
  const links = (...ids: readonly string[]) => ids.map((id) => appLink(id, form))

  /** Presses Sign In in the app's window, and signs in in the browser that comes up. */
  async function signInFrom(copy: RunningCopy, id: string, person: DemoPerson, provider?: string): Promise<void> {
    void copy.page(id).ask(form === 'built' ? 'built:sign-in' : 'screen:sign-in', provider)
    await expect.poll(() => copy.fake.opened.length).toBe(1)
    await copy.arrive(await copy.signInInBrowser(person))
  }

  test.each(['at the home', 'in one of their windows'])('three links at once, then a sign-in %s', async (where) => {
    const copy = await start({ args: links(...THREE) })
    if (where === 'at the home') await copy.signIn(ada)
    else await signInFrom(copy, 'order-desk', ada, 'google')
    expect({ seen: await allSeen(copy, THREE), recorded: copy.recorded(), home: await copy.home() }).toMatchObject({
      seen: THREE.map((id) => `${id} for ${ada.email}`),
      recorded: [],
      home: { signedIn: true },
    })
  })

  test('somebody signs in while the platform still answers for a visitor', async () => {
    const copy = await start()
    const release = copy.network.delayResponses(/apps\/order-desk$/)
    await copy.open('order-desk', form)
    await copy.signIn(ada)
    release()
    await copy.settled()
    expect(await seen(copy, 'order-desk')).toBe(`order-desk for ${ada.email}`)
  })

  test('somebody signs in while the platform is still asked about a session that was ended elsewhere', async () => {
    const copy = await withAda([])
    await endSessionsOf(ada)
    let questions = 0
    // The second question is the last before the app's window says that nobody is signed in.
    const release = copy.network.delayResponses({ test: (request) => /mine=1/.test(request) && ++questions === 2 })
    await copy.open('order-desk', form)
    await copy.signIn(ada)
    release()
    await copy.settled()
    expect(await seen(copy, 'order-desk')).toBe(`order-desk for ${ada.email}`)
  })

  test.each(['at the home', 'in its window'])(
    'a session that was ended elsewhere, then a link, and a sign-in %s',
    async (where) => {
      const copy = await withAda([])
      await endSessionsOf(ada)
      await copy.open('order-desk', form)
      expect(copy.shows('order-desk')).toMatch(form === 'quick' ? /^signed-out asked=1/ : /signed-out/)
      if (where === 'at the home') await copy.signIn(ada)
      else await signInFrom(copy, 'order-desk', ada, 'google')
      expect({ seen: await seen(copy, 'order-desk'), home: await copy.home() }).toMatchObject({
        seen: `order-desk for ${ada.email}`,
        home: { signedIn: true },
      })
    },
  )

  test('a client, whose list never has her portal, after another person who had it', async () => {
    const copy = await withAda(['harbor-portal'])
    await copy.pressMenu('sign-out', 'Sign Out')
    await copy.open('harbor-portal', form)
    await copy.signIn(cleo)
    expect(await seen(copy, 'harbor-portal')).toBe(`harbor-portal for ${cleo.email}`)
  })

  test('an app that is not theirs says so, and the others come back', async () => {
    const copy = await start({ args: links('field-notes', 'order-desk') })
    await signInFrom(copy, 'field-notes', ben, 'google')
    expect(await allSeen(copy, ['field-notes', 'order-desk'])).toEqual([
      expect.stringMatching(/^problem kind=missing/),
      `order-desk for ${ben.email}`,
    ])
  })

  test('a copy for one app', async () => {
    const copy = await start({ brand: { ...ORDER_DESK_BRAND, form } })
    expect({ shows: copy.shows('order-desk'), titles: copy.titles() }).toEqual({
      shows: expect.stringContaining('signed-out'),
      titles: [ORDER_DESK_BRAND.name],
    })
    expect(brandInAddress(new URL(copy.appWindow('order-desk').page.address()).search)).toEqual({
      name: ORDER_DESK_BRAND.name,
      icon: expect.stringMatching(/^\/.*\/icon\.png$/),
    })
    await signInFrom(copy, 'order-desk', ada)
    expect({ seen: await seen(copy, 'order-desk'), recorded: copy.recorded() }).toEqual({
      seen: `order-desk for ${ada.email}`,
      recorded: [],
    })
  })
})

test('a session that was ended elsewhere keeps no compiled page waiting, where anybody may read the app', async () => {
  const copy = await withAda([])
  await endSessionsOf(ada)
  await copy.open('harbor-portal', 'built')
  expect(await copy.builtPerson('harbor-portal')).toBe(null)
  await copy.signIn(ada)
  expect(await copy.builtPerson('harbor-portal')).toBe(ada.id)
})

test('whoever comes after a session that was ended elsewhere signs in to the open app at the first try', async () => {
  const copy = await withAda(['field-notes'])
  await copy.page('field-notes').press('a')
  await copy.open('order-desk', 'built')
  await endSessionsOf(ada)
  void copy.page('order-desk').ask('built:sign-in')
  await expect.poll(() => copy.fake.opened.length).toBe(1)
  await copy.arrive(await copy.signInInBrowser(ben))
  await expect.poll(() => copy.personIn('account')).toBe(ben.id)
  expect(copy.fake.dialogs).toEqual([])
})

test.each([
  ['the application', null, 'persist:account'],
  ['a stamped build', ORDER_DESK_BRAND, 'persist:app-order-desk'],
] as const)(
  '%s shows nobody what was left by a person whose session was ended elsewhere',
  async (_, brand, profile) => {
    const copy = await start(brand ? { brand } : {})
    async function signIn(person: DemoPerson) {
      if (!brand) return copy.signIn(person)
      await copy.pressMenu('sign-in')
      await copy.arrive(await copy.signInInBrowser(person))
    }
    await signIn(ada)
    const { cookies } = copy.fake.layer.profile(profile)
    const address = platform().settings.web
    await cookies.set({ address, name: 'draft', value: 'hers', expires: 4_000_000_000 })
    const left = async () => (await cookies.get(address)).some(({ name }) => name === 'draft')
    const personLeft = () => copy.personIn(profile.replace('persist:', ''))
    await endSessionsOf(ada)
    await signIn(ada)
    expect(await left()).toBe(true)
    await endSessionsOf(ada)
    await signIn(ben)
    await expect.poll(personLeft).toBe(ben.id)
    expect(await left()).toBe(false)

    // The web site may take the session from the profile too, and then only that.
    await cookies.set({ address, name: 'draft', value: 'his', expires: 4_000_000_000 })
    await copy.fake.layer.profile(profile).fetch(address + PLATFORM_SIGN_OUT, { redirect: 'manual' })
    expect([await left(), await personLeft()]).toEqual([true, null])
    await signIn(ben)
    expect(await left()).toBe(true)
    await copy.fake.layer.profile(profile).fetch(address + PLATFORM_SIGN_OUT, { redirect: 'manual' })
    await signIn(ada)
    expect(await left()).toBe(false)
  },
)

test('nobody is refused a sign-in because something of the person before them cannot be deleted', async () => {
  const copy = await withAda([])
  await endSessionsOf(ada)
  const account = copy.fake.layer.profile('persist:account')
  const empty = account.empty.bind(account)
  vi.spyOn(account, 'empty').mockImplementationOnce(async () => {
    await empty()
    throw new Error('ENOTEMPTY')
  })
  await copy.signIn(ben)
  expect(await copy.personIn('account')).toBe(ben.id)
})

test('what somebody has written in a compiled copy for one app stays when the platform ends their session', async () => {
  const copy = await start({ brand: { ...ORDER_DESK_BRAND, form: 'built' } })
  const { cookies } = copy.fake.layer.profile()
  const address = platform().settings.web
  await cookies.set({ address, name: 'draft', value: 'hers', expires: 4_000_000_000 })
  const isLeft = async () => (await cookies.get(address)).some(({ name }) => name === 'draft')
  await copy.askPage('order-desk', 'built:sign-out', true)
  expect(await isLeft()).toBe(true)
  await copy.askPage('order-desk', 'built:sign-out')
  expect(await isLeft()).toBe(false)
})

test.each(['in that copy alone', 'everywhere'])(
  'whoever signs in to a compiled copy for one app is not taken for the last person, whose session was ended %s',
  async (where) => {
    const options = { brand: { ...ORDER_DESK_BRAND, form: 'built' } } as const
    async function signIn(copy: RunningCopy, person: DemoPerson) {
      void copy.page('order-desk').ask('built:sign-in')
      await expect.poll(() => copy.fake.opened.length).toBe(1)
      await copy.arrive(await copy.signInInBrowser(person))
      await expect.poll(() => copy.personIn('app-order-desk')).toBe(person.id)
      await copy.settled()
      return copy.builtPerson('order-desk')
    }
    const first = await start(options)
    expect(await signIn(first, ada)).toBe(ada.id)
    // All compiled pages store what they like in this profile.
    const address = platform().settings.web
    await first.fake.layer.profile().cookies.set({ address, name: 'draft', value: 'hers', expires: 4_000_000_000 })
    const isLeft = async (copy: RunningCopy) =>
      (await copy.fake.layer.profile().cookies.get(address)).some(({ name }) => name === 'draft')
    if (where === 'everywhere') await endSessionsOf(ada)
    else {
      const own = first.fake.layer.profile('persist:app-order-desk')
      await own.fetch(platform().settings.web + PLATFORM_SIGN_OUT, { redirect: 'manual' })
    }
    const next = await restart(first, options)
    expect([next.shows('order-desk'), await isLeft(next)]).toEqual([expect.stringContaining('signed-out'), true])
    expect([await signIn(next, ben), await isLeft(next)]).toEqual([ben.id, false])
  },
)
