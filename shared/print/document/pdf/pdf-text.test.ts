import { expect, test } from 'vitest'
import { fontFaces } from '../fonts/font-faces'
import { hyphenatorFor, isHyphenated } from '../fonts/hyphenation'
import { loadBodyFontFiles } from '../fonts/pdf-writer'
import { holds, parseUnicodeRangeCss } from '../fonts/subset-ranges'
import { PACKAGE_FONTS } from '../testing/font-packages'
import { isRtlText, reorderBidi } from './bidi'
import { breakLines } from './break-lines'
import { hasWholeWords, letterScale, tableColumnWidths } from './column-widths'
import { substituteGlyphs } from './glyphs'
import type { PdfRun } from './pdf-node'
import { textOfRuns } from './run-pieces'

/** Every letter is one point wide. */
const measure = (text: string) => text.length
const split = (word: string) => word.match(/.{1,3}/gu) ?? []

// What the writer gets: it turns each piece whose first letter is Hebrew or Arabic, and digits of Arabic too.
test.for([
  ['שלום (2024)', ['(2024) ', 'שלום']],
  ['מאת (IBM) כאן', ['כאן', ' (IBM) ', 'מאת']],
  ['العدد ١٢٣', ['٣٢١', ' ', 'العدد']],
  ['a שלום b', ['a ', 'שלום', ' b']],
] as const)('%j in its order on the page', ([text, pieces]) => {
  expect(reorderBidi([{ text }], isRtlText(text)).map((run) => run.text)).toEqual(pieces)
})

test.for([
  ['aaa bbb ccc', 9, 'aaa bbb\nccc'],
  ['aaa extraordinary', 13, 'aaa extrao-\nrdinary'],
  ['aaa\u00a0bbb ccc ddd', 9, 'aaa\u00a0bbb\nccc ddd'],
  ['a\nb c', 20, 'a\nb c'],
  ['1234567890123 a', 9, '1234567890123\na'],
  ['ผู้ปกครองต่างๆ (ครูผู้มีน้ำใจ)', 14, 'ผู้ปกครอง\nต่างๆ (ครู\nผู้มีน้ำใจ)'],
] as const)('%j at a width of %d', ([text, width, lines]) => {
  expect(textOfRuns(breakLines([{ text }], width, { measure, split }))).toBe(lines)
})

test('links, code and words of two looks are never cut', () => {
  const run = (text: string, more: Partial<PdfRun> = {}): PdfRun => ({ text, ...more })
  const runs = [
    run('aaa '),
    run('extraordinary', { link: 'https://a.example' }),
    run(' extra'),
    run('ordinary', { bold: true }),
  ]
  expect(textOfRuns(breakLines(runs, 12, { measure, split }))).toBe('aaa\nextraordinary\nextraordinary')
})

test('each character is drawn by a font that has it', async () => {
  const emoji = { name: 'NotoEmoji', bytes: (await PACKAGE_FONTS.emoji()) ?? new Uint8Array() }
  const faces = await fontFaces(await loadBodyFontFiles(), 11, [emoji])
  let dropped = 0
  const cut = (run: PdfRun) => substituteGlyphs([run], faces, () => dropped++).map(({ text, font }) => [text, font])
  expect(cut({ text: 'plain ©' })).toEqual([['plain ©', undefined]])
  expect(cut({ text: 'a👩‍👩‍👧🇩🇪1️⃣b\ufe0f' })).toEqual([
    ['a', undefined],
    ['👩‍👩‍👧🇩🇪1️⃣', 'NotoEmoji'],
    ['b', undefined],
  ])
  expect(cut({ text: 'x = Ω', font: 'Courier' })).toEqual([
    ['x = ', 'Courier'],
    ['Ω', 'Roboto'],
  ])
  expect(substituteGlyphs([{ text: 'le 1ᵉʳ prix' }], faces, () => {})).toEqual([
    { text: 'le 1' },
    { text: 'er', sup: true },
    { text: ' prix' },
  ])
  expect([cut({ text: 'a한b' }), dropped]).toEqual([[['ab', undefined]], 1])
})

test('Chinese characters that the Japanese font lacks come from the Chinese one, which Chinese texts ask first', async () => {
  const codePoints = Array.from('漢们这', (sign) => sign.codePointAt(0) ?? 0)
  const families = async (language: string) =>
    new Set((await PACKAGE_FONTS.cjk(codePoints, language)).map(({ name }) => name.split('-')[2]))
  expect(await families('ja')).toEqual(new Set(['jp', 'sc']))
  expect(await families('zh-CN')).toEqual(new Set(['sc']))
})

test('a style sheet says which characters a file holds', () => {
  const css =
    '@font-face { src: url(./files/a-1.woff2) format("woff2"), url(./files/a-1.woff) format("woff"); unicode-range: U+41-43,U+4E00; }\n@font-face { src: url(./files/b.woff2); unicode-range: U+1 }'
  const [subset, ...others] = parseUnicodeRangeCss(css)
  expect([subset, others]).toEqual([
    {
      file: 'a-1',
      ranges: [
        [0x41, 0x43],
        [0x4e00, 0x4e00],
      ],
    },
    [],
  ])
  expect([0x42, 0x44, 0x4e00].map((codePoint) => subset && holds(subset, codePoint))).toEqual([true, false, true])
})

test('words are cut by the rules of their language', async () => {
  expect((await hyphenatorFor('en_US'))?.('hyphenation')).toEqual(['hy', 'phen', 'ation'])
  expect((await hyphenatorFor('de-AT'))?.('Silbentrennung').length).toBeGreaterThan(2)
  expect(await hyphenatorFor('xx')).toBeUndefined()
  expect([isHyphenated('en', 'The cat and the dog'), isHyphenated('en', 'Der Hund und die Katze')]).toEqual([
    true,
    false,
  ])
})

test.for([
  [[['a', 'bb']], 100, [49.5, 50.5]],
  [[['aaaa aaaa', 'b']], 30, [19, 11]],
  [[['aaaaaaaaaa', 'bbbbbbbbbb']], 20, [10, 10]],
  // A long word gives way, not the price beside it.
  [[['a'.repeat(20), '12.90', '98.50']], 45, [15, 15, 15]],
] as const)('the columns of %j share %d points', ([rows, width, widths]) => {
  expect(tableColumnWidths({ header: [], rows }, width, measure)).toEqual(widths)
})

test.for([
  // A long word has slightly smaller letters in its whole table, and is broken only where these would become small.
  [['a'.repeat(17), 'b'.repeat(13)], 27, 0.9],
  [['a'.repeat(17), 'b'.repeat(13)], 20, 0.8],
  [['a'.repeat(12), 'b'.repeat(12)], 16, 0.67],
  // An address may be broken anywhere.
  [['a'.repeat(80), 'b'], 13, 1],
  [['6 × 1.5 kg', '1,250.00 €'], 18, 0.9],
  // Nor is a number ever broken, however long it is.
  [['₹12,34,567.50', '8901234500000000'], 20.3, 0.7],
] as const)('the letters of %j in %d points', ([row, room, scale]) => {
  // The last hundredth is kept free.
  expect(letterScale({ header: [], rows: [row] }, room / 0.99, measure, 0)).toBeCloseTo(scale)
})

test.for([
  ['8901234500000000', true],
  ['+919845012345 or ₹12,34,567.50', true],
  ['Arzneimittelgroßhandel', false],
] as const)('on paper, no word of %j may be broken: %j', ([text, isWhole]) => {
  expect(hasWholeWords(text)).toBe(isWhole)
})
