import { liftOnDark } from './colors'
import type { AppIconGlyph, GlyphRow, MarkSize } from './drawing'
import { linesAndDots, nodePath } from './glyph-paths'
import { type Attributes, element, svgHead } from './markup'
import {
  drawsSmall,
  GRID_TRANSFORM,
  gridDrawing,
  ownFit,
  ROUNDED_TILE,
  tileDrawing,
  tileStrokeWidth,
  tileTransform,
} from './tile-geometry'

export interface FlatGlyphOptions {
  /** "flatInk" (the default) has lines in the text's colour, "flat" in the row's; "tile" is on a plain tile. */
  readonly variant?: 'flatInk' | 'flat' | 'tile'
  readonly size?: MarkSize
  readonly strokeWidth?: number
  readonly title?: string
}

type Painted = Pick<GlyphRow, 'color' | 'glyph'>

// A colour too dark for a dark page is swapped by these rules, so that no theme is read while drawing.
const NODE_RULE = '.dark .qd-nd{fill:var(--qd-nd)}'
const GLYPH_RULE =
  '.dark .qd-fd{color:var(--qd-nd)}@media (prefers-color-scheme:dark){:root:not(.light) .qd-fd{color:var(--qd-nd)}}'

export const isFlatLook = (look: string | undefined) => look === 'flat' || look === 'flatInk'

export const tileInk = ({ darkInk }: AppIconGlyph) => (darkInk ? '#1A1A1F' : '#FFFFFF')

/** The style element and the node's attributes by which a dark page lightens the node, if its colour needs that. */
export function nodeLift(color: string): { sheet: string; attributes: Attributes } | undefined {
  const lift = liftOnDark(color)
  if (!lift) return undefined
  return { sheet: element('style', {}, NODE_RULE), attributes: { class: 'qd-nd', style: `--qd-nd:${lift}` } }
}

function inTextColor({ color, glyph }: Painted, small: boolean, width = 2): string {
  const drawing = gridDrawing(glyph, small)
  const lift = nodeLift(color)
  const body = linesAndDots(drawing, 'currentColor', width, glyph.ring) + nodePath(drawing.n, color, lift?.attributes)
  return (lift?.sheet ?? '') + element('g', { transform: GRID_TRANSFORM }, body)
}

function inOwnColor({ color, glyph }: Painted, small: boolean, width = 2): string {
  const drawing = gridDrawing(glyph, small)
  const lift = liftOnDark(color)
  const ink = lift ? 'currentColor' : color
  const body = linesAndDots(drawing, ink, width, glyph.ring) + nodePath(drawing.n, ink)
  if (!lift) return element('g', { transform: GRID_TRANSFORM }, body)
  const group = { transform: GRID_TRANSFORM, class: 'qd-fd', color, style: `--qd-nd:${lift}` }
  return element('style', {}, GLYPH_RULE) + element('g', group, body)
}

function onPlainTile({ color, glyph }: Painted, small: boolean, width?: number): string {
  const drawing = { ...glyph, ...tileDrawing(glyph, small) }
  const fit = ownFit(glyph, small)
  const ink = tileInk(glyph)
  const body = linesAndDots(drawing, ink, width ?? tileStrokeWidth(fit)) + nodePath(drawing.n, ink)
  return element('rect', { ...ROUNDED_TILE, fill: color }) + element('g', { transform: tileTransform(fit) }, body)
}

const LOOKS = { flatInk: inTextColor, flat: inOwnColor, tile: onPlainTile }

/** A row's lines, dots and node, without gradient, filter or id. */
export function flatGlyphSvg(def: Painted, options: FlatGlyphOptions = {}): string {
  const { variant = 'flatInk', size, strokeWidth, title } = options
  return element('svg', svgHead(size, title), LOOKS[variant](def, drawsSmall(def.glyph, size), strokeWidth))
}
