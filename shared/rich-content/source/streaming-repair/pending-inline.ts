import { isInFormula } from './pending-math'
import { isInCode, isInFence, isInLineCode, lastLineStart, openTicks, type RepairHandler } from './places'
import { trailingBracketTail } from './tails'

/** What stands before a bracket that begins no link: that of a directive, or of a callout with its sign. */
const OTHER_BRACKET = /:[A-Za-z][\w-]*$|^[ \t]{0,3}>[ \t]*$/

/** The same where the words go over several lines. */
const TAIL_OVER_LINES = /(?<!\\)\[((?:[^[\]\n]+\n){1,2}[^[\]\n]+)\](?:\[[^[\]\n]*)?$/

function withoutBracketsOverLines(text: string): string {
  const tail = text.endsWith(']') || text.includes('][', lastLineStart(text)) ? TAIL_OVER_LINES.exec(text) : null
  return tail && !isInCode(text, tail.index) ? text.slice(0, tail.index) + tail[1] : text
}

export const pendingBracketedTail: RepairHandler = {
  name: 'orvek-pending-bracketed-tail',
  priority: 1,
  handle(text) {
    const tail = trailingBracketTail(text)
    if (!tail) return withoutBracketsOverLines(text)
    if (/^[[^]/.test(tail.label) || text[tail.index - 1] === '\\') return text
    // Code in a link's words may hold brackets of its own.
    if (isInCode(text, tail.index + tail.bang.length + tail.label.length + 1)) return text
    if (OTHER_BRACKET.test(text.slice(lastLineStart(text), tail.index))) return text
    return text.slice(0, tail.index) + (tail.bang ? '' : tail.label)
  },
}

type Rewrite = readonly [RegExp, (match: RegExpExecArray) => string]

const OPEN_WIKI_LINK = /(!?)\[\[([^[\]|\n]*)(?:\|([^[\]\n]*))?\]?$/
const OPEN_DIRECTIVE = /:(?:span|mark|kbd|abbr|sup|sub)\[([^[\]\n]*)(?:\](\{[^}\n]*)?)?$/
const OPEN_FOOTNOTE = /\[\^[^\]\s]*$/
const OPEN_EMOJI = /(^|[\s(]):[a-z0-9_+-]*$/
/** A picture whose link has no address yet. */
const OPEN_PICTURE_LINK = /\[(!\[[^[\]\n]*\]\([^()\n]*\))\]$/
/** A picture, perhaps within a link, without its whole address. */
const OPEN_PICTURE = /\[?!\[[^[\]\n]*(?:\]\([^()\n]*)?$/
const OPEN_MARK = /(?<![=\\])==(?![\s=])([^=\n]+)=?$/

const REWRITES: readonly Rewrite[] = [
  [OPEN_WIKI_LINK, ([, bang, target = '', alias]) => (bang ? '' : alias || target)],
  // A whole one may stand as it is.
  [OPEN_DIRECTIVE, ([whole, label = '', attributes]) => (attributes || !whole.endsWith(']') ? label : whole)],
  [OPEN_FOOTNOTE, () => ''],
  [OPEN_PICTURE, () => ''],
  [OPEN_PICTURE_LINK, ([, picture = '']) => picture],
  [OPEN_EMOJI, ([, before = '']) => before],
  [OPEN_MARK, ([whole, marked = '']) => (marked.trim() === '' || /\s$/.test(marked) ? whole : `==${marked}==`)],
]

/** What may still become a sign of our own syntax. It takes a word or less, so it is held back until that is known. */
const SIGNS_SO_FAR: readonly RegExp[] = [
  // A variable.
  /\{(?:\{[^{}\n]{0,100}\}?)?$/,
  // A mark.
  /(?<![^\s(])==?$/,
  // A reference to a figure or formula, or a page break.
  /(?<![\p{L}\p{N}_@])@(?:fig|tbl|eq|sec)(?::[\p{L}\p{N}_.-]*)?$/u,
  // The library doubles a backslash at the very end before it asks.
  /(?<!\\)\\(?:\\|[a-z]*(?:\{[^{}\s]*)?)$/,
  // A tag.
  /\\?<$/,
  // A picture.
  /(?<![^\s[(])!$/,
]

/** It shows as a backslash until words follow. */
const LINE_BREAK = /(?<!\\)\\\n$/

const LONGEST_SCRIPT = 20

/**
 * Where the last word opens a raised or lowered text, as in `x^2`; -1 when it opens none. A pattern for this would look back
 * to the word's start from each of its characters.
 */
function openScript(line: string): number {
  const start = Math.max(line.lastIndexOf(' '), line.lastIndexOf('\t')) + 1
  const word = line.slice(start)
  const places = ['^', '~'].flatMap((sign) => {
    const at = word.indexOf(sign)
    const isOpen = at > 0 && word.lastIndexOf(sign) === at && word.length - at <= LONGEST_SCRIPT
    const canBegin = sign === '^' ? /[\p{L}\p{N})]/u : /\p{L}/u
    return isOpen && canBegin.test(word[at - 1] ?? '') ? [start + at] : []
  })
  return places.length === 0 ? -1 : Math.min(...places)
}

export const pendingSigns: RepairHandler = {
  name: 'orvek-pending-signs',
  priority: 4,
  handle(text) {
    const start = lastLineStart(text)
    const line = text.slice(start)
    if (line.trim() === '' && LINE_BREAK.test(text.slice(0, start)) && !isInFence(text, start)) {
      return text.slice(0, start - 2)
    }
    const script = openScript(line)
    const places = [
      ...SIGNS_SO_FAR.map((sign) => line.search(sign)),
      script === -1 || isInFormula(text, start + script) ? -1 : script,
    ].filter((at) => at !== -1)
    const at = start + Math.min(...places)
    return places.length === 0 || isInCode(text, at) ? text : text.slice(0, at)
  },
}

const isOpenComment = (rest: string) => (rest.startsWith('<!--') ? !rest.includes('-->') : '<!--'.startsWith(rest))

const ATTRIBUTE_VALUE = /=\s*(?:"[^"]*(?:"|$)|'[^']*(?:'|$)|[^\s"']*)/g
const MOST_BARE_ATTRIBUTES = 3

/** Whether what follows a `<` may still become a tag or an address. Prose behind a lone `<` soon tells that it won't. */
function mayBecomeTag(rest: string): boolean {
  if (!/^\/?(?:[A-Za-z]|$)/.test(rest) || rest.includes('>') || /\n[ \t]*\n/.test(rest)) return false
  if (!/\s/.test(rest)) return true
  const [name = '', ...attributes] = rest.replace(ATTRIBUTE_VALUE, '=').trimEnd().split(/\s+/)
  const bare = attributes.filter((attribute) => !attribute.includes('='))
  return (
    /^\/?[A-Za-z][\w:-]*$/.test(name) &&
    attributes.every((attribute) => /^[\w:@.-]*=?\/?$/.test(attribute)) &&
    bare.length <= MOST_BARE_ATTRIBUTES
  )
}

/** A character by its name, such as `&amp;`. */
export const pendingCharacter: RepairHandler = {
  name: 'orvek-pending-character',
  priority: 4,
  handle(text) {
    const at = text.search(/(?<!\\)&#?[A-Za-z\d]{0,30}$/)
    return at === -1 || isInCode(text, at) ? text : text.slice(0, at)
  },
}

export const pendingTag: RepairHandler = {
  name: 'orvek-pending-tag',
  priority: 4,
  handle(text) {
    const comment = text.lastIndexOf('<!')
    if (comment !== -1 && isOpenComment(text.slice(comment)) && !isInCode(text, comment)) {
      return text.slice(0, comment)
    }
    const at = text.lastIndexOf('<')
    return at === -1 || text[at - 1] === '\\' || !mayBecomeTag(text.slice(at + 1)) || isInCode(text, at)
      ? text
      : text.slice(0, at)
  },
}

export const pendingInlineSyntax: RepairHandler = {
  name: 'orvek-pending-inline-syntax',
  priority: 3,
  handle(text) {
    const start = lastLineStart(text)
    if (isInFence(text, start)) return text
    const line = REWRITES.reduce((line, [pattern, write]) => {
      const match = pattern.exec(line)
      return match && !isInLineCode(line, match.index) ? line.slice(0, match.index) + write(match) : line
    }, text.slice(start))
    return text.slice(0, start) + line
  },
}

// Each run is tried from its first sign only.
const MARKS_AT_END = /(?<!`)`+[ \t]?$|(?<!\\|(?<!\\)[*_])[*_]+\[?$|(?<=^|[\s([])~+$/
/** Code of nothing but marks, which the library takes for marks around it until more follows. */
const CODE_OF_MARKS = /(?<!`)`+[*_~]+`*[ \t]?$/

const TICKS_AT_END = /(?<!`)(`+)[ \t]?$/

/** Where backticks stand at the end of code that don't close it: they begin to, or are a part of it. -1 when none do. */
function ticksInCode(line: string): number {
  const run = TICKS_AT_END.exec(line)
  const open = run ? openTicks(line, run.index) : 0
  if (!run || open === 0) return -1
  const isCloser = run[1]?.length === open && !/`[ \t]*$/.test(line.slice(0, run.index))
  return isCloser ? -1 : run.index
}

/** Where the marks begin that the line ends with; nothing when it ends with none. */
function marksAtEnd(line: string): number | undefined {
  const inCode = ticksInCode(line)
  if (inCode !== -1) return inCode
  const places = [line.search(CODE_OF_MARKS), line.search(MARKS_AT_END)]
  return places.find((place) => place !== -1 && !isInLineCode(line, place))
}

/** Behind marks that go others may stand, as in bold code. More of them are no marks any more. */
const MOST_RUNS = 4

/**
 * Marks at the end may open something, or be the first half of a closing pair. The library takes such halves for other
 * marks; without them it closes all that is open by itself.
 */
export const pendingMarks: RepairHandler = {
  name: 'orvek-pending-marks',
  priority: 7,
  handle(text) {
    const start = lastLineStart(text)
    if (isInFence(text, start)) return text
    let line = text.slice(start)
    for (let run = 0; run < MOST_RUNS; run++) line = line.slice(0, marksAtEnd(line))
    return text.slice(0, start) + line
  },
}

const MARKS_SO_FAR = /(^|\s)[*_~`]+$/

export const pendingEmptyEmphasis: RepairHandler = {
  name: 'orvek-pending-empty-emphasis',
  priority: 200,
  handle(text) {
    if (!'*_~`'.includes(text.at(-1) ?? ' ')) return text
    const start = lastLineStart(text)
    const match = MARKS_SO_FAR.exec(text.slice(start))
    if (!match) return text
    const at = start + match.index + (match[1]?.length ?? 0)
    return isInCode(text, at) ? text : text.slice(0, at)
  },
}
