/*
 * Reads an already parsed value into one ChartSpec, or hands back a ChartError as a value, so
 * callers tell the two apart by `error`. Labels beside lists become rows first, then text columns
 * become numbers, and only then are columns picked, because the picks test what the cells hold.
 * The first row alone decides which columns exist. A pie then takes a label and a value column,
 * while other types take an x column and a list of series.
 */
import { ownValue } from '@quendal/kit/own-value'
import { fieldOf, isRecord, textOf } from '@quendal/kit/unknown-value'
import { arePercents } from '../table-chart/cell-number'
import { type ChartRow, type ChartSpec, type ChartType, chartColor, isNumeric, readNumber } from './chart-spec'
import { captionOf, isText, readNumbers, type Source, textIn, withRows } from './written-chart'

export interface ChartError {
  /** A sentence for whoever wrote the chart. */
  readonly error: string
}

export const NO_OBJECT: ChartError = { error: 'Chart needs a JSON object with a `type` and `data`.' }
const NO_ROWS: ChartError = { error: 'Chart `data` must be a non-empty array of objects.' }
const NO_PIE_KEYS: ChartError = { error: 'Pie `data` items need a label and a numeric value (e.g. {label, value}).' }
const NO_SERIES: ChartError = { error: 'Chart `data` rows need at least one numeric field to plot.' }

/**
 * Keys must be lower case, because `typeOf` looks them up by lower-cased words. A donut is a pie
 * here; its ring is told by a flag of its own.
 */
const TYPES: Readonly<Record<string, ChartType>> = {
  bar: 'bar',
  column: 'bar',
  bars: 'bar',
  histogram: 'bar',
  line: 'line',
  lines: 'line',
  spline: 'line',
  area: 'area',
  areas: 'area',
  pie: 'pie',
  donut: 'pie',
  doughnut: 'pie',
  scatter: 'scatter',
  point: 'scatter',
  bubble: 'scatter',
  combo: 'combo',
}

/**
 * Their order is their rank, and `pickKey` compares them with lower-cased keys, so an entry with a
 * capital would match nothing.
 */
const X_KEYS = ['x', 'xkey', 'category', 'name', 'label', 'axis']
const PIE_LABEL_KEYS = ['label', 'name', 'category', 'key', 'x']
/**
 * Columns so named keep their text when the source doesn't say which column is x.
 */
const NAME_KEYS = new Set([...X_KEYS, ...PIE_LABEL_KEYS])
const PIE_VALUE_KEYS = ['value', 'y', 'count', 'amount', 'total']

/** The first of the candidates among the keys, else the first key whose value passes. */
function pickKey(row: ChartRow, candidates: readonly string[], passes: (value: unknown) => boolean) {
  // A candidate wins by its name alone, in the order of the candidates: `{ name, label }` gives
  // `label` for a pie. `passes` is asked only when no name fits.
  const keys = Object.keys(row)
  for (const candidate of candidates) {
    const found = keys.find((key) => key.toLowerCase() === candidate)
    if (found !== undefined) return found
  }
  return keys.find((key) => passes(row[key]))
}

/** The row with some of its values made anew. An own `__proto__` stays an ordinary key. */
const mapRow = (row: ChartRow, change: (value: unknown, key: string) => unknown): ChartRow =>
  Object.fromEntries(Object.entries(row).map(([key, value]) => [key, change(value, key)]))

/** The rows with numbers where a column has nothing else, except in the one that names them. */
function withNumbers(rows: readonly ChartRow[], { x, xKey }: Source): readonly ChartRow[] {
  const keys = Object.keys(rows[0] ?? {})
  const named = textIn(x, xKey)
  const isName = (key: string) => (named === undefined ? NAME_KEYS.has(key.toLowerCase()) : key === named)
  // A column without numbers maps to undefined, be it a name, all blank, or mixed with words. Its
  // cells then stay as they are.
  const columns = new Map(keys.map((key) => [key, isName(key) ? undefined : readNumbers(rows.map((row) => row[key]))]))
  const hasName = keys.some((key) => !columns.get(key))
  // If each column could be numbers, the first with text goes back to being the name. In `{ sales:
  // 40, year: '2023' }`, `year` keeps its text and is found as x, though `sales` stands first.
  const first = hasName ? undefined : keys.find((key) => rows.some((row) => isText(row[key])))
  if (first !== undefined) columns.delete(first)
  // Only text is replaced. A blank in a column of numbers has null there and stays as written.
  return rows.map((row, place) =>
    mapRow(row, (cell, key) => (isText(cell) ? (columns.get(key)?.[place] ?? cell) : cell)),
  )
}

/** As in "stackedBar", "area_chart" or "Line chart". */
function typeOf(source: Source) {
  const written = textOf(source.type ?? source.chartType ?? 'bar').trim()
  const words = written.toLowerCase()
  // The capitals mark where words part, so the split comes before lower-casing: "stackedBar" gives
  // `stacked` and `bar`. The whole word isn't in the table, so the first known part chooses `bar`.
  const parts = written
    .replace(/([a-z])(?=[A-Z])/g, '$1 ')
    .toLowerCase()
    .split(/[\s_-]+/)
  return {
    type: ownValue(TYPES, words) ?? parts.flatMap((part) => ownValue(TYPES, part) ?? [])[0] ?? 'bar',
    donut: words === 'donut' || words === 'doughnut',
    isStacked: parts.includes('stacked'),
  }
}

