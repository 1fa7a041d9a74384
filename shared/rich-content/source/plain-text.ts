import { inlineCodeText, mapCodeRanges, splitFencedCode } from './code-ranges'
import { withDatedItems, withoutDatedItems } from './dated-lines'
import { findInlineMathClose } from './math-delimiters'
import { NextPlaces } from './next-places'
import { plainTex } from './plain-tex'
import { SetAside } from './set-aside'

export interface PlainTextOptions {
  /** Keeps the lists, the indentation and the addresses of links, as a document needs them. */
  readonly document?: boolean
  /** For a cell of a table, which begins no heading, quote or list: "2027. 1. 4." is a day there, and "- 1,200" a loss. */
  readonly cell?: boolean
}

/** Markdown as somebody would type it who knows none. Code keeps all its signs. */
export function markdownToPlainText(text: string, options: PlainTextOptions = {}): string {
  const { document = false } = options
  if (text === '') return ''
  const code = new SetAside('\ue002')
  const math = new SetAside('\ue000')
  const withoutCode = mapCodeRanges(code.open(text), ({ kind }, raw) =>
    code.take(kind === 'span' ? inlineCodeText(raw) : (splitFencedCode(raw)?.body ?? raw).replace(/\n$/, '')),
  )
  const withoutMath = takeMath(math.open(withoutCode), (tex) => math.take(plainTex(tex)))
  const prose = document ? withAddresses(withoutMath, (url) => math.take(url)) : withoutMath
  const plain = math.putBack(withoutMarkup(prose, options))
  const spaced = plain.replace(document ? /(?<=\S)[ \t]{2,}/g : /[ \t]{2,}/g, ' ').trim()
  return code.putBack(spaced)
}

type Take = (piece: string) => string

const MATH = [
  ['\\[', '\\]'],
  ['\\(', '\\)'],
  ['$$', '$$'],
] as const

function takeMath(text: string, take: Take): string {
  const withoutPairs = MATH.reduce((rest, [opener, closer]) => takeBetween(rest, opener, closer, take), text)
  const parts: string[] = []
  let copied = 0
  for (let at = withoutPairs.indexOf('$'); at !== -1; at = withoutPairs.indexOf('$', Math.max(at + 1, copied))) {
    const mayOpen = withoutPairs[at - 1] !== '\\' && withoutPairs[at + 1] !== '$'
    const end = mayOpen ? findInlineMathClose(withoutPairs, at) : -1
    if (end === -1) continue
    parts.push(withoutPairs.slice(copied, at), take(withoutPairs.slice(at + 1, end - 1)))
    copied = end
  }
  return parts.join('') + withoutPairs.slice(copied)
}

function takeBetween(text: string, opener: string, closer: string, take: Take): string {
  const parts: string[] = []
  let copied = 0
  for (let start = text.indexOf(opener); start !== -1; start = text.indexOf(opener, copied)) {
    const end = text.indexOf(closer, start + opener.length)
    if (end === -1) break
    parts.push(text.slice(copied, start), take(text.slice(start + opener.length, end)))
    copied = end + closer.length
  }
  return parts.join('') + text.slice(copied)
}

const LABEL = String.raw`\[([^[\]]*)\]`
const WORDS = String.raw`\[([^[\]]+)\]`
/** An address may hold brackets in pairs. */
const TARGET = String.raw`\([^()]*(?:\([^()]*\)[^()]*)*\)`
const ADDRESS = String.raw`\(([^\s()]+(?:\([^\s()]*\)[^\s()]*)*)\)`

const ADDRESSED = [new RegExp(`!${LABEL}${ADDRESS}`, 'g'), new RegExp(`${LABEL}${ADDRESS}`, 'g')]
const IMAGE = new RegExp(`!${LABEL}${TARGET}`, 'g')
const LINK = new RegExp(`${WORDS}${TARGET}`, 'g')

