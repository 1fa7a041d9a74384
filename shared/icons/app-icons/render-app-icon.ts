import { appIconDef } from './app-icon-data'
import type { Dot, GlyphRow, MarkSize, TileFit } from './drawing'
import { flatGlyphSvg, isFlatLook, nodeLift } from './flat-glyph'
import { filledPath, inkAndFill, linePath, linesAndDots, nodePath } from './glyph-paths'
import { type AppIconLook, isRoundLook, paint, type TileShape } from './looks'
import { element, esc, svgHead } from './markup'
import { missingSvg } from './stand-ins'
import { TILE_FITS } from './tile-fits.generated'
import {
  dotPath,
  drawsSmall,
  GRID_TRANSFORM,
  gridDrawing,
  TILE_FIT_FALLBACK,
  type TileLayers,
  tileDrawing,
  tileLayers,
  tileStrokeWidth,
  tileTransform,
} from './tile-geometry'

export interface AppIconOptions {
  /** "lumen" without one. */
  readonly variant?: AppIconLook
  readonly shape?: TileShape
  /** A number under 24 also selects the row's small drawing. */
  readonly size?: MarkSize
  /** The accessible name. Without one the icon is decoration. */
  readonly title?: string
  /** The glyph's colour in the tinted look. */
  readonly tint?: string
  /** One colour for glyph and node, and no tile. */
  readonly ink?: string
  readonly layer?: 'all' | 'glyph' | 'tile'
  /** The first word of every element id. */
  readonly idPrefix?: string
  /** In grid units. */
  readonly strokeWidth?: number
  readonly fit?: TileFit
}

/** The mask that cuts the knocked-out parts from a solid drawing; nothing when it has none. */
function cutMask(id: string, layers: TileLayers, hole: Dot | null, [, , scale]: TileFit, width: number) {
  const cut = linePath(layers.knock, '#000', width) + filledPath(layers.knockDots + (hole ? dotPath(hole) : ''), '#000')
  const box = { x: -scale, y: -scale, width: 24 + 2 * scale, height: 24 + 2 * scale }
  return (
    cut && element('mask', { id, maskUnits: 'userSpaceOnUse', ...box }, element('rect', { ...box, fill: '#fff' }) + cut)
  )
}

/** The icon of a row, which need not be one of the catalogue. */
export function appIconSvgFor(row: GlyphRow, options: AppIconOptions = {}): string {
  const { variant: look = 'lumen', layer = 'all', size, title, strokeWidth, idPrefix = 'qd' } = options
  const ink = options.ink && esc(options.ink)
  if (isFlatLook(look) && !ink && layer === 'all') return flatGlyphSvg(row, { variant: look, size, strokeWidth, title })

  const { glyph } = row
  const small = drawsSmall(glyph, size)
  const onGrid = ink ? layer === 'all' : isFlatLook(look)
  const drawing = onGrid ? gridDrawing(glyph, small) : { ...glyph, ...tileDrawing(glyph, small) }
  const fit = options.fit ?? TILE_FITS[row.id]?.[small ? 1 : 0] ?? TILE_FIT_FALLBACK
  const width = strokeWidth ?? (onGrid ? 2 : tileStrokeWidth(fit))

  const prefix = esc(`${idPrefix}-${row.id}-${look}-`)
  const shape = options.shape ?? (isRoundLook(look) ? 'circle' : 'rounded')
  const painted = paint(row, look, { prefix, tint: esc(options.tint ?? '#9DB8FF'), shape, fit })
  const colors = ink ? { glyph: ink, node: ink, nodeFilter: undefined } : painted
  const lift = look === 'flatInk' && !ink ? nodeLift(row.color) : undefined

  const layers = onGrid ? undefined : tileLayers(drawing, fit)
  // A node in a colour of its own is drawn on top instead: that colour is what tells the icons of such a look apart.
  const isHole = layers?.nodeKnock && (colors.node === colors.glyph || look === 'field')
  const mask = layers ? cutMask(`${prefix}k`, layers, isHole ? drawing.n : null, fit, width) : ''
  const parts = layers
    ? element('g', { mask: mask ? `url(#${prefix}k)` : undefined }, inkAndFill(layers, colors.glyph, width))
    : linesAndDots(drawing, colors.glyph, width, onGrid && glyph.ring)
  const node = isHole
    ? nodePath(drawing.n, 'none')
    : nodePath(drawing.n, colors.node, { ...lift?.attributes, filter: colors.nodeFilter })

  const defs = painted.defs + mask
  const content = [
    defs && element('defs', {}, defs),
    lift?.sheet ?? '',
    ink || layer === 'glyph' ? '' : painted.tile + painted.overlay,
    layer === 'tile' ? '' : element('g', { transform: onGrid ? GRID_TRANSFORM : tileTransform(fit) }, parts + node),
  ]
  return element('svg', svgHead(size, title), content.join(''))
}

/** The icon of a row of the catalogue; the missing mark for an id that it lacks. */
export function appIconSvg(options: AppIconOptions & { readonly id: string }): string {
  const def = appIconDef(options.id)
  return def ? appIconSvgFor(def, options) : missingSvg(options.id, options.size)
}
