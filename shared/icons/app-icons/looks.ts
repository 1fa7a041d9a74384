/*
 * Chooses the colours and builds the SVG fragments that turn one glyph row into a tile in a given
 * look. `paint` switches on the look and returns markup for definitions, tile and overlay, plus
 * plain paint values for the glyph and its node; it does not draw the glyph itself. Gradients,
 * patterns and filters are referred to by `url(#…)` with the painting's prefix, so `defs` has to
 * end up in the same document as the strings that use it.
 */
import { ADMIN_TILE_COLOR } from './admin-drawings'
import { fieldInk, liftColor, mixColor, nodeOnDark } from './colors'
import type { GlyphRow, TileFit } from './drawing'
import { tileInk } from './flat-glyph'
import { type Attributes, element, rounded } from './markup'
import { ROUNDED_TILE, tileDepth, tileDrawing, tilePercent } from './tile-geometry'

export const APP_ICON_LOOKS = [
  'lumen',
  'flat',
  'flatInk',
  'android',
  'themed',
  'mono',
  'monoDark',
  'tinted',
  'clear',
  'field',
  'admin',
] as const

export type AppIconLook = (typeof APP_ICON_LOOKS)[number]
export type TileShape = 'rounded' | 'circle' | 'square'

interface TilePaint {
  readonly defs: string
  readonly tile: string
  /** Laid over the tile, under the glyph. */
  readonly overlay: string
  /** The glyph's colour. */
  readonly glyph: string
  /** The node's colour. */
  readonly node: string
  /**
   * Set by the `field` look alone; the filter it points to is in `defs`.
   */
  readonly nodeFilter?: string
}

/**
 * Element ids count for a whole document, so icons shown on one page need different prefixes, or
 * one may pick up another's gradient.
 */
interface Painting {
  /** What every element id begins with. */
  readonly prefix: string
  /** Escaped already. */
  readonly tint: string
  readonly shape: TileShape
  readonly fit: TileFit
}

/**
 * Without an opacity, `element` leaves the attribute out and SVG takes the stop as opaque.
 */
type Stop = readonly [offset: number | string, color: string, opacity?: number | string]

const DOWNWARD = { x1: 0, y1: 0, x2: 0, y2: 1 }

const hairline = (stroke: string, opacity: string) => ({ stroke, 'stroke-opacity': opacity, 'stroke-width': 1 })

/** A CSS gradient angle as the direction of an SVG gradient. */
export function angle(degrees: number): Attributes {
  const radians = (degrees * Math.PI) / 180
  // The CSS gradient line's length for a unit square, which lets the end colours fall exactly on
  // the corners. For 160 degrees it is about 1.282, giving x from 0.281 to 0.719 and y from -0.102
  // to 1.102.
  const length = Math.abs(Math.sin(radians)) + Math.abs(Math.cos(radians))
  const dx = (Math.sin(radians) * length) / 2
  const dy = (-Math.cos(radians) * length) / 2
  return { x1: rounded(0.5 - dx, 3), y1: rounded(0.5 - dy, 3), x2: rounded(0.5 + dx, 3), y2: rounded(0.5 + dy, 3) }
}

function stopElements(...stops: Stop[]): string {
  return stops
    .map(([offset, color, opacity]) => element('stop', { offset, 'stop-color': color, 'stop-opacity': opacity }))
    .join('')
}

function gradient(id: string, direction: Attributes, from: Stop, to: Stop): string {
  return element('linearGradient', { id, ...direction }, stopElements(from, to))
}

function tileElement(shape: TileShape, fill: string, extras?: Attributes): string {
  if (shape === 'square') return element('rect', { x: 0, y: 0, width: 100, height: 100, fill })
  // The radius stops half a unit short of the edge so that a hairline of width 1 ends at 50 and is
  // not cut off.
  if (shape === 'circle') return element('circle', { cx: 50, cy: 50, r: 49.5, fill, ...extras })
  return element('rect', { ...ROUNDED_TILE, fill, ...extras })
}

