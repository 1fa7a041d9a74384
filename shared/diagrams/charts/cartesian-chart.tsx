/*
 * Draws series over categories with the chart library, upright or sideways, and opens a point by
 * press or by key. Points become rows whose object identity stands for the category, and the map
 * from row to index leads back from the library's ticks, tooltip and keyboard to the point. Room
 * for axes, goal name and value labels is worked out first, since the margins and the thinning of
 * names depend on it. A ref filled by the probe inside the chart carries the plot and the active
 * row out to the handlers of the surrounding element.
 */
import { shortened } from '@quendal/kit/whole-characters'
import { useRef } from 'react'
import { CartesianGrid, ComposedChart, ReferenceLine, Tooltip, XAxis, YAxis } from 'recharts'
import { CategoryTick } from './category-tick'
import { CHART_INK_COLOR, CHART_MUTED_COLOR } from './colors'
import type { ChartGoal, DrawnChart } from './drawn-chart'
import { DrillProbe, type DrillState, isDrillKey, pressedIndex } from './drill'
import { formatAxisTick, formatChartNumber, useCompactNumberFormat, useFullNumberFormat } from './numbers'
import { allValuesWhole, chartRowsOf, valueAt } from './points'
import { RIGHT_AXIS, SeriesShape } from './series-shape'
import {
  categoryBand,
  categoryTickLayout,
  labelVisibility,
  RIGHT_AXIS_PX,
  sideTickLayout,
  spreadInset,
  tickLayout,
  VALUE_AXIS_PX,
} from './tick-layout'
import { SeriesTooltip } from './tooltips'
import { PointValueLabels } from './value-labels'

/**
 * Used as a map key by identity, so the very objects handed to the library must come back from it;
 * a copy would find no index.
 */
type Row = Readonly<Record<string, unknown>>

interface CartesianChartProps extends DrawnChart {
  /** The bars lie on their side, with the names down the left. */
  sideways: boolean
  stacked: boolean
  goal: ChartGoal | null
}

const GOAL_LETTER_PX = 6
const LONGEST_GOAL_NAME = 12

const NO_MOTION = { isAnimationActive: false } as const

