import { ownValue } from '@quendal/kit/own-key'
import { fieldOf, isRecord, textOf } from '@quendal/kit/unknown-value'
import { parseColumnNumbers } from '../table-chart/cell-number'
import { type ChartRow, type ChartSpec, type ChartType, chartColor, isNumeric, readNumber } from './chart-spec'

export interface ChartError {
  /** A sentence for whoever wrote the chart. */
  readonly error: string
}

export const NO_OBJECT: ChartError = { error: 'Chart needs a JSON object with a `type` and `data`.' }
const NO_ROWS: ChartError = { error: 'Chart `data` must be a non-empty array of objects.' }
const NO_PIE_KEYS: ChartError = { error: 'Pie `data` items need a label and a numeric value (e.g. {label, value}).' }
const NO_SERIES: ChartError = { error: 'Chart `data` rows need at least one numeric field to plot.' }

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

const X_KEYS = ['x', 'xkey', 'category', 'name', 'label', 'axis']
const PIE_LABEL_KEYS = ['label', 'name', 'category', 'key', 'x']
const NAME_KEYS = new Set([...X_KEYS, ...PIE_LABEL_KEYS])
const PIE_VALUE_KEYS = ['value', 'y', 'count', 'amount', 'total']

type Source = Readonly<Record<string, unknown>>

const isText = (value: unknown): value is string => typeof value === 'string'
const textIn = (value: unknown): string | undefined => (isText(value) ? value : undefined)

const isBlank = (cell: unknown): boolean => cell == null || (isText(cell) && /^(?:[-–—]|n\/?a)?$/i.test(cell.trim()))

/** The numbers of a list that holds nothing else, also written as "38 %" or "1.204,50". A blank has none. */
function readNumbers(cells: unknown): readonly (number | null)[] | undefined {
  if (!Array.isArray(cells) || cells.every(isBlank)) return undefined
  const numbers = parseColumnNumbers(cells)
  return cells.every((cell, place) => isBlank(cell) || numbers[place] !== null) ? numbers : undefined
}

