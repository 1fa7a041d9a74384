import { parseJson } from '@quendal/kit/parse-json'
import type { CodeRange } from '../code-ranges'
import { bisect } from '../code-ranges/positions'
import { endOfString } from '../json-text/quoted-parts'
import { JsonValues, scanJsonValue } from '../json-text/reader/json-values'
import { NEARLY_JSON } from '../json-text/reader/rules'
import { cleanKindKeys, decode, type KindJsonFamily, notationOf, type Writing, writingOf } from './decoding'
import { type AnyFormKey, findAnyFormKey, mentionsKind, mentionsKindKey, withoutInvisible } from './key-forms'
import { isKindJsonText, kindCodeRanges, startsJson } from './kind-signals'
import { dictReprToJson, ifJson, objectLiteralToJson } from './object-texts'
import { literalTokens } from './quoted'

/** An object in a text that names its kind. */
export interface KindJsonSpan {
  readonly start: number
  readonly end: number
  /** What is replaced to make plain JSON of it: the key alone when nothing else is amiss. */
  readonly rewriteStart: number
  readonly rewriteEnd: number
  /** The key as it should be, for an object of which only that has to change. */
  readonly keyText?: string
  readonly family: KindJsonFamily
  /** It closes, or stops at something that can't go on with it, or the text ends inside it. */
  readonly status: 'complete' | 'broken' | 'prefix'
  /** The object without what its writing added, as far as it is whole. */
  readonly decoded: string
  readonly markdown: boolean
}

type DecodedSpan = Pick<KindJsonSpan, 'family' | 'decoded'>

const MOST_SPANS = 2000
const FIRST_WINDOW = 128
const WINDOW_GROWTH = 4
/** A break so near to a window's end may only be the window's. */
const WINDOW_EDGE = 16
/** How much may be read again because of broken objects, for each character of the text and on top. */
const REREAD_PER_CHARACTER = 4
const REREAD_AT_LEAST = 65_536

/** The objects of a text that name their kinds: those in plain JSON, or in all ways of writing. */
export function findKindJsonSpans(
  text: string,
  { families, from = 0 }: { readonly families?: 'all'; readonly from?: number } = {},
): KindJsonSpan[] {
  const spans: KindJsonSpan[] = []
  if (!mentionsKind(text)) return spans

  const budget = { left: text.length * REREAD_PER_CHARACTER + REREAD_AT_LEAST }
  let code: readonly CodeRange[] | undefined
  let spanFloor = from
  let braceFloor = from
  let brace = -1
  let nextBrace = text.indexOf('{', from)
  for (let key = findAnyFormKey(text, from); key; key = findAnyFormKey(text, Math.max(key.end, spanFloor))) {
    for (; nextBrace !== -1 && nextBrace < key.start; nextBrace = text.indexOf('{', nextBrace + 1)) brace = nextBrace
    if (key.start < spanFloor || brace < Math.max(spanFloor, braceFloor)) continue
    const writing = writingOf(key)
    if (families !== 'all' && writing.family !== 'lifted' && writing.family !== 'markdown') continue
    code ??= kindCodeRanges(text)
    if (isInside(code, key.start) || isInside(code, brace)) continue

    const found = readObject(text, brace, key.start, writing, budget)
    if (!found) {
      braceFloor = brace + 1
      continue
    }
    spans.push({ start: brace, ...found, ...rewriteOf(text, key, brace, found.end, writing), ...writing })
    spanFloor = found.end
    if (found.status === 'prefix' || spans.length === MOST_SPANS) break
  }
  return spans
}

function rewriteOf(text: string, key: AnyFormKey, start: number, end: number, { family, markdown }: Writing) {
  if (family !== 'lifted' || markdown) return { rewriteStart: start, rewriteEnd: end }
  return {
    rewriteStart: key.start,
    rewriteEnd: key.end,
    keyText: withoutInvisible(text.slice(key.start, key.end)),
  }
}

function isInside(ranges: readonly CodeRange[], at: number): boolean {
  const behind = bisect(ranges.length, (index) => (ranges[index]?.start ?? 0) <= at)
  return (ranges[behind - 1]?.end ?? 0) > at
}

type Found = Pick<KindJsonSpan, 'end' | 'status' | 'decoded'>

