// A company's site without a platform, for the gallery and for tests.

import { parseKpiBoard } from '../../site-data/kpi-board'
import type { PlacedItem } from '../../site-data/org-identity'
import { portalLook } from '../../site-data/portal-look'
import type { SitePageParts } from '../../site-data/site-page-parts'
import { buildSiteData, type SiteData } from '../../site-data/site-record/site-data'
import { buildSiteRecord, type SiteRecord } from '../../site-data/site-record/site-record'
import { parseSectionResolution } from '../../site-model/section-resolution'
import { parseSectionList, sectionAt } from '../../site-model/sections'

/**
 * The path serves as the section's id too, and sort_order is the position in this object: "/" gets
 * 0 and "/account" gets 8. Moving an entry therefore changes its order value.
 */
const SECTIONS = parseSectionList(
  Object.entries({
    '/': 'Home',
    '/about': 'About us',
    '/resources': 'Guides',
    '/forms': 'Forms',
    '/portal': 'Clients',
    '/portal/documents': 'Documents',
    '/workspace': 'Workspace',
    '/workspace/docs': 'Handbook',
    '/account': 'Account',
  }).map(([path, label], sort_order) => ({ id: path, path, label, sort_order, audience: 'people' })),
)

/**
 * Raw settings, still to go through portalLook. The empty site repeats the display_name on its
 * own, so a change of name has to be made in both places.
 */
const LOOK = {
  display_name: 'Northwind Traders',
  abbreviation: 'NWT',
  accent: 'teal',
  welcome: 'Good food from small makers, brought to your kitchen.',
  description: 'Olive oil, cheese and coffee for shops and kitchens all over Europe.',
}

/**
 * The count follows from the previews given: two titles make 2, and "About us" without one makes 0
 * with an empty preview.
 */
const summary = (label: string, path: string, ...preview: string[]) => ({
  label,
  path,
  purpose: `All about ${label.toLowerCase()}`,
  count: preview.length,
  preview,
  yours: 0,
})

/**
 * The title doubles as the id, so titles have to differ within a list. It is encoded for the path,
 * which turns "Autumn catalogue" into /resources/Autumn%20catalogue. The section is /resources
 * whatever the kind.
 */
const placed = (title: string, kind: string, text: string | null = null): PlacedItem => ({
  id: title,
  itemId: null,
  kind,
  kindLabel: '',
  title,
  summary: text,
  icon: null,
  path: `/resources/${encodeURIComponent(title)}`,
  sectionPath: '/resources',
  createdAt: null,
  updatedAt: null,
  order: 0,
})

/**
 * Has no path of its own; the list in FULL spreads this row and adds one.
 */
const ROW = { id: 'r', title: 'Cheese for the spring party', line: 'Forty guests', status: 'New', at: null, by: null }

/**
 * The page tests look for some of these texts, such as "The crates leave on Monday.", "Price
 * list.pdf" and "Supplier questionnaire", so a change here has to be made there too. The list
 * counts 7 but carries one row, which keeps count apart from the number of rows. A null from
 * parseKpiBoard becomes undefined, the form that an absent part takes.
 */
