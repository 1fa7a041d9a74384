/*
 * Draws a pie or a ring from the first series, with a label on each slice that has room for one.
 * Points become slices in the same order, and that shared index ties together the slice, its
 * label's place and the point that a press opens. The mouse brings the index directly, while Enter
 * brings the tooltip's row, from which the position is read; both end in `open`.
 */
import { ownValue } from '@quendal/kit/own-value'
import { fieldOf, isFiniteNumber } from '@quendal/kit/unknown-value'
import { PieChart as Chart, Pie, type PieLabelRenderProps, Tooltip } from 'recharts'
import { knownColor, themeColorAt } from './colors'
import type { DrawnChart } from './drawn-chart'
import { DrillKeys } from './drill'
import { formatChartNumber, useFullNumberFormat } from './numbers'
import { DONUT_RADII, MANY_SLICES, OUTSIDE_PX, pieLabelPlacement, pieLabelRadius, piePaddingAngle } from './pie-labels'
import { type ChartPoint, type SeriesConfig, valueAt } from './points'
import { DonutTooltip } from './tooltips'

interface PieChartProps extends DrawnChart {
  /** Draws a ring, with `center` in its middle. */
  donut: boolean
  center?: number | null
}

interface Slice {
  readonly label: string
  readonly value: number
  readonly fill: string
  readonly position: number
}

/**
 * The config is searched by the point's label, not by a series key. The legend in `Drawing` uses
 * this too, with the same positions, so its colours match the slices.
 */
export const sliceColor = (config: SeriesConfig, { label }: ChartPoint, position: number): string =>
  knownColor(ownValue(config, label)?.color) ?? themeColorAt(position)

export function PieChart({
  width,
  height,
  name,
  points,
  series,
  config,
  dataLabels,
  compact,
  onDrill,
  donut,
  center,
}: PieChartProps) {
  const full = useFullNumberFormat(formatChartNumber)
  const key = series[0]?.key
  // A missing or negative value becomes a slice of 0 and isn't filtered out, since that would
  // shift the indexes against `points`.
  const slices = points.map((point, position): Slice => {
    const value = valueAt(point, key) ?? 0
    return {
      label: point.label,
      value: Math.max(0, value),
      fill: sliceColor(config, point, position),
      position,
    }
  })
  const total = slices.reduce((sum, { value }) => sum + value, 0)
  const isLabelled = !compact && dataLabels !== 'none'
  // Labels need a margin of 24 pixels for those outside the slices. A labelled chart of 200 by 160
  // gets 160 / 2 - 24 = 56, and a tiny one never less than 10.
  const outer = Math.max(10, Math.min(width, height) / 2 - (isLabelled ? 24 : 4))
  // Only the ratio of the two radii counts here: an outer radius of 56 gives an inner one of about
  // 36.5.
  const inner = donut ? (outer * DONUT_RADII.inner) / DONUT_RADII.outer : 0
  const places = pieLabelPlacement(
    slices.map(({ value }) => value),
    outer,
    inner,
  )
  // Any word but 'value' gives shares. A total of 0 is never divided by, because no slice then has
  // a place and `drawLabel` returns before it asks for the text. Rounded shares may miss 100:
  // three equal slices show 33% each.
  const textOf = (value: number) => (dataLabels === 'value' ? full(value) : `${Math.round((value / total) * 100)}%`)

  const open = (index: number) => {
    // An index without a point, also NaN from a row that has no position, opens nothing.
    const point = points[index]
    if (point) onDrill?.(point)
  }

  function drawLabel({ cx, cy, midAngle = 0, index }: PieLabelRenderProps) {
    const place = places[index]
    if (!place) return <g />
    const angle = (midAngle * Math.PI) / 180
    // The angle runs counterclockwise, but y grows downwards in SVG, so the sine is subtracted.
    const spot = (radius: number) => ({ x: cx + Math.cos(angle) * radius, y: cy - Math.sin(angle) * radius })
    const text = textOf(slices[index]?.value ?? 0)
    const look = { fontSize: 9, dominantBaseline: 'central', 'data-records-chart-label': '' } as const
    if (place === 'inside') {
      return (
        <text {...look} {...spot(pieLabelRadius(outer, inner))} fill="hsl(var(--background))" textAnchor="middle">
          {text}
        </text>
      )
    }
    // The leader line runs from the edge of the slice to `OUTSIDE_PX` beyond it, and the text
    // starts 3 pixels further out, growing away from the pie.
    const [from, to] = [spot(outer), spot(outer + OUTSIDE_PX)]
    const aside = place === 'right' ? 3 : -3
    return (
      <g>
        <line
          data-records-chart-leader=""
          x1={from.x}
          y1={from.y}
          x2={to.x}
          y2={to.y}
          stroke="currentColor"
          strokeOpacity={0.4}
        />
        <text
          {...look}
          x={to.x + aside}
          y={to.y}
          fill="hsl(var(--muted-foreground))"
          textAnchor={place === 'right' ? 'start' : 'end'}
        >
          {text}
        </text>
      </g>
    )
  }

  return (
    <DrillKeys onOpen={onDrill && ((row) => open(Number(fieldOf(row, 'position'))))}>
      {(probe) => (
        <>
          <Chart {...{ 'aria-label': name }} width={width} height={height} accessibilityLayer={!compact}>
            {probe}
            {!compact && (
              <Tooltip
                isAnimationActive={false}
                content={({ active, payload }) => <DonutTooltip active={active} payload={payload} total={total} />}
              />
            )}
            <Pie
              data={slices}
              dataKey={(slice: Slice) => slice.value}
              nameKey={(slice: Slice) => slice.label}
              innerRadius={inner}
              outerRadius={outer}
              paddingAngle={piePaddingAngle(slices.length)}
              stroke={slices.length > MANY_SLICES ? 'none' : 'hsl(var(--background))'}
              isAnimationActive={false}
              label={isLabelled && drawLabel}
              labelLine={false}
              rootTabIndex={-1}
              {...(onDrill && { cursor: 'pointer', onClick: (_: unknown, index: number) => open(index) })}
            />
          </Chart>
          {donut && isFiniteNumber(center) && (
            <div className="pointer-events-none absolute inset-0 grid place-items-center font-semibold text-[18px] tabular-nums">
              {full(center)}
            </div>
          )}
        </>
      )}
    </DrillKeys>
  )
}
