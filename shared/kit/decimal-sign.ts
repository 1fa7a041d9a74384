// "1.204" is a little more than one in English, and more than a thousand in German. Only the numbers around it can tell.

/** Digits with the signs between them. A date such as "12.05.2024" is one run, too, and no number. */
const RUN = /\d+(?:[.,]\d+)*/g

/** What a number looks like whose decimal sign is the first one and whose groups have the other. */
const certain = (decimal: string, group: string): RegExp => {
  const groups = String.raw`\d{1,3}(?:[${group}]\d{3})`
  const fraction = String.raw`[${decimal}]\d+`
  return new RegExp(
    String.raw`^(?:${groups}+${fraction}|${groups}{2,}|\d+[${decimal}](?:\d{1,2}|\d{4,})|(?:0|\d{4,})${fraction})$`,
  )
}
const WITH_COMMA = certain(',', '.')
const WITH_POINT = certain('.', ',')
const GROUPED_BY_POINT = /^[1-9]\d{0,2}\.\d{3}$/
const HUNDREDS = /^[1-9]\d{2}$/
const ANY_WITH_COMMA = /^(?:\d+|\d{1,3}(?:\.\d{3})+)(?:,\d+)?$/

interface DecimalSignOptions {
  /** Takes no guess, as where the numbers are stored and nobody sees the texts again. */
  readonly onlyCertain?: boolean
}

/** Whether the numbers of a column have a comma where English has a point. Where nothing tells, they haven't. */
function hasDecimalCommas(values: readonly unknown[], { onlyCertain = false }: DecimalSignOptions): boolean {
  let [isCertain, isGrouped, hasHundreds] = [false, false, false]
  for (const value of values) {
    if (typeof value !== 'string') continue
    for (const run of value.match(RUN) ?? []) {
      if (WITH_POINT.test(run)) return false
      isCertain ||= WITH_COMMA.test(run)
      isGrouped ||= GROUPED_BY_POINT.test(run)
      hasHundreds ||= HUNDREDS.test(run)
    }
  }
  // Beside "912", "1.204" continues the count: nobody measures so unevenly.
  return isCertain || (!onlyCertain && isGrouped && hasHundreds)
}

const swapped = (run: string): string =>
  ANY_WITH_COMMA.test(run) ? run.replace(/[.,]/g, (sign) => (sign === '.' ? ',' : '.')) : run

/** The values of a column with decimal points. They are the same list where they have these already. */
export const withDecimalPoints = <Value>(
  values: readonly Value[],
  options: DecimalSignOptions = {},
): readonly (Value | string)[] =>
  hasDecimalCommas(values, options)
    ? values.map((value) => (typeof value === 'string' ? value.replace(RUN, swapped) : value))
    : values
