import { DEFAULT_CODE_THEME } from './themes'
import type { CodeLine } from './token-lines'

const MOST_ENTRIES = 64

/** Finished results, oldest first. */
const HIGHLIGHT_CACHE = new Map<string, readonly CodeLine[]>()

const keyOf = (theme: string, language: string, code: string) =>
  (theme === DEFAULT_CODE_THEME ? [language, code] : [theme, language, code]).join('\0')

export function cachedHighlight(theme: string, language: string, code: string): readonly CodeLine[] | undefined {
  const key = keyOf(theme, language, code)
  const lines = HIGHLIGHT_CACHE.get(key)
  if (lines) keepNewest(key, lines)
  return lines
}

function keepNewest(key: string, lines: readonly CodeLine[]): void {
  HIGHLIGHT_CACHE.delete(key)
  HIGHLIGHT_CACHE.set(key, lines)
}

/**
 * Keeps a result, and answers its entry. A text that grows names its last entry: that one is replaced, or each answer
 * that streams in would push out all others.
 */
export function cacheHighlight(
  theme: string,
  language: string,
  code: string,
  lines: readonly CodeLine[],
  replaced?: string,
): string {
  const key = keyOf(theme, language, code)
  if (replaced !== undefined) HIGHLIGHT_CACHE.delete(replaced)
  keepNewest(key, lines)
  for (const oldest of HIGHLIGHT_CACHE.keys()) {
    if (HIGHLIGHT_CACHE.size <= MOST_ENTRIES) break
    HIGHLIGHT_CACHE.delete(oldest)
  }
  return key
}
