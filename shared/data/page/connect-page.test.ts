import { tokenWith } from '@quendal/auth/testing/tokens'
import { DEMO_ORGANIZATIONS, DEMO_PEOPLE } from '@quendal/local-platform/demo'
import { sharedPlatform } from '@quendal/local-platform/testing/shared-platform'
import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import {
  bindHostDb,
  call,
  connectPage,
  createOrganizationDatabase,
  dbOfClient,
  iam,
  insert,
  OP_ID_HEADER,
  projects,
} from '..'
import { consoleLines } from '../testing/console'
import { pagePlatformOf, personDb, restRequests } from '../testing/on-platform'
import { tabOpId } from './tab-id'

const { ada, ben, cleo } = DEMO_PEOPLE
const { northwind, harbor, oldMill } = DEMO_ORGANIZATIONS

const platform = await sharedPlatform()
afterEach(() => {
  bindHostDb(null)
  vi.unstubAllGlobals()
})

async function connectedAs(person: { email: string }, search = '') {
  vi.stubGlobal('window', { location: { search } })
  const { access_token: accessToken } = await platform.control.session(person)
  const bridge = { session: vi.fn(async () => ({ accessToken })), holdOrganization: vi.fn(async () => {}) }
  const connection = await connectPage(bridge, pagePlatformOf(platform))
  if (!connection) throw new Error('The page was not connected.')
  onTestFinished(connection.organization.dispose)
  return { ...connection, bridge, db: dbOfClient(connection.backendClient) }
}

test('a page without a readable sign-in gets no connection', async () => {
  expect(await connectPage({ session: async () => null })).toBeNull()
  await expect(connectPage({ session: async () => ({ accessToken: tokenWith({}) }) })).rejects.toThrow(
    'The app handed this page a sign-in it cannot read.',
  )
})

test('a page works in the organization of its address, and its saves follow a switch', async () => {
  const { userId, organization, transport, db, bridge } = await connectedAs(ada, `?org=${harbor.id}`)
  expect(userId).toBe(ada.id)
  expect(organization.snapshot()).toMatchObject({
    status: 'ready',
    memberships: [{ id: harbor.id }, { id: northwind.id }],
  })
  expect(await restRequests(platform)).toHaveLength(2)

  const save = async () => (await insert(db, projects.projects, { name: 'New' })).organization_id
  expect({ saved: await save(), sent: transport.organization() }).toEqual({ saved: harbor.id, sent: harbor.id })
  await organization.switchTo(northwind.id)
  expect({ saved: await save(), sent: transport.organization() }).toEqual({ saved: northwind.id, sent: northwind.id })
  expect(bridge.holdOrganization).toHaveBeenCalledWith(ada.id, northwind.id)
})

test("a person without an organization is told so in the context's words", async () => {
  const { db } = await connectedAs(cleo)
  await expect(insert(db, projects.projects, { name: 'New' })).rejects.toMatchObject({
    reason: 'No organization: this account is not an active member of any organization.',
    noOrganization: true,
  })
})

test("every request asks the bridge for its token, and a write carries its own op id or the page's", async () => {
  const { db, transport, bridge } = await connectedAs(ben)
  const { access_token: accessToken } = await platform.control.session(ben)
  bridge.session.mockResolvedValue({ accessToken })
  await platform.control.clearRequests()

  const choice = { p_organization_id: northwind.id }
  await call(db, iam.my_orgs, {}, { read: true })
  await call(db, iam.set_startup_organization, choice)
  await call(db, iam.set_startup_organization, choice, { headers: { [OP_ID_HEADER]: 'minted' } })
  await transport.fetch('/ai/runs')

  const requests = await platform.control.requests()
  expect(tabOpId()).toMatch(/^tab:.{36}$/)
  expect(requests.map(({ headers }) => headers[OP_ID_HEADER])).toEqual([undefined, tabOpId(), 'minted', undefined])
  expect(new Set(requests.map(({ headers }) => headers.authorization))).toEqual(new Set([`Bearer ${accessToken}`]))
  expect(requests.at(-1)).toMatchObject({ host: 'chat', headers: { 'x-organization-id': northwind.id } })
})

test('what a page saves when somebody else has signed in meanwhile does not go out in their name', async () => {
  const { db, transport, bridge } = await connectedAs(ada)
  const { access_token: accessToken } = await platform.control.session(ben)
  bridge.session.mockResolvedValue({ accessToken })
  await platform.control.clearRequests()

  await expect(insert(db, projects.projects, { name: 'Her own words' })).rejects.toThrow()
  await transport.fetch('/ai/runs').catch(() => {})
  const senders = (await platform.control.requests()).map(({ headers }) => headers.authorization)
  expect(senders).not.toContain(`Bearer ${accessToken}`)
  expect(await platform.control.sql('select from projects.projects where name = $1', ['Her own words'])).toEqual([])
})

test('a page that cannot reach the platform is still connected, and finds its organization later', async () => {
  consoleLines('warn')
  await platform.control.addFault({ path: '/rest/v1', answer: { kind: 'cut', when: 'before' }, times: 'always' })
  const { organization } = await connectedAs(ben)
  expect(organization.snapshot().error).toContain('Your organizations could not be read')
  await platform.control.clearFaults()
  expect(await organization.load()).toMatchObject({ status: 'ready', organizationId: northwind.id })
})

test("the reads and writes of a person's organizations", async () => {
  const { id: userId, email } = await platform.control.addPerson()
  const database = createOrganizationDatabase(await personDb(platform, { email }), { membershipPageSize: 2 })
  const choices = (last: string | null, startup: string | null) => ({
    last_active_organization_id: last,
    startup_organization_id: startup,
  })
  expect(await database.listOrganizations([])).toEqual([])
  expect(await restRequests(platform)).toEqual([])
  expect(await database.readOrganizationChoices(userId)).toBeNull()
  expect(await database.readMyOrganizationChoices()).toEqual({ ...choices(null, null), first_organization_id: null })

  for (const [{ id }, status] of [
    [harbor, 'active'],
    [oldMill, 'active'],
    [northwind, 'invited'],
  ] as const) {
    const join = 'insert into iam.memberships (organization_id, container_id, user_id, status) values ($1, $1, $2, $3)'
    await platform.control.sql(join, [id, userId, status])
  }
  await database.setLastActiveOrganization(harbor.id)
  await database.setStartupOrganization(oldMill.id)
  for (const { id } of [harbor, oldMill]) await database.setOrganizationFavourite(id, true)
  await database.setOrganizationFavourite(oldMill.id, false)

  expect(await database.listMemberships('organization')).toHaveLength(3)
  expect(await database.listOrganizations([oldMill.id, northwind.id])).toMatchObject([{ slug: 'old-mill' }])
  expect(await database.readOrganizationChoices(userId)).toEqual(choices(harbor.id, oldMill.id))
  expect((await database.readMyOrganizationChoices()).first_organization_id).toBe(harbor.id)
  expect(await database.listFavouriteOrganizations()).toEqual([harbor.id])
  expect(new Set(await database.listActiveOrganizationMemberships(userId))).toEqual(
    new Set([harbor, oldMill].map(({ id, name, abbreviation }) => ({ organization_id: id, name, abbreviation }))),
  )
})
