import { oneOf } from '@quendal/data/stored-values'

/** Each may do all that those before it may. */
export const ACCESS_LEVELS = ['viewer', 'commenter', 'edit_content', 'editor', 'admin'] as const

export type AccessLevel = (typeof ACCESS_LEVELS)[number]

export const accessLevelOf = (value: unknown): AccessLevel | null => oneOf(ACCESS_LEVELS, value) ?? null

/** What is no level reaches none. */
export function levelReaches(value: unknown, needed: AccessLevel): boolean {
  const level = accessLevelOf(value)
  return level !== null && ACCESS_LEVELS.indexOf(level) >= ACCESS_LEVELS.indexOf(needed)
}
