import { findCodeRanges } from '@quendal/rich-content/code-ranges'
import { indexFrom } from '@quendal/rich-content/code-ranges/positions'
import { isJsonFence } from '@quendal/rich-content/kind-json/kind-signals'
import { parseXmlTag, type QuoteFinder } from '@quendal/rich-content/xml-tag'
import type { Range } from './ranges'

const SECTIONS = [
  ['<!--', '-->'],
  ['<![CDATA[', ']]>'],
] as const

/** A tag that the text's end cuts off shows within so many characters that it is one. */
const TAG_START_LENGTH = 64
const TAG_START = /^<[A-Za-z_][\w.:-]*\s/

/** Where a text stands as it is: in code, comments, sections of characters and tags. */
export function literalContexts(text: string, liftJsonFences = false): Range[] {
  const code = findCodeRanges(text).filter(
    ({ kind, start, end }) => !(liftJsonFences && kind === 'fence' && isJsonFence(text, start, end)),
  )
  const tags = new Tags(text)
  const contexts: Range[] = []
  let at = 0
  let nextCode = 0
  let bracket = text.indexOf('<')
  while (at < text.length) {
    while ((code[nextCode]?.start ?? text.length) < at) nextCode++
    if (bracket !== -1 && bracket < at) bracket = text.indexOf('<', at)
    const range = code[nextCode]
    if (range && (bracket === -1 || range.start <= bracket)) {
      contexts.push(range)
      at = range.end
    } else if (bracket === -1) {
      break
    } else {
      const end = sectionEnd(text, bracket) ?? tags.endOf(bracket)
      if (end !== undefined) contexts.push({ start: bracket, end })
      at = end ?? bracket + 1
    }
  }
  return contexts
}

function sectionEnd(text: string, at: number): number | undefined {
  const section = SECTIONS.find(([opener]) => text.startsWith(opener, at))
  if (!section) return undefined
  const [opener, closer] = section
  const end = text.indexOf(closer, at + opener.length)
  return end === -1 ? text.length : end + closer.length
}

/** The tags of a text. What all of them need to know is looked up once. */
class Tags {
  readonly #text: string
  readonly #quotes = new Map<string, readonly number[]>()
  #openEnds: { readonly places: readonly number[]; readonly isClosed: readonly boolean[] } | undefined

  constructor(text: string) {
    this.#text = text
  }

  /** Where the tag ends that begins at the offset: the text's end for one that is still being written. */
  endOf(at: number): number | undefined {
    const tag = parseXmlTag(this.#text, at, this.#findQuote)
    if (tag) return at + tag.raw.length
    const isCutOff = TAG_START.test(this.#text.slice(at, at + TAG_START_LENGTH)) && !this.#isClosedBehind(at)
    return isCutOff ? this.#text.length : undefined
  }

  readonly #findQuote: QuoteFinder = (quote, from) => {
    const known = this.#quotes.get(quote) ?? [...this.#text.matchAll(new RegExp(quote, 'g'))].map(({ index }) => index)
    this.#quotes.set(quote, known)
    return known[indexFrom(known, from)] ?? -1
  }

  /** Whether a closing bracket follows anywhere outside of quotes that begin behind the offset. */
  #isClosedBehind(at: number): boolean {
    this.#openEnds ??= this.#readFromEnd()
    const { places, isClosed } = this.#openEnds
    return isClosed[indexFrom(places, at)] ?? false
  }

  #readFromEnd() {
    const signs = [...this.#text.matchAll(/[>"']/g)]
    const isClosed = new Array<boolean>(signs.length + 1).fill(false)
    /** For each kind of quote: whether a closing bracket follows behind the next one, outside of quotes. */
    const behindQuote = new Map<string, boolean>()
    for (let index = signs.length - 1; index >= 0; index--) {
      const [sign = ''] = signs[index] ?? []
      isClosed[index] = sign === '>' || (behindQuote.get(sign) ?? false)
      if (sign !== '>') behindQuote.set(sign, isClosed[index + 1] ?? false)
    }
    return { places: signs.map(({ index }) => index), isClosed }
  }
}
