/*
 * Checks how a written font family splits into name and weight, which families are left to load,
 * and the address built from them.
 */
import { expect, test } from 'vitest'
import { googleFontFamilies, googleFontsHref, parseFontFamily } from '.'

// 'constructor' must find no weight through the object's prototype, and brackets with no name
// before them stay part of the family.
test.for([
  ["'Inter'", 'Inter', null],
  [' Inter (Semi Bold) ', 'Inter', 600],
  ['Playfair Display (700)', 'Playfair Display', 700],
  ['Inter (Wide)', 'Inter', null],
  ['Inter (constructor)', 'Inter', null],
  ['(Bold)', '(Bold)', null],
  ['Inter (a) b)', 'Inter (a) b)', null],
  [7, '', null],
] as const)('%s', ([value, family, weight]) => {
  expect(parseFontFamily(value)).toEqual({ family, weight })
})

test('only families are loaded that a system lacks, and at most eight', () => {
  const values = [
    'Arial',
    'Inter',
    'inter (bold)',
    'Inter',
    'Noto Sans',
    'system-ui',
    'SF Pro Text',
    'Café',
    'a.b',
    'X',
  ]
  // Duplicates go by exact spelling, so 'inter' stays beside 'Inter'; 'X' is shorter than the two
  // characters required.
  expect(googleFontFamilies(values)).toEqual(['Inter', 'inter', 'Noto Sans'])
  expect(googleFontFamilies([...'abcdefghij'].map((letter) => `Font ${letter}`))).toHaveLength(8)
  expect(googleFontsHref(['Noto Sans', 'Inter'])).toBe(
    '/api/fonts/css2?family=Noto+Sans:ital,wght@0,300..800;1,300..800&family=Inter:ital,wght@0,300..800;1,300..800&display=swap',
  )
  expect([googleFontsHref(['Arial']), googleFontsHref()]).toEqual(['', ''])
})
