/*
 * Checks the whole way from what was read of a site to the data its pages get. Most tests start
 * from one set of reads, change a few of them or add to the built record, and compare parts of the
 * result. The clock is fixed, so the expected dates hold on whatever day the tests run. The first
 * two tests check the date helpers directly.
 */
import { describe, expect, test } from 'vitest'
import { parseSectionResolution } from '../../site-model/section-resolution'
import { parseSectionList } from '../../site-model/sections'
import { portalLook } from '../portal-look'
import type { SitePageParts } from '../site-page-parts'
import { dateTimeInZone, plainDate } from './dates'
import { buildSiteData } from './site-data'
import { buildSiteRecord, type SiteReads, type SiteRecord } from './site-record'

/**
 * Since the base of the site is empty, an expected address that starts with this leads to the
 * platform, and one that starts with a slash stays on the site.
 */
const MAIN = 'https://main.example'
/**
 * Decides which dates count as this year's and which appointments are still to come.
 */
const NOW = new Date('2026-06-15T12:00:00Z')

/**
 * The placed form 'Daily close' has no path of its own here; the administrator's test expects it
 * at '/workspace/close'.
 */
const SECTIONS = parseSectionList([
  { id: 'home', path: '/', label: 'Home', layer: 'public', audience: 'public' },
  { id: 'forms', path: '/forms', label: 'Forms', audience: 'public' },
  { id: 'portal', path: '/portal', label: 'Portal', audience: 'clients' },
  {
    id: 'work',
    path: '/workspace',
    label: 'Workspace',
    audience: 'members',
    placements: [{ id: 'close', title: 'Daily close', item_kind: 'form' }],
  },
  { id: 'account', path: '/account', label: 'Account', audience: 'public' },
])

/**
 * The purpose in this answer is what the front page shows as the line under 'Forms'.
 */
const FORMS_PAGE = parseSectionResolution({
  status: 'ok',
  first_page: { kind: 'list', template: { purpose: 'Ask us for something' } },
})

/**
 * A signed-in person and a site without a client portal to sign in to. The space in the
 * organization's id shows whether it is encoded in links, and 'Team', a menu item at depth 1, must
 * not reach the navigation.
 */
const READS: SiteReads = {
  look: portalLook({ display_name: 'Harbor & Pine', footer_links: [] }),
  base: '',
  sections: SECTIONS,
  namedPath: '/',
  sectionPath: '/',
  resolution: parseSectionResolution({ status: 'ok', section: { id: 'home', path: '/', label: 'Home' } }),
  liveHome: SECTIONS.filter(({ id }) => id === 'forms').map((section) => ({ section, answer: FORMS_PAGE })),
  emptyStarters: new Set(['/workspace/inbox']),
  viewer: { email: 'ada@northwind.example', avatarUrl: null },
  portal: false,
  openedAsApp: true,
  signInHref: '/auth/login',
  homeMenu: {
    items: [
      { id: 'a', placement_id: null, kind: 'space', title: 'About us', path: '/about', parent_id: null, depth: 0 },
      { id: 'b', placement_id: null, kind: 'space', title: 'Team', path: '/about/team', parent_id: 'a', depth: 1 },
    ],
  },
  facts: null,
  offer: { booking: null, services: [] },
  files: { madeWithShown: true, logoUrl: null, screens: {} },
  organizationId: 'org 1',
  zone: 'Pacific/Auckland',
}

/**
 * The first argument changes what is read, before the record is built. The second is laid over the
 * finished record, which is the way to give it parts or a form: buildSiteRecord sets parts to null
 * and leaves the form out.
 */
const dataOf = (reads: Partial<SiteReads> = {}, added: Partial<SiteRecord> = {}) =>
  buildSiteData({ ...buildSiteRecord({ ...READS, ...reads }), ...added }, MAIN, NOW)

// One instant falls on different days: 20:07 UTC is 3:07 PM in New York, but 9:07 the next morning
// in Auckland. The year is also judged in the zone, so the last evening of 2025 in UTC is already
// Jan 1 of this year there. A plain day does not move, and a missing or unknown zone leaves only
// the day.
test.for([
  ['2026-03-04T20:07:00Z', 'America/New_York', 'Mar 4 · 3:07 PM EST'],
  ['2026-03-04T20:07:00Z', 'Pacific/Auckland', 'Mar 5 · 9:07 AM GMT+13'],
  ['2025-03-04T20:07:00Z', 'America/New_York', 'Mar 4, 2025 · 3:07 PM EST'],
  ['2025-12-31T20:00:00Z', 'Pacific/Auckland', 'Jan 1 · 9:00 AM GMT+13'],
  ['2026-03-04', 'Pacific/Auckland', 'Mar 4'],
  ['2026-03-04T20:07:00Z', null, 'Mar 4'],
  ['2026-03-04T20:07:00Z', 'Mars/Olympus', 'Mar 4'],
  ['soon', 'UTC', null],
  [null, 'UTC', null],
])('%s in %s', ([value, zone, text]) => {
  // The engine sets a narrow space before the half of the day.
  expect(dateTimeInZone(value, zone ?? null, NOW)?.replace('\u202f', ' ') ?? null).toBe(text)
})

