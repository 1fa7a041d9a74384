import { isFiniteNumber } from '../../values/unknown-value'
import { NO_VALUE } from '../no-value'
import { usableDecimals } from './magnitude'

export interface PercentOptions {
  /** The text for a value that is no finite number. */
  readonly unknown?: string
  /** Exactly this many decimals. */
  readonly digits?: number
  /** At most this many decimals; it wins over `digits`. */
  readonly maxDigits?: number
}

/** A fraction as a percent: 0.5 is "50%". A share too small to show reads "<1%", not "0%". */
export function formatPercent(fraction: unknown, options: PercentOptions = {}): string {
  const { unknown = NO_VALUE, digits = 0, maxDigits } = options
  if (!isFiniteNumber(fraction)) return unknown
  const isFlexible = isFiniteNumber(maxDigits) && maxDigits >= 0
  const decimals = usableDecimals(isFlexible ? maxDigits : digits)
  const fixed = (fraction * 100).toFixed(decimals)
  if (!isFlexible && decimals > 0) return `${fixed}%`
  if (fraction !== 0 && Number(fixed) === 0) return `${fraction < 0 ? '-' : ''}<${smallestShown(decimals)}%`
  return `${fixed.replace(/(\.\d*[1-9])0*$|\.0*$/, '$1')}%`
}

function smallestShown(decimals: number): string {
  return decimals === 0 ? '1' : `0.${'1'.padStart(decimals, '0')}`
}
