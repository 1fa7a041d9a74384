/*
 * Turns a stored metric block into the single value from which the parts of a chart draw. The hook
 * first settles the kind and makes its own copy of the block, then derives names and formats from
 * fields and store measures, then reads the points, and last ties title, total and drilling to
 * these results. Points, groups and filters follow the adjusted copy, while the title starts from
 * the block as given. The goal line is worked out afterwards from the finished value, since it
 * depends on both target and grain.
 */
import { textOr } from '@quendal/data/stored-values'
import type { Measure } from '@quendal/data/types'
import { type ChartFormat, formatChartNumber, type NumberFormat } from '@quendal/diagrams/charts/numbers'
import { humanizeLabel } from '@quendal/kit/format'
import { sideBySide } from '@quendal/kit/text-direction'
import { isFiniteNumber } from '@quendal/kit/unknown-value'
import { metricNameOf, type TableField } from '@quendal/records'
import { useHostCapability } from '@quendal/rich-content/host'
import { groupKeysOf, type MetricBlock, measuresOf } from './block'
import { drillFilter } from './drill'
import type { GroupWords } from './groups'
import { type FieldLabel, measureFormatFromFields, measureFormatFromStore, measureLabel, totalOf } from './measures'
import { type BlockPoint, pointsOf } from './points'
import { useBlockWords, useDrillMeasures } from './use-block-words'
import { compareWindowLabel, isGrain } from './windows'

export interface BlockSource {
  readonly block: MetricBlock
  readonly tableId?: string
  readonly fields?: readonly TableField[]
  /** A built-in table, whose measures the store lists. */
  readonly source?: { readonly token: string } | null
  /** Draws the block as another kind. */
  readonly shape?: string
}

/** All that the parts of a drawn block have in common. */
export interface DrawnBlock {
  readonly kind: string
  /** The block as it is drawn. A list of what has not moved loses its comparison and its goal. */
  readonly block: MetricBlock
  readonly title: string
  readonly fields?: readonly TableField[]
  readonly groupKeys: readonly string[]
  readonly grain?: string
  /**
   * `key` is the name under which the `values` of a point hold this measure; the total looks its
   * amounts up by it.
   */
  readonly main: {
    readonly measure: Measure
    readonly key: string
    readonly label: string
    readonly format: ChartFormat
  }
  /** Measures besides the main one and a goal. */
  readonly further: readonly Measure[]
  readonly drawsFurther: boolean
  readonly goalMeasure?: Measure
  readonly isNumber: boolean
  readonly points: readonly BlockPoint[]
  /** The total of all points, where one can be made. */
  readonly total?: number
  readonly full: NumberFormat
  readonly wordsOf: GroupWords
  fieldLabel(key: string): string
  labelOf(measure: Measure): string
  formatOf(measure: Measure): ChartFormat
  windowLabel(window: 'window' | 'prior_window'): string | undefined
  /** Nothing where nothing can be opened. */
  readonly open?: (label: string, groups: BlockPoint['groups']) => unknown
  readonly onDrill?: (point: BlockPoint) => unknown
}

const TIME_CHARTS = ['column', 'line', 'area']
/**
 * Kinds that keep their own drawing even without a group or a grain, where others turn into a
 * plain number.
 */
const NEVER_A_NUMBER = ['donut', 'pie', 'stacked', 'scatter', 'table', 'stuck']

