/*
 * Finds where a text holds objects that name a kind, the larger JSON values around them, and
 * stretches that name a kind but cannot be read. Each search walks the opening signs from left to
 * right behind the front matter and moves the `lastIndex` of its expression past what it has dealt
 * with, so results rise and do not overlap. `rangeFinder` depends on that order, since its pointer
 * only moves forward, and so each search makes its own finder. `findKindJsonValues` widens the
 * objects of `findKindObjects`, while `findBrokenKindJson` starts from the places of the keys.
 */
import { parseJson } from '@quendal/kit/parse-json'
import { endOfString } from '@quendal/rich-content/json-text/quoted-parts'
import { JsonValues } from '@quendal/rich-content/json-text/reader/json-values'
import { NEARLY_JSON, NOTATIONS } from '@quendal/rich-content/json-text/reader/rules'
import { frontMatterEnd, kindCodeRanges } from '@quendal/rich-content/kind-json/kind-signals'
import { KIND_KEY } from '@quendal/rich-content/kind-key'
import { Brackets } from '@quendal/rich-content/scanner/brackets'
import { literalContexts } from './literal-contexts'
import { type Range, rangeFinder } from './ranges'

interface FindOptions {
  /** Passes over code, comments and tags. */
  readonly excludeLiteralContexts?: boolean
}

interface KindObject extends Range {
  readonly content: string
  readonly kind: string
}

export interface KindValue extends Range {
  readonly content: string
  readonly value: unknown
}