/** A dark, dotted tile on which the node glows. */
function fieldPaint({ id, color, glyph }: GlyphRow, { prefix, shape, fit }: Painting): TilePaint {
  const neutral = id === 'solutions'
  const { n: node } = tileDrawing(glyph, false)
  // A radial gradient's centre is by default a fraction of the filled shape's box, hence the
  // division by 100.
  const nodeAt = (axis: 0 | 1) => rounded(tilePercent(fit, node[axis], axis) / 100, 3)
  // One dot on each corner of the 10-unit cell: a cell shows a quarter of each, and neighbouring
  // cells complete them.
  const dots = [0, 10].flatMap((cy) =>
    [0, 10].map((cx) => element('circle', { cx, cy, r: '.55', fill: '#fff', 'fill-opacity': '.10' })),
  )
  // Both stops share one colour, so the glow fades out by opacity alone.
  const glow = stopElements([0, color, '.36'], ['.7', color, 0])
  const shadow = { dx: 0, dy: 0, stdDeviation: 1.4, 'flood-color': neutral ? '#9AA3BF' : color }
  return {
    defs:
      gradient(`${prefix}bg`, angle(160), [0, '#171B28'], [1, '#07080C']) +
      element(
        'pattern',
        { id: `${prefix}dots`, width: 10, height: 10, patternUnits: 'userSpaceOnUse' },
        dots.join(''),
      ) +
      element('radialGradient', { id: `${prefix}glow`, cx: nodeAt(0), cy: nodeAt(1), r: '.6' }, glow) +
      element('filter', { id: `${prefix}nf`, x: -1, y: -1, width: 3, height: 3 }, element('feDropShadow', shadow)),
    tile:
      tileElement(shape, `url(#${prefix}bg)`) +
      tileElement(shape, `url(#${prefix}dots)`) +
      tileElement(shape, `url(#${prefix}glow)`, hairline('#fff', '.08')),
    overlay: '',
    glyph: neutral ? '#D9DCE6' : fieldInk(color),
    node: neutral ? '#FFFFFF' : mixColor(nodeOnDark(color), 0.12, 'w'),
    nodeFilter: `url(#${prefix}nf)`,
  }
}

export function paint(row: GlyphRow, look: AppIconLook, painting: Painting): TilePaint {
  const { color, glyph } = row
  const { prefix, tint, shape } = painting
  // Spread first in the cases below, so that keys written after it replace the empty defaults.
  const inked = (ink: string, node = ink) => ({ defs: '', tile: '', overlay: '', glyph: ink, node })
  const tile = (fill: string, extras?: Attributes) => tileElement(shape, fill, extras)
  switch (look) {
    case 'lumen':
    case 'android': {
      const bottom = mixColor(color, tileDepth(glyph.darkInk), 'k')
      const defs = gradient(`${prefix}bg`, DOWNWARD, [0, liftColor(color, 5)], [1, bottom])
      return { ...inked(tileInk(glyph)), defs, tile: tile(`url(#${prefix}bg)`) }
    }
    case 'admin':
      return { ...inked('#FFFFFF'), tile: tile(ADMIN_TILE_COLOR) }
    case 'mono':
      return { ...inked('#0B0B0F', color), tile: tile('#FFFFFF', hairline('#0A0A0F', '.08')) }
    case 'monoDark':
      return { ...inked('#F4F4F6', mixColor(color, 0.15, 'w')), tile: tile('#0B0B0F', hairline('#fff', '.10')) }
    case 'field':
      return fieldPaint(row, painting)
    case 'tinted':
      return {
        ...inked(tint),
        defs: gradient(`${prefix}bg`, angle(160), [0, '#1E1E21'], [1, '#0A0A0B']),
        tile: tile(`url(#${prefix}bg)`, hairline('#fff', '.08')),
      }
    case 'clear':
      return {
        ...inked('#FFFFFF'),
        defs: gradient(`${prefix}gl`, DOWNWARD, [0, '#fff', 0.22], [0.45, '#fff', 0]),
        tile: tile('#FFFFFF', { 'fill-opacity': '.16', ...hairline('#fff', '.38') }),
        overlay: tile(`url(#${prefix}gl)`),
      }
    case 'themed':
      return { ...inked('#1F2B4D'), tile: tile('#E2E7F5') }
    // `currentColor` lets the glyph follow the surrounding text colour, while the node keeps the
    // row's own.
    case 'flatInk':
      return inked('currentColor', color)
    // `flat` lands here, as would a look added to the list without a case.
    default:
      return inked(color)
  }
}

/**
 * `paint` does not consult this; it draws the shape named in its `Painting`.
 */
export const isRoundLook = (look: AppIconLook) => look === 'android' || look === 'themed'
