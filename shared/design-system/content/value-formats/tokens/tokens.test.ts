/*
 * Runs the token readers through one table, where a row names the reader, the stored value and the
 * token expected, with null for a refusal. A separate test takes a shadow through its reader and
 * on to its CSS text.
 */
import { expect, test } from 'vitest'
import { readColorToken, readFontToken, readMotionToken, readOpacity, readShadowToken, shadowCss } from '..'

/**
 * Serves as input and as expected layer. Its zeros equal the reader's defaults, so { color: '#000'
 * } must read to the same layer.
 */
const BLACK = { x: 0, y: 0, blur: 0, spread: 0, color: '#000000' }

const READERS = {
  color: readColorToken,
  font: readFontToken,
  shadow: readShadowToken,
  opacity: readOpacity,
  motion: readMotionToken,
}

test.for<[keyof typeof READERS, unknown, unknown]>([
  ['color', ' #ABC ', { light: '#aabbcc' }],
  ['color', { light: '#abc', dark: 'black', min: '4.5' }, { light: '#aabbcc', min: 4.5 }],
  ['color', { light: '#abc', min: 22 }, { light: '#aabbcc' }],
  ['color', { dark: '#abc' }, null],
  ['font', '{"font":"Inter","size":14,"lineHeight":0,"italic":"yes"}', { font: 'Inter', weight: 400, size: 14 }],
  ['font', { font: ' ', size: 14 }, null],
  ['font', { font: 'Inter', size: 0 }, null],
  ['font', '[{"font":"Inter","size":14}]', null],
  ['shadow', { light: { color: '#000' }, dark: null }, { light: [BLACK], dark: [BLACK] }],
  ['shadow', { light: BLACK, dark: { layers: [BLACK, BLACK] } }, { light: [BLACK], dark: [BLACK, BLACK] }],
  ['shadow', { light: BLACK, dark: {} }, null],
  ['shadow', { dark: BLACK }, null],
  ['shadow', { layers: [BLACK, { y: 1 }] }, null],
  ['shadow', { layers: [] }, null],
  ['opacity', '0.25', 0.25],
  ['opacity', '101%', null],
  ['opacity', '%', null],
  ['motion', { duration: '150' }, { duration: 150, easing: 'ease' }],
  ['motion', { duration: 200, easing: 'bounce' }, null],
  ['motion', { duration: -1 }, null],
  ['motion', '{"duration":', null],
])('%s token of %j', ([kind, value, token]) => {
  expect(READERS[kind](value)).toEqual(token)
})

test('a shadow as CSS', () => {
  // The empty list stands in for a refused shadow, so a refusal fails at the comparison of texts.
  // The first layer gives neither x nor spread, hence 0px for both.
  const layers = readShadowToken({ layers: [{ y: 2, blur: 8, color: '#0000001A', inset: true }, BLACK] })?.light ?? []
  expect(shadowCss(layers)).toBe('inset 0px 2px 8px 0px #0000001a, 0px 0px 0px 0px #000000')
})
