import type { AppIconGlyph, Dot, GlyphDrawing, MarkSize, TileFit } from './drawing'
import { numberText, rounded } from './markup'

/** For a glyph without a fit: the whole grid in the middle 60 % of the tile. */
export const TILE_FIT_FALLBACK: TileFit = [12, 12, 40, 2]

/** Filled parts are also stroked this wide, which rounds their corners. */
export const TILE_SOLID_EDGE = 0.8

/** How much darker a tile is at its bottom. */
const TILE_DEPTH = 0.2
/** Any darker, and a yellow turns to mustard. */
const TILE_DEPTH_LIGHT = 0.06

export const ROUNDED_TILE = { x: '.5', y: '.5', width: 99, height: 99, rx: 22.37 } as const
/** The frame of faces, stand-ins and the missing mark. */
export const INSET_TILE = { x: 4, y: 4, width: 92, height: 92, rx: 22 } as const

/** Lays the grid over the whole view box. */
export const GRID_TRANSFORM = `scale(${numberText(100 / 24)})`

export interface TileLayers {
  /** The parts to stroke. */
  readonly ink: string
  /** The parts and dots to fill. */
  readonly fill: string
  /** The parts to cut out as lines. */
  readonly knock: string
  readonly knockDots: string
  readonly nodeKnock: boolean
}

export function tileDepth(darkInk: boolean | undefined): number {
  return darkInk ? TILE_DEPTH_LIGHT : TILE_DEPTH
}

export function tileTransform([cx, cy, scale]: TileFit): string {
  const unit = 100 / scale
  return `translate(${numberText(50 - cx * unit, 3)} ${numberText(50 - cy * unit, 3)}) scale(${numberText(unit, 4)})`
}

/** The square of the grid that the tile shows. */
export function fitViewBox([cx, cy, scale]: TileFit): string {
  return [cx - scale / 2, cy - scale / 2, scale, scale].map((value) => numberText(value, 2)).join(' ')
}

export function tileStrokeWidth([, , , strokeWidth]: TileFit, boost = 1): number {
  return rounded(strokeWidth * boost, 2)
}

/** Where a grid coordinate falls in the tile, in percent of its side. */
export function tilePercent(fit: TileFit, coordinate: number, axis: 0 | 1): number {
  return rounded(50 + ((coordinate - fit[axis]) / fit[2]) * 100, 1)
}

export function drawsSmall(glyph: AppIconGlyph, size: MarkSize | undefined): boolean {
  return glyph.small !== undefined && typeof size === 'number' && size < 24
}

/** What is drawn of a glyph where there is no tile. */
export function gridDrawing(glyph: AppIconGlyph, small: boolean): GlyphDrawing {
  if (!small || !glyph.small) return glyph
  const { s, f = glyph.f, n = glyph.n } = glyph.small
  return { s, f, n }
}

export function tileDrawing(glyph: AppIconGlyph, small: boolean): GlyphDrawing {
  return small && glyph.small ? gridDrawing(glyph, true) : (glyph.bold ?? glyph)
}

/** The fit that a glyph carries itself. A small drawing never borrows the main one's: the roles would not match. */
export function ownFit(glyph: AppIconGlyph, small: boolean): TileFit {
  return (small ? glyph.tileSmall : glyph.tile) ?? TILE_FIT_FALLBACK
}

export function glyphParts(path = ''): string[] {
  return path.split(/(?=M)/).filter((part) => part !== '')
}

function twoArcs(left: string, y: number, r: number): string {
  const arc = `a${numberText(r)} ${numberText(r)} 0 1 0`
  return `M${left} ${numberText(y)}${arc} ${numberText(2 * r)} 0${arc} ${numberText(-2 * r)} 0Z`
}

/** A dot of the paint layers: `dotPath` with its start rounded. */
export function dot([x, y, r]: Dot): string {
  return twoArcs(numberText(x - r, 3), y, r)
}

export function dotPath([x, y, r]: Dot): string {
  return twoArcs(numberText(x - r), y, r)
}

/** Sorts the parts of a solid drawing by their roles. A line drawing has no layers. */
export function tileLayers({ s, f = [] }: GlyphDrawing, [, , , , roles]: TileFit): TileLayers | undefined {
  if (!roles) return undefined
  const parts = glyphParts(s)
  const layers = { ink: '', fill: '', knock: '', knockDots: '' }
  for (const [place, part] of parts.entries()) {
    layers[roles[place] === 'f' ? 'fill' : roles[place] === 'k' ? 'knock' : 'ink'] += part
  }
  for (const [place, [x, y, r]] of f.entries()) {
    if (roles[parts.length + place] === 'k') layers.knockDots += dot([x, y, r])
    else layers.fill += dot([x, y, Math.max(0.1, r - TILE_SOLID_EDGE / 2)])
  }
  return { ...layers, nodeKnock: roles[parts.length + f.length] === 'k' }
}
