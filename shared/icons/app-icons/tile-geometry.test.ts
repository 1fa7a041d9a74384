/*
 * Checks the arithmetic that places a glyph on its tile and sorts its parts into paint layers.
 * Expected values are written out as numbers, so a change of rounding shows up here.
 */
import { expect, test } from 'vitest'
import type { GlyphDrawing, TileFit } from './drawing'
import { numberText } from './markup'
import {
  dot,
  fitViewBox,
  glyphParts,
  TILE_FIT_FALLBACK,
  tileLayers,
  tilePercent,
  tileStrokeWidth,
  tileTransform,
} from './tile-geometry'

// Halves round away from zero, a tiny negative loses its minus sign, and no exponent is ever
// written in these cases.
test.each([
  [1.75 * 1.3, 2, '2.27'],
  [0.125, 2, '0.13'],
  [-0.125, 2, '-0.13'],
  [-0.0001, 3, '0'],
  [3.937, 4, '3.937'],
  [0.7999999999999999, undefined, '0.7999999999999999'],
  [1.5e-7, undefined, '0.00000015'],
])('%d to %s decimals is written %s', (value, decimals, text) => {
  expect(numberText(value, decimals)).toBe(text)
})

test('a fit places the grid alike as a transform and as a view box', () => {
  const fit: TileFit = [12, 12.3, 25.4, 1.75]
  // For the fallback, 100 / 40 = 2.5 per unit, 50 - 12 * 2.5 = 20 and 12 - 40 / 2 = -8.
  expect([TILE_FIT_FALLBACK, fit].map((one) => [tileTransform(one), fitViewBox(one)])).toEqual([
    ['translate(20 20) scale(2.5)', '-8 -8 40 40'],
    ['translate(2.756 1.575) scale(3.937)', '-0.7 -0.4 25.4 25.4'],
  ])
  expect({ left: tilePercent(fit, 12, 0), top: tilePercent(fit, 12, 1) }).toEqual({ left: 50, top: 48.8 })
  expect(tileStrokeWidth(fit, 1.3)).toBe(2.27)
})

test('only a capital M begins a part', () => {
  // A small m starts from the current point, so it would move if it were split off.
  expect(glyphParts('M1 1m2 2h1M3 3')).toEqual(['M1 1m2 2h1', 'M3 3'])
  expect(glyphParts('')).toEqual([])
  expect(glyphParts()).toEqual([])
})

const NONE = { ink: '', fill: '', knock: '', knockDots: '', nodeKnock: false }

// Letters are used up by paths, then dots, then the node. A path without one is stroked and a dot
// is filled. A filled dot shrinks by half the edge stroke, but not below 0.1, as 0.3 - 0.4 would
// be.
test.each<[string | undefined, Omit<GlyphDrawing, 'n'>, object | undefined]>([
  [undefined, { s: 'M1' }, undefined],
  ['fk', { s: 'M1' }, { ...NONE, fill: 'M1', nodeKnock: true }],
  ['fk', { s: 'M1M2' }, { ...NONE, fill: 'M1', knock: 'M2' }],
  ['f', { s: 'M1M2', f: [[5, 5, 0.3]] }, { ...NONE, fill: `M1${dot([5, 5, 0.1])}`, ink: 'M2' }],
  [
    'ikk',
    { s: 'M1', f: [[5.1, 5, 1.2]] },
    { ...NONE, ink: 'M1', knockDots: 'M3.9 5a1.2 1.2 0 1 0 2.4 0a1.2 1.2 0 1 0 -2.4 0Z', nodeKnock: true },
  ],
])('the roles %s on %j', (roles, drawing, layers) => {
  expect(tileLayers({ ...drawing, n: [12, 12, 2] }, [12, 12, 24, 2, roles])).toEqual(layers)
})
