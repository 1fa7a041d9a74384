import { withoutUnseenText } from '@quendal/kit/unseen-text'
import { isDocumentMark } from '@quendal/rich-content/copy/document-marks'
import { decodeHtmlEntities } from '@quendal/rich-content/html-text/entities'
import { bisect } from '../../source/code-ranges/positions'
import type { MarkdownNode } from '../markdown-tree'
import { allFound, between, type Place, placeOf, wordsOf } from './places'
import { unseenInFormula } from './unseen-in-formula'
import { unseenInMarkup } from './unseen-markup'

/** Beside the parts of these stands a number, a name or an address. Beside those of all others, only signs stay. */
const WITH_NAMES = new Set([
  ...['text', 'inlineCode', 'code', 'math', 'inlineMath', 'orvekAsWritten', 'listItem'],
  ...['link', 'linkReference', 'image', 'imageReference', 'definition', 'footnoteReference', 'footnoteDefinition'],
  ...['textDirective', 'leafDirective', 'containerDirective'],
])

const TITLE = /(?<!\s)\s+(?:"(?:\\.|[^"\\])*"|'(?:\\.|[^'\\])*'|\((?:\\.|[^()\\])*\))(?=\s*\)?$)/s
/** What follows the language of code, or the signs before a formula. */
const META = /(?<=^[`~]+[ \t]*[^\s`~]\S*)[ \t][^\r\n]*|(?<=^\$+)[^$\r\n][^\r\n]*/

const INDENTED_CODE = /^[ \t]*(?!```|~~~)\S/
const COMMENTS = /<!--.*?(?:-->|$)/gs
/**
 * Comments, and what a diagram tells screen readers of itself. With a brace behind the signs, a line says how the diagram is
 * drawn.
 */
const UNSEEN_IN_DIAGRAM = /^[ \t>]*(?:%%(?!\{)|acc(?:Title|Descr)[ \t]*:|accDescr\s*\{[^{}]*\}).*\n/gm

/** What stands on top of a diagram, and in braces, says how it is drawn. Its title is drawn, too. */
const DIAGRAM_SETTINGS = /^[ \t>]*%%\{(?:(?!%%).)*\}%%.*?\n/gms
const DIAGRAM_FRONT = /^.*\n[ \t>]*---[ \t]*\n(?:(?![ \t>]*---).*\n){0,30}/
const FRONT_LINES = /^(?![ \t>]*title:).*\n/gm
/** Names of fonts have fewer words side by side. */
const SENTENCE = /[\p{L}\p{N}]\s+[\p{L}\p{N}]+\s+[\p{L}\p{N}]/u

function unseenInDiagram(text: string, place: Place): Place[] {
  const [front = ''] = DIAGRAM_FRONT.exec(text.slice(place.start, place.end)) ?? []
  const settings = [
    ...allFound(FRONT_LINES, text, { start: place.start, end: place.start + front.length }).slice(1),
    ...allFound(DIAGRAM_SETTINGS, text, place),
  ]
  return [
    ...allFound(UNSEEN_IN_DIAGRAM, text, place),
    ...settings.filter(({ start, end }) => SENTENCE.test(text.slice(start, end))),
  ]
}

const ATTRIBUTE = /\s*(?:[#.][^\s{}#.]+|([\w:-]+)(?:\s*=\s*(?:"([^"]*)"|'([^']*)'|([^\s"'=<>`{}]+)))?)/y
/** What changes how a directive looks. */
const LOOKS = new Set(['id', 'class', 'open', 'fold', 'color', 'fg', 'bg', 'background'])

/** All that marks for pages consist of. */
const MARK_WORDS = new Set(
  `page break pagebreak new newpage section sectionbreak landscape portrait orientation column columns col cols 1 2 3 toc
  bibliography references div class style after before always`.split(/\s+/),
)

const isPlainMark = (html: string) =>
  isDocumentMark(html) && (html.toLowerCase().match(/[\p{L}\p{N}]+/gu) ?? []).every((word) => MARK_WORDS.has(word))

/** What stands in this place of the text and matches. */
export function found(pattern: RegExp, text: string, { start, end }: Place): Place[] {
  const match = pattern.exec(text.slice(start, end))
  return match ? [{ start: start + match.index, end: start + match.index + match[0].length }] : []
}

