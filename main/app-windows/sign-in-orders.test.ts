import { DEMO_PEOPLE, type DemoPerson } from '@quendal/local-platform/demo'
import { describe, expect, test } from 'vitest'
import type { AppForm } from '../pointer'
import { appLink, type RunningCopy } from '../testing/running-copy'
import { copiesOnPlatform, ORDER_DESK_BRAND } from '../testing/start-copy'

const { start, withAda } = copiesOnPlatform()
const { ada, ben, cleo } = DEMO_PEOPLE

/** "<app> for <name>", in either form; what else stands there otherwise. */
async function seen(copy: RunningCopy, id: string): Promise<string> {
  const shows = copy.shows(id)
  if (copy.appWindow(id).form === 'quick') return shows.replace(' as ', ' for ')
  const person = /^index (applet|company)=/.test(shows) && (await copy.builtPerson(id))
  const email = Object.values(DEMO_PEOPLE).find((one) => one.id === person)?.email
  return email ? `${id} for ${email}` : shows
}
const allSeen = (copy: RunningCopy, ids: readonly string[]) => Promise.all(ids.map((id) => seen(copy, id)))

const FORMS: readonly AppForm[] = ['quick', 'built']
const ONE = ['order-desk']
const THREE = ['order-desk', 'field-notes', 'harbor-portal']

describe.each(FORMS)('whoever signs in gets the app, in the %s form', (form) => {
  const links = (ids: readonly string[]) => ids.map((id) => appLink(id, form))

  test.each<[string, readonly string[], DemoPerson]>([
    ['one link', ONE, ada],
    ['three links', THREE, ada],
    ['a client', ['harbor-portal'], cleo],
  ])('%s first, then a sign-in at the home', async (_, ids, person) => {
    const copy = await start({ args: links(ids) })
    for (const id of ids) expect(await seen(copy, id)).not.toMatch(/problem| for /)
    await copy.signIn(person)
    expect({ seen: await allSeen(copy, ids), recorded: copy.recorded(), browsers: copy.fake.opened }).toEqual({
      seen: ids.map((id) => `${id} for ${person.email}`),
      recorded: [],
      browsers: [],
    })
  })

  test.each<[string, readonly string[], DemoPerson]>([
    ['one link', ONE, ada],
    ['three links', THREE, ada],
    ['a client', ['harbor-portal'], cleo],
  ])('%s first, then a sign-in in its window, through the browser', async (_, ids, person) => {
    const copy = await start({ args: links(ids) })
    const [first = ''] = ids
    if (form === 'built') void copy.page(first).ask('built:sign-in')
    else await copy.askPage(first, 'screen:sign-in', 'google')
    await expect.poll(() => copy.fake.opened.length).toBe(1)
    await copy.arrive(await copy.signInInBrowser(person))
    expect({ seen: await allSeen(copy, ids), recorded: copy.recorded(), browsers: copy.fake.opened.length }).toEqual({
      seen: ids.map((id) => `${id} for ${person.email}`),
      recorded: [],
      browsers: 1,
    })
    expect(await copy.home()).toMatchObject({ signedIn: true })
  })

  test.each<[string, string, DemoPerson]>([
    ['the same person', 'order-desk', ada],
    ['another person', 'order-desk', ben],
    ['another person, with an app of their own', 'shift-planner', ben],
    ['a client', 'harbor-portal', cleo],
  ])('after a sign-out: a link, then %s signs in at the home', async (_, id, person) => {
    const copy = await withAda(['field-notes'])
    await copy.pressMenu('sign-out', 'Sign Out')
    await copy.open(id, form)
    await copy.signIn(person)
    expect({ seen: await seen(copy, id), recorded: copy.recorded() }).toEqual({
      seen: `${id} for ${person.email}`,
      recorded: [],
    })
  })

  test('a copy for one app asks for a sign-in, and then shows it', async () => {
    const copy = await start({ brand: { ...ORDER_DESK_BRAND, form } })
    expect(copy.shows('order-desk')).toMatch(/signed-out/)
    if (form === 'built') void copy.page('order-desk').ask('built:sign-in')
    else await copy.askPage('order-desk', 'screen:sign-in')
    await expect.poll(() => copy.fake.opened.length).toBe(1)
    await copy.arrive(await copy.signInInBrowser(ada))
    expect({ seen: await seen(copy, 'order-desk'), recorded: copy.recorded() }).toEqual({
      seen: `order-desk for ${ada.email}`,
      recorded: [],
    })
  })

  test('an app that is not theirs says so, and the others come back', async () => {
    const copy = await start({ args: links(['field-notes', 'order-desk']) })
    if (form === 'built') void copy.page('field-notes').ask('built:sign-in')
    else await copy.askPage('field-notes', 'screen:sign-in', 'google')
    await expect.poll(() => copy.fake.opened.length).toBe(1)
    await copy.arrive(await copy.signInInBrowser(ben))
    expect(await allSeen(copy, ['field-notes', 'order-desk'])).toEqual([
      expect.stringMatching(/^problem kind=missing/),
      `order-desk for ${ben.email}`,
    ])
  })
})
