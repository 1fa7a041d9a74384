export interface KpiTrendData {
  /** Oldest first. */
  readonly values: readonly number[]
  /** Their span of time, in words. */
  readonly period: string
  readonly label?: string
}

const BOX = { width: 64, height: 20 }
const INSET = 2

/** The points of the line. A series that changes little against its size stays nearly flat. */
export function trendPoints(values: readonly number[]): { points: string; isFlat: boolean } {
  const [least, greatest] = [Math.min(...values), Math.max(...values)]
  const range = Math.max(greatest - least, Math.abs(greatest) / 10) || 1
  const isFlat = least === greatest
  const yOf = (value: number) =>
    isFlat ? BOX.height / 2 : BOX.height - INSET - ((value - least) / range) * (BOX.height - 2 * INSET)
  const points = values.map(
    (value, index) => `${((index / (values.length - 1)) * BOX.width).toFixed(1)},${yOf(value).toFixed(1)}`,
  )
  return { points: points.join(' '), isFlat }
}

/** A small line in the text's colour. */
export function KpiTrend({ trend, label }: { trend: KpiTrendData; label: string }) {
  const values = trend.values.filter(Number.isFinite)
  if (values.length < 2) return null
  const { points, isFlat } = trendPoints(values)
  const name = `${trend.label ?? label}, last ${trend.period}`
  return (
    <svg
      role="img"
      aria-label={name}
      viewBox={`0 0 ${BOX.width} ${BOX.height}`}
      preserveAspectRatio="none"
      className="h-5 w-16 shrink-0 overflow-visible"
    >
      <title>{name}</title>
      {!isFlat && (
        <polygon points={`0,${BOX.height} ${points} ${BOX.width},${BOX.height}`} fill="currentColor" opacity={0.15} />
      )}
      <polyline
        points={points}
        fill="none"
        stroke="currentColor"
        strokeWidth={1.5}
        strokeLinecap="round"
        strokeLinejoin="round"
        vectorEffect="non-scaling-stroke"
      />
    </svg>
  )
}
