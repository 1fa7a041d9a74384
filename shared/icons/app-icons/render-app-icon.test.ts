import { describe, expect, test } from 'vitest'
import {
  APP_ICON_LOOKS,
  APP_ICONS,
  type AppIconOptions,
  appIconDef,
  appIconSvg,
  appIconSvgFor,
  FEATURE_TABLE,
  flatGlyphSvg,
  type GlyphRow,
  standInSvg,
  type TileFit,
} from '.'
import { fieldInk, liftColor, mixColor, nodeOnDark } from './colors'
import { RING } from './glyph-paths'
import { lineIconMarkup } from './line-icon'
import { initials } from './stand-ins'

/**
 * Three sub-paths and a node but no dots, so a role string for this row has three letters for the
 * paths and a fourth for the node.
 */
const ROW: GlyphRow = { id: 'x', color: '#5A4BF2', glyph: { s: 'M2 2h9v9zM4 4h2M1 1h1', n: [12, 12, 2] } }
const DARK_ROW = { ...ROW, color: '#4846D3' }
/**
 * Roles go by position: the first path is filled, the second cut out, the third stroked and the
 * node cut out. The scale of 25 makes a grid unit 100 / 25 = 4 tile units, with an offset of 50 -
 * 12 * 4 = 2.
 */
const SOLID: TileFit = [12, 12, 25, 1.7, 'fkik']
const NODE = '<path data-node="" d="M10 12a2 2 0 1 0 4 0a2 2 0 1 0 -4 0Z"'
const ROUND = 'stroke-linecap="round" stroke-linejoin="round"'

/**
 * The options are spread last, so a case can replace the fit; one without roles turns the same row
 * into a line drawing.
 */
const solid = (options: AppIconOptions) => appIconSvgFor(ROW, { fit: SOLID, ...options })

test('a solid icon, whole', () => {
  // The split falls between two tags that touch. The title keeps a bare closing bracket, but a
  // space follows it, so it causes no split. The mask box reaches one fit scale beyond the grid on
  // each side: it starts at -25 and is 24 + 2 * 25 = 74 wide.
  expect(solid({ size: 46, title: 'A <"b"> & c' }).split(/(?<=>)(?=<)/)).toEqual([
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100" width="46" height="46" role="img" aria-label="A &lt;&quot;b&quot;> &amp; c">',
    '<defs>',
    '<linearGradient id="qd-x-lumen-bg" x1="0" y1="0" x2="0" y2="1">',
    '<stop offset="0" stop-color="#7063f4"/>',
    '<stop offset="1" stop-color="#483cc2"/>',
    '</linearGradient>',
    '<mask id="qd-x-lumen-k" maskUnits="userSpaceOnUse" x="-25" y="-25" width="74" height="74">',
    '<rect x="-25" y="-25" width="74" height="74" fill="#fff"/>',
    `<path d="M4 4h2" fill="none" stroke="#000" stroke-width="1.7" ${ROUND}/>`,
    '<path d="M10 12a2 2 0 1 0 4 0a2 2 0 1 0 -4 0Z" fill="#000"/>',
    '</mask>',
    '</defs>',
    '<rect x=".5" y=".5" width="99" height="99" rx="22.37" fill="url(#qd-x-lumen-bg)"/>',
    '<g transform="translate(2 2) scale(4)">',
    '<g mask="url(#qd-x-lumen-k)">',
    `<path d="M1 1h1" fill="none" stroke="#FFFFFF" stroke-width="1.7" ${ROUND}/>`,
    '<path d="M2 2h9v9z" fill="#FFFFFF" stroke="#FFFFFF" stroke-width="0.8" stroke-linejoin="round"/>',
    '</g>',
    `${NODE} fill="none"/>`,
    '</g>',
    '</svg>',
  ])
})

// In mono the node has a colour of its own and is painted on top, while field cuts it out whatever
// its colour. An ink with the whole icon asked for uses the plain grid, 100 / 24 per unit and a
// stroke of 2, yet the look's definitions are still written. An ink with only the glyph layer
// keeps the tile's placement and mask. Flat with the glyph layer bypasses flatGlyphSvg and must
// still land on the grid.
test.each<[AppIconOptions, has: string[], lacks: string[]]>([
  [{ variant: 'mono' }, [`${NODE} fill="#5A4BF2"/>`, 'stroke-opacity=".08"'], []],
  [{ variant: 'mono', shape: 'square' }, ['<rect x="0" y="0" width="100" height="100" fill="#FFFFFF"/>'], []],
  [
    { variant: 'field' },
    [`${NODE} fill="none"/>`, 'x1="0.281" y1="-0.102" x2="0.719" y2="1.102"', 'cx="0.5" cy="0.5" r=".6"'],
    [],
  ],
  [{ variant: 'field', fit: [12, 12, 25, 1.7] }, ['filter="url(#qd-x-field-nf)"'], ['<mask']],
  [{ variant: 'android' }, ['<circle cx="50" cy="50" r="49.5"'], []],
  [{ variant: 'tinted', tint: '"red' }, ['stroke="&quot;red"'], []],
  [{ ink: 'red' }, ['<defs>', 'scale(4.166666666666667)', 'stroke="red" stroke-width="2"'], ['<rect', '<mask']],
  [{ ink: 'red', layer: 'glyph' }, ['translate(2 2)', '<mask'], ['rx="22.37"']],
  [{ layer: 'tile' }, ['rx="22.37"', 'width="1em"', 'aria-hidden="true"'], ['<g']],
  [{ variant: 'flat', layer: 'glyph' }, ['scale(4.166666666666667)', 'stroke="#5A4BF2"'], ['<defs']],
])('%j', (options, has, lacks) => {
  const svg = solid(options)
  // Both lists are compared in one object, so a failure names each wrong text instead of stopping
  // at the first.
  expect({
    missing: has.filter((text) => !svg.includes(text)),
    extra: lacks.filter((text) => svg.includes(text)),
  }).toEqual({ missing: [], extra: [] })
})

