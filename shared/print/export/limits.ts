/*
 * Shortens a payload to the given limits and returns a new one, reporting each cut through `omit`.
 * All limits are checked first, so a bad one throws before any cut is reported. Surplus rows go
 * next, and then each value is walked recursively, with its pointer and depth growing together.
 */
import { isExactNumber } from '@quendal/rich-content/json-text/format'
import { pointerStep } from './json-pointer'
import type { TransferLimits, TransferOmission, TransferPayload } from './payload'
import { TransferError } from './transfer-error'
import type { TransferJson, TransferRow } from './transfer-json'

const NAMES = ['maxRows', 'maxStringChars', 'maxDepth', 'maxArrayItems', 'targetTokens'] as const

/**
 * In this module the name means this callback and hides TypeScript's utility type `Omit`.
 */
type Omit = (omission: TransferOmission) => void

/** The payload as far as the limits allow. Each cut is noted. */
export function limitPayload(payload: TransferPayload, limits: TransferLimits, omit: Omit): TransferPayload {
  for (const name of NAMES) {
    // Null or a missing limit means no limit; the 0 only lets it pass this check.
    const limit = limits[name] ?? 0
    if (!Number.isSafeInteger(limit) || limit < 0) {
      throw new TransferError('invalid-limit', `${name} must be a non-negative safe integer or null`)
    }
  }
  const limited = <Value extends TransferJson>(value: Value, pointer: string) =>
    limitValue(value, pointer, 0, limits, omit) as Value
  switch (payload.kind) {
    case 'rows': {
      // Null must become undefined here, since `slice(0, null)` would keep nothing. A limit of 0
      // does empty the table.
      const rows = payload.rows.slice(0, limits.maxRows ?? undefined)
      const cut = payload.rows.length - rows.length
      if (cut > 0) omit({ path: '/rows', reason: 'truncated', count: cut })
      return { ...payload, rows: rows.map((row, index) => limited<TransferRow>(row, `/rows/${index}`)) }
    }
    case 'json':
    case 'registered':
      return { ...payload, value: limited(payload.value, '') }
    case 'text':
    case 'markdown':
      return { ...payload, text: limited(payload.text, '') }
  }
}

function limitValue(
  value: TransferJson,
  pointer: string,
  depth: number,
  limits: TransferLimits,
  omit: Omit,
): TransferJson {
  const { maxDepth, maxStringChars, maxArrayItems } = limits
  // A row or a whole value has depth 0. With `maxDepth` 1, `{a: {b: 1}}` becomes `{a: {b: null}}`,
  // as `b` lies at depth 2.
  if (maxDepth != null && depth > maxDepth) {
    omit({ path: pointer, reason: 'truncated' })
    return null
  }
  if (typeof value === 'string') {
    if (maxStringChars == null || value.length <= maxStringChars) return value
    // By whole characters, of which an emoji is one.
    const characters = [...value]
    // Two emoji may have a length of 4 and still be two characters, so a limit of 2 leaves them
    // whole.
    if (characters.length <= maxStringChars) return value
    omit({ path: pointer, reason: 'truncated', count: characters.length - maxStringChars })
    return characters.slice(0, maxStringChars).join('')
  }
  if (typeof value !== 'object' || value === null || isExactNumber(value)) return value
  // For lists, `map` passes the index as `segment`, which is the right step because items are cut
  // only from the end.
  const inner = (member: TransferJson, segment: string | number) =>
    limitValue(member, pointer + pointerStep(segment), depth + 1, limits, omit)
  if (!isList(value)) return Object.fromEntries(Object.entries(value).map(([key, member]) => [key, inner(member, key)]))
  const items = value.slice(0, maxArrayItems ?? undefined)
  if (items.length < value.length) omit({ path: pointer, reason: 'truncated', count: value.length - items.length })
  return items.map(inner)
}

/** `Array.isArray` doesn't know readonly lists. */
const isList = (value: TransferJson): value is readonly TransferJson[] => Array.isArray(value)
