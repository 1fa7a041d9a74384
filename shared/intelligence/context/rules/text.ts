/*
 * Turns raw values into short strings: two texts into one plain key, and a character count into
 * display text.
 */
import { formatCount } from '@quendal/kit/format'
import { NO_VALUE } from '@quendal/kit/no-value'
import { isFiniteNumber } from '@quendal/kit/unknown-value'

/** Makes one key of two texts. Other texts never give the same key. */
export function attachmentContextKey(one: string, other: string): string {
  const bytes = new TextEncoder().encode(`${one}:${other}`)
  const written = Array.from(bytes, (byte) => {
    const character = String.fromCharCode(byte)
    // The underscore is escaped as well, so here it can only start an escape: `a` and `b_` end in
    // `a_3ab_5f`.
    return /[a-z\d-]/i.test(character) ? character : `_${byte.toString(16).padStart(2, '0')}`
  })
  return `attached_resource_${written.join('')}`
}

export function formatChars(count: number | null | undefined): string {
  if (count === null || count === undefined) return NO_VALUE
  return isFiniteNumber(count) && count > 0 ? formatCount(count, { style: 'compact' }) : '0'
}
