/*
 * Draws a chart with its legend, a note on what was left out and a table of its values. The data
 * is first cut to what can be drawn: a pie gets slices and one for the rest, other charts a
 * limited set of categories. From that come one description per series and one set of props,
 * handed to the pie, scatter or cartesian chart with the size that the container gives. Which
 * series are hidden is kept here, since the legend changes it and the chart reads it.
 */
import type { Word } from '@quendal/design-system/attributes'
import { flag, knownWord } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { leftOutNote } from '@quendal/kit/format'
import { ownValue } from '@quendal/kit/own-value'
import { useMemo, useState } from 'react'
import { drawnCategories, drawnSlices, MOST_SERIES, restLabel } from './bounds'
import { CartesianChart } from './cartesian-chart'
import { ChartContainer } from './chart-container'
import { CHART_INK_COLOR, knownColor, themeColorAt } from './colors'
import type { ChartGoal, DrawnSeries } from './drawn-chart'
import { useDrill } from './drill'
import { ChartLegendContent } from './legend'
import { type ChartFormat, ChartFormatContext, formatChartNumber } from './numbers'
import { PieChart, sliceColor } from './pie-chart'
import { type ChartPoint, labelIn, type SeriesConfig, seriesTotals, valueAt } from './points'
import { ScatterChart } from './scatter-chart'
import { ValuesTable } from './values-table'

/**
 * Column, bar and stacked share one form. `Drawing` tells them apart again by the kind itself,
 * which sets `sideways` and `stacked` on the cartesian chart.
 */
const FORMS = {
  column: 'column',
  bar: 'column',
  stacked: 'column',
  line: 'line',
  area: 'area',
  donut: 'pie',
  pie: 'pie',
  scatter: 'scatter',
} as const

export type ChartKind = keyof typeof FORMS

export interface SeriesOptions {
  /**
   * Matched with the keys in `series`; options for a key that isn't drawn have no effect, and of
   * two with the same key the last one counts.
   */
  readonly key: string
  /** Another form than the chart's own. A line over columns is drawn as a target. */
  readonly kind?: 'line' | 'area'
  readonly rightAxis?: boolean
}

export interface DrawingProps {
  kind: Word<ChartKind>
  points: readonly ChartPoint[]
  /**
   * Only the first `MOST_SERIES` are drawn, and a pie takes its values from the first one alone.
   */
  series: readonly string[]
  seriesOptions?: readonly SeriesOptions[]
  config: SeriesConfig
  /** Called with the pressed point, and with the series where a part of a stack was pressed. Null: nothing opens. */
  onDrill?: ((point: ChartPoint, seriesKey?: string) => unknown) | null
  /**
   * Reaches the cartesian charts only; a pie or a scatter chart ignores it.
   */
  goal?: ChartGoal | null
  /**
   * Even with 'bottom' there is no legend on a compact chart or a scatter chart.
   */
  legend?: Word<'bottom' | 'none'>
  dataLabels?: Word<'value' | 'share' | 'none'>
  /** In pixels at the usual text size, or all of the parent's. */
  height: number | 'fill'
  /** Stands in the middle of a donut. */
  center?: number | null
  format?: ChartFormat
  /** Only the shape, for a small place. */
  compact?: boolean
  /** What the chart shows, for screen readers. */
  label?: string
}

const rem = (px: number) => `${px / 16}rem`
/**
 * At a height of 320 the chart is at least 20rem high and the drawing keeps 12rem of it (320 × 0.6
 * / 16). Legend and note share the other 8rem before the whole grows.
 */
const LEAST_DRAWING_SHARE = 0.6

interface DrawnPoints {
  readonly points: readonly ChartPoint[]
  /** The slice that stands for all that have none of their own. */
  readonly rest?: ChartPoint
}

function slicesOf(all: readonly ChartPoint[], key: string | undefined): DrawnPoints {
  // A point without a value counts as 0 instead of being dropped, so that the places in `own`
  // still fit `all`.
  const { own, rest: value } = drawnSlices(all.map((point) => valueAt(point, key) ?? 0))
  if (own.length === all.length || key === undefined) return { points: all }
  // Holds its sum under the same key as the real points, so the pie, the legend and the table read
  // it like any other. It names no groups and no source rows.
  const rest = { label: restLabel(all.length), groups: {}, values: { [key]: value }, n: 0 }
  return { points: [...own.flatMap((place) => all[place] ?? []), rest], rest }
}

