// Other chart tools write labels beside lists of values. Models do too, under several names. Here these become rows.
import { fieldOf, isRecord, textOf } from '@quendal/kit/unknown-value'
import { readFields, valueInWords, withRestInLine } from '@quendal/rich-content/written-fields'
import { parseColumnNumbers } from '../table-chart/cell-number'

export type Source = Readonly<Record<string, unknown>>

export const isText = (value: unknown): value is string => typeof value === 'string'
export const textIn = (...values: readonly unknown[]): string | undefined => values.find(isText)
const listIn = (...values: readonly unknown[]): readonly unknown[] | undefined =>
  values.find((one) => Array.isArray(one))

const isBlank = (cell: unknown): boolean => cell == null || (isText(cell) && /^(?:[-–—]|n\/?a)?$/i.test(cell.trim()))

/** The numbers of a list that holds nothing else, also written as "38 %" or "1.204,50". A blank has none. */
export function readNumbers(cells: unknown): readonly (number | null)[] | undefined {
  if (!Array.isArray(cells) || cells.every(isBlank)) return undefined
  const numbers = parseColumnNumbers(cells)
  return cells.every((cell, place) => isBlank(cell) || numbers[place] !== null) ? numbers : undefined
}

/** A title may be a record, or stand among the options. */
const titleOf = ({ title, options }: Source): string | undefined =>
  [title, fieldOf(fieldOf(options, 'plugins'), 'title'), fieldOf(options, 'title')]
    .map((given) => textIn(given, fieldOf(given, 'text')))
    .find(isText)

/** The names of the rows, which may stand at the axis. */
const labelsOf = ({ labels, categories, xAxis, x }: Source): readonly unknown[] | undefined =>
  listIn(labels, categories, xAxis, fieldOf(xAxis, 'data'), fieldOf(xAxis, 'categories'), x)

/** The labels and lists may stand together in `data`, whose rows may also have another name. */
function withoutLevels(source: Source): Source {
  const { data } = source
  const title = titleOf(source)
  if (!isRecord(data)) {
    const { values, rows, points, slices, segments, items, y } = source
    return { ...source, title, data: data ?? listIn(values, rows, points, slices, segments, items, y) }
  }
  if (labelsOf(data) || Array.isArray(data.datasets)) return { ...source, data: undefined, ...data, title }
  const values = readNumbers(Object.values(data))
  return values ? { ...source, title, labels: Object.keys(data), data: Object.values(data) } : { ...source, title }
}

interface WrittenSet {
  readonly key: string
  readonly label: string
  readonly cells: readonly unknown[]
}

/** The lists that are drawn, each with its name. */
function setsOf({ datasets, series }: Source, isDrawn: (cells: readonly unknown[]) => boolean): WrittenSet[] {
  const sets = listIn(datasets, series) ?? []
  return sets
    .flatMap((set) => {
      const cells = listIn(fieldOf(set, 'data'), fieldOf(set, 'values'), fieldOf(set, 'points'))
      return cells && isDrawn(cells) ? [{ label: textIn(fieldOf(set, 'label'), fieldOf(set, 'name')), cells }] : []
    })
    .map(({ label, cells }, index) => ({ key: `series${index + 1}`, label: label ?? `Series ${index + 1}`, cells }))
}

const isPoint = (cell: unknown) => isRecord(cell) && cell.x !== undefined && cell.y !== undefined

/** The points of several sets. Those that stand above each other share a row. */
function rowsOfPoints(sets: readonly WrittenSet[]): Source[] {
  const rows: Record<string, unknown>[] = []
  const last = new Map<string, Record<string, unknown>>()
  for (const { key, cells } of sets) {
    for (const point of cells) {
      const x = fieldOf(point, 'x')
      const place = textOf(x)
      let row = last.get(place)
      if (!row || Object.hasOwn(row, key)) {
        row = { x }
        rows.push(row)
        last.set(place, row)
      }
      row[key] = fieldOf(point, 'y')
    }
  }
  return rows
}

/** The chart with its data as rows, each a record of its values. */
export function withRows(written: Source): Source {
  const source = withoutLevels(written)
  const { datasets: _, labels: __, ...rest } = source
  const named = (sets: readonly WrittenSet[]) => ({
    y: sets.map(({ key }) => key),
    series: sets.map(({ key, label }) => ({ key, label })),
  })
  const labels = labelsOf(source)
  const { data, seriesLabel, label } = source
  if (!labels && data === undefined) {
    const sets = setsOf(source, (cells) => cells.every(isPoint))
    if (sets.length > 1) return { ...rest, data: rowsOfPoints(sets), x: 'x', ...named(sets) }
  }
  const sets =
    labels && readNumbers(data)
      ? [{ key: 'value', label: textIn(seriesLabel, label) ?? 'Value', cells: listIn(data) ?? [] }]
      : setsOf(source, (cells) => readNumbers(cells) !== undefined)
  if (sets.length === 0) {
    const points = fieldOf(listIn(source.datasets, source.series)?.[0], 'data')
    return Array.isArray(points) && data === undefined ? { ...rest, series: undefined, data: points } : source
  }
  const rowOf = (name: unknown, place: number) => ({
    label: textOf(name),
    ...Object.fromEntries(sets.map(({ key, cells }) => [key, isBlank(cells[place]) ? null : cells[place]])),
  })
  // Values without names are counted.
  const names =
    labels ?? Array.from({ length: Math.max(...sets.map(({ cells }) => cells.length)) }, (_, place) => place + 1)
  return { ...rest, data: names.map(rowOf), x: 'label', ...named(sets) }
}

const CAPTION_NAMES = {
  subtitle: [],
  description: ['summary'],
  caption: ['note', 'notes', 'footnote', 'remark'],
  source: ['data source'],
  unit: ['units'],
}

/** What an axis is called, which may be the key of a column. */
function axisTitle(chart: Source, axis: 'x' | 'y', columns: readonly string[]): string | undefined {
  const names = ['label', 'axis label', 'title', 'axis title'].map((name) => `${axis} ${name}`)
  const { fields } = readFields(chart, { given: names })
  const own = chart[`${axis}Axis`]
  const scale = fieldOf(fieldOf(fieldOf(chart.options, 'scales'), axis), 'title')
  const title = textIn(
    fields.given,
    own,
    fieldOf(own, 'label'),
    fieldOf(own, 'title'),
    fieldOf(fieldOf(own, 'title'), 'text'),
    fieldOf(own, 'name'),
    fieldOf(scale, 'text'),
  )
  return title && !columns.includes(title) ? title : undefined
}

/** What a chart says besides its title, its names and its values. */
export function captionOf(chart: Source, columns: readonly string[]): string | undefined {
  const { fields } = readFields(chart, CAPTION_NAMES)
  const { subtitle, description, caption, source, unit } = fields
  const axes = [axisTitle(chart, 'y', columns), axisTitle(chart, 'x', columns)].filter(isText).join(' by ')
  const said = [subtitle, description, axes, caption].map((part) => valueInWords(part)).filter(Boolean)
  return withRestInLine(said.join(' · '), { unit, source }) || undefined
}
