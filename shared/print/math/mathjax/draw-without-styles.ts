import type { LiteElement } from '@mathjax/src/js/adaptors/lite/Element.js'
import type { LiteAdaptor } from '@mathjax/src/js/adaptors/liteAdaptor.js'

const LINE_WIDTH = '70'
const DASHES: Readonly<Record<string, string>> = { 'mjx-dashed': '140', 'mjx-dotted': '70' }

/** The lines of tables get their looks from a style sheet of the library's page, which a drawing by itself lacks. */
export function drawWithoutStyles(drawing: LiteElement, adaptor: LiteAdaptor): void {
  for (const line of [...adaptor.tags(drawing, 'line'), ...adaptor.tags(drawing, 'rect')]) {
    if (!adaptor.getAttribute(line, 'data-line') && !adaptor.getAttribute(line, 'data-frame')) continue
    adaptor.setAttribute(line, 'fill', 'none')
    adaptor.setAttribute(line, 'stroke-width', LINE_WIDTH)
    const dashes = DASHES[adaptor.getAttribute(line, 'class')]
    if (dashes) adaptor.setAttribute(line, 'stroke-dasharray', dashes)
  }
}
