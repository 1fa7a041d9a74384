import { backtickRunLength, FenceReader, parseFenceOpener } from './code-ranges'
import { isEscaped } from './code-ranges/escapes'

interface XmlAttribute {
  readonly name: string
  /** What stands between the quotes, as written. */
  readonly value: string
}

export interface XmlTag {
  readonly tagName: string
  /** The whole tag, from `<` to `>`. */
  readonly raw: string
  readonly isClosing: boolean
  readonly isSelfClosing: boolean
  readonly attributes: readonly XmlAttribute[]
}

/** Where the next quote of this kind stands, at or after the offset; -1 when there is none. */
export type QuoteFinder = (quote: string, from: number) => number

const TAG_START = /<(\/?)([A-Za-z_][\w.:-]*)/y
/** What may stand next in an opening tag: its end, or an attribute up to the quote before its value. */
const TAG_PART = /\s*(?:>|(\/)\s*>|([\w.:-]+)\s*=\s*(["']))/y
const CLOSING_TAG_END = /\s*>/y

/** The tag that begins at the offset. All its attributes have quoted values, or it is no tag. */
export function parseXmlTag(text: string, at: number, findQuote?: QuoteFinder): XmlTag | null {
  TAG_START.lastIndex = at
  const [, slash, tagName] = TAG_START.exec(text) ?? []
  if (tagName === undefined) return null
  const isClosing = slash === '/'
  const part = isClosing ? CLOSING_TAG_END : TAG_PART
  const attributes: XmlAttribute[] = []
  part.lastIndex = TAG_START.lastIndex
  for (;;) {
    const found = part.exec(text)
    if (!found) return null
    const [, end, name, quote] = found
    if (name === undefined || quote === undefined) {
      return { tagName, raw: text.slice(at, part.lastIndex), isClosing, isSelfClosing: end === '/', attributes }
    }
    const start = part.lastIndex
    const close = findQuote ? findQuote(quote, start) : text.indexOf(quote, start)
    if (close === -1) return null
    attributes.push({ name, value: text.slice(start, close) })
    part.lastIndex = close + 1
  }
}

/** Follows how deep elements of one name are nested, line by line. Tags in code and comments don't count. */
export class XmlDepthTracker {
  readonly rootTag: string
  #depth = 0
  #lowest = Number.POSITIVE_INFINITY
  /** What ends the comment or the section of characters that is open. */
  #terminator: string | undefined
  /** How long the run is that opened the inline code; 0 outside of any. */
  #codeTicks = 0
  #fence: FenceReader | undefined

  constructor(rootTag: string) {
    this.rootTag = rootTag
  }

  /** Where the line goes on behind the tag that leaves no such element open; nothing when none does. */
  consumeLine(line: string, from = 0): number | null {
    if (this.#fence) {
      if (this.#fence.feed(line)) this.#fence = undefined
      return null
    }
    const opener = this.#isNeutral() ? parseFenceOpener(line) : null
    if (opener) {
      this.#fence = new FenceReader(opener)
      return null
    }

    let at = from
    while (at < line.length) {
      if (this.#terminator) {
        const end = line.indexOf(this.#terminator, at)
        if (end === -1) return null
        at = end + this.#terminator.length
        this.#terminator = undefined
      } else if (line[at] === '`' && (this.#codeTicks > 0 || !isEscaped(line, at))) {
        const ticks = backtickRunLength(line, at)
        if (this.#codeTicks === 0) this.#codeTicks = ticks
        else if (this.#codeTicks === ticks) this.#codeTicks = 0
        at += ticks
      } else if (this.#codeTicks > 0 || line[at] !== '<') {
        at++
      } else if (line.startsWith('<!--', at)) {
        this.#terminator = '-->'
        at += 4
      } else if (line.startsWith('<![CDATA[', at)) {
        this.#terminator = ']]>'
        at += 9
      } else {
        const tag = parseXmlTag(line, at)
        at += tag?.raw.length ?? 1
        if (tag?.tagName === this.rootTag && this.#count(tag) === 0) return at
      }
    }
    return null
  }

  /** How many such elements are open; nothing inside a fence, a comment or inline code. */
  neutralDepth(): number | null {
    return this.#fence || !this.#isNeutral() ? null : this.#depth
  }

  /** The lowest depth since this was last asked. */
  markLowest(): number {
    const lowest = this.#lowest
    this.#lowest = Number.POSITIVE_INFINITY
    return lowest
  }

  #isNeutral() {
    return !this.#terminator && this.#codeTicks === 0
  }

  #count({ isClosing, isSelfClosing }: XmlTag): number {
    if (isClosing) this.#depth--
    else if (!isSelfClosing) this.#depth++
    this.#lowest = Math.min(this.#lowest, this.#depth)
    return this.#depth
  }
}
