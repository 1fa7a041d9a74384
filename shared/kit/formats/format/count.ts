import { isFiniteNumber } from '../../values/unknown-value'
import { displayLocale } from '../format-time/display-settings'
import { formatNumber } from '../format-time/formatters'
import { NO_VALUE } from '../no-value'
import { inThousands } from './magnitude'

export interface CountOptions {
  /** The text for a value that is no finite number. */
  readonly unknown?: string
  /** "1,234" in the locale's digits, or "1.2k" in every locale. */
  readonly style?: 'plain' | 'compact'
  readonly locale?: string
  /** Appends "+". */
  readonly atLeast?: boolean
  /** Compact style: the number from which on no decimal is shown. */
  readonly decimalsBelow?: number
}

const COUNT_SUFFIXES = ['', 'k', 'M', 'B', 'T']

export function formatCount(value: unknown, options: CountOptions = {}): string {
  const { unknown = NO_VALUE, style, locale = displayLocale(), atLeast, decimalsBelow = 100 } = options
  if (!isFiniteNumber(value)) return unknown
  const text = style === 'compact' ? compactCount(value, decimalsBelow) : formatNumber(value, locale)
  return atLeast ? `${text}+` : text
}

function compactCount(value: number, decimalsBelow: number): string {
  const size = Math.abs(value)
  const { amount, steps } =
    size < 1000 ? { amount: Math.round(size), steps: 0 } : inThousands(size, COUNT_SUFFIXES.length - 1, decimalsBelow)
  return `${value < 0 && amount > 0 ? '-' : ''}${amount}${COUNT_SUFFIXES[steps]}`
}
