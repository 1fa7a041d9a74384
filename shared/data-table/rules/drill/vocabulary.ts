// What a table can be asked: its columns as the dimensions and measures of a drill.
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { formatCellValue } from '@quendal/data-table/rules/columns/read-column'
import { shortNumberFormatOf } from '@quendal/design-system/value-formats'
import { formatDuration } from '@quendal/kit/format-time'
import { NO_VALUE } from '@quendal/kit/no-value'
import { ownValue } from '@quendal/kit/own-value'
import { drillDiagnostics } from './diagnostics'
import { NO_VALUE_LABEL, withLevels } from './dimensions'
import type { DrillDimension, DrillLevel, DrillMeasure, GroupValue } from './question'
import { TIME_GRAINS } from './question'
import { type DrillColumn, type DrillColumns, readColumns } from './read-columns'
import { DATE_GRAINS } from './time-grains'

/**
 * How a table adjusts what is derived from its columns. Extras are merged in first, then `hide`
 * removes keys, and only then do `dimensions` and `measures` select and order what is left.
 */
export interface VocabularyOptions {
  /** A column with more different values is no dimension, unless it declares its choices. */
  readonly maxDistinct?: number
  /** So many rows are looked at. */
  readonly ceiling?: number
  readonly countLabel?: string
  /**
   * Keys of columns, dimensions or measures. Hiding a column also hides the measures taken of it.
   */
  readonly hide?: readonly string[]
  /**
   * An extra replaces a derived dimension with the same key, and stays even when `dimensions`
   * doesn't name it.
   */
  readonly extraDimensions?: readonly DrillDimension[]
  readonly extraMeasures?: readonly DrillMeasure[]
  readonly levels?: Readonly<Record<string, DrillLevel>>
  /** Keys, which select and order. */
  readonly dimensions?: readonly string[]
  readonly measures?: readonly string[]
  /** By a dimension's key, the field whose text names its values. */
  readonly labelFrom?: Readonly<Record<string, string>>
}

interface DrillField {
  readonly key: string
  readonly label: string
}

export interface DrillVocabulary<Row = unknown> {
  readonly dimensions: readonly DrillDimension[]
  readonly measures: readonly DrillMeasure[]
  /**
   * The columns that aren't hidden, including those that are neither a dimension nor a measure.
   */
  readonly fields: readonly DrillField[]
  read(row: Row, key: string): unknown
  /** The key of the first dimension of time. */
  readonly windowDimension?: string
}

export const MOST_DRILLED_ROWS = 50_000
/**
 * The limit is inclusive: 30 different values still make a dimension, 31 don't.
 */
const MOST_DISTINCT = 30
/**
 * Decides only between low and medium cardinality: 12 different values are low, 13 are medium.
 */
const FEW_DISTINCT = 12
/** From this share of different values on, nearly each row is a group of its own. */
const UNIQUE_SHARE = 0.8

/**
 * Four measures for a number column, keyed by operation and column, such as `sum_price`. Only the
 * sum is additive: an average of 10 over one row and one of 20 over three make 17.5 together,
 * which can't be had from the two averages alone.
 */
function measuresOf<Row>({ column, key, label }: DrillColumn<Row>): readonly DrillMeasure[] {
  // A value that the column's format can't show falls back to its plain digits.
  const format = (value: number | null) => {
    if (value === null) return NO_VALUE
    const formatted = formatCellValue(column, value)
    return formatted?.ok ? formatted.text : String(value)
  }
  return (['sum', 'avg', 'min', 'max'] as const).map((op) => ({
    key: `${op}_${key}`,
    label: `${label} (${op})`,
    op,
    of: key,
    additive: op === 'sum',
    ...(column.format && { format, formatShort: shortNumberFormatOf(column.format) }),
  }))
}

/** A column as a dimension, or why it is none. */
type DimensionOrReason = DrillDimension | string

/**
 * Undeclared values must repeat enough to be worth grouping. With 10 filled rows, 8 different
 * values are refused, since 8 >= 10 * 0.8, and 7 are accepted. Declared choices skip both limits.
 */
function choiceDimension<Row>(
  { column, key, label, distinct, filled }: DrillColumn<Row>,
  maxDistinct: number,
): DimensionOrReason {
  // `??` passes over a missing list but not an empty one, so an empty `filterOptions` hides the
  // `editOptions`.
  const declared = column.filterOptions ?? column.editOptions ?? []
  if (declared.length === 0) {
    // Without the check on `filled`, a column with no values would be refused, as 0 >= 0 holds.
    if (filled > 0 && distinct >= filled * UNIQUE_SHARE) return 'almost every row holds its own value'
    if (distinct > maxDistinct) return `more than ${maxDistinct} different values`
  }
  return { key, label, kind: 'choice', cardinality: distinct <= FEW_DISTINCT ? 'low' : 'medium' }
}

/** Groups are named as the table's filters name the same values. */
function choiceLabels<Row>({ filterOptions, editOptions }: TableColumn<Row>, key: string): Partial<DrillDimension> {
  // A choice with a blank label goes by its value.
  const labels = new Map((filterOptions ?? editOptions ?? []).map(({ value, label }) => [value, label.trim() || value]))
  // Where each label equals its value there is nothing to translate, and the dimension stays as it
  // was.
  if (![...labels].some(([value, label]) => value !== label)) return {}
  return { labelFrom: key, labelFor: (value) => (value ? (labels.get(value) ?? value) : NO_VALUE_LABEL) }
}

/**
 * A string is a reason to report, while undefined drops the column without one: numbers are
 * measured instead of grouped.
 */
