// The `path` elements of which every glyph is made.
import type { Dot, GlyphDrawing } from './drawing'
import { type Attributes, element } from './markup'
import { dotPath, TILE_SOLID_EDGE, type TileLayers } from './tile-geometry'

/** The ring of the solutions family, to be filled by the even-odd rule. */
export const RING =
  'M12 1.5a10.5 10.5 0 1 0 0 21a10.5 10.5 0 1 0 0-21zM12 2.7a9.3 9.3 0 1 0 0 18.6a9.3 9.3 0 1 0 0-18.6z'

/** Nothing for empty path data. */
export function linePath(d: string, stroke: string, width: number, more?: Attributes): string {
  const round = { 'stroke-linecap': 'round', 'stroke-linejoin': 'round' }
  return d && element('path', { d, fill: 'none', stroke, 'stroke-width': width, ...round, ...more })
}

/** Nothing for empty path data. */
export function filledPath(d: string, fill: string, more?: Attributes): string {
  return d && element('path', { d, fill, ...more })
}

export function nodePath(node: Dot, fill: string, more?: Attributes): string {
  return element('path', { 'data-node': '', d: dotPath(node), fill, ...more })
}

/** A line drawing without its node. */
export function linesAndDots({ s, f = [] }: GlyphDrawing, ink: string, width: number, ring?: boolean): string {
  return (
    linePath(s, ink, width) + filledPath(f.map(dotPath).join('') + (ring ? RING : ''), ink, { 'fill-rule': 'evenodd' })
  )
}

/** A solid drawing before anything is cut out of it, without its node. */
export function inkAndFill(layers: TileLayers, ink: string, width: number): string {
  const edge = { stroke: ink, 'stroke-width': TILE_SOLID_EDGE, 'stroke-linejoin': 'round' }
  return linePath(layers.ink, ink, width) + element('path', { d: layers.fill, fill: ink, ...edge })
}
