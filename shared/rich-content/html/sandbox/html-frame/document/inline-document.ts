import { editMarkup, type MarkupEdit, markupTags } from '../../../../source/html-text/markup'
import { ensureHtmlDocument, withHeadStart } from '../../../../source/html-text/whole-document'
import { reportSize } from '../in-frame/report-size'
import { scriptElement, scriptText } from '../in-frame/script-text'
import { tellParent } from '../in-frame/tell-parent'
import { FRAME_CANVAS, FRAME_SIZE } from '../messages'
import { rewriteViewportUnits } from './rewrite-viewport-units'

/** On the root of a framed page that tells its size, and on the script that does it. */
export const FRAME_SIZING_MARKER = 'data-orvek-sizing'
/** A hundredth of the reader's viewport height. */
export const READER_VH_VAR = '--orvek-reader-vh'
/** In pixels. What is higher scrolls in its frame. */
export const MAX_INLINE_HEIGHT = 100_000

const NONCE = /^[a-zA-Z\d-]{8,64}$/

/** The text of the script by which a framed page tells how tall it is. */
export function frameSizingScript(nonce: string, readerViewportHeight: number): string {
  if (!NONCE.test(nonce)) throw new Error('A frame sizing nonce is 8–64 letters, digits or dashes.')
  return scriptText(reportSize, tellParent, rewriteViewportUnits, {
    nonce,
    viewportHeight: Math.max(1, Math.round(readerViewportHeight)),
    maxHeight: MAX_INLINE_HEIGHT,
    marker: FRAME_SIZING_MARKER,
    unit: READER_VH_VAR,
    sizeMessage: FRAME_SIZE,
    canvasMessage: FRAME_CANVAS,
  })
}

function* viewportUnitEdits(html: string): Generator<MarkupEdit> {
  for (const { name, isEnd, attributes, end, textEnd } of markupTags(html)) {
    if (isEnd) continue
    const style = attributes.find((attribute) => attribute.name === 'style')
    if (style && /["']/.test(html.charAt(style.start))) {
      yield { start: style.start + 1, end: style.end - 1, text: rewriteViewportUnits(style.value) }
    }
    if (name === 'style') yield { start: end, end: textEnd, text: rewriteViewportUnits(html.slice(end, textEnd)) }
  }
}

export const rewriteDocumentViewportUnits = (html: string): string => editMarkup(html, viewportUnitEdits(html))

/** The document for a frame that is as tall as its content. */
export function inlineFrameDocument(html: string, nonce: string, readerViewportHeight: number): string {
  if (html.includes(`${FRAME_SIZING_MARKER}=`)) return html
  const script = scriptElement(FRAME_SIZING_MARKER, frameSizingScript(nonce, readerViewportHeight))
  return withHeadStart(ensureHtmlDocument(rewriteDocumentViewportUnits(html)), script)
}
