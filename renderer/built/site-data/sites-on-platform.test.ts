// A company's site as the local platform shows it to its people, its clients and visitors.
import type { Db } from '@quendal/data'
import { dbOnPlatform, personDb } from '@quendal/data/testing/on-platform'
import { DEMO_ORGANIZATIONS, DEMO_PEOPLE } from '@quendal/local-platform/demo'
import { sharedPlatform } from '@quendal/local-platform/testing/shared-platform'
import { expect, test } from 'vitest'
import { sectionAt } from '../site-model/sections'
import {
  readCompanyPublicFacts,
  readFrameMenu,
  readOrgSections,
  readOrgSpaceLook,
  resolveFrame,
  resolveOrgSection,
} from './org-space-reads'
import { readSitePageParts } from './site-page-parts'

/**
 * The destructured names are the demo organizations and people that every expectation below refers
 * to; their sections, files and counts come from the demo data, so a change there shows up here.
 */
const { northwind, harbor, oldMill } = DEMO_ORGANIZATIONS
const { ada, ben, cleo } = DEMO_PEOPLE

/**
 * Awaited at the top of the module, since the databases below are made from it before the first
 * test is declared.
 */
const platform = await sharedPlatform()
const visitor = dbOnPlatform(platform, () => '')
const people = {
  ada: await personDb(platform, ada),
  ben: await personDb(platform, ben),
  cleo: await personDb(platform, cleo),
  visitor,
}
/**
 * Pairs a person's database with the visitor's, which is handed over as a function. For the
 * visitor both are the same database.
 */
const askerOf = (asker: Db) => ({ asker, stranger: () => visitor })

// A row lists its roots in alphabetical order, because the test sorts what it finds before it
// compares.
test.for<[keyof typeof people, string[]]>([
  ['visitor', ['/']],
  ['cleo', ['/', '/account']],
  ['ben', ['/', '/account', '/portal', '/workspace']],
  ['ada', ['/', '/account', '/portal', '/studio', '/workspace']],
])('%s may open the layers %j', async ([name, roots]) => {
  // The same company is read through a different person's database in each row, so the differences
  // between the rows come from who asks.
  const sections = await readOrgSections(askerOf(people[name]), northwind.id)
  const open = sections.filter(({ can_open }) => can_open).map(({ path }) => path)
  // Sections other than the five roots are filtered out first, so a new one below a layer does not
  // disturb the rows.
  expect(open.filter((path) => ['/', '/portal', '/workspace', '/studio', '/account'].includes(path)).sort()).toEqual(
    roots,
  )
  // Ben opens '/workspace' but not payroll: an open layer root does not open everything below it.
  expect(open.includes('/workspace/payroll')).toBe(name === 'ada')
  // A section that the person cannot open stands in no menu, and tells nothing of what lies in it.
  expect(sections.filter(({ can_open, listed, placements }) => !can_open && (listed || placements.length > 0))).toEqual(
    [],
  )
})

// The columns are the path, the status for Ben, the status for a visitor, and the kind of Ben's
// first page. Where a page exists but is closed, Ben is told 'forbidden' and a visitor 'sign_in';
// a path that leads nowhere is 'not_found' to both. An open section with nothing in it has the
// kind 'empty', which differs from having no first page.
test.for<[string, string, string, string | undefined]>([
  ['/', 'ok', 'ok', 'list'],
  ['/about', 'ok', 'ok', 'front'],
  ['/resources/olive-oil?from=mail', 'ok', 'ok', 'list'],
  ['/workspace/time', 'ok', 'sign_in', 'empty'],
  ['/workspace/payroll', 'forbidden', 'sign_in', undefined],
  ['/workspace/docs/nothing', 'not_found', 'not_found', undefined],
  ['/nothing', 'not_found', 'not_found', undefined],
  ['/auth/login', 'auth', 'auth', undefined],
])('%s is %s to Ben, and %s to a visitor', async ([path, toBen, toVisitor, firstPage]) => {
  // Promise.all keeps the order of the list, so the first answer is Ben's whichever read ends
  // first.
  const [bens, visitors] = await Promise.all(
    [people.ben, visitor].map((db) => resolveOrgSection(askerOf(db), northwind.id, path)),
  )
  expect([bens?.status, visitors?.status, bens?.first_page?.kind]).toEqual([toBen, toVisitor, firstPage])
})