/** One chart with its legend. Screen readers get its values as a table. */
export function Drawing({
  kind: kindWord,
  points: allPoints,
  series: allKeys,
  seriesOptions = [],
  config,
  onDrill = null,
  goal = null,
  legend = 'none',
  dataLabels = 'none',
  height,
  center,
  format,
  compact = false,
  label = 'Chart',
}: DrawingProps) {
  const keys = allKeys.slice(0, MOST_SERIES)
  const [hidden, setHidden] = useState<ReadonlySet<string>>(new Set())
  // A word that isn't among the kinds is drawn as columns.
  const kind = knownWord(FORMS, kindWord) ?? 'column'
  const form = FORMS[kind]
  const isPie = form === 'pie'
  // `points` and `rest` come out of the same memo, since the rest is later recognised by being the
  // same object and not by its label.
  const { points, rest } = useMemo(
    () => (isPie ? slicesOf(allPoints, allKeys[0]) : { points: drawnCategories(allPoints, allKeys.length) }),
    [isPie, allPoints, allKeys],
  )
  // A pie needs no note: its last slice already stands for what has none of its own.
  const note = isPie ? undefined : leftOutNote(points.length, allPoints.length, 'value')
  // Nothing says which rows lie behind all the rest.
  const openPart = useDrill(onDrill && ((point, key) => (point === rest ? undefined : onDrill(point, key))))

  const options = new Map(seriesOptions.map((one) => [one.key, one]))
  const series = keys.map((key, position): DrawnSeries => {
    const { kind: ownForm, rightAxis = false } = options.get(key) ?? {}
    // With 'stacked' and an own form of 'line' this is true, and the series gets the ink colour
    // whatever the config says. In a bar chart or a line chart the same option gives an ordinary
    // series.
    const dashed = form === 'column' && kind !== 'bar' && ownForm === 'line'
    return {
      key,
      label: labelIn(config, key),
      color: dashed ? CHART_INK_COLOR : (knownColor(ownValue(config, key)?.color) ?? themeColorAt(position)),
      form: ownForm ?? (form === 'line' || form === 'area' ? form : 'column'),
      right: rightAxis,
      dashed,
    }
  })

  // Read from the prop and not with the hook, because the context is provided further down and the
  // hook would see only what lies around this component.
  const full = format?.full ?? formatChartNumber
  // Summed over all points, so a total in the legend also counts categories that were cut from the
  // drawing.
  const totals = seriesTotals({ series, data: allPoints.map(({ values }) => values) })
  // Builds a new set each time, since React skips the update when it gets the same object back.
  // Starting from `now` keeps both of two quick presses.
  const onToggle = (key: string) =>
    setHidden((now) => (now.has(key) ? new Set([...now].filter((one) => one !== key)) : new Set([...now, key])))
  const slices = isPie
    ? points.map((point, position) => ({
        value: point.label,
        dataKey: position,
        color: sliceColor(config, point, position),
      }))
    : []
  // The legend looks labels up by key, and a slice's key is its position: '0' leads to the first
  // label. Two slices with the same label thus stay apart.
  const sliceNames = Object.fromEntries(slices.map(({ value, dataKey }) => [String(dataKey), { label: value }]))

  return (
    <ChartFormatContext value={format}>
      <div
        data-chart-kind={kind}
        data-chart-compact={flag(compact)}
        className="relative flex w-full min-w-0 flex-col gap-1"
        // A legend of many lines makes the chart higher. It would else scroll by itself, or leave the drawing no room.
        style={height === 'fill' ? { height: '100%' } : { minHeight: rem(height) }}
      >
        <div
          className="grid min-h-0 flex-1"
          style={height === 'fill' ? undefined : { flexBasis: rem(height * LEAST_DRAWING_SHARE), flexShrink: 0 }}
        >
          <ChartContainer config={config} height="fill">
            {(wide, high) => {
              const drawn = {
                width: wide,
                height: high,
                name: label,
                points,
                series,
                hidden,
                config,
                dataLabels,
                compact,
                onDrill: openPart,
              }
              if (isPie) return <PieChart {...drawn} donut={kind === 'donut'} center={center} />
              if (form === 'scatter') return <ScatterChart {...drawn} />
              return <CartesianChart {...drawn} sideways={kind === 'bar'} stacked={kind === 'stacked'} goal={goal} />
            }}
          </ChartContainer>
        </div>
        {legend !== 'none' && !compact && form !== 'scatter' && (
          <div className={cn('shrink-0', height === 'fill' && 'max-h-2/5 overflow-y-auto')}>
            {isPie ? (
              <ChartLegendContent
                entries={slices}
                config={sliceNames}
                {...(onDrill && {
                  onItem: (key: string) => {
                    // Turns the legend's key back into the position it was made from. The rest
                    // opens nothing here either.
                    const point = points[Number(key)]
                    return point && point !== rest && onDrill(point)
                  },
                })}
              />
            ) : (
              <ChartLegendContent
                entries={series.map(({ key, color, form, dashed }) => ({
                  dataKey: key,
                  color,
                  mark: dashed ? 'dashes' : form === 'line' ? 'line' : 'area',
                }))}
                config={config}
                {...(series.length > 1 && {
                  toggle: {
                    hidden,
                    onToggle,
                    totals: Object.fromEntries(Object.entries(totals).map(([key, total]) => [key, full(total)])),
                  },
                })}
              />
            )}
          </div>
        )}
        {note && !compact && <p className="shrink-0 text-footnote text-muted-foreground">{note}</p>}
        {!compact && <ValuesTable label={label} points={points} series={series} full={full} />}
      </div>
    </ChartFormatContext>
  )
}