test('a light tile has dark ink and less depth', () => {
  // The bottom of a dark-ink tile is 6 % darker instead of 20 %: 255 * 0.94 rounds to 240 (f0) and
  // 204 * 0.94 to 192 (c0).
  const svg = appIconSvgFor({ ...ROW, color: '#FFCC00', glyph: { ...ROW.glyph, darkInk: true } })
  expect(svg).toMatch(/stop-color="#f0c000".*stroke="#1A1A1F"/)
})

test('no two icons of the catalogue share an element id, whatever their looks', () => {
  // A url(#id) reference resolves against the whole page, so a repeated id would give one icon the
  // gradient or mask of another. The prefix joins idPrefix, row and look; the same row drawn twice
  // in one look therefore needs two values of idPrefix.
  const page = APP_ICON_LOOKS.flatMap((variant) => APP_ICONS.map((def) => appIconSvgFor(def, { variant }))).join('')
  const ids = page.match(/ id="[^"]+"/g) ?? []
  expect(new Set(ids).size).toBe(ids.length)
  expect(page).not.toMatch(/NaN|undefined/)
})

test('under 24 px the small drawing is drawn', () => {
  // A dot's path ends in 0Z, so splitting there gives one piece more than there are dots. The
  // second one subtracted is the node, which is drawn the same way.
  const dotsAt = (id: string, size: number | string) => appIconSvg({ id, size, variant: 'flat' }).split('0Z').length - 2
  const dots = {
    at24: dotsAt('intelligence', 24),
    at23: dotsAt('intelligence', 23),
    css: dotsAt('intelligence', '16px'),
  }
  // The limit is strict, so 24 still gets the main drawing. A CSS length such as 16px does too,
  // because only a number can select the small one.
  expect(dots).toEqual({ at24: 8, at23: 4, css: 8 })
  expect({ at24: dotsAt('pages', 24), at16: dotsAt('pages', 16) }).toEqual({ at24: 2, at16: 0 })
  // A small drawing may leave out its node, in which case gridDrawing takes the main one; this
  // icon's node must not move between the sizes.
  const nodeAt = (size: number) => /data-node="" d="[^"]+"/.exec(appIconSvg({ id: 'e-sign', size }))?.[0]
  expect(nodeAt(16)).toBe(nodeAt(24))
})

test('ids are looked up exactly, and an unknown one is drawn as missing', () => {
  // The word constructor is a property that plain objects inherit, so a bare property lookup would
  // find something for it.
  expect(['chat', 'CHAT', ' chat', 'constructor'].filter(appIconDef)).toEqual(['chat'])
  expect(appIconSvg({ id: '<x', size: 20 })).toMatch(
    /width="20" .*aria-label="Missing icon: &lt;x".*stroke-dasharray="10 8".*>\?</,
  )
})

test('the feature table tells which colours are too dark for a dark page', () => {
  // The last entry is the lighter colour for a dark page and is absent where the colour can stay,
  // as for Intelligence.
  expect([FEATURE_TABLE.intelligence, FEATURE_TABLE.decisions, FEATURE_TABLE.organizations]).toEqual([
    ['Intelligence', 'intelligence', '#5A4BF2', 3],
    ['Decisions', 'intelligence', '#4846D3', 1, '#514FD5'],
    ['Organizations & Teams', 'business', '#04686B', 3, '#117072'],
  ])
})

test('colour rules', () => {
  expect(mixColor('#5A4BF2', 0, 'w')).toBe('#5a4bf2')
  expect(mixColor('#5A4BF2', 1, 'w')).toBe('#ffffff')
  // A colour that is light enough comes back as the same string, capitals included; a changed one
  // is written in lower case.
  expect(nodeOnDark('#5A4BF2')).toBe('#5A4BF2')
  expect(nodeOnDark('#000000')).toBe('#666666')
  // The amount counts in points of HSL lightness: 50.2 % plus 10 is 60.2 % of 255, which rounds to
  // 154 (9a). White comes down to f5, so there is an upper limit too.
  expect(liftColor('#808080', 10)).toBe('#9a9a9a')
  expect(liftColor('#FFFFFF', 5)).toBe('#f5f5f5')
  expect(liftColor('#FF0000', 10)).toBe('#ff3333')
  expect(fieldInk('#000000')).toBe('#a0a0a0')
})