test('a placed item has pages of its own, in the menu and by their paths', async () => {
  const asker = askerOf(people.ben)
  // The section is looked up in Ben's own list, which also supplies the placement used further
  // down.
  const docs = sectionAt(await readOrgSections(asker, northwind.id), '/workspace/docs')
  const { items } = await readFrameMenu(asker, northwind.id, docs?.id ?? '')
  // Travel has depth 1 because it lies below the handbook, which is at depth 0.
  expect(items.map(({ path, depth }) => [path, depth])).toEqual([
    ['/workspace/docs/handbook', 0],
    ['/workspace/docs/handbook/travel', 1],
  ])
  // A frame is asked for by the id of the placement and the path that remains below it, here
  // 'travel'; the answer carries the full path.
  const handbook = docs?.placements[0]?.id ?? ''
  expect(await resolveFrame(asker, northwind.id, handbook, 'travel')).toMatchObject({
    status: 'ok',
    page: { title: 'Travel', path: '/workspace/docs/handbook/travel' },
  })
  // Knowing the placement's id is not enough: with the id that Ben read, the visitor is sent to
  // sign in.
  expect((await resolveFrame(askerOf(visitor), northwind.id, handbook, 'travel')).status).toBe('sign_in')
})

test('look and facts are everybody’s, but an archived company has none', async () => {
  expect(await readOrgSpaceLook(visitor, 'harbor', '/')).toMatchObject({
    display_name: harbor.name,
    logo_url: `${platform.settings.web}/icons/anchor.png`,
  })
  expect(await readCompanyPublicFacts(visitor, harbor.id)).toMatchObject({
    offer: { booking: { path: '/b/harbor' }, consultServiceId: 'survey' },
    zone: 'America/Los_Angeles',
  })
  // An archived company gives null for both reads, not an object with empty fields.
  expect(await readOrgSpaceLook(visitor, 'old-mill', '/')).toBeNull()
  expect(await readCompanyPublicFacts(visitor, oldMill.id)).toBeNull()
})

test('numbers count from today, for those who work there alone', async () => {
  const asker = askerOf(people.ada)
  const home = sectionAt(await readOrgSections(asker, northwind.id), '/')
  // Names what the page needs: the board that asks for numbers, and the hook that asks for the
  // viewer's own entries.
  const compiled = { uses: ['KpiBoard'], hooks: [{ k: 'hook', n: 'mine' }] }
  const request = { organizationId: northwind.id, compiled, pageId: home?.id ?? '', signedIn: true, userId: null }
  // Throws what is reported, where the next test merely logs it.
  const report = (error: unknown) => {
    throw error
  }
  // The three requests are equal, down to the null user id, so the database alone tells the people
  // apart.
  const [adas, bens, cleos] = await Promise.all(
    [people.ada, people.ben, people.cleo].map((db) => readSitePageParts(() => db, request, { report })),
  )
  const tables = adas?.kpis?.tables ?? []
  expect(tables.map(({ title }) => title)).toEqual(['Enquiries', 'Deliveries', 'Returns', 'Tastings'])
  // Checks that there are numbers, not which ones, except for the eight weeks of each table.
  expect(tables.slice(0, 2).every(({ thisWeek, weeks }) => thisWeek > 0 && weeks.length === 8)).toBe(true)
  expect(tables[0]?.statuses.length).toBeGreaterThan(1)
  // Numbers go with working there, not with being an admin: Ben is no admin and has them, while
  // Cleo gets none from the same page.
  expect([adas, bens, cleos].map((parts) => [parts?.firstName, parts?.admin, parts?.kpis !== undefined])).toEqual([
    ['Ada', true, true],
    ['Ben', false, true],
    ['Cleo', false, false],
  ])
  // Who runs the company sees what everybody sent.
  expect([adas, bens, cleos].map((parts) => parts?.mine?.lists.map(({ scope, count }) => [scope, count]))).toEqual([
    [['company', 3]],
    [['yours', 1]],
    [['yours', 1]],
  ])
})

test('a client’s sections hold what the portals show, and nothing more', async () => {
  const sections = await readOrgSections(askerOf(people.cleo), harbor.id)
  const portal = sectionAt(sections, '/portal')
  // The compiled value is a bare list of hooks here, and an object in the test above; both forms
  // are read.
  const compiled = [{ n: 'mine' }, { n: 'sections' }]
  const request = { organizationId: harbor.id, compiled, pageId: portal?.id ?? '', signedIn: true, userId: cleo.id }
  const parts = await readSitePageParts(() => people.cleo, request, { report: console.error })
  const files = ['Rigging.jpg', 'Summer berth.pdf', 'Berth contract.pdf']
  // Both sides are sorted, so the order of the files is left open.
  expect(parts?.mine?.files.map(({ name }) => name).sort()).toEqual(files.toSorted())
  // Here the order does count. Documents has 3, as many as the files above, and support stays in
  // the list with 0.
  expect(parts?.sections?.map(({ path, yours }) => [path, yours])).toEqual([
    ['/portal/messages', 1],
    ['/portal/documents', 3],
    ['/portal/billing', 4],
    ['/portal/support', 0],
  ])
})