const FULL: SitePageParts = {
  firstName: 'Ada',
  admin: true,
  sections: [
    summary('Guides', '/resources', 'Keeping olive oil', 'Autumn catalogue'),
    summary('Forms', '/forms', 'Ask for an offer'),
    summary('About us', '/about'),
  ],
  mine: {
    lists: [
      {
        formId: 'f',
        title: 'Offers',
        scope: 'company',
        count: 7,
        capped: false,
        path: '/forms/offer',
        rows: [{ ...ROW, path: '/forms/offer' }],
      },
    ],
    signatures: [{ title: 'Lease of the new hall', status: 'sent', path: '/esign/1' }],
    files: [{ fileId: '1', name: 'Price list.pdf', mime: null }],
  },
  appointments: {
    appointments: [{ id: 'a', title: 'Tasting for two', at: '2026-03-04T13:00:00Z', status: 'booked' }],
    slugs: {},
    book: '/b/northwind',
  },
  portalHome: {
    forms: [{ title: 'Supplier questionnaire', slug: 'northwind', formId: '1' }],
    uploads: [{ name: 'Licence.pdf', table: 'Papers', fileId: '2', slug: 'northwind', recordId: '1' }],
    messages: [
      {
        id: 'm',
        body: 'The crates leave on Monday.',
        mine: false,
        table: 'Orders',
        at: '2026-03-02',
        slug: 'northwind',
        recordId: '1',
      },
    ],
  },
  people: [{ name: 'Ben Okafor', title: 'Buyer', email: 'ben@northwind.example', role: 'member', teams: [] }],
  teams: { isAdmin: true, teams: [{ name: 'Buying', path: '/workspace/teams/buying', members: 3 }] },
  membership: {
    organizationId: 'o',
    member: true,
    former: false,
    planName: 'Taster',
    statusWord: 'Active',
    priceLine: '$12 a month',
    renews: true,
    periodEnd: '2026-04-01',
    billing: true,
    plansPath: '/plans',
  },
  kpis:
    parseKpiBoard({
      week_start: '2026-03-02',
      tables: [
        {
          table_id: 't',
          title: 'Enquiries',
          total: 42,
          this_week: 6,
          last_week: 4,
          weeks: [1, 2, 4, 3, 6],
          path: '/workspace/docs',
        },
      ],
    }) ?? undefined,
}

/** What a company's pages are drawn from at one of its paths: with everything, or with nothing yet. */
export function pretendSite(path: string, isEmpty = false, more: Partial<SiteRecord> = {}): SiteData {
  // With no sections, the lookup of the path and the list for liveHome below both work on an empty
  // list.
  const sections = isEmpty ? [] : SECTIONS
  // One path plays three roles here: the named path, the section's path and the key by which
  // sectionAt looks up the section. The viewer is the same in both forms, so the empty site is a
  // company with nothing set up yet and not a visit without an account. liveHome keeps three of
  // the nine sections, those whose paths are named in its filter.
  const record = buildSiteRecord({
    look: portalLook(isEmpty ? { display_name: 'Northwind Traders' } : LOOK),
    base: '',
    sections,
    namedPath: path,
    sectionPath: path,
    resolution: parseSectionResolution({ status: 'ok', section: sectionAt(sections, path) }),
    liveHome: sections
      .filter((section) => ['/about', '/resources', '/forms'].includes(section.path))
      .map((section) => ({ section, answer: parseSectionResolution({ status: 'ok', first_page: { kind: 'list' } }) })),
    emptyStarters: new Set(),
    viewer: { email: 'ada@northwind.example', avatarUrl: null },
    portal: !isEmpty,
    openedAsApp: true,
    signInHref: '/auth/login',
    homeMenu: null,
    facts: isEmpty
      ? null
      : {
          contact: {
            email: 'hello@northwind.example',
            phone: '+46 40 655 01 32',
            address: 'Skeppsbron 4, Malmö',
            hours: 'Monday to Friday, 8:00 to 17:00',
          },
          links: [{ label: 'Instagram', href: 'https://www.instagram.com/northwind-example' }],
          website: null,
          address: null,
        },
    offer: isEmpty
      ? { booking: null, services: [] }
      : {
          booking: { path: '/b/northwind', title: null },
          services: [{ name: 'Tasting for two', description: 'Six olive oils with bread and salt.', minutes: 45 }],
        },
    files: { madeWithShown: true, screens: {}, logoUrl: null },
    organizationId: 'o',
    zone: 'UTC',
  })
  // One item each of the kinds space, file and form. Only the first has a summary, so the null
  // default is drawn as well.
  const items = [
    placed('Keeping olive oil', 'space', 'Cool, dark and closed.'),
    placed('Autumn catalogue', 'file'),
    placed('Ask for an offer', 'form'),
  ]
  // The caller's members are spread last and win over the record, parts and placed alike. They
  // replace whole members: passing parts drops all of FULL and does not merge with it. The fixed
  // moment lies 25 hours before the appointment in FULL, so the data is built for the same time on
  // whatever day the tests run.
  return buildSiteData(
    { ...record, parts: isEmpty ? {} : FULL, placed: isEmpty ? [] : items, ...more },
    'https://web.example',
    new Date('2026-03-03T12:00:00Z'),
  )
}
