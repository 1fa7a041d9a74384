import { jsonOf } from '@quendal/kit/unknown-value'
import type { JsonExtraction } from '@quendal/rich-content/json-text/extract'

/** Deeper values are compared as texts, since each level would call itself once more. */
const JSON_EQUAL_MAX_DEPTH = 400

const asText = (value: unknown) => jsonOf(value) ?? 'unstringifiable'

/** Whether both would be the same JSON, with their members in the same order. */
function jsonEqual(one: unknown, other: unknown, depth = 0): boolean {
  if (one === other) return true
  if (typeof one === 'number' && typeof other === 'number') return !Number.isFinite(one) && !Number.isFinite(other)
  if (typeof one === 'number' && other === null) return !Number.isFinite(one)
  if (typeof other === 'number' && one === null) return !Number.isFinite(other)
  if (typeof one !== 'object' || typeof other !== 'object' || one === null || other === null) return false
  if (Array.isArray(one) !== Array.isArray(other)) return false
  if (depth >= JSON_EQUAL_MAX_DEPTH) return asText(one) === asText(other)
  const [members, others] = [Object.entries(one), Object.entries(other)]
  return (
    members.length === others.length &&
    members.every(([key, value], at) => others[at]?.[0] === key && jsonEqual(value, others[at][1], depth + 1))
  )
}

const PLACE = ['type', 'source', 'isComplete', 'startIndex', 'endIndex'] as const

export function sameExtractions(some: readonly JsonExtraction[], others: readonly JsonExtraction[]): boolean {
  if (some.length !== others.length) return false
  // The values come last: making one may take as long as reading it.
  return (
    some.every((one, at) => one === others[at] || PLACE.every((field) => one[field] === others[at]?.[field])) &&
    some.every((one, at) => one === others[at] || jsonEqual(one.value, others[at]?.value))
  )
}
