// Readers for what the platform sends about a site. Each gives a value that can be shown as it is, or nothing.
import { isFiniteNumber } from '@quendal/kit/unknown-value'
import { cleanSitePath } from '../site-model/site-path'
import { textOrNull } from '../site-model/texts'

/** A path of the site. Unlike a section's own path, it may have a query. */
export function sitePathOrNull(value: unknown): string | null {
  const path = textOrNull(value)
  return cleanSitePath(path) === null ? null : path
}

export const wholeCountOr = <Fallback>(value: unknown, fallback: Fallback) =>
  isFiniteNumber(value) && value >= 0 ? Math.floor(value) : fallback
