/*
 * Draws a metric block as a figure with a caption, notes and a body. `ChartBlock` settles which
 * table is meant and turns away blocks that are not shared; `BlockFigure` then calls
 * `useDrawnBlock` once and hands the result to all three parts. `Body` picks the tile, list, table
 * or chart by kind, after the cases that have nothing to draw. The import of `./host` stands alone
 * because it runs for its effect.
 */
import './host'
import { flag, type Word } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { formatChartNumber, useChartWidth } from '@quendal/diagrams/charts'
import { isFiniteNumber } from '@quendal/kit/unknown-value'
import { mapStoreError } from '@quendal/records'
import type { ReactNode } from 'react'
import { RefusalNotice } from '../notices'
import type { MetricBlock } from './block'
import { BlockChart, type ChartLook, StackedChart } from './block-chart'
import { BlockTable } from './block-table'
import { ChangeMark } from './change-mark'
import { type BlockSource, type DrawnBlock, goalOf, useDrawnBlock } from './drawn-block'
import { moreMeasures } from './measures'
import { NumberTile } from './number-tile'
import { StuckList } from './tables'

export interface ChartBlockProps extends ChartLook, Omit<BlockSource, 'tableId'> {
  /** The table, when the block names none. */
  subject?: string
  tableName?: string
  headerAction?: ReactNode
  className?: string
  variant?: Word<'card' | 'bare'>
}

/**
 * Only a refusal with this `sqlstate` replaces the whole figure. Any other keeps the caption and
 * shows a notice in the body.
 */
const NOT_SHARED = '42501'
const NARROW_PX = 400

/** One metric of an organization's records: a number, a table or a chart, and the records behind it. */
export function ChartBlock({ subject, ...props }: ChartBlockProps) {
  // A `table_id` in the block wins over `subject`, which only fills in for a missing one.
  const { block, className } = props
  if (block.refused && block.sqlstate === NOT_SHARED) return <NotShared className={className} />
  return <BlockFigure {...props} tableId={block.table_id ?? subject} />
}

function BlockFigure({
  className,
  variant = 'card',
  tableName = '',
  headerAction,
  ...props
}: Omit<ChartBlockProps, 'subject'> & BlockSource) {
  // This hook is the reason for a component of its own: `ChartBlock` may return before it, and
  // React needs the same hooks to run at each render of a component.
  const drawn = useDrawnBlock(props)
  const { block, fillHeight } = props
  // A bare figure has no caption, so its title moves to `aria-label` and is not lost to screen
  // readers.
  const isBare = variant === 'bare'
  return (
    <figure
      data-store-ms={isFiniteNumber(block.ms) ? formatChartNumber(block.ms) : undefined}
      data-fill-height={flag(fillHeight)}
      aria-label={isBare ? drawn.title : undefined}
      className={cn(
        'flex min-w-0 flex-col gap-2',
        fillHeight && 'h-full',
        !isBare && 'rounded-group bg-card p-3 shadow-raised',
        className,
      )}
    >
      {!isBare && <Caption drawn={drawn} tableName={tableName} headerAction={headerAction} />}
      <Notes drawn={drawn} />
      <Body drawn={drawn} {...props} />
    </figure>
  )
}

const NotShared = ({ className }: { className?: string }) => (
  <figure
    data-records-chart-not-shared=""
    className={cn('grid min-h-24 place-items-center rounded-group border border-dashed p-4', className)}
  >
    <p data-records-ask-for-access="" className="text-callout text-muted-foreground">
      Not shared with you
    </p>
  </figure>
)

interface CaptionFacts {
  readonly tableName: string
  readonly headerAction: ReactNode
}

/** Measures itself, so that a new width draws the caption alone anew. */
function Caption({ drawn, tableName, headerAction }: CaptionFacts & { drawn: DrawnBlock }) {
  const { ref, width } = useChartWidth()
  const { block, title, kind, isNumber, further, main, full } = drawn
  const { totals, target, days } = block
  const isStuck = kind === 'stuck'
  // A number says nothing here of its further measures, since `Body` passes them to the tile as
  // `more`.
  const more = !isNumber && further.length > 0 ? ` and ${further.length} more` : ''
  const measureWords = isStuck ? `${formatChartNumber(days ?? 14)} days` : `${main.label}${more}`
  // An empty text is part of any title, so a missing `tableName` counts as named and no empty span
  // is drawn. Case does not matter: "repairs" is found in "Repairs by stage".
  const isInTitle = (words: string) => title.toLowerCase().includes(words.trim().toLowerCase())
  const namesTable = isInTitle(tableName)
  // Of "Repairs by stage" everybody knows that these are counted.
  const isPlainCount = tableName !== '' && namesTable && main.measure.op === 'count' && !more
  // Below 400 pixels the parts may wrap onto further lines; from there on they share one line and
  // are cut short.
  return (
    <figcaption
      ref={ref}
      data-records-chart-caption=""
      className={cn('flex items-baseline gap-x-2 gap-y-0.5', width < NARROW_PX && 'flex-wrap')}
    >
      {!namesTable && (
        <span title={tableName} className="max-w-1/3 shrink-0 truncate text-footnote text-muted-foreground">
          {tableName}
        </span>
      )}
      <span data-records-chart-title="" className="wrap-anywhere line-clamp-2 min-w-0 text-headline">
        {title}
      </span>
      {block.compare && !isNumber && isFiniteNumber(totals?.current) && (
        <span className="flex items-baseline gap-1.5 tabular-nums">
          {full(totals.current)}
          <ChangeMark percent={totals.change_pct} hasGoal={target != null} />
        </span>
      )}
      {(isStuck || !(isPlainCount || isInTitle(measureWords))) && (
        <span title={measureWords} className="max-w-2/5 shrink-0 truncate text-footnote text-muted-foreground">
          {measureWords}
        </span>
      )}
      {headerAction && (
        <span data-records-chart-action="" className="ms-auto shrink-0">
          {headerAction}
        </span>
      )}
    </figcaption>
  )
}