/** The first of the candidates among the keys, else the first key whose value passes. */
function pickKey(row: ChartRow, candidates: readonly string[], passes: (value: unknown) => boolean) {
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

/** The labels and lists may stand together in `data`, and the title among the options. */
function withoutLevels(value: Source): Source {
  const { options } = value
  const given = fieldOf(fieldOf(options, 'plugins'), 'title') ?? fieldOf(options, 'title')
  const title = value.title ?? fieldOf(given, 'text')
  if (!isRecord(value.data)) return { ...value, title }
  const { data } = value
  if (Array.isArray(data.labels) || Array.isArray(data.datasets)) return { ...value, data: undefined, ...data, title }
  const values = readNumbers(Object.values(data))
  return values ? { ...value, title, labels: Object.keys(data), data: values } : { ...value, title }
}

/** Labels beside lists of values, the form that other chart tools write, as rows. */
function rowsFromLabels(source: Source): Source {
  const { labels, datasets, ...rest } = source
  const sets: readonly unknown[] = Array.isArray(datasets) ? datasets : []
  if (!Array.isArray(labels)) {
    const points = fieldOf(sets[0], 'data')
    return Array.isArray(points) && source.data === undefined ? { ...rest, data: points } : source
  }
  const own = readNumbers(source.data)
  const lists = own
    ? [{ key: 'value', label: textIn(source.seriesLabel) ?? textIn(source.label) ?? 'Value', values: own }]
    : sets
        .flatMap((dataset) => {
          const values = readNumbers(fieldOf(dataset, 'data'))
          return values ? [{ label: textIn(fieldOf(dataset, 'label')), values }] : []
        })
        .map(({ label, values }, index) => ({
          key: `series${index + 1}`,
          label: label ?? `Series ${index + 1}`,
          values,
        }))
  if (lists.length === 0) return source
  return {
    ...rest,
    data: labels.map((label, index) => ({
      label: textOf(label),
      ...Object.fromEntries(lists.map(({ key, values }) => [key, values[index] ?? null])),
    })),
    x: 'label',
    y: lists.map(({ key }) => key),
    series: lists.map(({ key, label }) => ({ key, label })),
  }
}

/** The rows with numbers where a column has nothing else, except in the one that names them. */
function withNumbers(rows: readonly ChartRow[], { x, xKey }: Source): readonly ChartRow[] {
  const keys = Object.keys(rows[0] ?? {})
  const named = textIn(x) ?? textIn(xKey)
  const isName = (key: string) => (named === undefined ? NAME_KEYS.has(key.toLowerCase()) : key === named)
  const columns = new Map(keys.map((key) => [key, isName(key) ? undefined : readNumbers(rows.map((row) => row[key]))]))
  const hasName = keys.some((key) => !columns.get(key))
  const first = hasName ? undefined : keys.find((key) => rows.some((row) => isText(row[key])))
  if (first !== undefined) columns.delete(first)
  return rows.map((row, place) =>
    mapRow(row, (cell, key) => (isText(cell) ? (columns.get(key)?.[place] ?? cell) : cell)),
  )
}

function typeOf(source: Source): { type: ChartType; donut: boolean } {
  const words = textOf(source.type ?? source.chartType ?? 'bar')
    .toLowerCase()
    .trim()
  const type = ownValue(TYPES, words) ?? ownValue(TYPES, words.split(/\s/, 1)[0]) ?? 'bar'
  return { type, donut: words === 'donut' || words === 'doughnut' }
}

function namedKeys(named: unknown): string[] {
  const items = Array.isArray(named) ? named : [named]
  return items
    .map((item) => (isText(item) ? item : Array.isArray(named) && isRecord(item) ? textOf(item.key ?? '') : ''))
    .filter(Boolean)
}

/** What a chart's source says, as the one form that all drawings take. */
export function normalizeChart(value: unknown): ChartSpec | ChartError {
  if (!isRecord(value)) return NO_OBJECT
  const source = rowsFromLabels(withoutLevels(value))
  const { type, donut } = typeOf(source)
  const title = textIn(source.title)
  const written = (Array.isArray(source.data) ? source.data : []).filter(
    (row): row is ChartRow => typeof row === 'object' && row !== null,
  )
  const rows = withNumbers(written, source)
  const first = rows[0]
  if (!first) return NO_ROWS

  if (type === 'pie') {
    const labelKey = pickKey(first, PIE_LABEL_KEYS, isText)
    const valueKey = pickKey(first, PIE_VALUE_KEYS, isNumeric)
    if (labelKey === undefined || valueKey === undefined) return NO_PIE_KEYS
    const data = rows.map((row) => ({
      ...mapRow(row, (cell) => cell),
      ...Object.fromEntries([[valueKey, readNumber(row[valueKey])]]),
    }))
    return { type, title, xKey: labelKey, series: [], data, pie: { labelKey, valueKey }, stacked: false, donut }
  }

  const xKey = textIn(source.x) ?? textIn(source.xKey) ?? pickKey(first, X_KEYS, isText) ?? Object.keys(first)[0] ?? ''
  const named = namedKeys(source.y ?? source.yKeys ?? source.series)
  const keys = named.length > 0 ? named : Object.keys(first).filter((key) => key !== xKey && isNumeric(first[key]))
  if (keys.length === 0) return NO_SERIES

  const definitions = new Map<unknown, Source>()
  for (const definition of Array.isArray(source.series) ? source.series : []) {
    if (isRecord(definition) && !definitions.has(definition.key)) definitions.set(definition.key, definition)
  }
  const isPlotted = new Set(keys)
  return {
    type,
    title,
    xKey,
    series: keys.map((key, position) => ({
      key,
      label: textIn(definitions.get(key)?.label) ?? key,
      color: textIn(definitions.get(key)?.color) ?? chartColor(position),
    })),
    data: rows.map((row) => mapRow(row, (cell, key) => (isPlotted.has(key) && isNumeric(cell) ? Number(cell) : cell))),
    stacked: Boolean(source.stacked),
  }
}
