// What the catalogue promises. Nothing checks it while the application runs, so it is checked before it is written.
import { contrastRatio, DARK_SURFACE } from '@quendal/icons/app-icons/colors'
import type { GlyphDrawing, TileFit } from '@quendal/icons/app-icons/drawing'
import { APP_ICON_FAMILIES, type FamilyId } from '@quendal/icons/app-icons/families'
import { rounded } from '@quendal/icons/app-icons/markup'
import { glyphParts, gridDrawing, tileDrawing } from '@quendal/icons/app-icons/tile-geometry'
import { hslOf } from '@quendal/kit/color'
import type { CompiledIcon } from './compile'
import { inkOf, LARGEST_RING_SCALE, LARGEST_SCALE, LINE_SHARE } from './fits'

/**
 * Both ends count as inside: 0.29 passes [0.29, 0.49].
 */
type Range = readonly [least: number, most: number]

/**
 * The promise is worded whether it holds or not. `brokenRules` keeps the texts whose second member
 * is false.
 */
type Rule = readonly [promise: string, holds: boolean]

/** The first row's colour is also worn by apps without a picture. A hue above 360 has gone once round. */
const FAMILIES: Record<FamilyId, { rows: number; first: string; hue: Range; lightness: Range }> = {
  intelligence: { rows: 20, first: 'intelligence #5A4BF2', hue: [227, 258], lightness: [0.5, 0.7] },
  create: { rows: 11, first: 'docs #0682A8', hue: [194, 206], lightness: [0.29, 0.49] },
  plan: { rows: 12, first: 'planner #EC5C0C', hue: [17, 33], lightness: [0.31, 0.55] },
  connect: { rows: 8, first: 'messages #F74870', hue: [340, 366], lightness: [0.43, 0.63] },
  know: { rows: 11, first: 'memory #9749D7', hue: [273, 298], lightness: [0.36, 0.65] },
  grow: { rows: 13, first: 'marketing #4F8F09', hue: [89, 168], lightness: [0.21, 0.41] },
  business: { rows: 7, first: 'hub #079077', hue: [169, 182], lightness: [0.22, 0.31] },
  utilities: { rows: 20, first: 'tools #B62494', hue: [314, 337], lightness: [0.33, 0.61] },
  solutions: { rows: 6, first: 'solutions #DC2626', hue: [0, 360], lightness: [0.28, 0.58] },
}

/** Faces, the welcome art, record types and stored page code ask for these by name. */
const NAMED_IDS = `agents applets artifacts boards calendar chat code connectors crm dashboards data decisions docs drive
  e-sign education forms hr hub intelligence make mandates marketing meet memory messages notes organizations pages
  planner podcasts projects research search sheets solutions tasks tools transcripts utilities website workflows`

/**
 * The counts are exact, so adding, removing or redrawing an icon can mean changing a number here.
 * `has` is judged by truthiness: `fits[0][4]` is the roles text, which `fitOf` leaves out for a
 * tile without roles.
 */
const COUNTS: readonly (readonly [what: string, count: number, has: (icon: CompiledIcon) => unknown])[] = [
  ['a small drawing', 14, ({ glyph }) => glyph.small],
  ['a bold drawing', 9, ({ glyph }) => glyph.bold],
  ['a line drawing', 50, ({ glyph }) => glyph.line],
  ['a line drawing whose node is two lines wide', 39, ({ glyph }) => glyph.line?.n[2] === 2],
  ['a solid tile', 89, ({ fits }) => fits[0][4]],
  ['a paler colour for dark pages', 8, ({ feature }) => feature[4]],
]

const isWithin = (value: number, [least, most]: Range) => value >= least && value <= most

/**
 * The value found goes into the text: hue 0 against [194, 206] reads "the hue is from 194 to 206,
 * not 0".
 */
const within = (what: string, value: number, range: Range): Rule => [
  `${what} is from ${range.join(' to ')}, not ${value}`,
  isWithin(value, range),
]

/**
 * With a paler colour for dark pages, the main colour has to stay between 2.63 and 2.92 in
 * contrast and the paler one has to reach 3.01. Without one, the main colour must reach 3.03 by
 * itself; 21 is the highest ratio there is.
 */
