/*
 * Draws a metric as one large number, with its origin, further measures and a goal beneath. An
 * empty result returns early with a sentence; otherwise the number is built once and placed either
 * inside a button or directly in the layout. Amounts of the main measure, its earlier value and
 * the goal share one format, while further measures bring their own.
 */
import { filledOr } from '@quendal/data/stored-values'
import { flag } from '@quendal/design-system/attributes'
import { Button } from '@quendal/design-system/control-button'
import type { NumberFormat } from '@quendal/diagrams/charts/numbers'
import { formatChartNumber } from '@quendal/diagrams/charts/numbers'
import { formatCount } from '@quendal/kit/format'
import type { MetricBlock } from './block'
import { ChangeMark, ProgressRing } from './change-mark'
import type { TileMeasure } from './measures'
import type { BlockPoint } from './points'
import { compareWindowLabel } from './windows'

interface NumberTileProps {
  block: MetricBlock
  points: readonly BlockPoint[]
  value?: number
  format: NumberFormat
  /** Also shows how many records the number was made of, which a count would only repeat. */
  withCount: boolean
  more: readonly TileMeasure[]
  onDrill?: (point: BlockPoint) => unknown
}

/**
 * A missing value shows as a dash, 0 as a number. The default format serves further measures that
 * have none.
 */
const valueText = (value: number | undefined, format: NumberFormat = formatChartNumber) =>
  value === undefined ? '–' : format(value)

export function NumberTile({ block, points, value, format, withCount, more, onDrill }: NumberTileProps) {
  const { compare, totals, target } = block
  const count = points.reduce((sum, { n }) => sum + n, 0)
  // A total of 0 made of 4 records is a result and is shown. A comparison also keeps the tile, so
  // a fall to nothing can still show its change.
  const isEmpty = !value && count === 0 && !compare
  // A click opens this first point; without points the number is no button.
  const [first] = points
  if (isEmpty) {
    return (
      <p data-records-tile-empty="" className="py-2 text-callout text-muted-foreground">
        {block.filter ? 'Nothing matches yet' : 'No records yet'}
      </p>
    )
  }
  const prior = compare ? totals?.prior : undefined
  // `!= null` lets an earlier value of 0 through. The comparison line needs both windows;
  // otherwise the count may stand there, as in "from 1 record" or "from 12 records". Without
  // `withCount` this is `false`, and no line is drawn.
  const below =
    prior != null && compare?.window && compare.prior_window
      ? `${compareWindowLabel(compare.window, compare.period)} · ${format(prior)} in ${compareWindowLabel(compare.prior_window, compare.period)}`
      : withCount && `from ${formatCount(count)} ${count === 1 ? 'record' : 'records'}`
  // Built from spans because it may sit inside a button, where HTML allows no block elements.
  const tile = (
    <span className="flex w-full min-w-0 flex-col gap-1 text-start">
      <span className="flex items-baseline gap-2">
        <span className="wrap-anywhere min-w-0 font-semibold text-title-large tabular-nums">
          {valueText(value, format)}
        </span>
        {compare && <ChangeMark percent={totals?.change_pct} hasGoal={target != null} />}
      </span>
      {below && <span className="text-footnote text-muted-foreground">{below}</span>}
    </span>
  )
  return (
    <div className="flex min-w-0 flex-col gap-2">
      {onDrill && first ? (
        <Button
          variant="quiet"
          placement="row"
          width="full"
          align="start"
          data-records-chart-number-drill={flag(true)}
          className="-ms-2 h-auto"
          onClick={() => onDrill(first)}
        >
          {tile}
        </Button>
      ) : (
        tile
      )}
      {more.length > 0 && (
        <dl data-records-tile-more="" className="flex flex-wrap gap-x-4 gap-y-1 text-callout">
          {more.map((measure) => (
            <div key={measure.key} className="flex min-w-0 gap-1.5">
              <dt className="wrap-anywhere text-muted-foreground">{measure.label}</dt>
              <dd className="tabular-nums">{valueText(measure.value, measure.format?.full)}</dd>
            </div>
          ))}
        </dl>
      )}
      {target && <TileGoal target={target} format={format} />}
    </div>
  )
}

function TileGoal({ target, format }: { target: NonNullable<MetricBlock['target']>; format: NumberFormat }) {
  const { value, progress } = target
  const label = filledOr(target.label, 'Goal')
  // Stays empty without a value. Below, the amount is left out when the label already contains it:
  // "Reach 50" with a value written "50" shows only the label.
  const text = value == null ? '' : format(value)
  return (
    <div data-records-tile-goal="" className="flex items-center gap-2 text-footnote">
      {progress != null && <ProgressRing progress={progress} />}
      <div className="min-w-0">
        <p className="wrap-anywhere text-muted-foreground">{label}</p>
        {text && !label.includes(text) && <p className="tabular-nums">{text}</p>}
      </div>
    </div>
  )
}
