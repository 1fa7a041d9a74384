/*
 * Turns a drawn block into the props of `Drawing`, in one of two ways. `StackedChart` goes back to
 * the rows of the block and cuts them by two groups. `BlockChart` takes the ready points and lays
 * the main measure, the prior window, the goal and further measures over them as series. In both,
 * `config` is keyed by the same strings that are passed as `series`, so the two must be built from
 * one list.
 */
import type { Word } from '@quendal/design-system/attributes'
import { Button } from '@quendal/design-system/control-button'
import { type ChartPoint, Drawing, type DrawingProps, type SeriesConfig } from '@quendal/diagrams/charts'
import { groupColors as colorsOfGroups, plainColorAt } from '@quendal/diagrams/charts/colors'
import { Swatch } from '@quendal/diagrams/charts/swatch'
import { ownValue } from '@quendal/kit/own-value'
import { sideBySide } from '@quendal/kit/text-direction'
import { metricNameOf } from '@quendal/records'
import { rowsOf } from './block'
import { ChangeMark } from './change-mark'
import { type DrawnBlock, goalOf } from './drawn-block'
import { stackedSeries, valueWords } from './groups'
import { type BlockPoint, bucketKeyOf, PRIOR_SERIES } from './points'
import { bucketLabel } from './windows'

export interface ChartLook {
  /** Draws a value in the middle of a donut: `centerTotal`, else the total of its slices. */
  centerValue?: boolean
  /**
   * Has no effect without `centerValue`. A total of 0 is kept, since only a missing one falls back
   * to the total of the block.
   */
  centerTotal?: number
  dataLabels?: Word<'value' | 'share'>
  legend?: boolean
  /** Colours by the label of a group. */
  groupColors?: Readonly<Record<string, string>>
  fillHeight?: boolean
}

const PRIOR_COLOR = 'hsl(var(--label-tertiary))'

const CHART_HEIGHT = 180
const NOT_BY_GROUP = ['line', 'area', 'scatter']
/**
 * These kinds get no list of points under the drawing. A donut and a pie keep the legend of
 * `Drawing` instead.
 */
const WITHOUT_LIST = ['donut', 'pie', 'scatter']

type BlockChartProps = ChartLook & { drawn: DrawnBlock }

/**
 * `legend` has its default here as well as in `BlockChart`, because `props` is handed on as it
 * came, without defaults.
 */
const sharedProps = ({ drawn, legend = true, dataLabels, fillHeight }: BlockChartProps) =>
  ({
    kind: drawn.kind,
    label: drawn.title,
    legend: legend ? 'bottom' : 'none',
    dataLabels,
    format: drawn.main.format,
    height: fillHeight ? 'fill' : CHART_HEIGHT,
  }) satisfies Partial<DrawingProps>

export function StackedChart(props: BlockChartProps) {
  const { drawn, groupColors = {} } = props
  const { block, groupKeys, main, grain, title, open } = drawn
  const [first = '', second = ''] = groupKeys
  // A start of a bucket is worded by its grain, as "May 2026" for a month; any other value gets
  // the words of its field.
  const words = (key: string, value: unknown) =>
    key === bucketKeyOf(block) && grain ? bucketLabel(String(value), grain) : valueWords(key, value, drawn.wordsOf)
  const { categories, series, data } = stackedSeries(rowsOf(block), [first, second], main.key, words)
  // `categories` and `data` run in step, so a bar finds its raw group value and its count of
  // records by place. The raw value is needed beside the label because `openPart` hands it on to
  // `open`, where words would not do.
  const bars = data.map(
    (bar, place): ChartPoint => ({
      ...bar,
      groups: { [first]: categories[place]?.value ?? null },
      n: categories[place]?.count ?? 0,
    }),
  )
  // A press on the part "Open" of the bar "March" opens both groups under a label made of the
  // title, "March" and "Open". When `key` belongs to no series, only the group of the bar is
  // passed on.
  function openPart(bar: ChartPoint, key?: string) {
    const part = series.find((one) => one.key === key)
    const label = sideBySide([title, bar.label, part?.label])
    return open?.(label, { ...bar.groups, ...(part && { [second]: part.value ?? null }) })
  }
  const colors = colorsOfGroups(series.map(({ label }) => label))
  const config = series.map(({ key, label }, place) => [
    key,
    { label, color: ownValue(groupColors, label) ?? colors[place] },
  ])
  return (
    <Drawing
      // New amounts can put the parts in another order: then the keys of hidden ones would hide others.
      key={series.map(({ label }) => label).join('\n')}
      {...sharedProps(props)}
      points={bars}
      series={series.map(({ key }) => key)}
      config={Object.fromEntries(config)}
      onDrill={open ? openPart : null}
    />
  )
}