/** Columns, bars, lines and areas over categories. */
export function CartesianChart(props: CartesianChartProps) {
  const { width, height, name, points, series, hidden, dataLabels, compact, onDrill, sideways, stacked, goal } = props
  const full = useFullNumberFormat(formatChartNumber)
  const tickFormatter = useCompactNumberFormat(formatAxisTick)
  const drill = useRef<DrillState>({})

  // The rows are in the order of the points, so one index serves for rows, points, labels and
  // value texts alike.
  const rows = chartRowsOf(
    points,
    series.map(({ key }) => key),
  )
  // Categories are told apart by their place: the library would take equal names for one category.
  const indexOf = new Map<unknown, number>(rows.map((row, index) => [row, index]))
  const categoryOf = (row: Row) => indexOf.get(row)

  const labels = points.map(({ label }) => label)
  const hasRightAxis = !sideways && series.some(({ right }) => right)
  const goalText = compact || !goal ? '' : shortened(goal.label ?? '', LONGEST_GOAL_NAME)
  // The goal's name stands beside the columns, unless another axis does.
  const goalRoom = goalText && !sideways && !hasRightAxis ? 8 + goalText.length * GOAL_LETTER_PX : 0
  // What the right axis or the goal's name takes is no room for categories, so it is subtracted
  // before the width is shared out.
  const band = categoryBand(width - (hasRightAxis ? RIGHT_AXIS_PX : goalRoom), points.length)
  // Without columns the points can stand at the very ends of the axis, so the names there need an
  // inset. That is capped at an eighth of the width, or a narrow chart would lose its drawing to
  // it.
  const isSpread = !sideways && series.every(({ form }) => form !== 'column')
  const spread = tickLayout(band)
  const inset = Math.min(spreadInset(spread), width / 8)
  const bottom = isSpread ? { ...spread, slant: false, height: 40 } : categoryTickLayout(band, labels)
  const side = sideTickLayout(width, height, points.length)

  const [first] = series
  // The first series alone gets value labels, however many are drawn.
  const labelled = !compact && dataLabels === 'value' ? first : undefined
  const valueTexts = points.map((point) => {
    const value = valueAt(point, labelled?.key)
    // A missing value keeps its place as an empty text, because labels are looked up by point
    // index.
    return value === undefined ? '' : full(value)
  })
  const valueLabels = labelled && {
    series: labelled,
    shown: labelVisibility(valueTexts, sideways ? height - 20 : width - 50, 11, sideways),
    textOf: (index: number) => valueTexts[index] ?? '',
  }
  const labelsBars = labelled?.form === 'column' && !stacked
  // The top makes room for labels over columns, or for the goal's name when its line runs upright;
  // the right makes room for numbers at the ends of sideways bars.
  const margin = {
    top: (labelled && !sideways) || (goalText && sideways) ? 16 : 6,
    right: labelsBars && sideways ? 40 : Math.max(6, goalRoom),
    bottom: 0,
    left: 0,
  }

  // A press outside the categories or a key without an active row arrives as undefined and opens
  // nothing.
  const openPoint = (index: number | undefined) => {
    const point = index === undefined ? undefined : points[index]
    if (point) onDrill?.(point)
  }
  const valueAxis = {
    type: 'number',
    tickFormatter,
    allowDecimals: !allValuesWhole(rows),
    axisLine: false,
    tickLine: false,
    fontSize: 10,
    tick: { fill: CHART_MUTED_COLOR },
    hide: compact,
  } as const
  const categoryAxis = {
    type: 'category',
    dataKey: categoryOf,
    interval: 0,
    axisLine: false,
    tickLine: false,
    hide: compact,
  } as const
  /** Names that have no room aren't even handed to the library, to which each of them is costly. */
  const names = ({ step, ...look }: { step: number; chars: number }, place: object) => ({
    ticks: rows.flatMap((_, index) => (index % step === 0 ? [index] : [])),
    // The library passes the index as the tick's value; the name is put in its place here, so
    // equal names remain separate ticks.
    tick: (tick: { payload: { value: unknown } }) => (
      <CategoryTick {...tick} {...look} {...place} payload={{ value: labels[Number(tick.payload.value)] }} />
    ),
  })
  const goalLook = {
    stroke: CHART_INK_COLOR,
    strokeDasharray: '4 3',
    ifOverflow: 'extendDomain',
    label: {
      value: goalText,
      position: sideways ? ('top' as const) : goalRoom > 0 ? ('right' as const) : ('insideBottomRight' as const),
      fontSize: 10,
      fill: CHART_INK_COLOR,
      // It may stand over a column.
      halo: { stroke: 'hsl(var(--background))', strokeWidth: 3 },
    },
  } as const

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the chart inside takes the keyboard; this hears its keys.
    <div
      onClick={
        onDrill ? (event) => openPoint(pressedIndex(event, drill.current.plot, points.length, sideways)) : undefined
      }
      onKeyDown={onDrill ? (event) => isDrillKey(event) && openPoint(indexOf.get(drill.current.row)) : undefined}
    >
      <ComposedChart
        {...{ 'aria-label': name }}
        width={width}
        height={height}
        data={rows}
        layout={sideways ? 'vertical' : 'horizontal'}
        margin={compact ? { top: 2, right: 2, bottom: 2, left: 2 } : margin}
        accessibilityLayer={!compact}
        barCategoryGap="20%"
        // Amounts below zero stand under the axis, instead of covering others.
        stackOffset="sign"
      >
        <DrillProbe state={drill} />
        {!compact && <CartesianGrid vertical={sideways} horizontal={!sideways} />}
        {sideways ? (
          <>
            <XAxis {...valueAxis} height={30} />
            <YAxis {...categoryAxis} {...names(side, { across: true })} width={side.column} />
          </>
        ) : (
          <>
            <XAxis
              {...categoryAxis}
              {...(isSpread && { scale: 'point', padding: { left: inset, right: inset } })}
              {...names(bottom, {})}
              height={bottom.height}
            />
            <YAxis {...valueAxis} width={VALUE_AXIS_PX} />
          </>
        )}
        {hasRightAxis && <YAxis {...valueAxis} yAxisId={RIGHT_AXIS} orientation="right" width={RIGHT_AXIS_PX} />}
        <Tooltip
          {...NO_MOTION}
          filterNull={false}
          includeHidden
          content={({ active, payload }) => {
            // Without an active row the lookup ends at -1, which is no point, and the tooltip gets
            // no label and no values.
            const point = points[indexOf.get(payload?.[0]?.payload) ?? -1]
            return (
              <SeriesTooltip
                active={active}
                label={point?.label}
                row={point?.values}
                series={series}
                hidden={hidden}
                total={stacked}
              />
            )
          }}
        />
        {series.map((one) => (
          <SeriesShape key={one.key} one={one} chart={props} labels={valueLabels} />
        ))}
        {valueLabels && labelled.form !== 'column' && !hidden.has(labelled.key) && (
          <PointValueLabels {...valueLabels} values={points.map((point) => valueAt(point, labelled.key))} />
        )}
        {goal && !compact && <ReferenceLine {...goalLook} {...(sideways ? { x: goal.value } : { y: goal.value })} />}
      </ComposedChart>
    </div>
  )
}
