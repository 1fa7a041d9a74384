/*
 * Checks without a browser what a card works out before it is drawn: its estimated height, the
 * places of its actions, its limit and the ink on a swatch. The bodies below are shared by the
 * cases, and card() wraps one in the least properties a card needs. The heights repeat sizes that
 * the components set in their classes, so a change of a class there needs a change here.
 */
import { expect, test } from 'vitest'
import type { SummaryCardBody } from './body'
import { limitOf, type SummaryCardProps, shownActions, stateOf } from './card-state'
import { summaryCardEstimatedHeight } from './heights'
import { swatchInk } from './swatch-ink'

const keys = (count: number) =>
  Array.from({ length: count }, (_, index) => ({ key: `${index}`, label: 'A', alt: 'A', cells: {} }))
const TABLE: SummaryCardBody = { kind: 'table', columns: [], rows: keys(3) }
const LIST: SummaryCardBody = { kind: 'list', items: keys(7), missing: keys(1) }
const TREND: SummaryCardBody = { kind: 'trend', values: [1, 2], from: '', to: '' }
/**
 * A value that is no number doesn't count, so this trend leaves the card empty.
 */
const NOTHING: SummaryCardBody = { kind: 'trend', values: [Number.NaN], from: '', to: '' }
const PICTURES: SummaryCardBody = { kind: 'thumbnails', items: keys(10) }

const card = (body: SummaryCardBody, props: Partial<SummaryCardProps> = {}): SummaryCardProps => ({
  title: 'Area',
  empty: {},
  body,
  ...props,
})
const invited = { empty: { headline: 'Add the first', actionLabel: 'Add' } }

// A table takes 44 for the header, 28 for the column heads, 36 a row and 12 below: 44 + 28 + 3 *
// 36 + 12 = 192. Pictures in 344 have 320 inside the padding, which fits four columns of 74; eight
// pictures make two rows, so 44 + 74 + 8 + 74 + 12 = 212.
test.for<[SummaryCardProps, number, number]>([
  [card(TABLE), 480, 192],
  [card(LIST), 480, 272],
  [card({ ...LIST, items: [] }), 480, 92],
  [card(TREND), 480, 208],
  [card(NOTHING, invited), 480, 96],
  [card(NOTHING, invited), 479, 116],
  [card(NOTHING), 480, 84],
  [card(PICTURES), 344, 212],
  [card({ ...PICTURES, items: [{ key: '1', alt: 'A', caption: 'A' }] }), 344, 44 + 74 + 20 + 12],
  [card(TABLE, { loading: true }), 480, 192],
  [card(TABLE, { loading: true, ...invited }), 480, 96],
  [card(TABLE, { loading: true, loadingRows: 1 }), 480, 120],
  [card(TABLE, { error: 'x' }), 480, 116],
])('card %# is %i wide and %i high', ([props, width, height]) => {
  expect(summaryCardEstimatedHeight(props, width)).toBe(height)
})

const ADD = { label: 'Add', onSelect() {} }
/**
 * A door leads where the open link would, so a card with one shows no open link beside it.
 */
const DOOR = { label: 'Go', door: true }

// An ordinary action moves from the header into the invitation or the line of an empty card, while
// a door stays in the header. An address becomes the invitation's action when no action is given.
// toEqual passes over undefined members, so unused places need not be listed.
test.for<[Partial<SummaryCardProps>, SummaryCardBody, ReturnType<typeof shownActions>]>([
  [{ action: ADD, href: '/a' }, TREND, { inHeader: ADD, hasOpenLink: true }],
  [{ action: DOOR, href: '/a' }, TREND, { inHeader: DOOR, hasOpenLink: false }],
  [{ action: DOOR, href: '/a', ...invited }, NOTHING, { inHeader: DOOR, hasOpenLink: false }],
  [{ href: '/a', ...invited }, NOTHING, { inInvitation: { label: 'Add', href: '/a' }, hasOpenLink: false }],
  [{ action: ADD, href: '/a', ...invited }, NOTHING, { inInvitation: ADD, hasOpenLink: true }],
  [{ action: ADD }, NOTHING, { inLine: ADD, hasOpenLink: false }],
])('actions of card %#', ([props, body, shown]) => {
  const given = card(body, props)
  expect(shownActions(given, stateOf(given))).toEqual(shown)
})

// A limit of NaN or 0 falls back to the default of the body's kind, 5 for a table and 8 for
// pictures, and 2.5 is rounded down.
test('an unusable limit is none, and an ink can be read on its swatch', () => {
  expect(
    [card(TABLE, { limit: Number.NaN }), card(PICTURES, { limit: 0 }), card(TABLE, { limit: 2.5 })].map(limitOf),
  ).toEqual([5, 8, 2])
  expect(['#fff', ' #000000 ', 'red'].map(swatchInk)).toEqual(['#111111', '#ffffff', undefined])
})