/** The column that a series draws. Its name may be that of the column. */
const keyOfSeries = ({ key, dataKey, data_key, field, column, name }: Source, columns: ChartRow): string => {
  // An explicit key needn't be a column, but a `name` counts only if the row has it. Otherwise the
  // result is empty, and callers drop it.
  const written = key ?? dataKey ?? data_key ?? field ?? column
  return textOf(written ?? (isText(name) && Object.hasOwn(columns, name) ? name : ''))
}

function namedKeys(named: unknown, columns: ChartRow): string[] {
  // A lone text is one key, and a list may mix texts and series records: `['a', { dataKey: 'b' },
  // 3]` gives `a` and `b`. A missing value gives an empty list.
  const items = Array.isArray(named) ? named : [named]
  return items
    .map((item) => (isText(item) ? item : Array.isArray(named) && isRecord(item) ? keyOfSeries(item, columns) : ''))
    .filter(Boolean)
}

/** The column that names each dot, which has its place by two others. */
function dotKeyOf(first: ChartRow, taken: ReadonlySet<string>): string | undefined {
  // Only untaken text columns are left, so the fallback may accept whichever comes first.
  const others = Object.fromEntries(Object.entries(first).filter(([key, cell]) => isText(cell) && !taken.has(key)))
  return pickKey(others, PIE_LABEL_KEYS, () => true)
}

/** As in "Share in %" or "percentage". */
const namesPercents = ({ series, unit }: Source, valueKey: string): boolean =>
  /%|percent/i.test(
    [valueKey, textIn(unit), ...(Array.isArray(series) ? series.map((one) => textIn(fieldOf(one, 'label'))) : [])].join(
      ' ',
    ),
  )

/** What a chart's source says, as the one form that all drawings take. */
export function normalizeChart(value: unknown): ChartSpec | ChartError {
  if (!isRecord(value)) return NO_OBJECT
  const source = withRows(value)
  const { type, donut, isStacked } = typeOf(source)
  const title = textIn(source.title)
  // Anything but a list counts as no rows, and entries that are no objects are dropped before the
  // first row is chosen.
  const written = (Array.isArray(source.data) ? source.data : []).filter(
    (row): row is ChartRow => typeof row === 'object' && row !== null,
  )
  const rows = withNumbers(written, source)
  const first = rows[0]
  if (!first) return NO_ROWS
  // Read from the value as given, not from the rebuilt source. The columns are passed so that an
  // axis title that merely repeats a key is left out.
  const caption = captionOf(value, Object.keys(first))

  if (type === 'pie') {
    const labelKey = pickKey(first, PIE_LABEL_KEYS, isText)
    const valueKey = pickKey(first, PIE_VALUE_KEYS, isNumeric)
    if (labelKey === undefined || valueKey === undefined) return NO_PIE_KEYS
    // A null slice becomes 0, and text that is no number becomes NaN.
    const data = rows.map((row) => ({
      ...mapRow(row, (cell) => cell),
      ...Object.fromEntries([[valueKey, readNumber(row[valueKey])]]),
    }))
    // The cells as written, since `rows` may already hold a bare number where the source said "38
    // %".
    const cells = written.map((row) => row[valueKey])
    // A name such as "Share in %" counts only if some value is above 1, so 0.4 and 0.6 under that
    // name aren't marked as percents.
    const isPercent =
      arePercents(cells) || (namesPercents(source, valueKey) && rows.some((row) => readNumber(row[valueKey]) > 1))
    const pie = { labelKey, valueKey, ...(isPercent && { isPercent }) }
    return { type, title, xKey: labelKey, series: [], data, pie, stacked: false, donut, ...(caption && { caption }) }
  }

  // A given x wins unchecked, then a usual name, then the first text column, then the first column
  // of all.
  const xKey = textIn(source.x, source.xKey) ?? pickKey(first, X_KEYS, isText) ?? Object.keys(first)[0] ?? ''
  const named = namedKeys(source.y ?? source.yKeys ?? source.series, first)
  // Unnamed series are found by the first row: `{ month: 'Jan', a: 3, b: null }` plots `a` alone.
  const keys = named.length > 0 ? named : Object.keys(first).filter((key) => key !== xKey && isNumeric(first[key]))
  if (keys.length === 0) return NO_SERIES

  // Labels and colours come from `series` even when `y` chose the columns. The first definition of
  // a key wins.
  const definitions = new Map<string, Source>()
  for (const definition of Array.isArray(source.series) ? source.series : []) {
    const key = isRecord(definition) && keyOfSeries(definition, first)
    if (key && !definitions.has(key)) definitions.set(key, definition as Source)
  }
  // Only plotted columns get their numeric text turned into numbers, so a category like "2023"
  // stays text.
  const isPlotted = new Set(keys)
  const dotKey = type === 'scatter' ? dotKeyOf(first, new Set([xKey, ...keys])) : undefined
  return {
    type,
    title,
    xKey,
    series: keys.map((key, position) => ({
      key,
      label: textIn(definitions.get(key)?.label, definitions.get(key)?.name) ?? key,
      color: textIn(definitions.get(key)?.color) ?? chartColor(position),
    })),
    data: rows.map((row) => mapRow(row, (cell, key) => (isPlotted.has(key) && isNumeric(cell) ? Number(cell) : cell))),
    stacked: isStacked || Boolean(source.stacked),
    ...(dotKey !== undefined && { dotKey }),
    ...(caption && { caption }),
  }
}
