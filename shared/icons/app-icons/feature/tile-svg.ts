// The SVG inside a feature tile's span. The span paints the tile, so these are all in the current colour.
import type { AppIconGlyph } from '../drawing'
import { filledPath, inkAndFill, linePath, nodePath } from '../glyph-paths'
import { element, nameAttributes, SVG_NAMESPACE } from '../markup'
import { dashedQuestionMark, initialsText, missingName } from '../stand-ins'
import { dotPath, drawsSmall, fitViewBox, ownFit, tileDrawing, tileLayers, tileStrokeWidth } from '../tile-geometry'
import { FILLING_BLOCK, KNOCK_FILL, KNOCK_LINE } from './style-sheet'

const INK = 'currentColor'

const head = (name: string | undefined, viewBox = '0 0 100 100') => ({
  xmlns: SVG_NAMESPACE,
  viewBox,
  ...nameAttributes(name),
})

/** Lines of a small tile would be thinner than a pixel. */
function lineBoost(px: number | undefined): number {
  if (px === undefined || px >= 24) return 1
  return px <= 16 ? 1.3 : 1.2
}

/**
 * What is cut out is painted in the tile's colour instead of being masked: a mask needs an id, and a page shows
 * one tile many times. With `inline` the markup works without the style sheet.
 */
export function featureTileSvg(glyph: AppIconGlyph, px: number | undefined, name: string | undefined, inline: boolean) {
  const small = drawsSmall(glyph, px)
  const drawing = tileDrawing(glyph, small)
  const fit = ownFit(glyph, small)
  const width = tileStrokeWidth(fit, lineBoost(px))
  const layers = tileLayers(drawing, fit)
  const styled = (style: string) => (inline ? { style } : {})

  const parts = layers
    ? inkAndFill(layers, INK, width) +
      linePath(layers.knock, INK, width, { class: 'qd-fi-k', ...styled(KNOCK_LINE) }) +
      filledPath(layers.knockDots, INK, { class: 'qd-fi-kf', ...styled(KNOCK_FILL) })
    : linePath(drawing.s, INK, width) + filledPath(drawing.f?.map(dotPath).join('') ?? '', INK)
  const node = layers?.nodeKnock ? { class: 'qd-fi-n qd-fi-kf', ...styled(KNOCK_FILL) } : { class: 'qd-fi-n' }
  const attributes = { ...head(name, fitViewBox(fit)), ...styled(FILLING_BLOCK) }
  return element('svg', attributes, parts + nodePath(drawing.n, INK, node))
}

export function featureStandInSvg(label: string, name: string | undefined): string {
  return element('svg', { ...head(name), 'data-stand-in': '' }, initialsText(label, INK))
}

export function featureMissingSvg(id: string): string {
  return element('svg', head(missingName(id)), dashedQuestionMark(INK))
}
