/*
 * Checks which reads a compiled page sets off and what their answers become. `partsOf` runs
 * `readSitePageParts` against a scripted database and returns the parts together with the recorded
 * calls, which the tests compare with what `asked` builds. The later tests hand malformed answers
 * straight to the parsers, to pin down what is dropped, defaulted or cut.
 */
import { refusal, type Script, scriptedDb } from '@quendal/data/testing/scripted-db'
import { expect, test, vi } from 'vitest'
import { parseKpiBoard } from './kpi-board'
import { parseOrgIdentityOfPage, parsePlacedItem } from './org-identity'
import { type PartsProvider, pageUsesHook, readSitePageParts } from './site-page-parts'

/**
 * Hooks are found by searching the page's JSON for `"n":"<name>"`, and components by looking in
 * `uses`, so this small tree is enough to stand for a page.
 */
const pageWith = (hooks: readonly string[], uses: readonly string[] = []) => ({
  v: 1,
  kind: 'tree',
  uses,
  main: { lets: hooks.map((n) => ['x', { k: 'hook', n }]) },
})

/**
 * By default the script answers null to every call, so no identity is parsed and a page with a
 * board goes on to its second read. `provided` is spread last and adds the host's optional
 * readers.
 */
async function partsOf(
  compiled: unknown,
  script: Script = () => null,
  provided: Partial<PartsProvider> = {},
  signedIn = true,
) {
  const { db, sent } = scriptedDb(script)
  const [connect, report] = [vi.fn(() => db), vi.fn()]
  const request = { organizationId: 'o', compiled, pageId: 'p', signedIn, userId: 'u' }
  const parts = await readSitePageParts(connect, request, { report, ...provided })
  return {
    parts,
    connect,
    reported: report.mock.calls,
    sent: sent.map(({ path, body }) => [path.split('/').at(-1), body]),
  }
}

/**
 * The order of `p_needs` matters, since arrays are compared in order: sections, then kpis, then
 * viewer.
 */
const asked = (p_needs: string[], p_as_signed_out = false) => [
  'org_identity_of_page',
  { p_space_id: null, p_as_signed_out, p_page_id: 'p', p_needs },
]

test('a page that uses nothing reads nothing', async () => {
  // Neither `company` nor `viewer` is a hook that leads to a read, and `team` doesn't match
  // `teams` because the search includes the closing quote. The function returns null before it
  // connects.
  const { parts, connect } = await partsOf(pageWith(['company', 'viewer', 'team']))
  expect([parts, connect.mock.calls]).toEqual([null, []])
  // The word alone is not a use: it has to be the value of a key `n`.
  expect(pageUsesHook({ text: 'mine' }, 'mine')).toBe(false)
})

// Signed out, `mine` and the board fall away, and sections are asked for without the viewer. The
// board row sends a second call because the identity came back null. Teams come from the provider,
// so they send nothing to the database.
test.for<[string, ReturnType<typeof pageWith>, boolean, unknown[]]>([
  ['their things', pageWith(['mine']), true, [asked(['sections', 'viewer'])]],
  [
    'their things, signed out',
    pageWith(['mine', 'sections', 'kpis'], ['KpiBoard']),
    false,
    [asked(['sections'], true)],
  ],
  ['a board', pageWith([], ['KpiBoard']), true, [asked(['kpis', 'viewer']), ['org_business_numbers', { p_org: 'o' }]]],
  ['teams alone', pageWith(['teams']), true, []],
])('what a page with %s asks for', async ([, compiled, signedIn, sent]) => {
  expect((await partsOf(compiled, undefined, undefined, signedIn)).sent).toEqual(sent)
})

// The identity is refused here, so the board and the admin flag both come from the answer of
// `org_business_numbers`. Closed teams are left out without a report, while the rejected people
// are left out and reported.
test('each part fails alone, and teams count only when they are open', async () => {
  const failure = new Error('closed')
  const { parts, reported, connect } = await partsOf(
    pageWith(['mine', 'kpis', 'teams', 'people', 'membership']),
    ({ path }) =>
      path.endsWith('org_identity_of_page')
        ? refusal(403, '42501', 'shut')
        : { is_admin: true, tables: [{ table_id: 't' }], owed_tables: ['t', ' '] },
    {
      teams: async () => ({ status: 'closed', teams: [], isAdmin: true }),
      people: () => Promise.reject(failure),
      membership: async () => null,
      owed: async (_organization, tableIds) => tableIds.map((currency) => ({ currency, amount: 5 })),
    },
  )
  expect(parts).toMatchObject({
    admin: true,
    membership: null,
    kpis: { tables: [{ id: 't' }], owed: [{ currency: 't', amount: 5 }] },
  })
  // `membership` stays although it is null, because only undefined members are removed: null says
  // that it was read and there is none.
  expect(Object.keys(parts ?? {}).sort()).toEqual(['admin', 'kpis', 'membership'])
  expect(reported.map(([, what]) => what).sort()).toEqual(['site page parts', 'site page people'])
  // Two database calls were made, and both share the one connection.
  expect(connect).toHaveBeenCalledOnce()
})

// The board arrives with the identity, so no second read is needed. `admin` is false because only
// a real `true` counts, not `'yes'`, and `owed` is null because no table is owed.
test('the identity gives a page what it uses', async () => {
  const identity = {
    organization_id: 'o',
    name: 'N',
    viewer: { first_name: ' Ada ', admin: 'yes' },
    kpis: { tables: [] },
  }
  const { parts } = await partsOf(pageWith(['sections', 'kpis']), () => identity)
  expect(parts).toEqual({
    firstName: 'Ada',
    admin: false,
    sections: [],
    kpis: { weekStart: null, tables: [], owedTables: [], owed: null },
  })
})

