// Ingredients for more or fewer servings.

const GLYPH = '[¼-¾⅐-⅞]'
/** Numbers in brackets say how large one piece is, so they aren't multiplied. */
const BRACKETS = String.raw`\([^()]*\)|\[[^\][]*\]`
const FRACTION = String.raw`(?:\d+[\s-]+)?\d+\s*[/⁄]\s*\d+|\d*\s?${GLYPH}`
const GROUPED = String.raw`[1-9]\d{0,2}(?:,\d{3})+(?!\d)(?:\.\d+)?`
const AMOUNTS = new RegExp([BRACKETS, FRACTION, GROUPED, String.raw`\d+(?:[.,]\d+)?`].join('|'), 'g')

const IS_FRACTION = new RegExp(`[/⁄]|${GLYPH}`)
const IS_GROUPED = new RegExp(`^${GROUPED}$`)

/** The parts in which people measure. */
const DENOMINATORS = [2, 3, 4, 6, 8]

function fractionValue(written: string): number {
  const spelled = written.replace(new RegExp(GLYPH, 'g'), (glyph) => ` ${glyph.normalize('NFKD')}`)
  const [bottom = 1, top = 0, whole = 0] = (spelled.match(/\d+/g) ?? []).map(Number).reverse()
  return whole + top / bottom
}

const decimalText = (value: number): string => {
  if (Number.isInteger(value)) return String(value)
  // With one decimal, small amounts would become 0.
  return value < 0.1 ? String(Number(value.toPrecision(1))) : String(Number(value.toFixed(1)))
}

function fractionText(value: number): string {
  const whole = Math.floor(value)
  const bottom = DENOMINATORS.find(
    (parts) => Math.abs((value - whole) * parts - Math.round((value - whole) * parts)) < 1e-6,
  )
  const top = Math.round((value - whole) * (bottom ?? 0))
  if (bottom === undefined || top === 0) return decimalText(value)
  return whole > 0 ? `${whole} ${top}/${bottom}` : `${top}/${bottom}`
}

function scaledNumber(written: string, by: number): string {
  if (/^[([]/.test(written)) return written
  if (IS_FRACTION.test(written)) {
    const value = fractionValue(written) * by
    return Number.isFinite(value) ? fractionText(value) : written
  }
  if (IS_GROUPED.test(written)) return (Number(written.replaceAll(',', '')) * by).toLocaleString('en-US')
  const scaled = decimalText(Number(written.replace(',', '.')) * by)
  return written.includes(',') ? scaled.replace('.', ',') : scaled
}

/** Every number of the amount multiplied, and written in the way that it was. */
export const scaleAmount = (amount: string, by: number): string =>
  by === 1 ? amount : amount.replace(AMOUNTS, (written) => scaledNumber(written, by))

const NUMBER = String.raw`(?:${FRACTION}|${GROUPED}|\d+(?:[.,]\d+)?)`
const NUMBERS = String.raw`${NUMBER}(?:\s?[-–]\s?${NUMBER})?`
const UNIT = String.raw`(?:[kmµ]?g|[cdm]?l|oz|lbs?|cups?|tbsp|tsp|pints?|EL|TL|Tassen?|Prisen?|Bund|Dosen?|Zehen?|cs|cc|càs|càc)\.?`
const AT_START = new RegExp(String.raw`^(${NUMBERS}(?:\s?${UNIT})?)\s+(\S.*)$`, 'is')
const AT_END = new RegExp(String.raw`^([^\d,:(]+)(?:[,:–-]\s*|\s\()(${NUMBERS}\s?${UNIT})\)?$`, 'is')

/** The amount that an ingredient's text begins or ends with, and what it is an amount of. */
export function amountInText(text: string): { readonly amount: string; readonly item: string } {
  const [, amount = '', item = text] = AT_START.exec(text.trim()) ?? []
  if (amount !== '') return { amount, item }
  const [, before = text, after = ''] = AT_END.exec(text.trim()) ?? []
  return { amount: after, item: before.trim() }
}

const RANGE = String.raw`${NUMBER}(?:\s?(?:[-–]|to|or|bis|oder|à|ou)\s?${NUMBER})?`
const LENGTH = String.raw`\s?-?\s?(?:[cm]m|in(?:ch(?:es)?)?\b|["″”])`
const WORDS = '[^\\d¼-¾⅐-⅞]*'
const ONE_AMOUNT = new RegExp(`^${WORDS}${RANGE}(?!${LENGTH})${WORDS}$`, 'i')

/**
 * How much the scaled recipe makes, as in "Serves 8". What names no amount, or a size beside it, as "One 23 cm cake" does,
 * is followed by how many times it is made.
 */
export function scaleYield(yields: string, by: number): string {
  if (by === 1 || yields === '') return yields
  const scaled = ONE_AMOUNT.test(yields) ? scaleAmount(yields, by) : yields
  return scaled === yields ? `${yields} × ${by}` : scaled
}