/** The object that the brace opens, if the key is one of its own. Decoded in growing windows, since most are short. */
function readObject(
  text: string,
  brace: number,
  keyStart: number,
  writing: Writing,
  budget: { left: number },
): Found | undefined {
  const notation = notationOf(writing.family)
  for (let size = FIRST_WINDOW; ; size *= WINDOW_GROWTH) {
    const isWhole = brace + size >= text.length
    const decoded = decode(text.slice(brace, brace + size), writing)
    const keyPlace = decoded.placeOf(keyStart - brace)
    const found = (status: KindJsonSpan['status'], place: number): Found | undefined =>
      place <= keyPlace
        ? undefined
        : { status, end: brace + decoded.sourceOf(place), decoded: cleanKindKeys(decoded.text.slice(0, place)) }

    const scan = scanJsonValue(decoded.text, notation)
    if (scan.status === 'complete') return found('complete', scan.end)
    if (scan.status === 'prefix') {
      if (isWhole) return found('prefix', decoded.text.length)
      continue
    }
    const breakAt = decoded.sourceOf(scan.at)
    if (!isWhole && size - breakAt <= WINDOW_EDGE) continue
    if (!scan.prose) {
      const end = balancedEnd(decoded.text, notation === 'json' ? '"' : `"'`)
      const reread = size - scan.at
      if (end === -1 && !isWhole && budget.left > reread) {
        budget.left -= reread
        continue
      }
      if (end > keyPlace && (notation !== 'json' || isNearlyJson(decoded.text.slice(0, end))))
        return found('complete', end)
    }
    const isDangling = isWhole && /^(?:\\+"?|&#?[A-Za-z\d]{0,6})$/.test(text.slice(brace + breakAt))
    if (isDangling) return scan.at <= keyPlace ? undefined : found('prefix', decoded.text.length)
    return found('broken', scan.cut)
  }
}

const isNearlyJson = (text: string) => new JsonValues(text, NEARLY_JSON).groupAt(0)?.end === text.length

/** Where the brackets are closed that the text begins with; -1 when they aren't, or not in their order. */
function balancedEnd(text: string, quotes: string): number {
  const closers: string[] = []
  for (let at = 0; at < text.length; at++) {
    const char = text.charAt(at)
    if (char === '{' || char === '[') {
      closers.push(char === '{' ? '}' : ']')
    } else if (char === '}' || char === ']') {
      if (closers.pop() !== char) return -1
      if (closers.length === 0) return at + 1
    } else if (quotes.includes(char)) {
      const end = endOfString(text, at)
      if (end === -1) return -1
      at = end - 1
    }
  }
  return -1
}

/** The span's object as JSON; nothing when it cannot be read. */
export function decodeKindSpan({ family, decoded }: DecodedSpan): string | null {
  if (family === 'js') return objectLiteralToJson(decoded)
  return (family === 'python' ? null : ifJson(decoded)) ?? dictReprToJson(decoded)
}

/** As above, for an object that breaks off. What was begun last goes, and its brackets are closed. */
export function repairKindSpan({ family, decoded }: DecodedSpan): string | null {
  const isJson = notationOf(family) === 'json'
  const tokens = literalTokens(decoded, { quotes: isJson ? '"' : `"'`, hasComments: family === 'js' })
  const solid = tokens.filter(({ type }) => type !== 'blank')
  if (solid.at(-1)?.isOpen) return null
  if (solid.at(-1)?.text === ':') solid.splice(-2)
  if (solid.at(-1)?.text === ',') solid.pop()

  const closers: string[] = []
  for (const { text } of solid) {
    if (text === '{' || text === '[') closers.unshift(text === '{' ? '}' : ']')
    else if (text === '}' || text === ']') closers.shift()
  }
  return decodeKindSpan({ family, decoded: [...solid.map(({ text }) => text), ...closers].join('') })
}

/** The text with the keys and objects in it that are nearly plain JSON made so. */
export function normalizeKindJsonText(text: string): string {
  if (!mentionsKind(text)) return text
  if (startsJson(text) && parseJson(text) !== undefined) return cleanKindKeys(text)
  const pieces: string[] = []
  let copied = 0
  for (const span of findKindJsonSpans(text)) {
    pieces.push(text.slice(copied, span.rewriteStart), span.keyText ?? plainObject(span))
    copied = span.rewriteEnd
  }
  return pieces.join('') + text.slice(copied)
}

function plainObject(span: KindJsonSpan): string {
  if (span.status === 'broken') return repairKindSpan(span) ?? span.decoded
  const isToDecode = span.family === 'markdown' && span.status === 'complete'
  return (isToDecode ? decodeKindSpan(span) : null) ?? span.decoded
}

/** Whether kinds in plain JSON stand anywhere in the text. */
export const hasKindJsonSpans = (text: string): boolean =>
  mentionsKindKey(text) && (isKindJsonText(text) || findKindJsonSpans(text).length > 0)
