/** What a button's badge reads: a count, the empty text for a dot, nothing for no badge. */
export function badgeText(badge: number | boolean | null | undefined): string | undefined {
  if (typeof badge !== 'number') return badge ? '' : undefined
  if (badge > 99) return '99+'
  return badge > 0 ? String(badge) : undefined
}