export function BlockChart(props: BlockChartProps) {
  const { drawn, groupColors = {}, centerValue, centerTotal, legend = true } = props
  const { kind, block, points, main, goalMeasure, onDrill, full } = drawn
  const isRound = kind === 'donut' || kind === 'pie'
  const isScatter = kind === 'scatter'
  // A scatter sets one further measure against the main one, so the rest are cut off here and
  // `Notes` lists them. Other kinds draw all of them or none.
  const further = isScatter ? drawn.further.slice(0, 1) : drawn.drawsFurther ? drawn.further : []
  const goalKey = goalMeasure && metricNameOf(goalMeasure)

  // The main measure stands first with colour 0, so further ones start at `place + 1`: two of them
  // get 1 and 2. In a scatter the further measure shares colour 0.
  const series = [
    { key: main.key, label: drawn.windowLabel('window') ?? main.label, color: plainColorAt(0) },
    ...(block.compare
      ? [{ key: PRIOR_SERIES, label: drawn.windowLabel('prior_window') ?? 'Before', color: PRIOR_COLOR }]
      : []),
    ...(goalKey ? [{ key: goalKey, label: 'Goal' }] : []),
    ...further.map((measure, place) => ({
      key: metricNameOf(measure),
      label: drawn.labelOf(measure),
      color: plainColorAt(isScatter ? 0 : place + 1),
    })),
  ]
  // Groups have the colours that a donut gives them. Along dates or numbers, and beside other series, they say nothing.
  const isAlongScale =
    drawn.grain || drawn.fields?.some(({ key, type }) => key === drawn.groupKeys[0] && type === 'range')
  // Bars by stage with a single series are coloured by group. Turn on a comparison and there are
  // two series, so the colours have to tell the windows apart instead.
  const isByGroup = isRound || (!NOT_BY_GROUP.includes(kind) && !isAlongScale && series.length === 1)
  const colors = colorsOfGroups(points.map(({ label }) => label))
  // A colour given for the label comes first, even along dates, but not under a comparison.
  // `undefined` leaves the point to the colour of its series, and the list then falls back to
  // colour 0, which is that of the main one.
  const pointColor = ({ label }: BlockPoint, place: number) =>
    (!block.compare && ownValue(groupColors, label)) || (isByGroup ? colors[place] : undefined)
  // Series come after points because `Object.fromEntries` keeps the last entry of a key: a group
  // whose label equals the key of a series must not replace the look of that series.
  const config: SeriesConfig = Object.fromEntries([
    ...points.flatMap((point, place) => {
      const color = pointColor(point, place)
      return color ? [[point.label, { color }] as const] : []
    }),
    ...series.map(({ key, ...look }) => [key, look] as const),
  ])
  // The spread that sets `legend` to "none" has to follow `sharedProps` to win over it. A legend
  // for one series would name that series alone, while the list below names each point.
  return (
    <>
      <Drawing
        {...sharedProps(props)}
        {...(!isRound && series.length === 1 && { legend: 'none' })}
        points={points}
        series={series.map(({ key }) => key)}
        seriesOptions={goalKey ? [{ key: goalKey, kind: 'line' }] : []}
        config={config}
        onDrill={onDrill ? (point) => onDrill(point as BlockPoint) : null}
        goal={goalOf(drawn)}
        center={centerValue ? (centerTotal ?? drawn.total) : null}
      />
      {legend && !WITHOUT_LIST.includes(kind) && (
        <ul className="flex max-h-40 flex-wrap gap-x-3 gap-y-0.5 overflow-y-auto text-footnote">
          {points.map((point, place) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: two groups can have one name, and no entry has a state.
            <li key={place} className="flex min-w-0 max-w-full items-center gap-1.5">
              <Swatch color={pointColor(point, place) ?? plainColorAt(0)} />
              <PointWords point={point} value={full(point.values[main.key] ?? 0)} onDrill={onDrill} />
            </li>
          ))}
        </ul>
      )}
    </>
  )
}

/** What a press on a bar opens can be opened here too, by the keyboard. */
function PointWords({ point, value, onDrill }: { point: BlockPoint; value: string; onDrill: DrawnBlock['onDrill'] }) {
  // Without `onDrill` the words stay plain text, so the keyboard does not stop at a button that
  // does nothing.
  const words = (
    <span className="wrap-anywhere line-clamp-2">
      {point.label} <span className="text-muted-foreground tabular-nums">{value}</span>{' '}
      <ChangeMark percent={point.changePct} />
    </span>
  )
  if (!onDrill) return words
  return (
    <Button variant="quiet" size="sm" placement="inline" onClick={() => onDrill(point)}>
      {words}
    </Button>
  )
}
