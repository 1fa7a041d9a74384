/*
 * Turns a JSON text and a set of rules into a smaller JSON text. The walk goes through the tokens
 * of the text, looks rules up by the text of a member's path, and copies what lies between the
 * cuts as it stands. A stub is tried first, then the truncation of a string, or the depth limit
 * and at last the slice of a container. The walk is a generator, so a caller may run it in pieces
 * or, as for a parsed value here, at once. Automatic slice rules are made beforehand from the
 * lists that were found.
 */
import { splitsPair } from '@quendal/kit/whole-characters'
import {
  atOnce,
  type JsonText,
  jsonDepth,
  jsonTextOf,
  parseExactly,
  readJsonText,
  type Slices,
} from '../../source/json-text/format'
import { TOKENS_OF_A_SLICE } from '../../source/json-text/format/slices'
import { type FieldEntry, findFields, type ListEntry } from './fields'
import { DEEPEST_PATH, memberPath, shownPath } from './paths'

export interface TruncationRule {
  readonly leadChars: number
  readonly tailChars: number
  readonly replacement: string
}

export interface SliceRule {
  readonly keepN: number
}

/** Each by the text of its path. */
export interface ShrinkRules {
  /**
   * Looked up for strings alone; on the path of another value such a rule does nothing.
   */
  readonly truncations?: ReadonlyMap<string, TruncationRule>
  /** Notes. An empty one stands for the usual words. */
  readonly stubs?: ReadonlyMap<string, string>
  readonly slices?: ReadonlyMap<string, SliceRule>
  /** How many levels of containers stay. */
  readonly maxDepth?: number
}

export const DEFAULT_TRUNCATION: TruncationRule = { leadChars: 45, tailChars: 45, replacement: '... [TRUNCATED] ...' }
export const DEFAULT_ARRAY_KEEP = 3
export const DEFAULT_AUTO_THRESHOLD = 100

export const nestingDepth = jsonDepth

const counted = (count: number, word: string) => `${count} ${word}${count === 1 ? '' : 's'}`

/** What a cut leaves of a text that is longer than both. Between the halves of a character, the character goes. */
export function endsOf(text: string, { leadChars, tailChars }: TruncationRule): readonly [lead: string, tail: string] {
  // Two emoji around "bcd" make 7 units. With a lead and a tail of 1, both cuts fall inside an
  // emoji, so they move to 0 and 7 and both ends are empty.
  const leadEnd = splitsPair(text, leadChars) ? leadChars - 1 : leadChars
  const cut = text.length - tailChars
  const tailStart = splitsPair(text, cut) ? cut + 1 : cut
  return [text.slice(0, leadEnd), text.slice(tailStart)]
}

function truncated(text: string, rule: TruncationRule): string {
  // A text that just fits comes back as it is: with 45 and 45, 90 characters stay and 91 are cut.
  if (text.length <= rule.leadChars + rule.tailChars) return text
  return endsOf(text, rule).join(rule.replacement)
}

/** What stands in the place of a value that was taken out. */
export function brevityStub({ type, size }: Pick<FieldEntry, 'type' | 'size'>, note: string): unknown {
  if (type === 'array') return [`__removed__: ${note || `array with ${counted(size, 'item')} — removed for brevity`}`]
  return { __removed__: note || `object with ${counted(size, 'key')} — removed for brevity` }
}

function depthMarker(type: 'array' | 'object', size: number, keepN: number | undefined): string {
  if (type === 'object') return `...{${counted(size, 'key')} — depth limited}`
  if (keepN !== undefined) return `...[showing ${keepN} of ${counted(size, 'item')} — depth limited]`
  return `...[${counted(size, 'item')} — depth limited]`
}

interface OpenContainer {
  readonly isObject: boolean
  readonly path: string
  readonly closer: number
  /** How many items stay; nothing for all. */
  readonly keepN: number | undefined
  position: number
}