/**
 * Says in words what the figure does not show: a refused comparison, the goal, what the block
 * itself says, and measures left out of the drawing.
 */
function Notes({ drawn }: { drawn: DrawnBlock }) {
  const { block, kind, isNumber, further, drawsFurther } = drawn
  // The tile shows its own goal, so a number gets no note for it.
  const goal = isNumber ? null : goalOf(drawn)
  const isDrawn = isNumber || drawsFurther || kind === 'stuck'
  // A scatter draws the first further measure, so with three of them the second and third are
  // listed. A table or bar that can't draw them lists all three.
  const notDrawn = isDrawn ? [] : further.slice(kind === 'scatter' ? 1 : 0)
  const advice = block.compare ? 'Turn off the comparison to draw ' : 'A column, line or area chart draws '
  const notes = [
    { text: block.compare_refused },
    { text: goal && `${goal.label}: ${drawn.full(goal.value)}` },
    { text: block.says, mark: 'data-records-chart-says' },
    {
      text: notDrawn.length > 0 && advice + notDrawn.map(drawn.labelOf).join(', '),
      mark: 'data-records-chart-extras-not-drawn',
    },
  ]
  // An empty, null or false `text` renders nothing. The key joins mark and text because several
  // notes may share the default mark.
  return notes.map(
    ({ text, mark = 'data-records-chart-note' }) =>
      text && (
        <p key={mark + text} {...{ [mark]: '' }} className="wrap-anywhere text-footnote text-muted-foreground">
          {text}
        </p>
      ),
  )
}

const Line = ({ children }: { children: ReactNode }) => (
  <p className="py-2 text-callout text-muted-foreground">{children}</p>
)

/**
 * `||` and not `??`, so that an empty `sqlstate` also gets the fallback code.
 */
const refusedRead = ({ refused = '', sqlstate }: MetricBlock) =>
  mapStoreError({ message: refused, code: sqlstate || 'P0001' }, 'the metric')

/**
 * The order of the checks matters. A refusal comes first, as such a block may have no rows, and a
 * missing choice is explained before the lack of data. "stuck" precedes the check for points
 * because `StuckList` has its own words for an empty list.
 */
function Body({ drawn, ...look }: ChartLook & { drawn: DrawnBlock }) {
  const { kind, block, points, groupKeys, further, isNumber } = drawn
  if (block.refused) return <RefusalNotice error={refusedRead(block)} />
  if (kind === 'stacked' && groupKeys.length < 2) {
    return <Line>Stacked bars need two things to group by — pick a Field for the bars and one to stack in them.</Line>
  }
  if (kind === 'scatter' && further.length === 0) {
    return (
      <Line>
        A scatter needs a number Field along the bottom and one up the side — pick them and the points appear.
      </Line>
    )
  }
  if (kind === 'stuck') return <StuckList name={drawn.title} rows={block.rows} />
  if (points.length === 0) return <Line>No data yet</Line>
  if (isNumber) {
    // The stored total wins over the one worked out from the points, even when it is 0. For an
    // average over several groups it is the only total there is.
    const { current } = block.totals ?? {}
    return (
      <NumberTile
        block={block}
        points={points}
        value={isFiniteNumber(current) ? current : drawn.total}
        format={drawn.full}
        withCount={drawn.main.measure.op !== 'count'}
        more={moreMeasures(block, drawn.fieldLabel, drawn.formatOf)}
        onDrill={drawn.onDrill}
      />
    )
  }
  if (kind === 'table') return <BlockTable drawn={drawn} />
  return kind === 'stacked' ? <StackedChart drawn={drawn} {...look} /> : <BlockChart drawn={drawn} {...look} />
}