function dimensionOf<Row>(column: DrillColumn<Row>, maxDistinct: number): DimensionOrReason | undefined {
  const { key, label, kind, isDateOnly } = column
  switch (kind) {
    case 'number':
      return undefined
    case 'time':
      return { key, label, kind, grains: isDateOnly ? DATE_GRAINS : TIME_GRAINS }
    case 'boolean':
      return { key, label, kind, cardinality: 'low' }
    case 'text':
      return choiceDimension(column, maxDistinct)
    default:
      return 'its values are not one kind (text, number, date or yes/no)'
  }
}

/** An extra takes the place of what has its key. */
function merged<Item extends { readonly key: string }>(derived: readonly Item[], extras: readonly Item[] = []) {
  // A Map keeps the place where a key was first set but the value set last, so an extra stands
  // where the derived item stood and new keys go to the end.
  const byKey = new Map([...derived, ...extras].map((item) => [item.key, item]))
  return [...byKey.values()]
}

/**
 * Named keys come first, in the order given, then the extras not yet named. An empty list of keys
 * therefore leaves the extras alone, while a missing one leaves everything in place.
 */
function selected<Item extends { readonly key: string }>(
  items: readonly Item[],
  keys: readonly string[] | undefined,
  extras: readonly Item[] = [],
): readonly Item[] {
  if (!keys) return items
  const byKey = new Map(items.map((item) => [item.key, item]))
  const wanted = new Set([...keys, ...extras.map(({ key }) => key)])
  // A key that was hidden or never existed yields nothing here.
  return [...wanted].flatMap((key) => byKey.get(key) ?? [])
}

const spanText = (value: number | null) => formatDuration(value, { style: 'coarse' })

/** Tells of a declared name that fits nothing. */
type Tell = (diagnostic: string) => void

/** What the columns can be asked, as the table declares it. */
export function vocabularyOf<Row>(
  { columns, withoutValue, read, labels }: DrillColumns<Row>,
  options: VocabularyOptions = {},
  tell?: Tell,
): DrillVocabulary<Row> {
  const { maxDistinct = MOST_DISTINCT, countLabel = 'Count', hide = [], extraDimensions, extraMeasures } = options
  // Why a column is no dimension, by its key. The diagnostics quote these reasons.
  const dropped = new Map(withoutValue.map((key) => [key, 'it has no accessor']))
  const derived: DrillDimension[] = []
  for (const column of columns) {
    const dimension = dimensionOf(column, maxDistinct)
    if (typeof dimension === 'string') dropped.set(column.key, dimension)
    else if (dimension) derived.push(dimension)
  }
  const counted: DrillMeasure = { key: 'count', label: countLabel, op: 'count', additive: true }
  const measured = columns.filter(({ kind }) => kind === 'number').flatMap(measuresOf)

  const isShown = (key: string) => !hide.includes(key)
  // Extras are merged before the levels are applied, so a level can be declared for an extra
  // dimension too.
  const allDimensions = withLevels(merged(derived, extraDimensions), options.levels ?? {})
  // The count is put first and so leads the measures unless the options order them otherwise.
  const allMeasures = merged([counted, ...measured], extraMeasures)
  const dimensions = selected(
    allDimensions.filter(({ key }) => isShown(key)),
    options.dimensions,
    extraDimensions,
  )
  // A measure without `of` is checked by its own key twice. With `of`, hiding `x` also removes
  // `sum_x`, `avg_x` and the rest.
  const measures = selected(
    allMeasures.filter(({ key, of = key }) => isShown(key) && isShown(of)),
    options.measures,
    extraMeasures,
  )
  // Runs on the dimensions that are left after hiding and selecting.
  if (tell) for (const diagnostic of drillDiagnostics(dimensions, options, dropped)) tell(diagnostic)

  const withLabels = (dimension: DrillDimension): DrillDimension => {
    const { key, kind, labelFor } = dimension
    // A field named on the dimension itself goes before the one in the options.
    const labelFrom = dimension.labelFrom ?? ownValue(options.labelFrom ?? {}, key)
    // An extra dimension may have no column, and then gets no labels from choices.
    const column = columns.find((one) => one.key === key)?.column
    if (!labelFrom)
      return column && kind === 'choice' && !labelFor ? { ...dimension, ...choiceLabels(column, key) } : dimension
    // Times and dimensions with their own `labelFor` keep their wording and only learn the field.
    if (kind === 'time' || labelFor) return { ...dimension, labelFrom }
    // The names are looked up when a label is asked for. A value without a name shows itself; null
    // and the empty text read as no value.
    const labelOf = (value: GroupValue) => (value ? (labels(key, labelFrom).get(value) ?? value) : NO_VALUE_LABEL)
    return { ...dimension, labelFrom, labelFor: labelOf }
  }
  // Dimensions of time follow the selected order, so the first one named in the options becomes
  // the `windowDimension`.
  return {
    dimensions: dimensions.map(withLabels),
    measures: measures.map((measure) =>
      measure.op === 'span' && !measure.format ? { ...measure, format: spanText } : measure,
    ),
    fields: columns.filter(({ key }) => isShown(key)).map(({ key, label }) => ({ key, label })),
    read,
    windowDimension: dimensions.find(({ kind }) => kind === 'time')?.key,
  }
}

/** The same from the rows themselves. */
export const drillVocabulary = <Row>(
  columns: readonly TableColumn<Row>[],
  rows: readonly Row[],
  options: VocabularyOptions = {},
  tell?: Tell,
): DrillVocabulary<Row> =>
  vocabularyOf(
    readColumns(columns, rows, options.ceiling ?? MOST_DRILLED_ROWS),
    options,
    rows.length > 0 ? tell : undefined,
  )