/** The whole objects of a text that name their kinds. */
export function findKindObjects(
  text: string,
  {
    excludeLiteralContexts = false,
    liftJsonFences = false,
    excludeQuotedSource = false,
  }: FindOptions & { readonly liftJsonFences?: boolean; readonly excludeQuotedSource?: boolean } = {},
): KindObject[] {
  const excludedEnd = rangeFinder([
    ...(excludeLiteralContexts ? literalContexts(text, liftJsonFences) : []),
    ...(excludeQuotedSource ? kindCodeRanges(text) : []),
  ])
  const found: KindObject[] = []
  const json = new JsonValues(text)
  let members: MemberScan | undefined
  /** Up to here the text belongs to groups that were entered, so what stands in quotes is a string. */
  let enteredEnd = 0
  const signs = /["{]/g
  signs.lastIndex = frontMatterEnd(text)
  for (let sign = signs.exec(text); sign; sign = signs.exec(text)) {
    const at = sign.index
    const excluded = excludedEnd(at)
    if (excluded !== -1) {
      signs.lastIndex = excluded
      continue
    }
    if (sign[0] === '"') {
      // A quote in prose may stand alone, so it begins a string only inside an entered group.
      // There the whole string is jumped, and a brace in it, as in `"{": 1`, opens nothing.
      const end = at < enteredEnd ? endOfString(text, at) : -1
      if (end !== -1) signs.lastIndex = end
      continue
    }
    const object = json.objectAt(at)
    if (object?.kind?.trim()) {
      const { end, kind } = object
      found.push({ start: at, end, content: text.slice(at, end), kind })
      signs.lastIndex = end
      continue
    }
    members ??= new MemberScan(text)
    // A broken object that names a kind is passed over whole, so kinds nested in it are not
    // reported. One that names none, or a readable object without a kind, is entered and searched
    // further.
    const end = object ? undefined : members.endOfKind(at)
    // The end may be the place where a scan broke off, so at least one character is passed to keep
    // the loop moving.
    if (end !== undefined) signs.lastIndex = Math.max(end, at + 1)
    else enteredEnd = Math.max(enteredEnd, members.groupEnd(at))
  }
  return found
}

/** Reads the members of objects that are no JSON, to see how far one reaches that names its kind. */
class MemberScan {
  readonly #text: string
  readonly #brackets: Brackets
  readonly #scans: JsonValues

  constructor(text: string) {
    this.#text = text
    this.#brackets = new Brackets(text, [0])
    this.#scans = new JsonValues(text, NOTATIONS.json)
  }

  /** Right behind the bracket that closes the one at the offset; -1 when none does. */
  groupEnd(at: number): number {
    return this.#brackets.endOf(at)
  }

  /** Where the object ends, or where it breaks off; nothing when it names no kind before that. */
  endOfKind(start: number): number | undefined {
    const bound = this.#boundOf(start)
    let namesKind = false
    // After a kind was named, a break yields the bound: `{"__kind":"a",}` breaks at the brace
    // behind the comma, and the bound lies right behind that brace.
    const brokenEnd = () => (namesKind ? bound : undefined)
    for (let at = this.#solid(start + 1); ; at = this.#solid(at + 1)) {
      const keyEnd = this.#text[at] === '"' ? endOfString(this.#text, at) : -1
      const colon = this.#solid(keyEnd)
      const valueStart = this.#solid(colon + 1)
      if (keyEnd === -1 || this.#text[colon] !== ':') return brokenEnd()
      const valueEnd = this.#valueEnd(valueStart)
      const key = parseJson(this.#text.slice(at, keyEnd))
      if (valueEnd === -1 || valueEnd > bound || key === undefined) return brokenEnd()
      if (key === KIND_KEY) {
        const kind = parseJson(this.#text.slice(valueStart, valueEnd))
        if (kind === undefined) return brokenEnd()
        // The last of several such keys decides, as in `JSON.parse`: a blank second one takes the
        // name away again.
        namesKind = typeof kind === 'string' && kind.trim() !== ''
      }
      at = this.#solid(valueEnd)
      if (this.#text[at] === '}') return namesKind ? at + 1 : undefined
      if (this.#text[at] !== ',') return brokenEnd()
    }
  }

  /**
   * The closing bracket decides first. Without one, the object reaches to where strict JSON
   * breaks, or to the text's end if it is merely unfinished.
   */
  #boundOf(start: number): number {
    const end = this.groupEnd(start)
    if (end !== -1) return end
    const scan = this.#scans.at(start)
    return scan.status === 'broken' ? scan.cut : this.#text.length
  }

  #solid(from: number): number {
    let at = from
    while (at < this.#text.length && /\s/.test(this.#text.charAt(at))) at++
    return at
  }

  #valueEnd(at: number): number {
    const char = this.#text.charAt(at)
    if (char === '"') return endOfString(this.#text, at)
    if (char === '{' || char === '[') return this.groupEnd(at)
    // The expression is sticky and shared, so its start must be set before each test.
    LITERAL.lastIndex = at
    return LITERAL.test(this.#text) ? LITERAL.lastIndex : -1
  }
}

/**
 * The lookahead keeps a literal from ending inside a longer word: `12,` gives `12`, while `12x`
 * and `01` give nothing.
 */
const LITERAL = /(?:true|false|null|-?(?:0|[1-9]\d*)(?:\.\d+)?(?:[eE][+-]?\d+)?)(?=[\s,}\]]|$)/y

/** The values of a text that are or hold a kind, each as large as it is. */
export function findKindJsonValues(text: string, { excludeLiteralContexts = false }: FindOptions = {}): KindValue[] {
  const excludedEnd = rangeFinder(excludeLiteralContexts ? literalContexts(text) : [])
  const json = new JsonValues(text)
  const found: KindValue[] = []
  const openers = /[{[]/g
  openers.lastIndex = frontMatterEnd(text)
  for (const object of findKindObjects(text, { excludeLiteralContexts })) {
    // This object already lies in the value found last, like the second one in an array of two.
    if (object.start < openers.lastIndex) continue
    let { start, end } = object
    // Openers come from left to right, so the first group that reaches over the object is the
    // outermost. Taking its start ends the loop.
    for (let opener = openers.exec(text); opener && opener.index < start; opener = openers.exec(text)) {
      const outerEnd = excludedEnd(opener.index) === -1 ? (json.groupAt(opener.index)?.end ?? -1) : -1
      if (outerEnd >= end) [start, end] = [opener.index, outerEnd]
    }
    const content = text.slice(start, end)
    found.push({ start, end, content, value: parseJson(content) })
    openers.lastIndex = end
  }
  return found
}

interface BrokenKind extends Range {
  readonly content: string
}

/**
 * The lookbehind stands behind the quote and rejects one that a backslash escapes, which belongs
 * to a string's content.
 */
const PLAIN_KEYS = /"(?<!\\")__kind"\s*:/g

/** The stretches of a text that name a kind and cannot be read as JSON. */
export function findBrokenKindJson(text: string, { excludeLiteralContexts = false }: FindOptions = {}): BrokenKind[] {
  const keys = [...text.matchAll(PLAIN_KEYS)].map(({ index }) => index)
  if (keys.length === 0) return []
  const excludedEnd = rangeFinder(excludeLiteralContexts ? literalContexts(text) : [])
  const scans = new JsonValues(text, NOTATIONS.json)
  const json = new JsonValues(text)
  const nearlyJson = new JsonValues(text, NEARLY_JSON)
  const found: BrokenKind[] = []
  const openers = /[{[]/g
  openers.lastIndex = frontMatterEnd(text)
  let nextKey = 0
  for (let opener = openers.exec(text); opener; opener = openers.exec(text)) {
    const start = opener.index
    const excluded = excludedEnd(start)
    if (excluded !== -1) {
      openers.lastIndex = excluded
      continue
    }
    while ((keys[nextKey] ?? text.length) < start) nextKey++
    const key = keys[nextKey]
    // No key follows, so neither this opener nor a later one can hold one.
    if (key === undefined) break

    const scan = scans.at(start)
    const whole = json.groupAt(start)
    let end: number | undefined
    if (whole) openers.lastIndex = whole.end
    else if (scan.status === 'prefix') end = text.length
    else if (scan.status === 'complete') end = scan.end
    else if (scan.at > key) end = nearlyJson.groupAt(start)?.end ?? scan.cut
    // The position stays right behind this opener, so groups inside it still get their turn.
    if (end === undefined || end <= key) continue
    found.push({ start, end, content: text.slice(start, end) })
    openers.lastIndex = end
  }
  return found
}
