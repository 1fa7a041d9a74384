/*
 * Checks how sections, menus and resolutions become the navigation a viewer sees: layers and
 * links, footer and header, crumbs, the page to read and the daily close. Test data goes through
 * the real parsers first, so fields left out take the parsers' defaults and the functions get the
 * shapes they meet in use. Most tests share one list of sections, which no test changes. Results
 * are often squeezed into short texts or lists, so that one comparison covers order as well as
 * content.
 */
import { describe, expect, test } from 'vitest'
import { findDailyClose } from './daily-close'
import { type FrameMenuItem, parseFrameMenu, parseFrameResolution } from './frames'
import { menuGroups, menuOverSections, menuTrail, placeInMenu } from './menus'
import {
  emptyStarters,
  headerLinks,
  isLiveHomeSection,
  isRelatedToCompany,
  mergeNavLinks,
  sectionLine,
  siteNavigation,
} from './navigation'
import { frameToResolve, planSectionRead } from './section-read-plan'
import { parseSectionResolution } from './section-resolution'
import { parseSectionList } from './sections'

/**
 * Positions matter: one test takes the first entry as the home, and another takes SECTIONS[5] as
 * Messages. About follows Forms here but has the lower sort order, so the tests see whether links
 * are sorted. The last two entries are an unlisted section and one that cannot be opened.
 */
const SECTIONS = parseSectionList([
  { id: 's-home', path: '/', label: 'Home', layer: 'public' },
  { id: 's-forms', path: '/forms', label: 'Forms', sort_order: 2 },
  { id: 's-about', path: '/about', label: 'About', sort_order: 1 },
  { id: 's-sign-in', path: '/sign-in', label: 'Sign in', layer: 'auth' },
  { id: 's-portal', path: '/portal', label: 'Portal' },
  { id: 's-messages', path: '/portal/messages', label: 'Messages' },
  { id: 's-hidden', path: '/portal/old', label: 'Old', listed: false },
  { id: 's-studio', path: '/studio', label: 'Studio', can_open: false },
])

describe('the navigation', () => {
  // Writes links as one text, with a star after the current one: 'Home* Portal'.
  const labelsOf = (links: readonly { label: string; current: boolean }[]) =>
    links.map(({ label, current }) => (current ? `${label}*` : label)).join(' ')

  // The columns are the path, the group, the layers and the sections. Sign in, Old and Studio are
  // missing from the results, being of the auth layer, unlisted and closed. Without a path the
  // home group is shown and nothing is current.
  test.for([
    ['/', 'home', 'Home* Portal', 'About Forms'],
    ['/forms', 'home', 'Home Portal', 'About Forms*'],
    ['/portal/messages', 'portal', 'Home Portal*', 'Messages*'],
    [null, 'home', 'Home Portal', 'About Forms'],
  ])('of %s', ([path, group, layers, sections]) => {
    const navigation = siteNavigation(SECTIONS, path as string | null)
    expect([navigation.group, labelsOf(navigation.layers), labelsOf(navigation.sections)]).toEqual([
      group,
      layers,
      sections,
    ])
  })

  test('leaves out home sections without a page, and what is withheld', () => {
    // The live paths come first, then the withheld ones.
    const offered = (path: string, live: string[], withheld: string[]) =>
      labelsOf(siteNavigation(SECTIONS, path, new Set(live), new Set(withheld)).sections)
    // With '/forms' live, About drops out; withholding '/forms' as well leaves nothing. In the
    // portal an empty live set removes nothing, since it concerns the sections of the home alone.
    expect([offered('/', ['/forms'], []), offered('/', ['/forms'], ['/forms']), offered('/portal', [], [])]).toEqual([
      'Forms',
      '',
      'Messages',
    ])
  })
})

