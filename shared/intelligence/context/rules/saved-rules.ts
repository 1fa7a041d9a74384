import { ownValue } from '@quendal/kit/own-value'
import { isRecord } from '@quendal/kit/unknown-value'
import { DEFAULT_SURFACE_KEY } from './constants'
import { isCharLimit } from './values'

/** What a person has decided about a value. */
export interface SavedRule {
  readonly include?: boolean
  readonly max_inline_chars?: number
}

/** By surface, then by the value's key. They come as they were stored. */
export type SavedRules = Readonly<Record<string, unknown>>

/** Null for what says nothing. */
export function readSavedRule(rule: unknown): SavedRule | null {
  if (!isRecord(rule)) return null
  const { include, max_inline_chars: limit } = rule
  const read = {
    ...(typeof include === 'boolean' && { include }),
    ...(isCharLimit(limit) && { max_inline_chars: limit }),
  }
  return Object.keys(read).length > 0 ? read : null
}

export function lookupSavedRule(rules: SavedRules, surfaceKey: string, rowKey: string): SavedRule | null {
  const ruleOf = (surface: string) => {
    const saved = ownValue(rules, surface)
    return isRecord(saved) ? readSavedRule(ownValue(saved, rowKey)) : null
  }
  return readSavedRule({ ...ruleOf(DEFAULT_SURFACE_KEY), ...ruleOf(surfaceKey) })
}

/** On the page of a surface, its rules count for the values that belong to no surface too. */
export function lookupSavedRuleFor(
  rules: SavedRules,
  pageSurfaceKey: string | undefined,
  rowSurfaceKey: string,
  rowKey: string,
): SavedRule | null {
  const isOfPage = rowSurfaceKey === DEFAULT_SURFACE_KEY || rowSurfaceKey === pageSurfaceKey
  return lookupSavedRule(rules, pageSurfaceKey && isOfPage ? pageSurfaceKey : rowSurfaceKey, rowKey)
}
