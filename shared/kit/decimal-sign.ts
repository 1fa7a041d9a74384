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

export type DecimalSign = '.' | ','

interface Evidence {
  /** Nothing where the numbers could be read either way. */
  readonly certain: DecimalSign | undefined
  readonly likely: DecimalSign
}

function evidenceIn(values: readonly unknown[]): Evidence {
  let [hasCommas, isGrouped, hasHundreds] = [false, false, false]
  for (const value of values) {
    if (typeof value !== 'string') continue
    for (const run of value.match(RUN) ?? []) {
      if (WITH_POINT.test(run)) return { certain: '.', likely: '.' }
      hasCommas ||= WITH_COMMA.test(run)
      isGrouped ||= GROUPED_BY_POINT.test(run)
      hasHundreds ||= HUNDREDS.test(run)
    }
  }
  // Beside "912", "1.204" continues the count: nobody measures so unevenly.
  return { certain: hasCommas ? ',' : undefined, likely: hasCommas || (isGrouped && hasHundreds) ? ',' : '.' }
}

/** The decimal sign of texts that belong together, such as those of a column; nothing where none of them tells. */
export const decimalSignOf = (texts: readonly string[]): DecimalSign | undefined => evidenceIn(texts).certain

const swapped = (run: string): string =>
  ANY_WITH_COMMA.test(run) ? run.replace(/[.,]/g, (sign) => (sign === '.' ? ',' : '.')) : run

/** A text whose numbers have decimal commas, with points instead. */
export const withPointsForCommas = (text: string): string => text.replace(RUN, swapped)

interface DecimalSignOptions {
  /** Takes no guess, as where the numbers are stored and nobody sees the texts again. */
  readonly onlyCertain?: boolean
}

/** The values of a column with decimal points. They are the same list where they have these already. */
export const withDecimalPoints = <Value>(
  values: readonly Value[],
  { onlyCertain = false }: DecimalSignOptions = {},
): readonly (Value | string)[] => {
  const { certain, likely } = evidenceIn(values)
  return (onlyCertain ? certain : likely) === ','
    ? values.map((value) => (typeof value === 'string' ? withPointsForCommas(value) : value))
    : values
}
