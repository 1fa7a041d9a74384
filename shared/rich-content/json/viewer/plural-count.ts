/*
 * Puts a formatted count before its word: 1 takes the singular, 0 and 2 the plural.
 */
import { formatCount } from '@quendal/kit/format'

export const pluralCount = (count: number, word: string, plural = `${word}s`): string =>
  `${formatCount(count)} ${count === 1 ? word : plural}`
