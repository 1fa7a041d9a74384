// A bad value of a host is told once, and the deck goes on without it.

import type { Word } from '@quendal/design-system/attributes'
import { warnOfDeck } from '@quendal/design-system/deck-rules/deck-warnings'
import type { LookWord } from '@quendal/design-system/deck-rules/looks'
import { isRecord, jsonOf, textOf } from '@quendal/kit/unknown-value'

/**
 * Number.isInteger refuses text, NaN, infinity and fractions without converting, so "3" is no
 * count.
 */
const isCount = (value: unknown, least: number): value is number => Number.isInteger(value) && Number(value) >= least

const written = (value: unknown): string => jsonOf(value) ?? textOf(value)

/**
 * Both booleans pass without a warning, since count={false} is a valid way to hide the counter.
 */
export function checkCount(count: unknown): { at: number; of: number } | undefined {
  if (count === undefined || typeof count === 'boolean') return undefined
  // The first number is the lower bound of the second: { at: 3, of: 3 } passes, { at: 3, of: 2 }
  // is told and dropped.
  if (isRecord(count) && isCount(count.at, 1) && isCount(count.of, count.at)) return { at: count.at, of: count.of }
  warnOfDeck(
    `count=${written(count)} is not { at, of } with whole numbers, 1 <= at <= of; the deck counts its own cards.`,
  )
  return undefined
}

export function checkTally(tally: unknown): { right: number; partly?: number; wrong: number } | undefined {
  if (tally === undefined) return undefined
  if (isRecord(tally) && isCount(tally.right, 0) && isCount(tally.wrong, 0)) {
    const { right, wrong, partly } = tally
    // An absent partly is left out of the result, so it stays distinct from a partly of 0.
    if (partly === undefined) return { right, wrong }
    if (isCount(partly, 0)) return { right, wrong, partly }
  }
  warnOfDeck(
    `tally=${written(tally)} is not { right, partly?, wrong } in whole numbers of at least 0; it is not drawn.`,
  )
  return undefined
}

/**
 * Null counts as not given. Words are trimmed before they are judged, so { low: ' ', high: 'Good'
 * } draws no ends and warns.
 */
export function checkEnds(ends: unknown): { low: string; high: string } | undefined {
  if (ends == null) return undefined
  const word = (value: unknown) => (typeof value === 'string' ? value.trim() : '')
  if (isRecord(ends) && word(ends.low) && word(ends.high)) return { low: word(ends.low), high: word(ends.high) }
  warnOfDeck(`ends must be { low, high }, two words: ${written(ends)} draws none.`)
  return undefined
}

/** Whether the row of values is hidden, which only the rate look can do. */
export function checkScaleRow(scaleRow: unknown, look: Word<LookWord>): boolean {
  // Only a literal false asks for hiding. Other values, undefined among them, leave the row
  // visible without a warning.
  if (scaleRow !== false) return false
  if (look === 'rate') return true
  warnOfDeck(`scaleRow={false} only hides the rate look's row; look "${look}" is unchanged.`)
  return false
}
