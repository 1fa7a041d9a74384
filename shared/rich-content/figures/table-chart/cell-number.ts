import { withDecimalPoints } from '@quendal/kit/decimal-sign'

const MULTIPLIERS: Readonly<Record<string, number>> = { k: 1e3, m: 1e6, b: 1e9, bn: 1e9, t: 1e12 }

const SIGN = /^[-+−]/
const CURRENCY_SIGN = /^[$€£¥₹]\s*/
const CURRENCY_BEHIND = /\s*(?:USD|EUR|GBP|[$€£¥₹])$/i
const NUMBER = /^(\d{1,3}(?:,\d{3})+|\d+)?(\.\d+)?\s*(k|m|bn|b|t)?$/i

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
  const bare = withoutEmphasis(value.trim()).trim()
  const isLoss = bare.startsWith('(') && bare.endsWith(')')
  const signed = isLoss ? bare.slice(1, -1).trim() : bare

  const outerSign = SIGN.exec(signed)?.[0] ?? ''
  const afterSign = signed.slice(outerSign.length)
  const amount = afterSign.replace(CURRENCY_SIGN, '')
  const hasCurrency = amount !== afterSign
  const innerSign = outerSign === '' || hasCurrency ? (SIGN.exec(amount)?.[0] ?? '') : ''
  if (outerSign && innerSign) return null

  const digits = amount.slice(innerSign.length).replace(CURRENCY_BEHIND, '').replace(/%$/, '')
  const [, whole = '', fraction = '', unit = ''] = NUMBER.exec(digits) ?? []
  if (whole === '' && fraction === '') return null
  const size = Number((whole.replaceAll(',', '') || '0') + fraction) * (MULTIPLIERS[unit.toLowerCase()] ?? 1)
  if (!Number.isFinite(size)) return null
  const isNegative = /[-−]/.test(outerSign + innerSign) !== isLoss
  return isNegative && size !== 0 ? -size : size
}

/** The numbers that the cells of a column say, which together decide which sign is the decimal one. */
export const parseColumnNumbers = (cells: readonly unknown[]): (number | null)[] =>
  withDecimalPoints(cells).map(parseCellNumber)

/** Whether the cells with words in them all say percents, as in "38 %". */
export function arePercents(cells: readonly unknown[]): boolean {
  const texts = cells.map((cell) => (typeof cell === 'string' ? withoutEmphasis(cell.trim()) : '')).filter(Boolean)
  return texts.length > 0 && texts.every((text) => text.endsWith('%'))
}