test('a footer has one link for each label, and a page wins over a layer', () => {
  // 'Portal ' has a space at its end, to show that labels are compared without outer spaces and
  // case.
  const layers = [
    { label: 'Portal ', path: '/portal' },
    { label: 'Home', path: '/' },
    { label: 'Account', path: '/account' },
    { label: 'Studio', path: '/studio' },
  ]
  // 'Again' repeats the path of 'portal', so it gets no link of its own.
  const pages = [
    { label: 'home', path: '/welcome' },
    { label: 'portal', path: '/clients' },
    { label: 'Again', path: '/clients' },
  ]
  // A page that takes the place of a layer keeps the layer's path in `alsoPaths`. Studio has no
  // rival and keeps its own link, while Account gets none.
  expect(mergeNavLinks(layers, pages)).toEqual([
    { label: 'home', path: '/welcome', alsoPaths: ['/'] },
    { label: 'portal', path: '/clients', alsoPaths: ['/portal'] },
    { label: 'Studio', path: '/studio', alsoPaths: [] },
  ])
})

test('a header has the home and the pages, each once', () => {
  const link = (label: string, path: string) => ({ label, path, current: false })
  // 'about  US' equals 'About us' once case and runs of spaces are ignored, and 'Start' leads to
  // '/', which Home already has. Of the layers, Portal does not appear in the header.
  const pages = [link('About us', '/about'), link('about  US', '/us'), link('Start', '/')]
  expect(headerLinks([link('Home', '/'), link('Portal', '/portal')], pages).map(({ path }) => path)).toEqual([
    '/',
    '/about',
  ])
})

test('only what a company opens to some people relates a viewer to it', () => {
  const related = (section: object) => isRelatedToCompany(parseSectionList([{ id: 's', label: 'S', ...section }]))
  // An open workspace relates the viewer to the company. A closed workspace, a portal for the
  // public and the viewer's account do not.
  expect([
    related({ path: '/workspace' }),
    related({ path: '/workspace', can_open: false }),
    related({ path: '/portal', audience: 'public' }),
    related({ path: '/account' }),
  ]).toEqual([true, false, false, false])
})

test('a section without a page is neither live nor a starter to offer, but a closed one is not empty', () => {
  const [section] = SECTIONS
  if (!section) throw new Error('There is no section.')
  // Gives a pair: whether the section is live, and whether it counts as an empty starter.
  const resolved = (status: string, kind: string) => {
    // The placement id is there for the 'front' case, which would be read as 'empty' without one.
    const answer = parseSectionResolution({ status, first_page: { kind, placement_id: 'p' } })
    return [isLiveHomeSection({ section, answer }), emptyStarters([{ section, answer }]).has('/')]
  }
  // A forbidden section is false in both: it cannot be shown as live, yet nothing is known to be
  // missing from it.
  expect([resolved('ok', 'list'), resolved('ok', 'front'), resolved('ok', 'empty'), resolved('forbidden', '')]).toEqual(
    [
      [true, false],
      [true, false],
      [false, true],
      [false, false],
    ],
  )
})

test('a starter of the home layer is live once it holds something', () => {
  // Parsing gives a list of one section, so each call returns a list of one result, and `flat`
  // joins them.
  const isLive = (path: string, placements: object[]) =>
    parseSectionList([{ id: 's', path, label: 'S', placements }]).map((section) =>
      isLiveHomeSection({ section, answer: parseSectionResolution({ status: 'ok', first_page: { kind: 'list' } }) }),
    )
  // All three answers have the same first page. Forms needs a placement to be live, and About does
  // not.
  expect([isLive('/forms', []), isLive('/forms', [{ id: 'p' }]), isLive('/about', [])].flat()).toEqual([
    false,
    true,
    true,
  ])
})

test('a line that repeats the label is none', () => {
  // The first line differs from its label in case and spacing alone, so it adds nothing and is
  // dropped. The second is kept, trimmed.
  expect([sectionLine(' Our  forms', 'our forms '), sectionLine(' Ask us. ', 'Forms'), sectionLine(null, 'A')]).toEqual(
    [null, 'Ask us.', null],
  )
})