// The year is left out only when it equals that of the given moment, and text without a date gives
// null.
test('a day has its year when it is not this one', () => {
  expect([plainDate('2026-01-01', NOW), plainDate('2025-12-31', NOW), plainDate('', NOW)]).toEqual([
    'Jan 1',
    'Dec 31, 2025',
    null,
  ])
})

describe('a page of a company', () => {
  // Nothing is added to the record, so its parts are null, as buildSiteRecord leaves them.
  test('that may not be shown knows the site, and nothing of the person', () => {
    const { nav, sections, kpis, membership, mine } = dataOf()
    // 'Portal' and 'Workspace' are in the footer and among the doors but not in the header.
    // 'Account' is in none of these lists, and the menu contributes only its top item, 'About us'.
    expect(nav).toEqual({
      home: '/',
      here: { label: 'Home', path: '/' },
      header: [
        { label: 'Home', path: '/', current: true },
        { label: 'Forms', path: '/forms', current: false },
        { label: 'About us', path: '/about', current: false },
      ],
      footer: [
        { label: 'Home', path: '/' },
        { label: 'Forms', path: '/forms' },
        { label: 'About us', path: '/about' },
        { label: 'Portal', path: '/portal' },
        { label: 'Workspace', path: '/workspace' },
      ],
      sections: [{ label: 'Forms', path: '/forms', line: 'Ask us for something' }],
      doors: [
        { label: 'Go to Portal', href: '/portal' },
        { label: 'Go to Workspace', href: '/workspace' },
      ],
      withheld: ['/workspace/inbox'],
      signInHref: '/auth/login',
      signInScreen: false,
    })
    expect([sections, kpis, membership]).toEqual([[], null, null])
    // Holds for each key of this object, so a new one must also be null or an empty list when
    // there are no parts.
    expect(Object.values(mine).every((list) => list === null || list.length === 0)).toBe(true)
  })

  test('knows what only an administrator may open', () => {
    // The list of sections is empty but present, which is a different case from having none.
    const parts: SitePageParts = { admin: true, firstName: 'Ada', sections: [] }
    const { viewer, site, nav } = dataOf({}, { parts })
    expect(viewer).toEqual({
      signedIn: true,
      related: true,
      email: 'ada@northwind.example',
      avatarUrl: null,
      accountHref: '/account',
      firstName: 'Ada',
      manages: true,
      homeHref: `${MAIN}/?org_filter=org%201`,
      homeLabel: 'Quendal home',
    })
    // An empty list in the parts still replaces the public sections, because the check is for
    // presence and not for length.
    expect(nav.sections).toEqual([])
    // The path for a new contact already has a query, so the organization follows an ampersand
    // there. No screens are given, so the modules lead to the platform.
    expect(site).toMatchObject({
      hubHref: `${MAIN}/hub?org_filter=org%201`,
      appointmentsHref: `${MAIN}/appointments?org_filter=org%201`,
      dailyCloseHref: '/workspace/close',
      newHrefs: { contact: `${MAIN}/crm/contacts?create=person&org_filter=org%201` },
      moduleHrefs: { crm: `${MAIN}/crm?org_filter=org%201`, hr: `${MAIN}/hr?org_filter=org%201` },
    })
  })

  test('offers a visitor the ways to sign in, and no way into the platform', () => {
    // The parts claim an administrator while the viewer has no email. The missing email must win.
    const { viewer, site, nav } = dataOf(
      { viewer: { email: null, avatarUrl: null }, portal: true },
      { parts: { admin: true } },
    )
    // The key itself has to be absent, not merely null.
    expect(viewer).not.toHaveProperty('homeHref')
    expect([viewer.signedIn, viewer.manages, viewer.related, site.hubHref, site.portalHref]).toEqual([
      false,
      false,
      false,
      null,
      '/portal',
    ])
    // The second door depends on the portal flag that this test switches on.
    expect(nav.doors.map(({ label }) => label)).toEqual(['Employee sign-in', 'Client sign-in'])
  })
})

