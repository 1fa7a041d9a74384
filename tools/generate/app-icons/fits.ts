// Measures drawings, so that all icons sit in the middle of their tiles and look equally large.
import type { GlyphDrawing, Placing, TileFit } from '@quendal/icons/app-icons/drawing'
import { rounded } from '@quendal/icons/app-icons/markup'
import { glyphParts, TILE_SOLID_EDGE } from '@quendal/icons/app-icons/tile-geometry'
import { svgPathBbox } from 'svg-path-bbox'

/** The width of lines, as a share of the tile's side. */
export const LINE_SHARE = { aim: 0.06705, least: 0.0668, most: 0.0673 }
export const LARGEST_SCALE = 32.6
/** Ring drawings are small, so theirs are the lowest scales. */
export const LARGEST_RING_SCALE = 21.8

/** How much of the tile a glyph covers. Small tiles have no pixels to spare for a wide margin. */
const GLYPH_SHARE = { normal: 0.6, small: 0.68 }
/** The grid units that the lines of the outline set span. */
const LINE_ICON_SPAN = 19

interface Extent {
  readonly left: number
  readonly top: number
  readonly right: number
  readonly bottom: number
}

/** The box around all that is painted. What is cut out adds nothing to it. */
export function inkOf({ s, f = [], n }: GlyphDrawing, lineWidth: number, roles = ''): Extent {
  const reach = (role?: string) => (role === 'f' ? TILE_SOLID_EDGE : lineWidth) / 2
  const boxes = [
    ...glyphParts(s).map((part, place) => ({ box: svgPathBbox(part), by: reach(roles[place]) })),
    ...[...f, n].map(([x, y, r]) => ({ box: [x, y, x, y] as const, by: r })),
  ].filter((_, place) => roles[place] !== 'k')
  return {
    left: Math.min(...boxes.map(({ box, by }) => box[0] - by)),
    top: Math.min(...boxes.map(({ box, by }) => box[1] - by)),
    right: Math.max(...boxes.map(({ box, by }) => box[2] + by)),
    bottom: Math.max(...boxes.map(({ box, by }) => box[3] + by)),
  }
}

function hasEvenLines(scale: number): boolean {
  const share = rounded(scale * LINE_SHARE.aim, 2) / scale
  return share >= LINE_SHARE.least && share <= LINE_SHARE.most
}

export function fitOf(
  drawing: GlyphDrawing,
  roles: string | undefined,
  use: 'normal' | 'small',
  ring: boolean,
): TileFit {
  const largest = ring ? LARGEST_RING_SCALE : LARGEST_SCALE
  const { left, top, right, bottom } = inkOf(drawing, largest * LINE_SHARE.aim, roles)
  const [width, height] = [right - left, bottom - top]
  // A narrow glyph looks smaller than a square one of the same height, so the diagonal counts too.
  const size = (Math.max(width, height) + Math.hypot(width, height) / Math.SQRT2) / 2
  let scale = Math.min(largest, rounded(size / GLYPH_SHARE[use], 1))
  while (!hasEvenLines(scale)) scale = rounded(scale - 0.1, 1)
  const centre = [rounded((left + right) / 2, 1), rounded((top + bottom) / 2, 1)] as const
  const strokeWidth = rounded(scale * LINE_SHARE.aim, 2)
  return roles ? [...centre, scale, strokeWidth, roles] : [...centre, scale, strokeWidth]
}

/** Brings a main drawing to the middle and to the size of the other line icons. One that is nearly there stays. */
export function placingOf(drawing: GlyphDrawing): Placing {
  const { left, top, right, bottom } = inkOf(drawing, 2)
  const wanted = LINE_ICON_SPAN / (Math.max(right - left, bottom - top) - 2)
  const a = Math.abs(wanted - 1) < 0.06 ? 1 : rounded(wanted, 2)
  const shift = (middle: number) => (Math.abs(12 - a * middle) < 0.3 ? 0 : rounded(12 - a * middle, 2))
  return [a, shift((left + right) / 2), shift((top + bottom) / 2)]
}
