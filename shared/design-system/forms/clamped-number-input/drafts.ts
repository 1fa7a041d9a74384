import { parseNumberDraft } from '@quendal/design-system/number-input'
import { numberToType } from '@quendal/kit/decimal-sign'

interface DraftBounds {
  readonly min?: number | null | undefined
  readonly max?: number | null | undefined
  /** Without it the number is rounded. */
  readonly decimal?: boolean | undefined
}

const isBound = (bound: unknown): bound is number => typeof bound === 'number' && !Number.isNaN(bound)

/** The number that a half-typed text stands for, held within its bounds; null for none. */
export function clampDraft(text: string, { min, max, decimal }: DraftBounds = {}): number | null {
  const number = parseNumberDraft(text)
  if (number === null) return null
  const whole = (round: (value: number) => number, value: number) => (decimal ? value : round(value))
  const atMost = Math.min(whole(Math.round, number), isBound(max) ? whole(Math.floor, max) : Number.POSITIVE_INFINITY)
  return isBound(min) ? Math.max(atMost, whole(Math.ceil, min)) : atMost
}

export const shownDraft = (value: number | null | undefined): string =>
  value == null || Number.isNaN(value) ? '' : numberToType(value)