describe('a menu', () => {
  // The title repeats the id, and a parent left out is read as null, which puts the item at the
  // top.
  const item = (id: string, path: string, parent_id?: string, kind = 'space') => ({
    id,
    path,
    parent_id,
    kind,
    title: id,
  })
  const menuOf = (...items: object[]) => parseFrameMenu({ status: 'ok', items })
  // Writes an item as 'id<parent'; nothing after the sign means the top of the menu.
  const parents = (items: readonly FrameMenuItem[]) => items.map(({ id, parent_id }) => `${id}<${parent_id ?? ''}`)

  test('loses what is closed, and no other item with it', () => {
    // 'closed' lies below '/studio', which cannot be opened, so it goes and 'orphan' moves to the
    // top. 'one' and 'other' are each other's parent: the trail from 'other' is other, one, which
    // contains 'one' itself, so both move up. The second 'child' repeats an id and is dropped.
    const menu = menuOf(
      item('closed', '/studio/a'),
      item('orphan', '/b', 'closed'),
      item('child', '/c', 'orphan'),
      item('one', '/d', 'other'),
      item('other', '/e', 'one'),
      item('child', '/f'),
    )
    expect(parents(menuOverSections(menu, SECTIONS).items)).toEqual(['orphan<', 'child<orphan', 'one<', 'other<'])
  })

  test('is grouped by kinds, and knows the way up', () => {
    // 'valueOf' is a name that objects inherit, not a known kind; it must land among the pages
    // like 'space'.
    const { items } = menuOf(
      item('a', '/a'),
      item('b', '/b', 'a'),
      item('c', '/c', undefined, 'form'),
      item('d', '/d', undefined, 'valueOf'),
    )
    // 'b' is missing because groups hold top items alone; it is reached through its parent 'a'.
    expect(menuGroups(items).map(({ label, items: tops }) => [label, ...tops.map(({ id }) => id)])).toEqual([
      ['Pages', 'a', 'd'],
      ['Forms', 'c'],
    ])
    expect([...menuTrail(items, 'b')]).toEqual(['b', 'a'])
    // An item that is its own parent ends the walk after one step, since its id is already in the
    // trail.
    expect([...menuTrail(menuOf(item('a', '/a', 'a')).items, 'a')]).toEqual(['a'])
  })

  test('shows where a page inside a placed item stands', () => {
    const menu = menuOf(item('guide', '/portal/messages/guide'), item('m1', '/portal/messages/guide/one', 'guide'))
    const placement = { id: 'p', title: 'Guide', path: '/portal/messages/guide' }
    // The rest 'one' says that the path goes on below the placement, so the placement's crumb gets
    // its own path instead of the path asked for.
    const resolution = parseSectionResolution({ status: 'ok', section: SECTIONS[5], placement, rest: 'one' })
    const frame = parseFrameResolution({
      status: 'ok',
      page: { id: 'm1', title: 'One', path: '/portal/messages/guide/one' },
      crumbs: [{ title: 'Guide', path: '/portal/messages/guide' }],
    })
    // The current item is found by the frame's page id, before paths are tried.
    const place = placeInMenu({
      menu,
      sections: SECTIONS,
      resolution,
      placement: resolution.placement,
      frame,
      path: '/portal/messages/guide/one',
    })
    // Guide arises twice, from the placement and from the frame's crumbs, with the same path;
    // keying the steps by path leaves one.
    expect([place.currentId, ...place.crumbs.map(({ label }) => label)]).toEqual([
      'm1',
      'Portal',
      'Messages',
      'Guide',
      'One',
    ])
  })
})

