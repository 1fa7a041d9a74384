import { recordsOf } from '@quendal/data/stored-values'
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import type { NumberFormat } from '@quendal/diagrams/charts/numbers'
import { displayId, formatCount, formatPercent } from '@quendal/kit/format'
import { formatDateTime } from '@quendal/kit/format-time'
import { NO_VALUE } from '@quendal/kit/no-value'
import { ownValue } from '@quendal/kit/own-value'
import { isFiniteNumber, isRecord, textFieldOf } from '@quendal/kit/unknown-value'
import type { ReactNode } from 'react'
import type { MetricBlock } from './block'
import type { StagePivot } from './groups'
import type { BlockPoint } from './points'

const TABLE = 'w-full border-collapse text-callout tabular-nums [&_td]:py-1 [&_th]:py-1 [&_:is(td,th)+:is(td,th)]:ps-4'
const HEAD = 'text-end font-medium text-footnote text-muted-foreground first:text-start'

interface ScrollingProps {
  name: string
  children: ReactNode
  [mark: `data-${string}`]: string
}

function Scrolling({ name, children, ...marks }: ScrollingProps) {
  return (
    // biome-ignore lint/a11y: the keyboard has to be able to scroll a wide table.
    <div role="group" aria-label={name} tabIndex={0} className="focus-ring min-w-0 overflow-x-auto" {...marks}>
      {children}
    </div>
  )
}

interface TableSeries {
  readonly key: string
  readonly label: string
  readonly format: NumberFormat
}

interface PointTableProps {
  name: string
  points: readonly BlockPoint[]
  series: readonly TableSeries[]
  /** Also shows how many records there are, which a measure that counts them would only repeat. */
  withCounts: boolean
  onDrill?: (point: BlockPoint) => unknown
}

export function PointTable({ name, points, series, withCounts, onDrill }: PointTableProps) {
  return (
    <Scrolling name={name} data-records-chart-table="">
      <table className={TABLE}>
        <thead>
          <tr className={HEAD}>
            <td />
            {series.map(({ key, label }) => (
              <th key={key} scope="col" className="text-end">
                {label}
              </th>
            ))}
            {withCounts && (
              <th scope="col" className="text-end">
                Records
              </th>
            )}
          </tr>
        </thead>
        <tbody>
          {points.map((point, place) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: two groups can have one name, and no row has a state.
            <tr key={place} className="border-t">
              <th scope="row" className="wrap-anywhere min-w-24 text-start font-normal">
                {onDrill ? (
                  <Button variant="quiet" placement="inline" wrap onClick={() => onDrill(point)}>
                    {point.label}
                  </Button>
                ) : (
                  point.label
                )}
              </th>
              {series.map(({ key, format }) => {
                const value = ownValue(point.values, key)
                return (
                  <td key={key} className="text-end">
                    {value === undefined ? '–' : format(value)}
                  </td>
                )
              })}
              {withCounts && <td className="text-end text-muted-foreground">{formatCount(point.n)}</td>}
            </tr>
          ))}
        </tbody>
      </table>
    </Scrolling>
  )
}

export function StageTable({
  name,
  pivot,
  lineLabel,
  format,
}: {
  name: string
  pivot: StagePivot
  lineLabel: string
  format: NumberFormat
}) {
  const { stages, lines, all, step, final } = pivot
  const reached = final === undefined ? undefined : stages[final]?.label
  const shareOf = (line: { reached: number; total: number }) =>
    line.total ? formatPercent(line.reached / line.total) : ''
  const cellsOf = (line: (typeof lines)[number]) => (
    <>
      {line.cells.map((cell, place) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: two stages can have one name, and no cell has a state.
        <td key={place} className={cn('text-end', cell === 0 && 'text-muted-foreground')}>
          {format(cell)}
        </td>
      ))}
      <td className="text-end font-medium">{format(line.total)}</td>
      {reached !== undefined && <td className="text-end">{shareOf(line)}</td>}
    </>
  )
  return (
    <Scrolling name={name} data-records-stage-table="">
      <table className={TABLE}>
        <thead>
          <tr className={HEAD}>
            <th scope="col" className="text-start">
              {lineLabel}
            </th>
            {[
              ...stages.map(({ label }) => label),
              'Total',
              ...(reached === undefined ? [] : [`Reached ${reached}`]),
            ].map((label, place) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: a stage may be called "Total".
              <th key={place} scope="col" className="text-end">
                {label}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {lines.map((line, place) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: while names load, all lines have the same one.
            <tr key={place} className="border-t">
              <th scope="row" className="wrap-anywhere min-w-24 text-start font-normal">
                {line.label}
              </th>
              {cellsOf(line)}
            </tr>
          ))}
        </tbody>
        <tfoot>
          <tr className="border-t font-medium">
            <th scope="row" className="text-start">
              {all.label}
            </th>
            {cellsOf(all)}
          </tr>
          <tr data-records-stage-step="" className="text-muted-foreground">
            <th scope="row" className="text-start font-normal">
              From the step before
            </th>
            {step.map((share, place) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: as above.
              <td key={place} className="text-end">
                {share === undefined ? '' : formatPercent(share)}
              </td>
            ))}
          </tr>
        </tfoot>
      </table>
    </Scrolling>
  )
}

export function StuckList({ name, rows }: Pick<MetricBlock, 'rows'> & { name: string }) {
  const stuck = recordsOf(rows).filter(isRecord)
  if (stuck.length === 0) {
    return (
      <p className="py-2 text-callout text-muted-foreground">
        Nothing has sat still this long. This metric goes quiet when the work is moving.
      </p>
    )
  }
  return (
    <Scrolling name={name} data-records-chart-table="">
      <table className={TABLE}>
        <thead className="sr-only">
          <tr>
            <th scope="col">Record</th>
            <th scope="col">Where it is</th>
            <th scope="col">Days unchanged</th>
          </tr>
        </thead>
        <tbody>
          {stuck.map((row, place) => {
            const id = textFieldOf(row, 'record_id')
            const days = row.days_unchanged
            return (
              // biome-ignore lint/suspicious/noArrayIndexKey: a row may come without an id, and none has a state.
              <tr key={place} className="border-t first:border-t-0">
                <th scope="row" className="wrap-anywhere min-w-24 text-start font-normal">
                  {textFieldOf(row, 'title') || displayId(id, 'short')}
                </th>
                <td className="text-muted-foreground">{textFieldOf(row, 'state') || NO_VALUE}</td>
                <td className="text-end" title={formatDateTime(row.measured_from) ?? undefined}>
                  {isFiniteNumber(days) ? `${formatCount(days)} days` : 'Never'}
                </td>
              </tr>
            )
          })}
        </tbody>
      </table>
    </Scrolling>
  )
}