/** A smaller value's text. Each cut leaves a mark, and what isn't cut stays as it was written. */
export function* shrinkJsonText(json: JsonText, rules: ShrinkRules): Slices<string> {
  const { truncations, stubs, slices, maxDepth } = rules
  const { text, count, starts, links } = json
  const startOf = (token: number) => starts[token] ?? 0
  const isOpener = (token: number) => text[startOf(token)] === '{' || text[startOf(token)] === '['
  // A link has two meanings: for an opening bracket it is the token of its partner, for another
  // value the offset at which its text ends.
  const lastTokenOf = (value: number) => (isOpener(value) ? (links[value] ?? value) : value)
  const endOf = (value: number) => (isOpener(value) ? startOf(lastTokenOf(value)) + 1 : (links[value] ?? 0))

  function sizeOf(value: number): number {
    if (!isOpener(value)) return 0
    const step = text[startOf(value)] === '{' ? 1 : 0
    let size = 0
    // The name of an object's member is a token of its own, so the step leads past it to the
    // value. A nested container is passed in one leap.
    for (let member = value + 1; member < lastTokenOf(value); member = lastTokenOf(member + step) + 1) size++
    return size
  }

  const parts: string[] = []
  let copied = 0
  // Cuts must come in the order of the text and may not overlap, since the text from the last cut
  // up to this one is copied here.
  function replace(start: number, end: number, value: unknown): void {
    parts.push(text.slice(copied, start), jsonTextOf(value))
    copied = end
  }

  // A stack of its own instead of recursion, so that deep nesting doesn't use up the call stack.
  const open: OpenContainer[] = []
  /** Answers the token that comes next. */
  function visit(value: number, path: string): number {
    const depth = open.length
    // Below the deepest path no rule is found by path, but maxDepth still holds there.
    const key = depth > DEEPEST_PATH ? undefined : shownPath(path, depth)
    const [start, next] = [startOf(value), lastTokenOf(value) + 1]
    const first = text[start]
    const type = first === '[' ? 'array' : 'object'
    const stub = key === undefined ? undefined : stubs?.get(key)
    // An empty note is a stub too, so the test is for undefined and not for a falsy value.
    if (stub !== undefined) {
      replace(start, endOf(value), brevityStub({ type, size: sizeOf(value) }, stub))
      return next
    }
    if (first === '"') {
      const rule = key === undefined ? undefined : truncations?.get(key)
      if (rule) {
        const whole: string = JSON.parse(text.slice(start, endOf(value)))
        const cut = truncated(whole, rule)
        if (cut !== whole) replace(start, endOf(value), cut)
      }
      return next
    }
    if (!isOpener(value)) return next

    const wanted = type === 'array' && key !== undefined ? slices?.get(key)?.keepN : undefined
    // Stays undefined for a list that is short enough, and then no position ever equals it in the
    // loop below.
    const keepN = wanted !== undefined && sizeOf(value) > wanted ? wanted : undefined
    // With a maxDepth of 1 the root, at depth 0, stays, and the containers right inside it become
    // markers. Strings and numbers have returned before this.
    if (maxDepth !== undefined && depth >= maxDepth) {
      replace(start, endOf(value), depthMarker(type, sizeOf(value), keepN))
      return next
    }
    open.push({ isObject: type === 'object', path, closer: next - 1, keepN, position: 0 })
    return value + 1
  }

  let token = visit(0, '')
  for (let steps = 1; token < count; steps++) {
    if (steps % TOKENS_OF_A_SLICE === 0) yield
    const parent = open.at(-1)
    if (!parent) break
    const { isObject, path, closer, keepN } = parent
    if (token === closer) {
      open.pop()
      token++
    } else if (parent.position === keepN) {
      let dropped = 0
      for (let item = token; item < closer; item = lastTokenOf(item) + 1) dropped++
      // The comma before the first dropped item is kept and parts the mark from the items that
      // stay: [1,2 , 3] with a keepN of 1 becomes [1,"...[2 more items removed]"].
      replace(startOf(token), startOf(closer), `...[${counted(dropped, 'more item')} removed]`)
      token = closer
    } else {
      // A name may be written with escapes, while the paths of the rules hold it without them.
      const key = isObject ? (JSON.parse(text.slice(startOf(token), links[token])) as string) : String(parent.position)
      parent.position++
      token = visit(isObject ? token + 1 : token, open.length > DEEPEST_PATH ? '' : memberPath(path, key))
    }
  }
  return parts.join('') + text.slice(copied)
}

/** A smaller copy of a parsed value. */
export const applyShrinkRules = (root: unknown, rules: ShrinkRules): unknown =>
  parseExactly(atOnce(shrinkJsonText(readJsonText(jsonTextOf(root)), rules)))

/** A rule for every list with more items than are kept, also for lists inside dropped items. */
export const autoSliceRules = (root: unknown, keepN: number): Map<string, SliceRule> =>
  sliceRulesFor(atOnce(findFields(root)).lists, keepN)

/**
 * Lists whose paths read alike share one entry. The walk compares the size again, so a short one
 * among them stays whole.
 */
export const sliceRulesFor = (lists: readonly ListEntry[], keepN: number): Map<string, SliceRule> =>
  new Map(lists.flatMap(({ pathStr, size }) => (size > keepN ? [[pathStr, { keepN }]] : [])))
