import { oneOf } from '@quendal/data/stored-values'

/** From the lowest to the highest. Each level may do all that the levels before it may. */
export const ACCESS_LEVELS = ['viewer', 'commenter', 'edit_content', 'editor', 'admin'] as const

export type AccessLevel = (typeof ACCESS_LEVELS)[number]

export const accessLevelOf = (value: unknown): AccessLevel | null => oneOf(ACCESS_LEVELS, value) ?? null

/** Whether a stored level is at least the needed one. An unknown or missing level never is. */
export function levelReaches(value: unknown, needed: AccessLevel): boolean {
  const level = accessLevelOf(value)
  return level !== null && ACCESS_LEVELS.indexOf(level) >= ACCESS_LEVELS.indexOf(needed)
}
