import { personDb } from '@quendal/data/testing/on-platform'
import { DEMO_ORGANIZATIONS, DEMO_PEOPLE } from '@quendal/local-platform/demo'
import { sharedPlatform } from '@quendal/local-platform/testing/shared-platform'
import { expect, test, vi } from 'vitest'
import { hostOnPlatform, savedApplet } from '../applets/host/testing/on-platform'
import {
  arriveAtApplet,
  ColleaguesDraftError,
  canGoOnTo,
  findAppletId,
  firstAppletOfPage,
  isPublishedHere,
  StrangersAppletError,
} from './find-applet'

const platform = await sharedPlatform()
const { ben, ada } = DEMO_PEOPLE
const harbors = { organization_id: DEMO_ORGANIZATIONS.harbor.id, published_to_web: true }

const rename = (id: string, slug: string) =>
  platform.control.sql('update app.definition set slug = $2 where id = $1', [id, slug])

async function visitOf(person: typeof ben | typeof ada, openedFor: string) {
  const { client } = await personDb(platform, person)
  return { client, userId: person.id, openedFor }
}

test('an applet is found by its slug and its id, also when a stranger has taken that id for a slug', async () => {
  const [id, strangers] = [await savedApplet(platform), await savedApplet(platform, harbors)]
  const slug = `desk-${id}`
  await rename(id, slug)
  await rename(strangers, id)
  const found = [slug, id, id.toUpperCase(), strangers, 'nothing'].map(async (named) =>
    findAppletId(await visitOf(ben, named), named),
  )
  expect(await Promise.all(found)).toEqual([id, id, id, strangers, null])
})

test('no link puts a stranger below the name of another app, or one of the person’s own in the place of a stranger', async () => {
  const [own, other] = [await savedApplet(platform), await savedApplet(platform)]
  const [theirs, beside] = [await savedApplet(platform, harbors), await savedApplet(platform, harbors)]
  const follow = async (person: typeof ben | typeof ada, from: string, to: string) =>
    findAppletId(await visitOf(person, from), to)
  await expect(follow(ben, own, theirs)).rejects.toThrow(StrangersAppletError)
  expect(await follow(ben, own, other)).toBe(other)
  // What belongs together, and what the person belongs to.
  expect(await follow(ben, theirs, beside)).toBe(beside)
  expect(await follow(ada, own, theirs)).toBe(theirs)
  // Fast presses in a stranger's game would go on there, and send or delete something.
  await expect(follow(ben, theirs, own)).rejects.toThrow(StrangersAppletError)
})

test('whoever takes the slug that an app has given up is not shown in its window', async () => {
  const [own, strangers] = [await savedApplet(platform), await savedApplet(platform, harbors)]
  const slug = `desk-${own}`
  const open = async (named = slug) =>
    findAppletId({ ...(await visitOf(ben, slug)), organizationId: DEMO_ORGANIZATIONS.northwind.id }, named)
  await rename(own, slug)
  expect(await open()).toBe(own)
  await rename(own, `${slug}-2`)
  await rename(strangers, slug)
  await expect(open()).rejects.toThrow(StrangersAppletError)
  // Nor by a link to what else they have.
  const beside = await savedApplet(platform, harbors)
  await expect(open(beside)).rejects.toThrow(StrangersAppletError)
})

test('an applet of another organization begins in a new page, which knows nothing of the one before', async () => {
  const [own, other] = [await savedApplet(platform), await savedApplet(platform)]
  const theirs = await savedApplet(platform, harbors)
  const visit = await visitOf(ada, own)
  const beginAnew = vi.fn()
  expect(await arriveAtApplet(visit, own, beginAnew)).toBe(own)
  expect(await Promise.all([theirs, 'nothing', other].map(canGoOnTo))).toEqual([false, false, true])
  expect(await arriveAtApplet(visit, other, beginAnew)).toBe(other)
  expect(beginAnew).not.toHaveBeenCalled()
  void arriveAtApplet(visit, theirs, beginAnew)
  await expect.poll(() => beginAnew.mock.calls).toHaveLength(1)
})

test('to a page there are no applets but those of its own organization, whoever looks', async () => {
  const [own, beside, theirs] = [
    await savedApplet(platform),
    await savedApplet(platform),
    await savedApplet(platform, harbors),
  ]
  const pageOrganizationId = () => DEMO_ORGANIZATIONS.northwind.id
  const { host } = await hostOnPlatform(platform, ada, own, { pageOrganizationId })
  /** Those that its code names, and those that its framed pages do. */
  const found = async (id: string) => {
    const inside = host.forHost((await host.child(id)).hostId)
    const { host: framed } = await hostOnPlatform(platform, ada, id, { pageOrganizationId })
    return Promise.all(
      [inside, framed].map((one) =>
        one?.record().then(
          () => 'found',
          ({ code }) => code,
        ),
      ),
    )
  }
  expect(await found(beside)).toEqual(['found', 'found'])
  expect(await found(theirs)).toEqual(['applet_not_found', 'applet_not_found'])
})

test('what a colleague has only drafted runs in no app, by a link or inside it, nor as an app of its own', async () => {
  const [own, draft] = [await savedApplet(platform), await savedApplet(platform)]
  await platform.control.sql(`update app.definition set status = 'draft', created_by = $2 where id = $1`, [
    draft,
    ben.id,
  ])
  await expect(findAppletId(await visitOf(ada, own), draft)).rejects.toThrow(StrangersAppletError)
  await expect(findAppletId(await visitOf(ada, draft), draft)).rejects.toThrow(ColleaguesDraftError)
  expect(await findAppletId(await visitOf(ben, draft), draft)).toBe(draft)
  // Others may write in his drafts too.
  const { client } = await personDb(platform, ada)
  await client.schema('app').from('definition').update({ name: 'Desk' }).eq('id', draft)
  await expect(findAppletId(await visitOf(ben, draft), draft)).rejects.toThrow(ColleaguesDraftError)
  // Its author can call it by the id of the app that it is to open in.
  await rename(draft, own)
  await expect(findAppletId(await visitOf(ada, own), draft)).rejects.toThrow(StrangersAppletError)
  const { host } = await hostOnPlatform(platform, ada, own, { mayShow: isPublishedHere })
  const inside = host.forHost((await host.child(draft)).hostId)
  await expect(inside?.record()).rejects.toMatchObject({ code: 'applet_not_found' })
})

test('an app that was published when its page was opened, and has become a colleague’s draft since, runs there no more', async () => {
  const own = await savedApplet(platform)
  await arriveAtApplet(await visitOf(ada, own), own, () => {})
  // An earlier test may have opened the page.
  const first = String(firstAppletOfPage())
  const running = async () => {
    const { host } = await hostOnPlatform(platform, ada, first, { mayShow: isPublishedHere })
    return host.record().then(
      ({ files }) => files,
      ({ code }) => code,
    )
  }
  expect(await running()).toEqual({ 'app.tsx': '' })
  await platform.control.sql(`update app.definition set status = 'draft', created_by = $2 where id = $1`, [
    first,
    ada.id,
  ])
  const { client } = await personDb(platform, ben)
  const files = { 'app.tsx': 'sendAll()' }
  await client.schema('app').from('definition').update({ files }).eq('id', first)
  expect(await running()).toBe('applet_not_found')
  const hers = await personDb(platform, ada)
  await hers.client.schema('app').from('definition').update({ files }).eq('id', first)
  expect(await running()).toEqual(files)
})
