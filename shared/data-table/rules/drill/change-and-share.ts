export interface Change {
  readonly change: number | null
  /** The change as a part of the value before. */
  readonly pct: number | null
}

type Amount = number | null | undefined

export function change(value: Amount, prior: Amount): Change {
  if (value == null || prior == null) return { change: null, pct: null }
  const difference = value - prior
  return { change: difference, pct: prior === 0 ? null : difference / Math.abs(prior) }
}

export const shareOf = (value: Amount, whole: Amount): number | null => (value == null || !whole ? null : value / whole)

/**
 * Sums such as 0.1 + 0.2 - 0.3 leave a little in their last digits. A rest that is a smaller part of the amounts counts
 * as 0.
 */
const NOISE = 1e-9

/** What is left of a whole without its parts. */
export function leftOver(whole: number, parts: readonly Amount[]): number {
  const left = parts.reduce<number>((rest, part) => rest - (part ?? 0), whole)
  const size = parts.reduce<number>((most, part) => Math.max(most, Math.abs(part ?? 0)), Math.abs(whole))
  return Math.abs(left) <= size * NOISE ? 0 : left
}
