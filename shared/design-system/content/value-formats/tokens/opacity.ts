import { stringOrEmpty } from '@quendal/kit/unknown-value'
import { readPlainNumber } from '../readers'

/** An opacity from 0 to 1, given so or as a text like "50%". */
export function readOpacity(value: unknown): number | null {
  const text = stringOrEmpty(value).trim()
  const [number, opaque] = text.endsWith('%') ? [readPlainNumber(text.slice(0, -1)), 100] : [readPlainNumber(value), 1]
  return number !== null && number >= 0 && number <= opaque ? number / opaque : null
}
