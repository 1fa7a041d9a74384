/*
 * Gives measures their names, their number formats and, over several values, their total. Names
 * and formats go by `op`, and the two format functions draw on different sources: the fields of a
 * table, or the measures that the store lists. Each answers undefined where it has nothing to say,
 * so a caller can try one after the other and then use its own default. For a block that answers
 * with one row, these pieces are joined into the list of further numbers.
 */
import { numberOr, recordOf } from '@quendal/data/stored-values'
import type { Measure } from '@quendal/data/types'
import { formatFieldValue, shortNumberFormatOf } from '@quendal/design-system/value-formats'
import type { ChartFormat } from '@quendal/diagrams/charts/numbers'
import { capitalize } from '@quendal/kit/capitalize'
import { formatMoney, formatPercent } from '@quendal/kit/format'
import { ownValue } from '@quendal/kit/own-value'
import { textFieldOf } from '@quendal/kit/unknown-value'
import { metricNameOf, type TableField } from '@quendal/records'
import { specialFormatOf } from '@quendal/records/field-kinds'
import { formatForField } from '../values/looks'
import { specialValueText } from '../values/special-text'
import { type MetricBlock, measuresOf, rowsOf } from './block'

export type FieldLabel = (key: string) => string | undefined

const OP_WORDS: Readonly<Record<string, string>> = {
  sum: 'total',
  avg: 'average',
  min: 'least',
  max: 'greatest',
  median: 'median',
}
/**
 * The operations that work on a field's values. Others, such as a count, never take over the
 * field's format.
 */
const FIELD_OPS = Object.keys(OP_WORDS)

function wordsOf(measure: Measure | undefined, labelOf: FieldLabel): string {
  if (!measure || measure.op === 'count') return 'count'
  // A sum over a field labelled "Amount" becomes "total amount". An unlabelled field shows its
  // key, and `trim` removes the gap where there is no key.
  const field = measure.key ? (labelOf(measure.key) ?? measure.key) : ''
  return `${ownValue(OP_WORDS, measure.op) ?? measure.op} ${field}`.trim().toLowerCase()
}

/** A side of a ratio that counts only some of the records carries their name. */
function sideWords(side: Measure | undefined, labelOf: FieldLabel): string {
  const subset = textFieldOf(side, 'label')
  const words = wordsOf(side, labelOf)
  // A counted side is named by its subset alone; other operations keep their words and put the
  // subset in brackets.
  if (words === 'count') return subset || 'all records'
  return subset ? `${words} (${subset})` : words
}

/** What a measure is called; nothing for one that this copy does not know. */
export function measureLabel(measure: Measure, labelOf: FieldLabel): string | undefined {
  const { op, of, per, start } = measure
  switch (op) {
    case 'ratio': {
      // One named side is enough to word both in full: a count of "Won" over a plain count reads
      // "Won ÷ all records". With no names, a sum over a count reads "Total amount ÷ count".
      const isPlain = !textFieldOf(of, 'label') && !textFieldOf(per, 'label')
      const words = isPlain ? wordsOf : sideWords
      return capitalize(`${words(of, labelOf)} ÷ ${words(per, labelOf)}`)
    }
    case 'running_total':
      return `Running ${wordsOf(of, labelOf)}`
    case 'active':
      return `Active (${(start && labelOf(start)) || start || ''})`
    case 'goal':
      return 'Goal'
    default:
      // Undefined rather than the raw `op`, so that each caller can choose its own fallback.
      return op === 'count' || FIELD_OPS.includes(op) ? capitalize(wordsOf(measure, labelOf)) : undefined
  }
}

const PERCENT_FORMAT: ChartFormat = {
  full: (value) => formatPercent(value, { maxDigits: 1 }),
  compact: (value) => formatPercent(value),
}

/**
 * A ratio is a percentage unless it asks to be a plain number.
 */
const isPercentage = (measure: Measure) => measure.op === 'ratio' && textFieldOf(measure, 'format') !== 'number'

/** Looks that a total or an average of a field's values can still have. */
const LOOKS_OF_NUMBERS = ['currency', 'percent', 'number', 'integer', 'measure']