test('a company is reached by its facts, else by the links of its footer', () => {
  // The scheme in capitals and the spaces in the number show that footer links are read leniently.
  const look = portalLook({
    footer_links: [
      { label: 'Write', url: 'MAILTO:hello@harbor.example' },
      { label: 'Call', url: 'tel:+1 206 555 0100' },
    ],
  })
  const bare = dataOf({ look }).company.contact
  expect(bare).toEqual({
    email: 'hello@harbor.example',
    phone: '(206) 555-0100',
    phoneHref: 'tel:+12065550100',
    address: null,
    hours: null,
  })
  // With facts, the contact comes from them even though the footer has links too. A phone that is
  // words and not a number is shown as written and gets no link.
  const contact = { email: 'desk@harbor.example', phone: 'by the pier', address: null, hours: '9 to 5' }
  const facts = { contact, links: [], website: null, address: null }
  expect(dataOf({ look, facts }).company.contact).toEqual({ ...contact, phoneHref: null })
})

describe('what is the person’s own', () => {
  const row = { id: 'r', title: 'Row', line: null, status: null, at: '2026-06-01', by: null, path: '/forms/r' }
  // Owned by the person and holding one row, which is the one combination whose title turns
  // singular.
  const list = {
    formId: 'f',
    title: 'Open Invoices',
    scope: 'yours',
    count: 1,
    capped: false,
    path: null,
    rows: [row],
  } as const
  // The space in the slug must come out as '%20' in the links.
  const message = { id: 'm', at: '2026-06-01', mine: true, slug: 'a b', recordId: 'r', table: 'Repairs' }

  test('is listed with links, and one thing is named as one', () => {
    // Three variants of the list, three statuses and three message lengths each exercise one
    // branch of the same mapping.
    const { mine } = dataOf(
      {},
      {
        parts: {
          mine: {
            lists: [list, { ...list, count: 2 }, { ...list, scope: 'company' }],
            signatures: ['completed', 'odd', null].map((status) => ({ title: 'Lease', status, path: '/sign/1' })),
            files: [{ fileId: 'f/1', name: 'Plan', mime: null }],
          },
          portalHome: {
            forms: [{ title: 'Ask', slug: 'a b', formId: 'f' }],
            uploads: [],
            messages: ['x'.repeat(200), 'x'.repeat(201), `${'x'.repeat(198)}😀xx`].map((body) => ({
              ...message,
              body,
            })),
          },
        },
      },
    )
    // Only the first list is both the person's own and of count one; the company's list keeps its
    // plural although its count is one as well.
    expect(mine.lists.map(({ title }) => title)).toEqual(['Open Invoice', 'Open Invoices', 'Open Invoices'])
    expect(mine.lists[0]?.rows[0]).toMatchObject({ date: 'Jun 1', href: '/forms/r' })
    // A known status gets its word, an unknown one passes through as it is, and null stays null.
    expect(mine.signatures.map(({ status }) => status)).toEqual(['Signed', 'odd', null])
    // The slash inside the file's id is encoded, so it cannot split the path.
    expect([mine.signatures[0]?.href, mine.files[0]?.href]).toEqual([`${MAIN}/sign/1`, `${MAIN}/files/f/f%2F1`])
    expect(mine.forms).toEqual([{ title: 'Ask', href: `${MAIN}/portal/c/a%20b/f/f` }])
    // 200 letters fit and stay whole. Of 201, the first 199 stay before the ellipsis. In the last
    // one a cut after 199 units would split the emoji, which takes two, so the text ends before it
    // at 198.
    expect(mine.messages.map(({ body }) => body)).toEqual([
      'x'.repeat(200),
      `${'x'.repeat(199)}…`,
      `${'x'.repeat(198)}…`,
    ])
    expect(mine.messages[0]).toMatchObject({ by: 'you', href: `${MAIN}/portal/c/a%20b/r/r` })
  })

  test('begins with the next appointment', () => {
    const visit = (id: string, at: string, status = 'booked') => ({ id, title: id, at, status })
    // Given out of order on purpose: what is to come must move to the front and the expired visit
    // must vanish.
    const appointments = [
      visit('last week', '2026-06-08T09:00:00Z', 'completed'),
      visit('in July', '2026-07-01T09:00:00Z', 'canceled'),
      visit('tomorrow', '2026-06-16T09:00:00Z', 'to_confirm'),
      visit('gone', '2026-06-17T09:00:00Z', 'expired'),
    ]
    const { mine } = dataOf(
      {},
      { parts: { appointments: { appointments, slugs: { tomorrow: 'harbor' }, book: null } } },
    )
    // A canceled visit in the future still counts as to come, since that is judged by its time and
    // not by its status.
    expect(mine.appointments.map(({ title, status, toCome }) => [title, status, toCome])).toEqual([
      ['tomorrow', 'To confirm', true],
      ['in July', 'Canceled', true],
      ['last week', 'Completed', false],
    ])
    // Only 'tomorrow' has a slug in the parts, so the others have no portal to link to.
    expect(mine.appointments.map(({ href }) => href)).toEqual([
      `${MAIN}/portal/c/harbor?show=appointments#visit-tomorrow`,
      null,
      null,
    ])
  })
})