export function useDrawnBlock({ block: given, tableId, fields: known, source, shape }: BlockSource): DrawnBlock {
  // `shape` wins over the stored kind, and a block with neither is drawn as columns.
  const kind = shape ?? given.kind ?? 'column'
  const isStuck = kind === 'stuck'
  const compare = isStuck ? null : given.compare
  // The settled fields come after the spread, so they replace the stored ones without changing the
  // given block.
  const block: MetricBlock = { ...given, kind, compare, target: isStuck ? null : given.target }
  const { fields, wordsOf } = useBlockWords(given, tableId, known)
  const storeMeasures = useDrillMeasures(source)
  const openRecords = useHostCapability('openRecords')

  // `||` rather than `??`: an empty label falls through to the name, and then to the key made
  // readable.
  const fieldLabel = (key: string) => {
    const field = fields?.find((one) => one.key === key)
    return field?.label || field?.name || humanizeLabel(key)
  }
  // Only a field that is known has a label; groups without one are worded otherwise.
  const knownLabel: FieldLabel = (key) => (fields?.some((one) => one.key === key) ? fieldLabel(key) : undefined)
  const labelOf = (measure: Measure) => measureLabel(measure, fieldLabel) ?? humanizeLabel(measure.op)
  // The field's own look comes first, then the store's. An empty format leaves the choice to the
  // default, as `full` below does.
  const formatOf = (measure: Measure) =>
    measureFormatFromFields(measure, fields) ?? measureFormatFromStore(measure, storeMeasures) ?? {}

  // The order of measures matters: the first is the main one. A block without measures counts
  // records.
  const [measure = { op: 'count' }, ...others] = measuresOf(block)
  const main = { measure, key: metricNameOf(measure), label: labelOf(measure), format: formatOf(measure) }
  // `others` still holds the goal, because the points and the goal line need it; only `further`
  // goes without.
  const further = others.filter(({ op }) => op !== 'goal')
  const groupKeys = groupKeysOf(block)
  // A bucket of an unknown size counts as no grain, so such a block without groups becomes a
  // number.
  const grain = isGrain(block.bucket?.by) ? block.bucket?.by : undefined
  const isNumber = kind === 'number' || (groupKeys.length === 0 && !grain && !NEVER_A_NUMBER.includes(kind))
  const hasGoalLine = (kind === 'column' || kind === 'line') && grain && !compare

  const points = pointsOf(block, { wordsOf, labelOf: knownLabel }, others)
  // A grain hides the groups in the title: "Count by month". Without one, fields City and Status
  // give "Count by city and status".
  const by = grain ?? groupKeys.map(fieldLabel).join(' and ').toLowerCase()
  const usualTitle = isStuck ? 'Not moving' : by && !isNumber ? `${main.label} by ${by}` : main.label
  const title = textOr(given.title, '').trim() || usualTitle

  const idOf = (key: string) => fields?.find((one) => one.key === key)?.id ?? key
  // Opening needs a host that offers it and a table id, and is left out for built-in tables and
  // stuck lists. A point without groups stands for the whole block and asks for a list.
  const open =
    openRecords && tableId && !source && !isStuck
      ? (label: string, groups: BlockPoint['groups']) =>
          openRecords({
            tableId,
            filter: drillFilter(block, groups, idOf),
            label,
            ...(Object.keys(groups).length === 0 && { as: 'list' as const }),
          })
      : undefined

  // A point that lacks the main measure enters the total as 0.
  return {
    kind,
    block,
    title,
    fields,
    groupKeys,
    grain,
    main,
    further,
    drawsFurther: !compare && (TIME_CHARTS.includes(kind) || kind === 'table'),
    goalMeasure: hasGoalLine ? others.find(({ op }) => op === 'goal') : undefined,
    isNumber,
    points,
    total: totalOf(
      measure,
      points.map(({ values }) => values[main.key] ?? 0),
    ),
    full: main.format.full ?? formatChartNumber,
    wordsOf,
    fieldLabel,
    labelOf,
    formatOf,
    windowLabel: (name) => {
      const window = compare?.[name]
      return window ? compareWindowLabel(window, compare?.period) : undefined
    },
    open,
    onDrill:
      open && ((point) => open(point.label === 'All records' ? title : sideBySide([title, point.label]), point.groups)),
  }
}

/** The goal as a line in the chart. A bucket of time can't be compared with the whole goal, only with a pace. */
export function goalOf({ block: { target }, grain }: DrawnBlock): { label: string; value: number } | null {
  if (!target || !isFiniteNumber(target.value)) return null
  const hasPace = isFiniteNumber(target.pace)
  // A pace always wins. With a value of 1200 and a pace of 100, the line stands at 100; without
  // the pace it stands at 1200, or is left out when the chart has a grain.
  const value = hasPace ? target.pace : grain ? undefined : target.value
  if (!isFiniteNumber(value)) return null
  return { label: `${target.label || 'Goal'}${hasPace && target.per !== 'bucket' ? ' pace' : ''}`, value }
}