/** The text with each link's address behind its words, and with dots before the items of its lists. */
function withAddresses(text: string, take: Take): string {
  const write = (_: string, words: string, url: string) => {
    const label = words.replace(/\s+/g, ' ').trim()
    return label === '' || label === url ? take(url) : `${label} (${take(url)})`
  }
  return ADDRESSED.reduce((rest, pattern) => rest.replace(pattern, write), text)
    .replace(/(^|\n)([ \t]*)[-*+][ \t]+/g, '$1$2• ')
    .replace(/\n{3,}/g, '\n\n')
}
/** Of these only the words are drawn, if there are any: not the name of the note, the explanation or the address. */
const WORDS_ALONE = [
  /!?\[\[[^[\]|]+\|\s*([^[\]\s][^[\]]*)\]\]/g,
  /:(?:span|mark|kbd|abbr|sup|sub)\[([^[\]]*)\]\{[^{}]*\}/g,
  /\[()\]\([^()]*\)/g,
]

const HEADING = /(^|\n)[ \t]{0,3}#{1,6}[ \t]+/g
const QUOTE = /(^|\n)[ \t]*(?:>[ \t]?)+/g
const LIST_ITEM = /(^|\n)([ \t]*)(?:[-*+]|\d{1,9}[.)])[ \t]+(?:\[[ xX]\][ \t]+)?/g
/** A rule of asterisks, which two of them would take for emphasis. Underscores may be a line to write on. */
const RULE = /^[ \t]{0,3}\*(?:[ \t]*\*){2,}[ \t]*$/gm
const PAIRED_SIGNS = ['***', '___', '**', '__', '~~']
const SINGLE_ASTERISKS = /\*([^\s*](?:[^*\n]*[^\s*])?)\*/g

function withoutMarkup(text: string, { document, cell }: PlainTextOptions): string {
  const withoutRules = cell ? text : text.replace(RULE, '---')
  const words = [IMAGE, LINK, ...WORDS_ALONE].reduce((rest, pattern) => rest.replace(pattern, '$1'), withoutRules)
  const unmarked = cell ? words : withoutLineMarks(words, document)
  return withoutUnderscores(PAIRED_SIGNS.reduce(withoutPairs, unmarked).replace(SINGLE_ASTERISKS, '$1'))
}

function withoutLineMarks(text: string, keepsLists = false): string {
  const unmarked = text.replace(HEADING, '$1').replace(QUOTE, '$1')
  return keepsLists ? unmarked : withDatedItems(withoutDatedItems(unmarked).replace(LIST_ITEM, '$1$2'))
}

/** The text without the sign where it stands right before and right behind some words, which may fill several lines. */
function withoutPairs(text: string, sign: string): string {
  // Underscores may be a part of a name, as in `__kind`, or a line to write on.
  const isInName = (at: number) => sign.startsWith('_') && /[\p{L}\p{N}_]/u.test(text.charAt(at))
  const isWord = (at: number) => /\S/.test(text.charAt(at)) && !(sign.startsWith('_') && text[at] === '_')
  const places = new NextPlaces(text)
  const parts: string[] = []
  let copied = 0
  let closer = 0
  for (let opener = text.indexOf(sign); opener !== -1; opener = text.indexOf(sign, Math.max(opener + 1, copied))) {
    const start = opener + sign.length
    if (!isWord(start) || isInName(opener - 1)) continue
    const closes = (at: number) => isWord(at - 1) && !isInName(at + sign.length)
    closer = places.of(sign, Math.max(closer, start + 1))
    while (closer < text.length && !closes(closer)) closer = places.of(sign, closer + 1)
    if (closer === text.length) break
    parts.push(text.slice(copied, opener), text.slice(start, closer))
    copied = closer + sign.length
  }
  return parts.join('') + text.slice(copied)
}

const UNDERSCORE_OPENER = /(?<=^|[\s(])_(?=[^\s_])/g
const UNDERSCORE_CLOSER = /(?<=[^\s_])_(?=[\s).,;:!?]|$)/g

/** The text without the underscores around words of one line. Those inside names stay. */
function withoutUnderscores(text: string): string {
  const closers = Array.from(text.matchAll(UNDERSCORE_CLOSER), ({ index }) => index)
  const places = new NextPlaces(text)
  const parts: string[] = []
  let copied = 0
  let next = 0
  for (const { index } of text.matchAll(UNDERSCORE_OPENER)) {
    while ((closers[next] ?? text.length) <= index) next++
    const closer = closers[next] ?? text.length
    if (index < copied || closer === text.length || places.of('\n', index) < closer) continue
    parts.push(text.slice(copied, index), text.slice(index + 1, closer))
    copied = closer + 1
  }
  return parts.join('') + text.slice(copied)
}