describe('the page to read', () => {
  // 'front' is placed in the section, while 'other' below is not: its kind and id can come from
  // the answer's placement alone.
  const sections = parseSectionList([
    { id: 'home', path: '/', label: 'Home' },
    { id: 's', path: '/s', label: 'S', placements: [{ id: 'front', item_kind: 'space', item_id: 'i1' }] },
  ])
  // A first page names its placement by id, so the item { kind: 'space', id: 'i1' } has to be
  // found among the section's placements.
  const front = { kind: 'front', placement_id: 'front' }
  const other = { id: 'other', item_kind: 'form', item_id: 'i2', path: '/s/other' }

  // A section's own page is read by section id, an item's page by item. Below an item neither is
  // read, because the page belongs to the frame.
  test.for<[string, string, object, string, object]>([
    ['of a section', '/s', {}, '', { sectionId: 's', item: null }],
    ['in front of a section', '/s', { first_page: front }, '', { sectionId: 's', item: { kind: 'space', id: 'i1' } }],
    ['of an item', '/s/other', { placement: other }, '', { sectionId: null, item: { kind: 'form', id: 'i2' } }],
    ['below an item', '/s/other/x', { placement: other }, 'x', { sectionId: null, item: null }],
    ['of nothing', '/s', { status: 'forbidden' }, '', { sectionId: null, item: null }],
  ])('%s', ([, asked, answer, rest, read]) => {
    // The row's answer is spread last, so that { status: 'forbidden' } can replace the 'ok'.
    const resolution = parseSectionResolution({ status: 'ok', section: sections[1], rest, ...answer })
    expect(planSectionRead({ resolution, sections, rest, asked, sectionPath: '/s' }).read).toEqual(read)
    // A frame is resolved exactly where a rest remains below the placement.
    expect(frameToResolve(resolution)).toEqual(rest ? { placementId: 'other', rest } : null)
  })

  test('is the home page where a caller wants one', () => {
    // There is no resolution and '/x' matches nothing; the home slot still yields the home
    // section, with no item in front.
    const plan = planSectionRead({
      resolution: null,
      sections,
      rest: '',
      homeSlot: true,
      asked: '/x',
      sectionPath: '/',
    })
    expect(plan).toEqual({
      sectionId: 'home',
      frontId: null,
      placement: null,
      read: { sectionId: 'home', item: null },
    })
  })
})

describe('the daily close', () => {
  // `more` comes last, so a row can replace the default kind 'form'.
  const placed = (id: string, title: string, more: object = {}) => ({ id, title, item_kind: 'form', ...more })
  const found = (audience: string, ...placements: object[]) =>
    findDailyClose(parseSectionList([{ id: 's', path: '/workspace', label: 'W', audience, placements }]))?.placementId

  // Kind outranks title: 'Closing' in a space (rank 0) beats 'Daily close' in a form (rank 2).
  // Next comes the order, where -1 precedes a missing one, counted as 0, and then the title
  // without regard to case. 'Closing shift checklist' passes with two different words, while
  // 'Daily specials' has one. 'toString' is an inherited name and has no rank.
  test.for<[string, string | undefined, object[]]>([
    ['the likelier kind', 'b', [placed('a', 'Daily close'), placed('b', 'Closing', { item_kind: 'space' })]],
    ['the first by title', 'b', [placed('a', 'End of day'), placed('b', ' daily  CLOSING ')]],
    ['the first by order', 'a', [placed('a', 'End-of-day', { sort_order: -1 }), placed('b', "Day's close")]],
    ['two of its words', 'a', [placed('a', 'Closing shift checklist')]],
    ['one word too few', undefined, [placed('a', 'Daily specials')]],
    ['a closed one', undefined, [placed('a', 'Closing', { can_open: false })]],
    ['a kind that is none', undefined, [placed('a', 'Closing', { item_kind: 'toString' })]],
  ])('%s', ([, id, placements]) => {
    expect(found('members', ...placements)).toBe(id)
    // The same placements in a public section give nothing, because sections are filtered by
    // audience before their items are looked at.
    expect(found('public', ...placements)).toBeUndefined()
  })
})
