import { withDecimalPoints } from '@quendal/kit/decimal-sign'
import { readWrittenNumber, SHORT_SIZES } from '@quendal/kit/written-number'

/** What stands behind digits in Korea, Japan and China, where "125만" is 1,250,000 and "1억 2천만" 120,000,000. */
const COUNTED: Readonly<Record<string, number>> = {
  ...{ 백: 1e2, 百: 1e2, 천: 1e3, 千: 1e3, 만: 1e4, 万: 1e4, 萬: 1e4 },
  ...{ 억: 1e8, 億: 1e8, 亿: 1e8, 조: 1e12 },
}
const COUNTED_PART = /(\d[\d,]*(?:\.\d+)?)([백百천千]?[만万萬억億亿조]?)/gu
const COUNTED_NUMBER = /(?:\d[\d,]*(?:\.\d+)?(?:[백百천千][만万萬억億亿조]?|[만万萬억億亿조]) ?)+(?:\d[\d,]*)?/u

function withAllDigits(text: string): string {
  return text.replace(COUNTED_NUMBER, (counted) => {
    const parts = Array.from(counted.matchAll(COUNTED_PART), ([, digits = '', signs = '']) =>
      [...signs].reduce((size, sign) => size * (COUNTED[sign] ?? 1), Number(digits.replaceAll(',', ''))),
    )
    return String(Math.round(parts.reduce((sum, part) => sum + part, 0)))
  })
}

/** The text without a sign of emphasis at both ends. */
const withoutEmphasis = (text: string) =>
  text.replace(/^\*\*/, '').replace(/\*\*$/, '').replace(/^_/, '').replace(/_$/, '')

/**
 * The number that a cell says, as in "$1,200", "(3.5)" for a loss, "−12%" or "4.2bn"; nothing when it says none. The sign
 * may stand on either side of the currency's.
 */
export function parseCellNumber(value: unknown): number | null {
  if (typeof value === 'number') return Number.isFinite(value) ? value : null
  if (typeof value !== 'string') return null
  const written = readWrittenNumber(withAllDigits(withoutEmphasis(value.trim())))
  if (!written) return null
  const { isBracketed, sign, whole, fraction, short } = written
  const size = Number((whole.replaceAll(',', '') || '0') + fraction) * (SHORT_SIZES[short] ?? 1)
  if (!Number.isFinite(size)) return null
  const isNegative = /[-−]/.test(sign) !== isBracketed
  return isNegative && size !== 0 ? -size : size
}

/** Beside money "m" and "t" are large numbers, as they are right at the digits. */
const MEASURE = /^[^\p{L}\p{Sc}]*\d\s([mt])$/u

/** A column of nothing but metres or tonnes is one of plain numbers: mountains of "8,849 m" aren't milliards high. */
function withoutMeasures(cells: readonly unknown[]): readonly unknown[] {
  const texts = cells.filter((cell) => typeof cell === 'string' && /\d/.test(cell))
  const units = new Set(texts.map((text) => MEASURE.exec(String(text).trim())?.[1]))
  if (units.size !== 1 || units.has(undefined)) return cells
  return cells.map((cell) => (typeof cell === 'string' ? cell.trim().replace(/(?<=\d)\s[mt]$/, '') : cell))
}

/** The numbers that the cells of a column say, which together decide how they are written. */
export const parseColumnNumbers = (cells: readonly unknown[]): (number | null)[] =>
  withDecimalPoints(withoutMeasures(cells)).map(parseCellNumber)

/** Whether the cells with words in them all say percents, as in "38 %", or "%38" in Turkish. */
export function arePercents(cells: readonly unknown[]): boolean {
  const texts = cells.map((cell) => (typeof cell === 'string' ? withoutEmphasis(cell.trim()) : '')).filter(Boolean)
  return texts.length > 0 && texts.every((text) => /^%|%$/.test(text))
}