/** How a measure's numbers are written, by the field that it measures. */
export function measureFormatFromFields(
  measure: Measure,
  fields: readonly TableField[] | undefined,
): ChartFormat | undefined {
  if (measure.op === 'ratio') return isPercentage(measure) ? PERCENT_FORMAT : undefined
  const field = FIELD_OPS.includes(measure.op) && fields?.find(({ key }) => key === measure.key)
  if (field && specialFormatOf(field) === 'duration') {
    // Durations are written alike in full and compact form, with the bare number where the field
    // gives no text.
    const write = (value: number) => specialValueText(field, value) ?? String(value)
    return { full: write, compact: write }
  }
  const look = field ? formatForField(field) : undefined
  // Undefined also for a plain number look without options, which says nothing special and so
  // leaves room for the store's format.
  if (!look || !LOOKS_OF_NUMBERS.includes(look.id) || (look.id === 'number' && !look.options)) return undefined
  const full = (value: number) => formatFieldValue(value, look).text || String(value)
  const compact = shortNumberFormatOf(look)
  // `compact` is left out, not set to undefined, when the look has no short form.
  return compact ? { full, compact } : { full }
}

/** A measure that the store offers for a built-in table. */
export interface StoreMeasure {
  readonly key: string
  readonly unit?: string
  readonly currency?: string
  /** The field that it measures. */
  readonly of?: string
}

export function measureFormatFromStore(
  measure: Measure,
  measures: readonly StoreMeasure[] | undefined,
): ChartFormat | undefined {
  if (!measures) return undefined
  if (measure.op === 'ratio') return isPercentage(measure) ? PERCENT_FORMAT : undefined
  const inCents = measures.filter(({ unit }) => unit === 'cents')
  // An exact match by metric name comes first; only then any measure in cents of the same field.
  // The check on `of` keeps two missing keys from counting as equal.
  const found =
    inCents.find(({ key }) => key === metricNameOf(measure)) ?? inCents.find(({ of }) => of && of === measure.key)
  if (!found) return undefined
  // Amounts arrive in cents, hence the minor unit. A measure that names no currency is written in
  // dollars.
  const options = { currency: found.currency ?? 'USD', unit: 'minor' } as const
  return {
    full: (value) => formatMoney(value, options),
    compact: (value) => formatMoney(value, { ...options, notation: 'compact' }),
  }
}

export interface TileMeasure {
  readonly key: string
  readonly label: string
  readonly value?: number
  readonly format?: ChartFormat
}

/** The further numbers of a block that answers with one row. */
export function moreMeasures(
  block: MetricBlock,
  labelOf: FieldLabel,
  formatOf: (measure: Measure) => ChartFormat | undefined,
): TileMeasure[] {
  // Only a single row has one value per measure; no rows or several give an empty list.
  const [row, ...others] = rowsOf(block)
  if (!row || others.length > 0) return []
  const measures = measuresOf(block)
  // Starts with the main measure's name, so neither it nor a repeated measure is listed again.
  // This also keeps the keys in the list unique.
  const seen = new Set(measures.slice(0, 1).map(metricNameOf))
  return measures.slice(1).flatMap((measure) => {
    const key = metricNameOf(measure)
    if (measure.op === 'goal' || seen.has(key)) return []
    seen.add(key)
    // A missing number stays undefined instead of becoming 0, so that the two can be shown
    // differently.
    const value = numberOr(ownValue(recordOf(row.measures), key), undefined)
    return [
      {
        key,
        label: measureLabel(measure, labelOf) ?? measure.op,
        ...(value !== undefined && { value }),
        format: formatOf(measure),
      },
    ]
  })
}

/** One number for several rows; nothing for averages and the like, of which no total can be made. */
export function totalOf({ op }: Measure, values: readonly number[]): number | undefined {
  // One value is its own total, even for an average; no values give undefined.
  if (values.length <= 1) return values[0]
  // Values 3 and 5 give 8 for a count or sum, 3 for a minimum and 5 for a maximum. An average
  // gives nothing, since the values don't tell how many records stand behind each.
  if (op === 'count' || op === 'sum') return values.reduce((sum, value) => sum + value, 0)
  if (op === 'min') return values.reduce((least, value) => Math.min(least, value))
  return op === 'max' ? values.reduce((greatest, value) => Math.max(greatest, value)) : undefined
}
