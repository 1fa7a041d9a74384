import { isPlainRecord } from '@quendal/kit/unknown-value'

type Numbers = Map<string, number>

const DEEPEST_LEVEL = 2
const HOOK_NAME = /^use[A-Z\d]/

const numbers = new WeakMap<object, number>()
let lastNumber = 0

function numberOf(value: unknown): number {
  if ((typeof value !== 'object' || value === null) && typeof value !== 'function') return 0
  const number = numbers.get(value) ?? ++lastNumber
  numbers.set(value, number)
  return number
}

/**
 * `text` is another one for each set of hooks. The number of the set is kept with `anchor`, one of its functions, and
 * is forgotten with it.
 */
interface Signature {
  readonly text: string
  readonly anchor?: object
}

function signatureOf(value: unknown): Signature {
  if (value === undefined || value === null) return { text: '' }
  if (Array.isArray(value)) {
    return { text: value.map(numberOf).join(), anchor: value.find((member) => typeof member === 'function') }
  }

  const entries: string[] = []
  let anchor: object | undefined
  function walk(part: unknown, path: string, level: number): void {
    if (Array.isArray(part)) entries.push(`${path}#${part.length}`)
    else if (!isPlainRecord(part)) return
    const members = part as Record<string, unknown>
    const keys = Object.keys(members)
    for (const key of Array.isArray(part) ? keys : keys.toSorted()) {
      const member = members[key]
      if (typeof member === 'function' && HOOK_NAME.test(key)) {
        anchor ??= member
        entries.push(`${path}${key}:${numberOf(member)}`)
      } else if (level < DEEPEST_LEVEL) walk(member, `${path}${key}.`, level + 1)
    }
  }
  walk(value, '', 0)
  return { text: entries.join(), anchor }
}

const anchored = new WeakMap<object, Numbers>()
const unanchored: Numbers = new Map()
let lastKey = 0

function numberingOf(anchor: object | undefined): Numbers {
  if (!anchor) return unanchored
  const numbering = anchored.get(anchor) ?? new Map<string, number>()
  anchored.set(anchor, numbering)
  return numbering
}

/**
 * A key that changes exactly when one of the hooks in the value is another function. A component that calls hooks of its
 * host takes it as its own key, since other hooks in their place would break the order of hooks.
 */
export function hookIdentityKey(value: unknown): number {
  const { text, anchor } = signatureOf(value)
  const numbering = numberingOf(anchor)
  const key = numbering.get(text) ?? ++lastKey
  numbering.set(text, key)
  return key
}
