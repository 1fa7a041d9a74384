import { CartesianGrid, ScatterChart as Chart, Scatter, Tooltip, XAxis, YAxis } from 'recharts'
import { CHART_MUTED_COLOR } from './colors'
import type { DrawnChart } from './drawn-chart'
import { DrillKeys } from './drill'
import { formatAxisTick, formatChartNumber, useCompactNumberFormat, useFullNumberFormat } from './numbers'
import { type ChartPoint, valueAt } from './points'
import { VALUE_AXIS_PX } from './tick-layout'
import { ScatterTooltip } from './tooltips'

/** A dot for each point: the first series along the bottom, the second up the side. */
export function ScatterChart({ width, height, name, points, series, compact, onDrill }: DrawnChart) {
  const full = useFullNumberFormat(formatChartNumber)
  const tickFormatter = useCompactNumberFormat(formatAxisTick)
  const [across, up] = series
  if (!across || !up) return null
  const valueIn = (key: string) => (point: ChartPoint) => valueAt(point, key)
  const drawn = points.filter((point) => [across, up].every(({ key }) => valueAt(point, key) !== undefined))
  const open = (point: ChartPoint | undefined) => void (point && onDrill?.(point))
  const axis = {
    type: 'number',
    tickFormatter,
    axisLine: false,
    tickLine: false,
    fontSize: 10,
    tick: { fill: CHART_MUTED_COLOR },
    hide: compact,
  } as const
  return (
    <DrillKeys onOpen={onDrill && ((row) => open(drawn.find((point) => point === row)))}>
      {(probe) => (
        <Chart
          {...{ 'aria-label': name }}
          width={width}
          height={height}
          margin={{ top: 6, right: 12, bottom: 0, left: 0 }}
          accessibilityLayer={!compact}
        >
          {probe}
          {!compact && <CartesianGrid />}
          <XAxis {...axis} dataKey={valueIn(across.key)} domain={['auto', 'auto']} height={30} />
          <YAxis {...axis} dataKey={valueIn(up.key)} domain={['auto', 'auto']} width={VALUE_AXIS_PX} />
          <Tooltip
            isAnimationActive={false}
            content={({ active, payload }) => {
              const point = payload?.[0]?.payload as ChartPoint | undefined
              return (
                <ScatterTooltip
                  active={active && point !== undefined}
                  label={point?.label}
                  measures={[across, up].map(({ key, label }) => ({ label, value: valueAt(point, key) }))}
                  format={full}
                />
              )
            }}
          />
          <Scatter
            data={drawn}
            fill={up.color}
            fillOpacity={0.7}
            isAnimationActive={false}
            {...(onDrill && { cursor: 'pointer', onClick: (_: unknown, index: number) => open(drawn[index]) })}
          />
        </Chart>
      )}
    </DrillKeys>
  )
}
