/*
 * Pins down the accent colours from raw input to element attributes: which values count as a
 * colour, which shades each mode derives from one, and when an accent writes no attributes. The
 * expected shades are exact, so a changed contrast target or limit in the shade search breaks
 * them.
 */
import { expect, test } from 'vitest'
import { ACCENT_PRESETS, ACCENT_SURFACES, accentShades, accentStyle, normalizeHex } from '.'
import { hslContrast } from './hsl'

test.for([
  [' ABC ', '#aabbcc'],
  ['#1773CF', '#1773cf'],
  ['#12345', null],
  ['red', null],
  [123, null],
])('%j is %j', ([value, hex]) => {
  expect(normalizeHex(value)).toBe(hex)
})

// Slate in dark starts at 35% lightness, climbs to 43% to reach a contrast of 3 as a fill, then to
// 61% for 5.5 as ink. White already lies past both dark limits, so it stays at 100%.
test.for([
  ['#1773cf', 'light', '210 80% 45%', '0 0% 100%', '210 80% 40%'],
  ['#1773cf', 'dark', '210 80% 45%', '0 0% 100%', '210 80% 60%'],
  ['no colour', 'dark', '210 80% 45%', '0 0% 100%', '210 80% 60%'],
  ['#475569', 'light', '215 19% 35%', '0 0% 100%', '215 19% 35%'],
  ['#475569', 'dark', '215 19% 43%', '0 0% 100%', '215 19% 61%'],
  ['#fff', 'dark', '0 0% 100%', '240 10% 10%', '0 0% 100%'],
] as const)('%s in %s', ([color, mode, primary, primaryForeground, primaryInk]) => {
  expect(accentShades(color, mode)).toEqual({ primary, primaryForeground, primaryInk })
})

test.for(ACCENT_PRESETS)('text is readable with $id', ({ hex }) => {
  for (const mode of ['light', 'dark'] as const) {
    const { primary, primaryForeground, primaryInk } = accentShades(hex, mode)
    expect(hslContrast(primary, primaryForeground)).toBeGreaterThanOrEqual(4.5)
    expect(hslContrast(primaryInk, ACCENT_SURFACES[mode])).toBeGreaterThanOrEqual(5.5)
  }
})

// An id is compared with the ids in the preset list, so 'constructor' finds nothing there.
test('the default preset and what is no colour change nothing; the same colour by value does', () => {
  for (const accent of [null, { id: 'blue' }, { id: 'constructor' }, { hex: '12345' }])
    expect(accentStyle(accent)).toEqual({})
  expect(accentStyle({ id: 'pink' })['data-orvek-accent']).toBe('pink')
  expect(accentStyle({ hex: '#1773cf' })).toEqual({
    'data-orvek-accent': 'custom',
    style: {
      '--orvek-accent-primary': '210 80% 45%',
      '--orvek-accent-primary-foreground': '0 0% 100%',
      '--orvek-accent-primary-ink': '210 80% 40%',
      '--orvek-accent-dark-primary': '210 80% 45%',
      '--orvek-accent-dark-primary-foreground': '0 0% 100%',
      '--orvek-accent-dark-primary-ink': '210 80% 60%',
    },
  })
})
