import { leftOutNote } from '@quendal/kit/format'
import { isFiniteNumber, textOf } from '@quendal/kit/unknown-value'
import { type ChartSpec, withSafeChartKeys } from '@quendal/rich-content/figures/chart-spec'
import { chartColor, readNumber } from '@quendal/rich-content/figures/chart-spec/chart-spec'
import { drawnCategories, drawnSlices, MOST_SERIES, restLabel } from '../charts/bounds'
import { knownColor } from '../charts/colors'

type Row = Readonly<Record<string, unknown>>

/** A chart with keys that the library can take, with the names that people read beside them. */
export interface DrawnSpec extends ChartSpec {
  /** Of each row. */
  readonly labels: readonly string[]
  readonly axisName: string
  /** Of each slice, the place of its row in the text; nothing for the one that stands for the rest. */
  readonly slicePlaces: readonly number[]
  /** Its caption, and what is left out. */
  readonly note: string | undefined
}

/** The place of a row, under which the library finds its category: it takes equal names for one. */
export const PLACE = 'place'

const labelOf = (value: unknown): string => (value === null || value === undefined ? '' : textOf(value))

type Part = Pick<ChartSpec, 'data' | 'series'> & Pick<DrawnSpec, 'slicePlaces' | 'note'>

/** As much of the chart as can be drawn. */
function drawnPartOf({ pie, data, series }: ChartSpec): Part {
  if (pie) {
    const { own, rest } = drawnSlices(data.map((row) => numberIn(row, pie.valueKey) ?? 0))
    const drawn = new Set(own)
    const rows = data.filter((_, place) => drawn.has(place))
    const others = { [pie.labelKey]: restLabel(data.length), [pie.valueKey]: rest }
    return { data: own.length < data.length ? [...rows, others] : rows, series, slicePlaces: own, note: undefined }
  }
  const rows = drawnCategories(data, series.length)
  const note = [
    leftOutNote(rows.length, data.length, 'row'),
    leftOutNote(Math.min(series.length, MOST_SERIES), series.length, 'series'),
  ]
  return {
    data: rows,
    series: series.slice(0, MOST_SERIES),
    slicePlaces: [],
    note: note.filter(Boolean).join(' ') || undefined,
  }
}

export function drawnSpecOf(spec: ChartSpec): DrawnSpec {
  const whole = withSafeChartKeys(spec)
  const safe = { ...whole, ...drawnPartOf(whole) }
  const labelKey = safe.pie?.labelKey ?? safe.xKey
  return {
    ...safe,
    note: [safe.caption, safe.note].filter(Boolean).join(' ') || undefined,
    axisName: spec.xKey,
    labels: safe.data.map((row) => labelOf(row[labelKey])),
    // A colour may be anybody's text, which here would become an address to load from.
    series: safe.series.map((one, position) => ({ ...one, color: knownColor(one.color) ?? chartColor(position) })),
    data: safe.data.map((row, place) => ({ ...row, [PLACE]: place })),
  }
}

export interface Dot {
  readonly x: number
  readonly y: number
  readonly place: number
  /** Empty unless the dots have names. */
  readonly name: string
}

const numberIn = (row: Row, key: string): number | undefined => {
  const value = row[key] === null || row[key] === '' ? Number.NaN : readNumber(row[key])
  return isFiniteNumber(value) ? value : undefined
}

/** The series' dots. Where no row says a number for the bottom axis, the rows stand side by side. */
export function dotsOf({ data, xKey, dotKey }: DrawnSpec, key: string): Dot[] {
  const isCounted = data.every((row) => numberIn(row, xKey) === undefined)
  return data.flatMap((row, place) => {
    const [x, y] = [isCounted ? place + 1 : numberIn(row, xKey), numberIn(row, key)]
    const name = dotKey === undefined ? '' : labelOf(row[dotKey])
    return x === undefined || y === undefined ? [] : [{ x, y, place, name }]
  })
}