describe('flat glyphs', () => {
  test('a dark page lightens a colour that it would swallow, and no other', () => {
    expect(flatGlyphSvg(ROW, { variant: 'flat' })).not.toMatch(/<style|currentColor/)
    expect(flatGlyphSvg(DARK_ROW, { variant: 'flat' })).toContain(
      'class="qd-fd" color="#4846D3" style="--qd-nd:#514fd5"><path d="M2 2h9v9zM4 4h2M1 1h1" fill="none" stroke="currentColor"',
    )
    // The glyph layer does not go through flatGlyphSvg, so the two routes must agree on the
    // lightened node.
    for (const svg of [flatGlyphSvg(DARK_ROW), appIconSvgFor(DARK_ROW, { variant: 'flatInk', layer: 'glyph' })]) {
      // A style rule beats the fill attribute, so the row's own colour holds until an ancestor has
      // the class dark.
      expect(svg).toContain('<style>.dark .qd-nd{fill:var(--qd-nd)}</style>')
      expect(svg).toContain(`${NODE} fill="#4846D3" class="qd-nd" style="--qd-nd:#514fd5"/>`)
    }
  })

  test('the ring is drawn only where there is no tile', () => {
    const ringed = { ...ROW, glyph: { ...ROW.glyph, ring: true } }
    const drawn = [
      flatGlyphSvg(ringed),
      appIconSvgFor(ringed, { ink: 'red' }),
      flatGlyphSvg(ringed, { variant: 'tile' }),
      appIconSvgFor(ringed),
    ]
    // The ink case counts as having no tile, since it is laid on the grid.
    expect(drawn.map((svg) => svg.includes(RING))).toEqual([true, true, false, false])
  })
})

test('a line icon keeps its line width wherever its drawing is placed', () => {
  const glyph = {
    s: 'M1 1h2',
    f: [
      [2, 2, 1],
      [4, 4, 2],
    ],
    n: [6, 6, 3],
  } as const
  // The transform also scales the stroke, so the path is given 2 / 1.5 = 1.33 to come out near 2.
  // Dots get no transform: their centres are computed, as 4 * 1.5 - 1 = 5 and 4 * 1.5 = 6 for the
  // second.
  expect(lineIconMarkup(glyph, [1.5, -1, 0])).toBe(
    '<path d="M1 1h2" transform="translate(-1 0) scale(1.5)" stroke-width="1.33"/><path d="M2 3h.01"/><path d="M5 6h.01" stroke-width="3"/><path data-node="" d="M8 9h.01" stroke-width="4"/>',
  )
  // A line drawing replaces paths, dots and node together: its empty path writes nothing and the
  // main dots are not borrowed. The ring stays.
  expect(lineIconMarkup({ ...glyph, ring: true, line: { s: '', n: [12, 12, 1] } })).toBe(
    '<path d="M12 2a10 10 0 1 0 0 20a10 10 0 1 0 0-20z"/><path data-node="" d="M12 12h.01"/>',
  )
})

// Two words give two capitals, and one word a capital and a small letter. The hyphen in 3-d ends a
// word, a combining mark stays with its letter, and a character outside the basic plane is not cut
// in half.
test.each([
  ['customer portal', 'CP'],
  ['HUB', 'Hu'],
  ['x', 'X'],
  ['3-d print shop', '3D'],
  ['—!', '?'],
  ['', '?'],
  ['Éditions Élan', 'ÉÉ'],
  ['e\u0301ditions', 'E\u0301d'],
  ['план смен', 'ПС'],
  ['𠮷野家', '𠮷野'],
])('the initials of %j are %s', (label, expected) => {
  expect(initials(label)).toBe(expected)
})

// Being decorative wins over a title. Without initials the markup must end right after the shape.
test.each([
  [
    {},
    /aria-label="hub \(icon not drawn yet\)" data-stand-in=""><rect [^>]*rx="22" fill="#123456"\/>.* fill="#FFFFFF">Hu</,
  ],
  [{ variant: 'field', title: 'Hub', decorative: true }, /aria-hidden.*fill="#11131B".* fill="#123456">Hu</],
  [{ variant: 'flatInk' }, /stroke="#123456" stroke-width="5".* fill="currentColor">Hu</],
  [{ variant: 'themed', noInitials: true }, /<circle cx="50" cy="50" r="46" fill="#123456"\/><\/svg>/],
] as const)('a stand-in with %j', (options, expected) => {
  expect(standInSvg({ label: 'hub', color: '#123456', ...options })).toMatch(expected)
})
