/*
 * Recognises elements and tags, either as blocks or inside a paragraph. The opening tag is read
 * first, and its name decides whether the content belongs to the island; if so, closingTagEnd
 * looks for the first closing tag of that name. Without one the island is open, except for an
 * inline reasoning tag in a finished text. An inline element that reaches past its paragraph
 * breaks it instead of staying within.
 */
import { ATTRIBUTE_TAGS, isBasicTag, REASONING_TAGS } from '../../tag-names'
import { parseXmlTag, type XmlTag } from '../../xml-tag'
import type { InlineDetector } from '../paragraph'
import { type Detector, type Island, island, type Place, type SourceScanner } from '../scanner'

const ATTRIBUTE_OPENER = /^<([a-z_]+)(?=[ >/\t])/
const REGION_OPENER = /^<([a-z]+)>/

/** The tag at the offset, whose quoted values may run over several lines. */
const tagAt = (scanner: SourceScanner, at: number): XmlTag | null =>
  parseXmlTag(scanner.text, at, (quote, from) => scanner.next(quote, from))

/** Right behind the first closing tag of this name; -1 when there is none. Elements in elements don't count. */
function closingTagEnd(scanner: SourceScanner, tag: string, from: number): number {
  // The closer is matched as exact text, so one with a space before its > doesn't count.
  const closer = `</${tag}>`
  const at = scanner.next(closer, from)
  return at === -1 ? -1 : at + closer.length
}

/** An element whose attributes say what it is, such as `<artifact type="code">`. */
export const attributeXml: Detector = (scanner, place) => {
  const tag = ATTRIBUTE_OPENER.exec(place.body)?.[1] ?? ''
  return ATTRIBUTE_TAGS.has(tag) ? attributeElement(scanner, place, tag) : undefined
}

function attributeElement(
  scanner: SourceScanner,
  { start, bodyStart, lineEnd }: Place,
  tag: string,
): Island | undefined {
  const opener = tagAt(scanner, bodyStart)
  scanner.tick(opener?.raw.length ?? 1)
  let contentStart = bodyStart + (opener?.raw.length ?? 0)
  if (opener?.isSelfClosing) return island('xml_attr', start, contentStart, { tag, selfClosing: true })
  if (!opener) {
    // The tag could not be read. If the next > is on the same line, the content is taken from
    // there; if it is on a later line, this is no element. With none in the text, the content
    // begins at the very end, so no closer is found and the island is open.
    const bracket = scanner.next('>', bodyStart)
    if (bracket >= lineEnd) return undefined
    contentStart = bracket === -1 ? scanner.text.length : bracket + 1
  }
  const end = closingTagEnd(scanner, tag, contentStart)
  return end === -1 ? scanner.openIsland('xml_attr', start, { tag }) : island('xml_attr', start, end, { tag })
}

/** What a model thought, from `<thinking>` to its closing tag. */
export const xmlRegion: Detector = (scanner, { start, bodyStart, body }) => {
  const tag = REGION_OPENER.exec(body)?.[1] ?? ''
  if (!REASONING_TAGS.has(tag)) return undefined
  const end = closingTagEnd(scanner, tag, bodyStart)
  return end === -1 ? scanner.openIsland('xml_region', start, { tag }) : island('xml_region', start, end, { tag })
}

const OPEN_ATTRIBUTE_TAG = /^<([a-z_]+)\s/
const LONGEST_TAG_NAME = 32

/** Any tag inside a paragraph. Those of our own elements take what they hold along. */
export const inlineTag: InlineDetector = (scanner, at, { to }) => {
  const found = tagAt(scanner, at)
  scanner.tick(found?.raw.length ?? 1)
  const tagEnd = at + (found?.raw.length ?? 0)
  if (!found || tagEnd > to) {
    const tag = OPEN_ATTRIBUTE_TAG.exec(scanner.text.slice(at, at + LONGEST_TAG_NAME))?.[1] ?? ''
    // Only an attribute tag with no > anywhere after it may still be arriving; otherwise no island
    // is made.
    const isOpen = ATTRIBUTE_TAGS.has(tag) && scanner.next('>', at) === -1
    return isOpen ? { breakIsland: scanner.openIsland('xml_attr', at, { tag }) } : undefined
  }

  const { tagName: tag, isClosing, isSelfClosing } = found
  const isRegion = REASONING_TAGS.has(tag)
  if (isClosing && isRegion) {
    return { breakIsland: island('xml_region', at, tagEnd, { tag, continuation: true }), isOrphan: true }
  }
  // A reasoning tag holds text only when written bare; with attributes it becomes an island of the
  // tag alone.
  const holdsText = ATTRIBUTE_TAGS.has(tag) || (isRegion && found.raw === `<${tag}>`)
  if (isClosing || !holdsText) return { island: island(isBasicTag(tag) ? 'html_tag' : 'xml_tag', at, tagEnd, { tag }) }
  if (isSelfClosing) return { island: island('xml_inline', at, tagEnd, { tag, selfClosing: true }) }

  const end = closingTagEnd(scanner, tag, tagEnd)
  const type = isRegion ? 'xml_region' : 'xml_attr'
  // A reasoning tag left open in a finished text makes no island, so what follows is not taken
  // along; while streaming, its closer may still come. An open attribute element breaks the
  // paragraph in both cases.
  if (end === -1) {
    return isRegion && !scanner.streaming ? { to: tagEnd } : { breakIsland: scanner.openIsland(type, at, { tag }) }
  }
  return end > to
    ? { breakIsland: scanner.spill(type, at, end, to, { tag }) }
    : { island: island('xml_inline', at, end, { tag }) }
}
