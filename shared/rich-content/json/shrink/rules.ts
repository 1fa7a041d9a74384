import { splitsPair } from '@quendal/kit/whole-characters'
import { jsonDepth } from '../format'
import type { FieldEntry } from './fields'
import { type Container, DEEPEST_PATH, isContainer, memberPath, shownPath } from './paths'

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

/** A cut between the halves of a character moves, so that the character goes. */
function truncated(text: string, { leadChars, tailChars, replacement }: TruncationRule): string {
  if (text.length <= leadChars + tailChars) return text
  const leadEnd = splitsPair(text, leadChars) ? leadChars - 1 : leadChars
  const cut = text.length - tailChars
  const tailStart = splitsPair(text, cut) ? cut + 1 : cut
  return `${text.slice(0, leadEnd)}${replacement}${text.slice(tailStart)}`
}

/** What stands in the place of a value that was taken out. */
export function brevityStub({ type, size }: Pick<FieldEntry, 'type' | 'size'>, note: string): unknown {
  if (type === 'array') return [`__removed__: ${note || `array with ${counted(size, 'item')} — removed for brevity`}`]
  return { __removed__: note || `object with ${counted(size, 'key')} — removed for brevity` }
}

const sizeOf = (value: unknown): number => (isContainer(value) ? Object.keys(value).length : 0)

function depthMarker(container: Container, keepN: number | undefined): string {
  const size = sizeOf(container)
  if (!Array.isArray(container)) return `...{${counted(size, 'key')} — depth limited}`
  if (keepN !== undefined) return `...[showing ${keepN} of ${counted(size, 'item')} — depth limited]`
  return `...[${counted(size, 'item')} — depth limited]`
}

interface Copy {
  readonly isArray: boolean
  readonly members: readonly (readonly [string, unknown])[]
  readonly text: string
  /** How many items were left out. */
  readonly dropped: number
  readonly made: [string, unknown][]
}

/** A smaller copy of a parsed value. Each cut leaves a mark, and the value itself is never changed. */
export function applyShrinkRules(root: unknown, { truncations, stubs, slices, maxDepth }: ShrinkRules): unknown {
  const open: Copy[] = []

  /** The copy of a single value, or nothing for a container that is copied member by member. */
  function begin(value: unknown, text: string): { readonly copy: unknown } | undefined {
    const depth = open.length
    const key = depth > DEEPEST_PATH ? undefined : shownPath(text, depth)
    const stub = key === undefined ? undefined : stubs?.get(key)
    if (stub !== undefined)
      return { copy: brevityStub({ type: Array.isArray(value) ? 'array' : 'object', size: sizeOf(value) }, stub) }
    const truncation = key === undefined ? undefined : truncations?.get(key)
    if (typeof value === 'string') return { copy: truncation ? truncated(value, truncation) : value }
    if (!isContainer(value)) return { copy: value }

    const keepN = Array.isArray(value) && key !== undefined ? slices?.get(key)?.keepN : undefined
    const isSliced = keepN !== undefined && sizeOf(value) > keepN
    if (maxDepth !== undefined && depth >= maxDepth) return { copy: depthMarker(value, isSliced ? keepN : undefined) }
    const members = Object.entries(value)
    const kept = isSliced ? members.slice(0, keepN) : members
    open.push({ isArray: Array.isArray(value), members: kept, text, dropped: members.length - kept.length, made: [] })
    return undefined
  }

  function end({ isArray, dropped, made }: Copy): unknown {
    // `fromEntries` sets `__proto__` like any other member.
    if (!isArray) return Object.fromEntries(made)
    const items = made.map(([, item]) => item)
    return dropped > 0 ? [...items, `...[${counted(dropped, 'more item')} removed]`] : items
  }

  let finished = begin(root, '')
  for (let copy = open.at(-1); copy; copy = open.at(-1)) {
    const member = copy.members[copy.made.length]
    if (member) {
      const [key, value] = member
      const text = open.length > DEEPEST_PATH ? '' : memberPath(copy.text, key)
      const single = begin(value, text)
      // A container takes its place once it is whole.
      copy.made.push([key, single?.copy])
      continue
    }
    open.pop()
    finished = { copy: end(copy) }
    const place = open.at(-1)?.made.at(-1)
    if (place) place[1] = finished.copy
  }
  return finished?.copy
}

/** A rule for every list with more items than are kept, also for lists inside dropped items. */
export function autoSliceRules(root: unknown, keepN: number): Map<string, SliceRule> {
  const rules = new Map<string, SliceRule>()
  const waiting = [{ value: root, text: '', depth: 0 }]
  for (let next = waiting.pop(); next; next = waiting.pop()) {
    const { value, text, depth } = next
    if (!isContainer(value) || depth > DEEPEST_PATH) continue
    if (Array.isArray(value) && value.length > keepN) rules.set(shownPath(text, depth), { keepN })
    for (const [key, member] of Object.entries(value))
      if (isContainer(member)) waiting.push({ value: member, text: memberPath(text, key), depth: depth + 1 })
  }
  return rules
}
