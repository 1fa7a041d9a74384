import { indexFrom } from '../../code-ranges/positions'
import { isHtmlBlockTagName } from '../../html-blocks'
import { isBasicTag, isBlockBasicTag, isHeavyTag, isIslandTag, isKnownHtmlTag } from '../../tag-names'
import { parseXmlTag, XmlDepthTracker, type XmlTag } from '../../xml-tag'
import { ElementEnds } from '../element-ends'
import { type Detector, island, type Place, type SourceScanner } from '../scanner'

const DOCTYPE = /^<!doctype html(?=[\s>])/i
const HTML_TAG = /<(html)(?=[\s>])/gi
const TAG = /^<([A-Za-z][A-Za-z\d-]*)(?=[\s/>]|$)/
const CLOSING_TAG = /<\/([A-Za-z_][\w.:-]*)/g
const HAS_ATTRIBUTE = /^\s+[^\s/>]/
const ANY_TAG = /<\/?([A-Za-z][A-Za-z\d-]*)(?=[\s/>])/g

const elementEnds = (scanner: SourceScanner) => new ElementEnds(scanner)

/** Where the last closing tag of each name begins. */
function lastClosingTags(scanner: SourceScanner): ReadonlyMap<string, number> {
  scanner.tick(scanner.text.length)
  return new Map(Array.from(scanner.text.matchAll(CLOSING_TAG), ({ index, 1: name = '' }) => [name, index]))
}

/** Right behind the element that begins at the offset with this tag; -1 when nothing closes it. */
function elementEnd(scanner: SourceScanner, at: number, tag: XmlTag | null): number {
  const isOpener = tag && !tag.isClosing && !tag.isSelfClosing
  // Most elements that stay open have no closing tag at all, which takes less to find out.
  const isOpen = isOpener && (scanner.table(lastClosingTags).get(tag.tagName) ?? -1) < at
  return isOpen ? -1 : scanner.table(elementEnds).endOf(at)
}

/** An opening tag that plain text is unlikely to hold: of a heavy element, or with an attribute. */
function isRichOpening(body: string): boolean {
  const name = TAG.exec(body)?.[1]
  return (
    name !== undefined && isKnownHtmlTag(name) && (isHeavyTag(name) || HAS_ATTRIBUTE.test(body.slice(name.length + 1)))
  )
}

/** Where the tags stand that HTML knows. */
function knownTags(scanner: SourceScanner): number[] {
  scanner.tick(scanner.text.length)
  return Array.from(scanner.text.matchAll(ANY_TAG)).flatMap(({ index, 1: name = '' }) =>
    isKnownHtmlTag(name) ? [index] : [],
  )
}

/** Whether the element is more than one tag around plain text. */
function isRichFragment(scanner: SourceScanner, { bodyStart, body }: Place, end: number): boolean {
  if (isRichOpening(body)) return true
  const from = scanner.next('>', bodyStart)
  const to = scanner.previous('</', end)
  const tags = scanner.table(knownTags)
  const first = tags[indexFrom(tags, from)]
  return first !== undefined && first < to
}

/** Behind the document, which may begin with other things than its root. */
function documentEnd(scanner: SourceScanner, { line, bodyStart, body }: Place): { tag: string; end: number } {
  HTML_TAG.lastIndex = bodyStart
  const tag = HTML_TAG.exec(scanner.text)?.[1] ?? 'html'
  const tracker = new XmlDepthTracker(tag)
  let end = tracker.consumeLine(body)
  if (end !== null) return { tag, end: bodyStart + end }
  for (let below = line + 1; below < scanner.lineCount && end === null; below++) {
    const text = scanner.lineText(below)
    scanner.tick(text.length + 1)
    end = tracker.consumeLine(text)
    if (end !== null) return { tag, end: scanner.lineStart(below) + end }
  }
  return { tag, end: -1 }
}

/** A page, a picture, or an element of HTML that is more than formatted text. */
export const htmlRoot: Detector = (scanner, place) => {
  const { start, bodyStart, body } = place
  const name = TAG.exec(body)?.[1]
  const isDocument = DOCTYPE.test(body)
  if (!isDocument && (name === undefined || !isKnownHtmlTag(name) || isBasicTag(name))) return undefined
  const { tag, end } =
    name === undefined
      ? documentEnd(scanner, place)
      : { tag: name, end: elementEnd(scanner, bodyStart, parseXmlTag(body, 0)) }
  const isWhole = isDocument || /^(?:html|svg)$/i.test(tag)
  if (end === -1) return isWhole ? scanner.openIsland('html_block', start, { tag }) : undefined
  return isWhole || isRichFragment(scanner, place, end) ? island('html_block', start, end, { tag }) : undefined
}

const TAG_START = /^<([A-Za-z_][\w.:-]*)(?=[\s/]|$)/

/** The name of a tag that doesn't end on its line. A bracket in quotes ends none. */
function unfinishedTag(body: string): string | undefined {
  const [start = '', name] = TAG_START.exec(body) ?? []
  const marks = /[>"']/g
  marks.lastIndex = start.length
  for (let mark = marks.exec(body)?.[0]; mark !== undefined; mark = marks.exec(body)?.[0]) {
    if (mark === '>') return undefined
    const close = body.indexOf(mark, marks.lastIndex)
    if (close === -1) break
    marks.lastIndex = close + 1
  }
  return name
}

/** An element that is no HTML of ours, also one whose tag is still being written. */
export const genericXml: Detector = (scanner, { start, bodyStart, lineEnd, body }) => {
  const opener = parseXmlTag(body, 0)
  const tag = opener?.tagName ?? unfinishedTag(body)
  scanner.tick(opener?.raw.length ?? 1)
  if (tag === undefined || opener?.isClosing || isIslandTag(tag) || isBasicTag(tag) || isRichOpening(body))
    return undefined
  if (!opener) return isHtmlBlockTagName(tag) ? undefined : scanner.openIsland('xml_container', start)
  const end = elementEnd(scanner, bodyStart, opener)
  if (end !== -1) return island('xml_container', start, end, { tag })
  const isAlone = scanner.isBlank(bodyStart + opener.raw.length, lineEnd)
  return isHtmlBlockTagName(tag) || !isAlone ? undefined : scanner.openIsland('xml_container', start, { tag })
}

const PRE_CLOSER = /<\/pre\s*>/gi

/** HTML that prose may hold, on lines of its own. */
export const htmlBlock: Detector = (scanner, { start, bodyStart, line, lineEnd, body, isTopLevel }) => {
  const found = parseXmlTag(body, 0)
  const tag = found?.tagName.toLowerCase() ?? ''
  if (!found || !isBasicTag(tag)) return undefined
  if (tag === 'pre' && !found.isClosing) {
    PRE_CLOSER.lastIndex = bodyStart
    const closes = PRE_CLOSER.test(scanner.text)
    return closes
      ? island('html_block', start, PRE_CLOSER.lastIndex, { tag })
      : scanner.openIsland('html_block', start, { tag })
  }
  const isAlone = isTopLevel && scanner.isBlank(bodyStart + found.raw.length, lineEnd)
  if (!isBlockBasicTag(tag) && !isAlone) return undefined
  let last = line
  while (last + 1 < scanner.lineCount && !scanner.lineIsBlank(last + 1)) last++
  scanner.tick(last - line)
  return island('html_block', start, scanner.contentEnd(last), { tag })
}