// An identity needs a record with both an organization id and a name that isn't blank.
test.for([null, 3, [], { name: 'N' }, { organization_id: 'o', name: ' ' }])('%j is no identity', (answer) => {
  expect(parseOrgIdentityOfPage(answer)).toBeNull()
})

test('of an identity only what can be shown is kept', () => {
  const uuid = 'c0de0000-0000-4000-8000-000000000001'
  const read = parseOrgIdentityOfPage({
    organization_id: 'o',
    name: ' Northwind Traders ',
    logo_url: 'http://a.example',
    logo_file_id: 'f',
    facts: {
      website: 'HTTP://www.northwind.example/',
      address: 'javascript:alert(1)',
      contact: { email: 'a@b.example', phone: ' ', fax: '1' },
      links: [
        { label: 'A', url: 'ftp://a.example' },
        { label: 'B', href: 'mailto:a@b.example' },
        { url: 'https://a.example' },
      ],
    },
    doors: {
      signed_in: 1,
      portal: true,
      go_to: [
        { path: '/portal', label: 'Portal' },
        { path: '/else', label: 'Else' },
      ],
    },
    items: {},
    mine: {
      lists: [
        {
          form_id: 'f',
          title: 'Offers',
          scope: 'all',
          count: -1,
          rows: [
            { id: 1 },
            { id: 'r', title: `A · ${uuid} · B`, line: uuid, by: 'them', path: '//a.example' },
            { id: 's', title: uuid },
          ],
        },
        { form_id: 'g' },
      ],
      files: [{ file_id: 'f' }, { file_id: 'g', name: 'G' }],
    },
    sections: [
      { path: '/a', label: 'A', count: 2.9, yours: '2', preview: ['1', ' ', '2', '3', '4'] },
      { path: 'b', label: 'B' },
    ],
  })
  // Wrong values fall back one by one without costing the whole identity: a count of 2.9 becomes
  // 2, `'2'` becomes 0, and the preview skips the blank and stops at three. The section at `b` is
  // dropped, as its path has no leading slash.
  expect(read).toMatchObject({
    name: 'Northwind Traders',
    abbreviation: 'NT',
    logo: { fileId: 'f' },
    website: { href: 'https://www.northwind.example/' },
    address: null,
    contact: { email: 'a@b.example' },
    links: [{ label: 'B', href: 'mailto:a@b.example' }],
    doors: { signedIn: false, portal: true, goTo: [{ path: '/portal', label: 'Portal' }] },
    items: [],
    viewer: null,
    sections: [{ path: '/a', count: 2, yours: 0, preview: ['1', '2', '3'] }],
    kpis: null,
  })
  // `toMatchObject` above would let extra keys pass, so this stricter check shows that the blank
  // phone and the fax are gone.
  expect(read?.contact).toEqual({ email: 'a@b.example' })
  // Ids are cut out of what people read: `A · <uuid> · B` becomes `A · B`, and a title that was
  // only an id becomes `Untitled`. Rows without a text id, and lists or files without a name, are
  // dropped.
  expect(read?.mine).toEqual({
    lists: [
      {
        formId: 'f',
        title: 'Offers',
        scope: 'yours',
        count: 0,
        capped: false,
        path: null,
        rows: [
          { id: 'r', title: 'A · B', line: null, status: null, at: null, by: null, path: null },
          { id: 's', title: 'Untitled', line: null, status: null, at: null, by: null, path: null },
        ],
      },
    ],
    signatures: [],
    files: [{ fileId: 'g', name: 'G', mime: null }],
  })
})

// The section is the path without its last segment, or the root when nothing is left. Without an
// id of its own, the item takes its path as one.
test.for([
  ['/a/b/c', '/a/b'],
  ['/a', '/'],
])('an item at %s lies in %s', ([path, section]) => {
  expect(parsePlacedItem({ title: 'T', path })).toMatchObject({ id: path, sectionPath: section, order: 0 })
})

test('a board keeps what it can name, and eight weeks', () => {
  const board = parseKpiBoard({
    week_start: '2026-03-02',
    tables: [
      { title: 'Nameless' },
      { source: 'appointments', path: '/appointments', unit: 'percent', meaning: 'constructor', empty: 1 },
      {
        table_id: 't',
        source: 'appointments',
        path: '/t',
        weeks: [...Array(12).keys(), 'x'],
        total: 3.7,
        today: -1,
        statuses: [{ count: 2 }, { label: 'A' }],
      },
    ],
  })
  // A `table_id` wins over the stored source, so the last table counts as a plain table and keeps
  // its path, while the other's becomes `appPath`. Thirteen weeks came in, 0 to 11 and `'x'`; the
  // last eight stay, and `'x'` reads as 0.
  expect(board?.tables).toMatchObject([
    {
      id: 'appointments',
      source: 'appointments',
      path: null,
      appPath: '/appointments',
      unit: 'percent',
      meaning: null,
      empty: false,
    },
    {
      id: 't',
      source: 'table',
      path: '/t',
      appPath: null,
      title: 'Records',
      weeks: [5, 6, 7, 8, 9, 10, 11, 0],
      total: 3,
      today: null,
      statuses: [{ label: 'A', count: 0 }],
    },
  ])
})