test('sections say what they are for in the words of whoever opens them', () => {
  // The first preview entry differs from the label just by case and a trailing space, so it has to
  // be dropped.
  const section = { path: '/portal/billing', label: 'Billing', count: 0, preview: ['billing ', 'June'], yours: 0 }
  // No purpose, the standard one with a capital and a full stop, and the company's own words: the
  // first two must read the same.
  const purposes = [null, 'The payments each client made.', 'Rent, each month']
  const { sections } = dataOf({}, { parts: { sections: purposes.map((purpose) => ({ ...section, purpose })) } })
  expect(sections.map(({ purpose }) => purpose)).toEqual([
    'What you owe us, and paying it.',
    'What you owe us, and paying it.',
    'Rent, each month',
  ])
  expect(sections[0]).toMatchObject({ preview: ['June'], icon: 'receipt' })
})

test('the page of a form leads to an account', () => {
  const account = { selfSignup: true, portalSlug: 'harbor' }
  const look = portalLook({
    display_name: 'Harbor',
    footer_links: [{ label: 'Write', url: 'mailto:a@harbor.example' }],
  })
  // One case for each step of the fallback: open signup, a mail to the company, and the sign-in
  // page when there is neither a form nor an address.
  const [open, asked, closed] = [
    dataOf({}, { form: { title: 'Repairs', path: '/forms/r', reference: ' R-7 ', account } }).form,
    dataOf({ look }, { form: { title: 'Repairs', account: { ...account, selfSignup: false } } }).form,
    dataOf().form,
  ]
  // The spaces around the reference are gone before it enters the status link.
  expect(open).toMatchObject({
    href: '/forms/r',
    accountOpen: true,
    signUpHref: `${MAIN}/portal/c/harbor`,
    statusHref: '/status?ref=R-7',
  })
  expect(asked.signUpHref).toBe(
    'mailto:a@harbor.example?subject=Account%20invitation%3A%20Harbor&body=I%20just%20sent%20Repairs.%20Please%20invite%20me%20to%20an%20account.',
  )
  // Without a form the title falls back to general words, which keeps the page drawable.
  expect(closed).toMatchObject({ title: 'this form', signUpHref: closed.signInHref, reference: null, statusHref: null })
})

test('a membership says when it renews, and is managed on the web site', () => {
  const membership = {
    organizationId: 'o',
    member: true,
    former: false,
    planName: 'Gold',
    statusWord: 'Active',
    priceLine: '$20 a month',
    renews: true,
    periodEnd: '2026-07-01',
    billing: true,
    plansPath: '/plans',
  }
  // Each call rebuilds the site data with a few fields of the membership replaced.
  const viewOf = (changes: object) => dataOf({}, { parts: { membership: { ...membership, ...changes } } }).membership
  // The page shown is the front page, so the address to return to is an encoded slash.
  expect(viewOf({})).toMatchObject({
    renewsLine: 'Renews Jul 1, 2026',
    manageHref: `${MAIN}/api/memberships/manage?organization_id=o&return_url=%2F`,
    plansHref: '/plans',
  })
  // The same date reads 'Ends' when it does not renew, and a membership without billing has
  // nothing to manage.
  expect(viewOf({ renews: false, billing: false, plansPath: null })).toMatchObject({
    renewsLine: 'Ends Jul 1, 2026',
    manageHref: null,
    plansHref: null,
  })
})

test('figures are written by their unit', () => {
  const table = {
    id: 't',
    tableId: 't',
    source: 'table',
    title: 'Invoices',
    total: 1,
    thisWeek: 0,
    lastWeek: 0,
    today: null,
    restOfWeek: null,
    weeks: [],
    statuses: [],
    path: null,
    appPath: null,
    meaning: null,
    label: 'Billed',
    hint: null,
    empty: false,
  } as const
  // Money is counted in cents, so 128,450 is $1,284.50, while a percentage is already whole. A
  // figure without a value gets no words rather than a zero.
  const figures = [
    { value: 128_450, unit: 'money' },
    { value: 82, unit: 'percent' },
    { value: 1204, unit: 'count' },
    { value: null, unit: 'count' },
  ] as const
  const kpis = {
    weekStart: null,
    owedTables: [],
    owed: null,
    tables: figures.map((figure) => ({ ...table, ...figure })),
  }
  expect(dataOf({}, { parts: { kpis } }).kpis?.tables.map(({ words }) => words)).toEqual([
    '$1,284.50',
    '82%',
    '1,204',
    null,
  ])
})
