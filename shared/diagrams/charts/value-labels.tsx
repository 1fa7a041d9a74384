import { useXAxisScale, useYAxisScale } from 'recharts'
import { CHART_MUTED_COLOR } from './colors'
import { pointLabels } from './tick-layout'

const LOOK = { fontSize: 10, 'data-records-chart-label': '', style: { fontVariantNumeric: 'tabular-nums' } } as const

interface BarBox {
  x?: number | string
  y?: number | string
  width?: number | string
  height?: number | string
  index?: number
}

interface ValueLabelProps extends BarBox {
  /** Which labels have room. */
  shown: readonly boolean[]
  textOf: (index: number) => string
  placement: 'top' | 'end'
}

/** A value above its column, or beside its bar. */
export function ValueLabel({ shown, textOf, placement, x, y, width, height, index = 0 }: ValueLabelProps) {
  const text = shown[index] ? textOf(index) : ''
  if (!text) return null
  const [left, top, wide, high] = [x, y, width, height].map(Number) as [number, number, number, number]
  return placement === 'end' ? (
    <text {...LOOK} fill={CHART_MUTED_COLOR} x={left + wide + 4} y={top + high / 2} dominantBaseline="central">
      {text}
    </text>
  ) : (
    <text {...LOOK} fill={CHART_MUTED_COLOR} x={left + wide / 2} y={Math.min(top, top + high) - 5} textAnchor="middle">
      {text}
    </text>
  )
}

const LEAST_SHARE = 0.08
const LEAST_HEIGHT_PX = 12

/** A value inside its part of a stack, when that is large enough. */
export function InsideLabel({
  x,
  y,
  width,
  height,
  value,
  total,
  text,
}: BarBox & { value: number; total: number; text: string }) {
  const [left, top, wide, high] = [x, y, width, height].map(Number) as [number, number, number, number]
  if (!(value >= total * LEAST_SHARE) || high < LEAST_HEIGHT_PX) return null
  return (
    <text
      {...LOOK}
      fill="hsl(var(--background))"
      fontWeight={500}
      x={left + wide / 2}
      y={top + high / 2}
      textAnchor="middle"
      dominantBaseline="central"
    >
      {text}
    </text>
  )
}

interface PointValueLabelsProps {
  values: readonly (number | undefined)[]
  shown: readonly boolean[]
  textOf: (index: number) => string
}

/** The values over the points of a line. */
export function PointValueLabels({ values, shown, textOf }: PointValueLabelsProps) {
  const [xOf, yOf] = [useXAxisScale(), useYAxisScale()]
  const labels = values.flatMap((value, index) => {
    const [x, y] = [xOf?.(index, { position: 'middle' }), yOf?.(value)]
    return value === undefined || !shown[index] || x === undefined || y === undefined
      ? []
      : [{ x, y, text: textOf(index) }]
  })
  return pointLabels(labels).map(({ x, y, text }) => (
    <text key={`${x}-${text}`} {...LOOK} fill={CHART_MUTED_COLOR} x={x} y={y} textAnchor="middle">
      {text}
    </text>
  ))
}
