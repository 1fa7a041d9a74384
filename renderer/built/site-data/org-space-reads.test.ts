import { consoleLines } from '@quendal/data/testing/console'
import { refusal, type Script, scriptedDb } from '@quendal/data/testing/scripted-db'
import { expect, test } from 'vitest'
import { companyOffer, parseCompanyFacts } from './company-facts'
import {
  readCompanyPublicFacts,
  readFrameMenu,
  readOrgSections,
  readOrgSpaceLook,
  resolveFrame,
} from './org-space-reads'

const SESSION_MISSING = 'AuthSessionMissingError: Auth session missing!'
const SECTIONS = [{ id: 's', path: '/', label: 'Home' }]

function spaceOf(own: Script, visitors: Script = () => SECTIONS, accessToken?: () => Promise<string>) {
  const person = scriptedDb(own, accessToken && { accessToken })
  const visitor = scriptedDb(visitors, { accessToken: () => '' })
  return { asker: { asker: person.db, stranger: () => visitor.db }, person, visitor }
}

const gone = async () => {
  const failure = new Error('Auth session missing!')
  failure.name = 'AuthSessionMissingError'
  throw failure
}

test('a person whose session is gone reads the site as a visitor', async () => {
  const { asker, visitor } = spaceOf(() => [], undefined, gone)
  expect((await readOrgSections(asker, 'o')).map(({ path }) => path)).toEqual(['/'])
  expect((await readFrameMenu(asker, 'o', 's')).items).toEqual([])
  expect(visitor.sent.map(({ path, body }) => [path, body])).toEqual([
    ['/rest/v1/rpc/org_sections_list', { p_org: 'o' }],
    ['/rest/v1/rpc/frame_menu', { p_org: 'o', p_section_id: 's' }],
  ])
})

test.for<[string, Script, Script, string, number]>([
  [
    'a refused visitor',
    () => refusal(401, '', SESSION_MISSING),
    () => refusal(403, '42501', 'closed'),
    'hub.frame_menu refused a signed-out visitor: closed',
    1,
  ],
  [
    'an error with a code',
    () => refusal(401, 'PGRST301', SESSION_MISSING),
    () => [],
    `hub.frame_menu refused: ${SESSION_MISSING}`,
    0,
  ],
  ['any other error', () => refusal(403, '42501', 'closed'), () => [], 'hub.frame_menu refused: closed', 0],
  [
    'a gateway’s page, without its markup',
    () => refusal(502, '', '<!doctype html><h1>Bad gateway</h1>'),
    () => [],
    'hub.frame_menu refused: the gateway answered with a web error page (HTTP status unknown): the database was not reached',
    0,
  ],
])('%s is told by the name of the function', async ([, own, visitors, message, visits]) => {
  const { asker, visitor } = spaceOf(own, visitors)
  await expect(readFrameMenu(asker, 'o', 's')).rejects.toThrow(new Error(message))
  expect(visitor.sent).toHaveLength(visits)
})

test('a read that nobody answers is no lost write', async () => {
  const { asker } = spaceOf(() => {
    throw new TypeError('Load failed')
  })
  await expect(resolveFrame(asker, 'o', 'p', '')).rejects.toThrow('hub.frame_resolve refused: TypeError: Load failed')
})

test('a locked frame is asked for with its key, and fails under the same name', async () => {
  const { asker, person } = spaceOf(() => refusal(403, '42501', 'closed'))
  for (const unlock of [undefined, 'key']) {
    await expect(resolveFrame(asker, 'o', 'p', 'a/b', unlock)).rejects.toThrow('hub.frame_resolve refused: closed')
  }
  const args = { p_org: 'o', p_placement_id: 'p', p_rest: 'a/b' }
  expect(person.sent.map(({ path, body }) => [path, body])).toEqual([
    ['/rest/v1/rpc/frame_resolve', args],
    ['/rest/v1/rpc/frame_resolve_unlocked', { ...args, p_unlock: 'key' }],
  ])
})

test('a refused look costs only the look, but refused facts are told', async () => {
  const errors = consoleLines('error')
  const { db } = scriptedDb(() => refusal(403, '42501', 'closed'))
  expect(await readOrgSpaceLook(db, 'northwind', '/')).toBeNull()
  expect(errors).toEqual([['[org-space] iam.org_space_look refused for northwind: closed']])
  await expect(readCompanyPublicFacts(db, 'o')).rejects.toThrow('iam.company_public_facts refused: closed')
  expect(await readCompanyPublicFacts(scriptedDb(() => null).db, 'o')).toBeNull()
})

test('an offer needs a booking page, and names only services that have a name', () => {
  const services = [{ id: 'a', name: ' Tuning ', description: ' ', minutes: '30' }, { id: 'b', name: ' ' }, null]
  expect([
    companyOffer({ booking: { title: 'Visit' }, services }),
    companyOffer({ booking: { key: 'north wind' }, services, consult_service_id: 'c' }),
    companyOffer({ booking: { key: 'n', title: 'Visit' }, services: {}, consult_service_id: null }),
  ]).toEqual([
    { booking: null, services: [] },
    {
      booking: { path: '/b/north%20wind', title: null },
      consultServiceId: null,
      services: [{ name: 'Tuning', description: null, minutes: null }],
    },
    { booking: { path: '/b/n', title: 'Visit' }, consultServiceId: null, services: [] },
  ])
})

test.for([
  ['', null],
  ['Mars/Base', null],
  [7, null],
  ['Pacific/Auckland', 'Pacific/Auckland'],
])('the zone %j is %j', ([zone, known]) => {
  expect(parseCompanyFacts({ zone, footer: 'none' })).toEqual({
    footer: null,
    offer: { booking: null, services: [] },
    zone: known,
  })
})

test('of the facts only what can be shown is kept', () => {
  const footer = {
    contact: { email: ' a@b.example ', phone: 7 },
    links: [{ href: 'https://a.example' }, { label: 'B' }],
  }
  expect(parseCompanyFacts({ footer })?.footer).toEqual({
    contact: { email: 'a@b.example', phone: null, address: null, hours: null },
    links: [{ label: null, href: 'https://a.example' }],
    website: null,
    address: null,
  })
})
