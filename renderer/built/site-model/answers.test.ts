/*
 * Feeds the parsers of platform answers with malformed, partial and well-formed values, and checks
 * what they make of them. The parsers take any value and give a fixed shape, so bad input shows as
 * 'not_found', null or an empty list instead of an exception. The first test runs foreign values
 * through five parsers at once; the later ones take sections, first pages, frames and menus in
 * turn.
 */
import { describe, expect, test } from 'vitest'
import { parseFrameMenu, parseFrameResolution } from './frames'
import { parseFirstPage, parseSectionResolution } from './section-resolution'
import { parseSectionList } from './sections'

/**
 * The last value uses 'constructor' and '__proto__', names that plain objects inherit: a lookup
 * that did not ask for own keys would find something under them.
 */
const FOREIGN = [
  null,
  undefined,
  7,
  'ok',
  [],
  [null, 3, ['a']],
  { status: 'constructor', items: {}, kind: '__proto__' },
]

// A first page may be read as null or as the kind 'empty'; the fallback lets both pass as nothing.
test.for(FOREIGN)('nothing is made of %j', (answer) => {
  expect([
    parseSectionList(answer),
    parseSectionResolution(answer).status,
    parseFirstPage(answer)?.kind ?? 'empty',
    parseFrameResolution(answer).status,
    parseFrameMenu(answer),
  ]).toEqual([[], 'not_found', 'empty', 'not_found', { items: [], style: 'sidebar', more: false }])
})

describe('a section resolution', () => {
  // A redirect needs a sign-in as its reason and a path within the site, or it becomes
  // 'not_found'. Paths are cleaned on the way: '/a/' is read as '/a', and '/b?c' as '/b'. A closed
  // section loses its token and first page even if the answer holds them.
  test.for<[string, object, object]>([
    ['to a sign-in', { status: 'redirect', by: 'sign_in', to: '/a/' }, { status: 'redirect', to: '/a' }],
    ['by anything else', { status: 'redirect', by: 'rename', to: '/a' }, { status: 'not_found', to: null }],
    ['to another site', { status: 'redirect', by: 'sign_in', to: '//a.example' }, { status: 'not_found', to: null }],
    ['with an action', { status: 'auth', action: 'reset' }, { status: 'auth', action: 'reset' }],
    ['without one', { status: 'auth' }, { status: 'not_found', action: null }],
    ['with a token', { status: 'ok', token: 't', canonical: '/b?c' }, { status: 'ok', token: 't', canonical: '/b' }],
    ['that is closed', { status: 'forbidden', token: 't', first_page: {} }, { token: null, first_page: null }],
  ])('%s', ([, answer, read]) => {
    // Compares just the fields that a row names, so a row can stay silent about the others.
    expect(parseSectionResolution(answer)).toMatchObject(read)
  })
})

describe('a first page', () => {
  // A front without a usable placement id, and a card without a section, both fall back to
  // 'empty'. A template makes the page count as not customized.
  test.for<[string, object, object]>([
    ['in front', { kind: 'front', placement_id: 'p' }, { kind: 'front', placementId: 'p', customized: true }],
    [
      'from a template',
      { kind: 'front', placement_id: 'p', template: { purpose: ' Say hello. ' } },
      { template: true, customized: false, purpose: 'Say hello.' },
    ],
    ['in front of nothing', { kind: 'front', placement_id: ' ' }, { kind: 'empty', placementId: null }],
    [
      'still to be made',
      { kind: 'placeholder', placeholder: { section: { path: '/a', label: 'A' }, address: 'http://a.example' } },
      {
        placeholder: { words: 'Template placeholder', section: { path: '/a', label: 'A' }, title: null, address: null },
      },
    ],
    ['with an empty card', { kind: 'placeholder', placeholder: { who: 'Ada' } }, { kind: 'empty', placeholder: null }],
  ])('%s', ([, answer, read]) => {
    expect(parseFirstPage(answer)).toMatchObject(read)
  })
})

// An 'ok' is lowered to 'not_found' when its page lacks an id or has a path that leaves the site.
test.for<[string, object, string]>([
  ['a page', { id: 'a', path: '/a/' }, 'ok'],
  ['no id', { path: '/a' }, 'not_found'],
  ['a path to elsewhere', { id: 'a', path: '//a' }, 'not_found'],
])('a frame with %s is %s', ([, page, status]) => {
  expect(parseFrameResolution({ status: 'ok', page }).status).toBe(status)
})

test('a menu keeps its usable items, and its style when it is closed', () => {
  // Of the three items one is usable: 'b' has no path, and the last has no id.
  const answer = {
    status: 'ok',
    section: { menu_style: 'header' },
    items: [{ id: 'a', path: '/a', title: ' ', depth: '2' }, { id: 'b' }, { path: '/c' }],
    more: true,
  }
  // Shows the defaults: a blank title becomes 'Untitled', the depth '2' is text and so becomes 0,
  // and a missing kind is an empty text.
  const item = { id: 'a', placement_id: null, kind: '', title: 'Untitled', path: '/a', parent_id: null, depth: 0 }
  expect(parseFrameMenu(answer)).toEqual({ items: [item], style: 'header', more: true })
  // The style is read whatever the status is, while the items and `more` need an 'ok'.
  expect(parseFrameMenu({ ...answer, status: 'forbidden' })).toEqual({ items: [], style: 'header', more: false })
})