/** Where the node's HTML stands in the text. Within a quote or a list, each line has signs or blanks before it. */
function placesInText({ value = '', position }: MarkdownNode, text: string): (place: Place) => Place {
  const { start, end } = placeOf({ position })
  const written = text.slice(start, end).split('\n')
  const ends = [{ inValue: -1, inText: start - 1 }]
  for (const [index, { length }] of value.split('\n').entries()) {
    const { inValue, inText } = ends[index] ?? { inValue: 0, inText: end }
    ends.push({ inValue: inValue + 1 + length, inText: inText + 1 + (written[index]?.length ?? 0) })
  }
  const placed = (offset: number) => {
    const line = ends[bisect(ends.length, (index) => (ends[index]?.inValue ?? 0) < offset)]
    return line ? line.inText - line.inValue + offset : end
  }
  return (place) => ({ start: placed(place.start), end: placed(place.end) })
}

function unseenAttributes(text: string, from: number, words: ReadonlySet<string>): Place[] {
  const unseen: Place[] = []
  ATTRIBUTE.lastIndex = from
  for (let match = ATTRIBUTE.exec(text); match; match = ATTRIBUTE.exec(text)) {
    const [attribute, name, ...values] = match
    const value = values.find((written) => written !== undefined) ?? ''
    const isSeen = name === undefined || words.has(value) || (LOOKS.has(name) && !/\s/.test(value))
    if (!isSeen) unseen.push({ start: match.index, end: match.index + attribute.length })
  }
  return unseen
}

/** The formula's words are the same in the text, but the signs and blanks between them may not be. */
function unseenFormulaWords({ type, value = '', position }: MarkdownNode, text: string): Place[] {
  const unseen = unseenInFormula(value)
  if (unseen.length === 0) return []
  const { start, end } = placeOf({ position })
  const bodyStart = type === 'math' ? text.indexOf('\n', start) : start
  const [inValue, inText] = [wordsOf(value), wordsOf(text.slice(bodyStart, end))]
  const placed = (offset: number) => {
    const word = inValue.findLastIndex(({ index }) => index <= offset)
    return bodyStart + (inText[word]?.index ?? 0) + offset - (inValue[word]?.index ?? 0)
  }
  return unseen.map((place) => ({ start: placed(place.start), end: placed(place.end - 1) + 1 }))
}

const WRITTEN_LETTERS = /(?:&#?\w+;)+/g

/** Letters without a look, where they are written by their numbers. */
const unseenLetters = (text: string, place: Place): Place[] =>
  allFound(WRITTEN_LETTERS, text, place).filter(({ start, end }) => {
    const letters = decodeHtmlEntities(text.slice(start, end))
    return withoutUnseenText(letters) !== letters
  })

/** Of a link to a note, its words are drawn, and not the name before them. A sentence could be one. */
const NAMED_BEFORE_WORDS = /(?<=(?<!\\)\[\[)(?=[^[\]|]*\s)[^[\]\n|]+\|(?=[ \t]*[^[\]\s][^[\]\n]*\]\])/g

/** What of a node that is drawn nobody sees, beside its parts. `words` are drawn somewhere. */
export function unseenSyntax(node: MarkdownNode, text: string, words: ReadonlySet<string>): Place[] {
  const { type, value = '', children = [], title, meta, attributes, lang } = node
  const place = placeOf(node)
  if (type === 'text') return [...unseenLetters(text, place), ...allFound(NAMED_BEFORE_WORDS, text, place)]
  if (type === 'html') {
    if (isPlainMark(value)) return []
    return [...unseenLetters(text, place), ...unseenInMarkup(value).map(placesInText(node, text))]
  }
  if (!WITH_NAMES.has(type)) {
    // The parser finds some addresses late, and then forgets where they and the words around them stand.
    return children.every(({ position }) => position) ? between(children.map(placeOf), text, place) : []
  }
  const inOpener = meta ? found(META, text, place) : []
  if (type === 'math' || type === 'inlineMath') return [...inOpener, ...unseenFormulaWords(node, text)]
  if (lang === 'mermaid') return [...inOpener, ...unseenInDiagram(text, place)]
  if (meta) return inOpener
  const code = type === 'code' ? text.slice(place.start, place.end) : ''
  // Some surfaces draw indented lines as prose.
  if (code.includes('<!--') && INDENTED_CODE.test(code)) return allFound(COMMENTS, text, place)
  if (title && !words.has(title.trim())) {
    const last = children.at(-1)
    return found(TITLE, text, { start: last ? placeOf(last).end : place.start, end: place.end })
  }
  if (!type.endsWith('Directive') || Object.keys(attributes ?? {}).length === 0) return []
  const label = type === 'textDirective' ? children.at(-1) : children.find(({ data }) => data?.directiveLabel)
  return unseenAttributes(text, text.indexOf('{', label ? placeOf(label).end : place.start) + 1, words)
}
