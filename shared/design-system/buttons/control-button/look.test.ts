/*
 * Checks, without drawing anything, which attributes a look turns into and which text a badge
 * shows. Each row lists only what its look adds to the two attributes that all rows share.
 */
import { withoutUndefined } from '@quendal/kit/without-undefined'
import { expect, test } from 'vitest'
import { badgeText } from './badge'
import { type ControlButtonLook, lookAttributes } from './look'

// The first row holds props that count only beside another one, such as `lit` without a real tone,
// and so adds nothing. An unknown width keeps its attribute but gets no style.
test.for<[ControlButtonLook, object]>([
  [{ tone: 'neutral', lit: true, toggleAlone: true, underlined: true, gap: 'sm', mediaFill: 'none' }, {}],
  [
    { tone: 'success', lit: true },
    { 'data-tone': 'success', 'data-lit': '' },
  ],
  [
    { pressed: false, toggleAlone: true },
    { 'aria-pressed': false, 'data-pressed': 'false', 'data-toggle': 'alone' },
  ],
  [
    { variant: 'link', underlined: true },
    { 'data-variant': 'link', 'data-underline': 'always' },
  ],
  [{ placement: 'table-cell' }, { 'data-placement': 'table-cell', 'data-orvek-cell-control': '' }],
  [
    { placement: 'media', mediaFill: 'none' },
    { 'data-placement': 'media', 'data-media-fill': 'none' },
  ],
  [{ maxWidth: 'md' }, { 'data-max-width': 'md', style: { maxWidth: 'min(10rem, 100%)' } }],
  [{ maxWidth: 'constructor' }, { 'data-max-width': 'constructor', style: {} }],
  [{ maxWidth: 'md', width: 'full' }, { 'data-width': 'full' }],
  [
    { italic: true, style: { fontStyle: 'oblique' } },
    { 'data-italic': '', style: { fontStyle: 'oblique' } },
  ],
])('%j', ([look, attributes]) => {
  expect(withoutUndefined(lookAttributes(look))).toEqual({
    'data-orvek-control': 'button',
    'data-variant': 'outline',
    ...attributes,
  })
})

test('a badge reads as a count, a dot or nothing', () => {
  // NaN is a number but fails both comparisons, so it shows no badge, like 0 and -1.
  expect([120, 99, 0, -1, Number.NaN, true, false].map(badgeText)).toEqual([
    '99+',
    '99',
    undefined,
    undefined,
    undefined,
    '',
    undefined,
  ])
})