function colorRules({ color, family, feature: [, , , , lift] }: CompiledIcon): Rule[] {
  const { hue, lightness } = hslOf(color)
  // A band may run past 360. For [340, 366] a hue of 4 is tested as 364, while for [194, 206] it
  // stays 4. The extra 0.5 lets through hues that still round down to the upper end. A band that
  // starts at 0 takes the hue as it is.
  const band = FAMILIES[family]
  const contrast = (of: string) => rounded(contrastRatio(of, DARK_SURFACE), 2)
  return [
    ['the colour is "#" and six capital hexadecimal digits', /^#[0-9A-F]{6}$/.test(color)],
    within('the hue', Math.round(hue) + (hue + 360 <= band.hue[1] + 0.5 && band.hue[0] > 0 ? 360 : 0), band.hue),
    within('the lightness', rounded(lightness, 2), band.lightness),
    within('the contrast with a dark page', contrast(color), lift ? [2.63, 2.92] : [3.03, 21]),
    ...(lift ? [within('the contrast of the paler colour', contrast(lift), [3.01, 3.27])] : []),
  ]
}

/**
 * The permitted characters leave out the small m, commas and exponents as well. Empty path data
 * passes. For decimals, 1.2345 passes and 1.23456 does not.
 */
function pathRules({ s }: GlyphDrawing): Rule[] {
  return [
    ['every subpath begins with a capital M, and uses no q, t or T', /^(?:M[LHVCSQAZlhvcsaz\d .-]+)*$/.test(s)],
    ['no number has more than four decimals', !/\.\d{5}/.test(s)],
  ]
}

/**
 * Scales of ring drawings end at `LARGEST_RING_SCALE` and those of the others begin above it, so
 * the two ranges do not meet. A fit without a roles text passes both rules about roles.
 */
function fitRules(drawing: GlyphDrawing, [cx, cy, scale, strokeWidth, roles]: TileFit, ring?: boolean): Rule[] {
  // Two parts, one dot and the node need four letters. `inkOf` looks roles up by the same order,
  // so a text of the wrong length would give parts the wrong role or none.
  const letters = glyphParts(drawing.s).length + (drawing.f?.length ?? 0) + 1
  // Measured with the line width that the fit really has. `fitOf` has to measure with that of the
  // largest scale, because it does not know the scale yet.
  const { left, top, right, bottom } = inkOf(drawing, strokeWidth, roles)
  return [
    within('the middle across', cx, [11.2, 13.1]),
    within('the middle down', cy, [9.9, 13.8]),
    within('the scale', scale, ring ? [17.1, LARGEST_RING_SCALE] : [LARGEST_RING_SCALE + 0.1, LARGEST_SCALE]),
    within('the line width', strokeWidth, [1.15, 2.19]),
    within("the lines' share of the tile", strokeWidth / scale, [LINE_SHARE.least, LINE_SHARE.most]),
    within("the glyph's share of the tile", Math.max(right - left, bottom - top) / scale, [0.5, 0.76]),
    within("the node's radius", drawing.n[2], [1.2, 4.3]),
    ['the roles name each part, each dot and the node', !roles || roles.length === letters],
    ['a solid drawing has 2 to 8 roles', !roles || /^[fki]{2,8}$/.test(roles)],
  ]
}

/**
 * The first " & " of a label counts as a space, so "Files & Folders" is two words. A second one
 * stays in the text and breaks the rule. An icon without a second fit has no `fitRules` for it.
 */
function iconRules(icon: CompiledIcon): Rule[] {
  const { id, label, glyph, fits } = icon
  // An absent bold or line drawing becomes an empty list, which `flat` removes.
  const drawings = [glyph, gridDrawing(glyph, true), glyph.bold ?? [], glyph.line ?? []].flat()
  return [
    ['the id is of small letters, digits and hyphens', /^[a-z\d-]+$/.test(id)],
    ['the label is one to three words', /^[^\s&]+(?: [^\s&]+){0,2}$/.test(label.replace(' & ', ' '))],
    ['the ink is white', !glyph.darkInk],
    ['a glyph in a ring has a line drawing', !glyph.ring || glyph.line !== undefined],
    within("the node's radius", glyph.n[2], [1.2, 4.3]),
    ...colorRules(icon),
    ...drawings.flatMap(pathRules),
    ...fits.flatMap((fit, place) => (fit ? fitRules(tileDrawing(glyph, place === 1), fit, glyph.ring) : [])),
  ]
}

function catalogueRules(icons: readonly CompiledIcon[]): Rule[] {
  // `indexOf` finds the first place of an id, so when two icons share one, the promise breaks at
  // the later of them.
  const ids = icons.map(({ id }) => id)
  // Counts the node of the main drawing, not those of the small, bold or line drawings.
  const ordinaryNodes = icons.filter(({ glyph }) => isWithin(glyph.n[2], [1.8, 2.2]))
  return [
    ...ids.map((id, place): Rule => [`only one icon is called ${id}`, ids.indexOf(id) === place]),
    ...NAMED_IDS.split(/\s+/).map((id): Rule => [`an icon is called ${id}`, ids.includes(id)]),
    ...APP_ICON_FAMILIES.flatMap(({ id }): Rule[] => {
      // Filtering keeps the order of the catalogue, so `rows[0]` is the family's first icon. In an
      // empty family the comparison is made with "undefined undefined", which breaks the promise
      // without throwing.
      const rows = icons.filter(({ family }) => family === id)
      return [
        [`${id} has ${FAMILIES[id].rows} icons, not ${rows.length}`, rows.length === FAMILIES[id].rows],
        [`${id} begins with ${FAMILIES[id].first}`, `${rows[0]?.id} ${rows[0]?.color}` === FAMILIES[id].first],
      ]
    }),
    ...COUNTS.map(([what, count, has]): Rule => {
      const found = icons.filter(has).length
      return [`${count} icons have ${what}, not ${found}`, found === count]
    }),
    ['half of the nodes have a radius from 1.8 to 2.2', ordinaryNodes.length >= icons.length / 2],
  ]
}

/** The promises that do not hold, in words. */
export function brokenRules(icons: readonly CompiledIcon[]): string[] {
  const broken = (rules: readonly Rule[]) => rules.filter(([, holds]) => !holds).map(([promise]) => promise)
  const ofIcons = icons.flatMap((icon) => broken(iconRules(icon)).map((promise) => `${icon.id}: ${promise}`))
  // The same promise can break in several drawings or fits of one icon, and the node's radius is
  // tested by both `iconRules` and `fitRules`. The set leaves one copy of each text. An empty list
  // means that every promise holds.
  return [...new Set([...broken(catalogueRules(icons)), ...ofIcons])]
}
