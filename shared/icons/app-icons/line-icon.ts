import type { AppIconGlyph, Dot, GlyphDrawing, Placing } from './drawing'
import { type Attributes, element, numberText, rounded } from './markup'

const LINE_RING_PATH = 'M12 2a10 10 0 1 0 0 20a10 10 0 1 0 0-20z'

const UNMOVED: Placing = [1, 0, 0]

/** Dots are lines without length, which round caps make round, so that they follow the icon's line width. */
function dotsAndNode({ f = [], n }: Omit<GlyphDrawing, 's'>, width: number): string {
  const dotElement = ([x, y, factor]: Dot, first?: Attributes) =>
    element('path', {
      ...first,
      d: `M${numberText(x, 2)} ${numberText(y, 2)}h.01`,
      'stroke-width': factor === 1 ? undefined : rounded(factor * width, 2),
    })
  return f.map((dot) => dotElement(dot)).join('') + dotElement(n, { 'data-node': '' })
}

/** The content of a line icon's `svg` element, which itself sets the 24 view box, the stroke and round caps. */
export function lineIconMarkup(glyph: AppIconGlyph, placing: Placing = UNMOVED, width = 2): string {
  if (glyph.line) {
    const d = glyph.line.s + (glyph.ring ? LINE_RING_PATH : '')
    return (d && element('path', { d })) + dotsAndNode(glyph.line, width)
  }

  const [a, dx, dy] = placing
  const transform = `translate(${numberText(dx)} ${numberText(dy)}) scale(${numberText(a)})`
  const moved = a === 1 && dx === 0 && dy === 0 ? {} : { transform, 'stroke-width': rounded(width / a, 2) }
  const placed = ([x, y]: Dot, factor: number): Dot => [a * x + dx, a * y + dy, factor]
  const dots = { f: glyph.f?.map((dot) => placed(dot, dot[2] * a >= 1.7 ? 1.5 : 1)), n: placed(glyph.n, 2) }
  return (glyph.s && element('path', { d: glyph.s, ...moved })) + dotsAndNode(dots, width)
}
