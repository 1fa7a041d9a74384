import { decodeHtmlEntities } from '@quendal/rich-content/source/html-text/entities'

/** A handler that the page's author has written into markup. */
export interface WrittenHandler {
  /** As "onclick"; "href" or "action" for an address with a script. Nothing for words that a part of the page makes a handler of. */
  readonly name: string
  /** Matches its text, with data wherever the author lets something be filled in. Groups are names of functions. */
  readonly pattern: string
}

/** What pages replace in markup of theirs, as in `archive('{{id}}')`. */
const PLACE = /\{\{[^{}]+\}\}|\$?\{\w+\}|__\w+__|%\w+%/

/** Longer ones are not looked for. It also keeps the time short that a hostile page takes. */
const MOST_SIGNS = 1500

const ATTRIBUTE = /(?<=[\s"'`/]|\\[nt])(on[a-z]+|href|action)\s*=\s*(\\?["']|(?=[\w$]))/gi
/** As in `{ onclick: 'save()' }`, or `setAttribute('onclick', 'save()')`. */
const PROPERTY = /\b(on[a-z]+)["'`]?\s*[:,]\s*(["'`])/gi
/** As in `button('Archive', "archive('" + id + "')")`. */
const WORDS = /["'`](?=[\w$.]+\()/g

const ESCAPED: Readonly<Record<string, string>> = { n: '\n', r: '\r', t: '\t' }

/** Such as `/['"]/g`, whose quotes begin no text. */
const EXPRESSION = /\/(?![*/])(?:[^\\/[\n]|\\.|\[(?:[^\]\\\n]|\\.)*\])+\//y

/** Where an expression within a text ends: at the bracket that closes it, or where the next text of a sum begins. */
function endOfExpression(source: string, from: number, isSum: boolean): number {
  let depth = 0
  let last = ''
  for (let at = from; at < source.length && at < from + MOST_SIGNS; at++) {
    const sign = source.charAt(at)
    EXPRESSION.lastIndex = at
    if (/^[(,=:?&|!]?$/.test(last) && EXPRESSION.test(source)) at = EXPRESSION.lastIndex - 1
    else if (/["'`]/.test(sign)) {
      if (isSum && depth === 0 && last === '+') return at
      do at += source[at] === '\\' ? 2 : 1
      while (at < source.length && source[at] !== sign)
    } else if (/[([{]/.test(sign)) depth += 1
    else if (/[)\]}]/.test(sign)) {
      if (depth === 0) return isSum ? -1 : at
      depth -= 1
    } else if (isSum && depth === 0 && /[;,]/.test(sign)) return -1
    if (/\S/.test(sign)) last = sign
  }
  return -1
}

/**
 * What the author has written from there on, in pieces between which something is filled in. It stands in a text of a script with
 * these quotes, or in markup. Without an `end` it is all of that text.
 */
function piecesFrom(source: string, from: number, quotes: string, end?: string): readonly string[] | undefined {
  const pieces = ['']
  const add = (text: string) => pieces.push(pieces.pop() + text)
  let quote = quotes
  for (let at = from; at < source.length && at < from + MOST_SIGNS; at++) {
    const sign = source.charAt(at)
    if (end === '' ? /[\s>]/.test(sign) : end && source.startsWith(end, at)) return pieces
    if (quote && sign === '\\') {
      at += 1
      add(ESCAPED[source.charAt(at)] ?? source.charAt(at))
    } else if (quote === '`' && source.startsWith('${', at)) {
      at = endOfExpression(source, at + 2, false)
      if (at < 0) return undefined
      pieces.push('')
    } else if (sign === quote) {
      const goesOn = /^\s*\+/.test(source.slice(at + 1, at + 99))
      if (!goesOn) return end === undefined ? pieces : undefined
      at = endOfExpression(source, at + 1, true)
      if (at < 0) return undefined
      quote = source.charAt(at)
      pieces.push('')
    } else add(sign)
  }
  return undefined
}

const inQuotes = (quote: string) => String.raw`(?:[^${quote}\\\n\r${quote === '`' ? '$' : ''}]|\\[^\n\r])*`
const TEXT = `"${inQuotes('"')}"|'${inQuotes("'")}'`
/** Only a name in double quotes has a value, as in JSON. Others would come from a text that has ended its own quotes. */
const MEMBER = String.raw`"${inQuotes('"')}"(?::\s*)?|'${inQuotes("'")}'`
const VALUE = String.raw`(?:${TEXT}|-?[\w$.]+(?:[-+]\d+)?|[[{](?:${MEMBER}|[\w$.,[\]{}+-])*[\]}])`
/** Numbers, words, texts, and lists of them as JSON: nothing that calls or changes anything. */
const DATA = `(?:, ?)?${VALUE}?`
const FUNCTION = String.raw`([\w$]+)`
const GIVEN = String.raw`(?:${MEMBER}|,\s*|[\w$.[\]{}]|[-+](?=\d))*`
/**
 * As a page may put it together of any parts. Where the author writes the quotes, as in `pay('${name}', '${id}')`, a name with quotes
 * of its own would hand on the id of another row.
 */
const callOf = (quoted: ReadonlySet<string>): WrittenHandler => ({
  name: '',
  pattern: String.raw`^\s*(?!(?:${Array.from(quoted, RegExp.escape).join('|')})\()${FUNCTION}\(${GIVEN}\);?\s*$`,
})
/** What stands in such a text would run. */
const RUNS_TEXT = /\b(?:eval|Function|setTimeout|setInterval)\s*\(\s*["'`]/

function patternOf(pieces: readonly string[]): string | undefined {
  const written = pieces.join('')
  if (pieces.length > 1 && (!/\w/.test(written) || RUNS_TEXT.test(written))) return undefined
  let pattern = ''
  let quote = ''
  for (const [index, piece] of pieces.entries()) {
    if (index > 0) pattern += quote ? inQuotes(quote) : /^\s*[(`]/.test(piece) ? FUNCTION : DATA
    pattern += RegExp.escape(piece)
    for (let at = 0; at < piece.length; at++) {
      const sign = piece.charAt(at)
      if (quote && sign === '\\') at += 1
      else if (quote) quote = sign === quote ? '' : quote
      else if (/["'`]/.test(sign)) quote = sign
      // An expression may have quotes, so nobody knows for certain what is a text behind it. A quotient has none.
      else if (sign === '/' && pieces.length > 1 && !/[\w$\]]\s*\/[\s\d]$/.test(piece.slice(0, at + 2)))
        return undefined
    }
  }
  return `^${pattern}$`
}

/** All handlers in the markup of a page, and in what its scripts write. */
export function writtenHandlers(html: string): readonly WrittenHandler[] {
  const found = new Map<string, WrittenHandler>()
  /** Functions whose texts stand in quotes of the author. */
  const quoted = new Set<string>()
  function add(name: string, pieces: readonly string[] | undefined): void {
    const texts = pieces?.flatMap((piece) => decodeHtmlEntities(piece).split(PLACE))
    if (!texts) return
    if (/^(?:action|href)$/.test(name)) {
      const [, first] = /^\s*javascript:(.*)/is.exec(texts[0] ?? '') ?? []
      if (first === undefined) return
      texts[0] = first.replaceAll('%20', ' ')
    }
    const pattern = patternOf(texts)
    if (pattern === undefined) return
    found.set(name + pattern, { name, pattern })
    const [, called] = /^\s*([\w$]+)\(/.exec(texts[0] ?? '') ?? []
    if (called && pattern.replaceAll(DATA, '').includes('(?:[^')) quoted.add(called)
  }
  for (const { 0: start, 1: name = '', 2: end = '', index } of html.matchAll(ATTRIBUTE)) {
    // It may stand in markup, or in any kind of text. Read as another one, it makes no sense, and matches nothing.
    for (const quotes of ['', '`', '"', "'"]) {
      if (quotes !== end) add(name.toLowerCase(), piecesFrom(html, index + start.length, quotes, end))
    }
  }
  for (const { 0: start, 1: name = '', 2: quote = '', index } of html.matchAll(PROPERTY)) {
    add(name.toLowerCase(), piecesFrom(html, index + start.length, quote))
  }
  for (const { 0: quote, index } of html.matchAll(WORDS)) add('', piecesFrom(html, index + 1, quote))
  return [...found.values(), callOf(quoted)]
}
