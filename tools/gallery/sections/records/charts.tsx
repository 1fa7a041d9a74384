/*
 * Draws the kinds of chart from a few fixed series, so that they can be compared side by side.
 * Every chart goes through Chart, which supplies weekly orders and a height unless the caller
 * passes its own, and writes the last drilled point below the drawing. The series include long
 * labels, many places and days without a number.
 */
import { type ChartKind, type ChartPoint, Drawing, type DrawingProps } from '@quendal/diagrams/charts'
import { useState } from 'react'
import { Example } from '../../example'
import { LONG_NAME } from '../../samples'

export const title = 'Charts'

/**
 * The label is stored twice, as the point's name and as its group, and each point counts as one
 * record.
 */
const point = (label: string, values: Record<string, number>): ChartPoint => ({
  label,
  groups: { label },
  values,
  n: 1,
})

/**
 * The first week becomes "May 1" with 12 orders, 7 paid and 3 late returns. The key
 * 'returned.late' holds a dot on purpose of the data: it is one flat key, not a path, and must be
 * spelled the same in CONFIG and in series.
 */
const WEEKS = [12, 15, 11, 18, 24, 21, 30, 34].map((orders, week) =>
  point(`May ${week * 3 + 1}`, { orders, paid: orders - 5, 'returned.late': Math.round(orders / 4) }),
)
/**
 * The orders add up to 34 + 121 + 8 + 21 + 4 = 188, the number the donut is given as its center.
 * That number is written by hand, so change both together.
 */
const STATES = Object.entries({ Open: 34, Paid: 121, Late: 8, 'Waiting for the customer': 21, Refused: 4 }).map(
  ([state, orders]) => point(state, { orders }),
)
const PLACES = Array.from({ length: 14 }, (_, place) =>
  point(`Customers of region ${place}`, { orders: 1200 - place * 83 }),
)
/**
 * NaN stands for a day without a value, which differs from a day with zero orders.
 */
const DAYS = [5, Number.NaN, 7, 9, Number.NaN, 4].map((orders, day) => point(`Day ${day}`, { orders }))

/**
 * The keys are of two sorts: series names such as orders, and Late, which is the label of a point
 * in STATES.
 */
const CONFIG = {
  orders: { label: 'Orders' },
  paid: { label: 'Paid' },
  'returned.late': { label: LONG_NAME },
  Late: { color: 'hsl(var(--destructive))' },
}

/**
 * The caller's props are spread last, so they win over the defaults, and a passed onDrill would
 * replace the one that fills the caption. Until something is drilled, opened is empty and the
 * caption shows the kind.
 */
function Chart({ kind, ...props }: Partial<DrawingProps> & { kind: ChartKind }) {
  const [opened, setOpened] = useState('')
  return (
    <div className="min-w-0">
      <Drawing
        kind={kind}
        label={`Orders as ${kind}`}
        points={WEEKS}
        series={['orders']}
        config={CONFIG}
        height={220}
        onDrill={({ label }, series = '') => setOpened(`${label} ${series}`)}
        {...props}
      />
      <p className="text-center text-caption text-muted-foreground">{opened || kind}</p>
    </div>
  )
}

export default function Charts() {
  return (
    <Example
      title="Kinds"
      note="Press a bar, or reach it by the arrow keys and press Enter."
      className="grid gap-6 sm:grid-cols-2"
    >
      <Chart kind="column" legend="bottom" series={['orders', 'paid', 'returned.late']} />
      <Chart kind="column" dataLabels="value" goal={{ value: 28, label: 'Goal' }} />
      <Chart kind="bar" dataLabels="value" points={STATES} />
      <Chart kind="donut" legend="bottom" dataLabels="value" points={STATES} center={188} />
      <Chart kind="pie" dataLabels="share" points={STATES} />
      <Chart kind="stacked" legend="bottom" series={['orders', 'paid']} dataLabels="value" />
      <Chart kind="line" dataLabels="value" />
      <Chart kind="area" series={['orders', 'paid']} seriesOptions={[{ key: 'paid', rightAxis: true }]} />
      <Chart kind="line" points={DAYS} />
      <Chart kind="column" points={PLACES} />
      <Chart kind="scatter" series={['orders', 'paid']} />
      <Chart kind="area" compact height={60} />
    </Example>
  )
}
