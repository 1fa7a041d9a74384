/*
 * Spreads a drill answer over columns, one for each value of the dimension across. pivotColumns
 * makes the columns from the answer grouped by that dimension alone, and folds those beyond the
 * cap into one. pivotCell then finds the value where a group meets a column, and needs that same
 * full list of columns to work out the folded one.
 */
import { formatCount } from '@quendal/kit/format'
import { ownValue } from '@quendal/kit/own-value'
import { answerRow, type DrillNode, measureValue } from './answer-tree'
import { leftOver } from './change-and-share'
import { splitGrain, valueLabel } from './dimensions'
import type { DrillAnswerRow, DrillAnswers } from './drill-state'
import { groupingSetKey, groupValue, levelsOf } from './groups'
import type { DimensionRef, DrillDimension, DrillMeasure, DrillQuestion, GroupValue } from './question'
import { compareBucketKeys } from './time-grains'

export interface PivotColumn {
  readonly value: GroupValue
  readonly label: string
  readonly total: Pick<DrillAnswerRow, 'row_count' | 'measures'>
  /** It adds together the values that have no column of their own. */
  readonly other?: true
  /**
   * A sentence that explains what was folded, set on the folded column alone.
   */
  readonly says?: string
}

const MOST_PIVOT_COLUMNS = 24

type Columns = readonly PivotColumn[]

function folded(columns: Columns, measures: readonly DrillMeasure[], label: string, says: string): PivotColumn {
  // Only additive measures can be summed over columns; others get null. Missing values are
  // skipped, and if all are missing the sum is null, not 0.
  const sumOf = (measure: DrillMeasure) => {
    const values = measure.additive ? columns.map(({ total }) => measureValue(total, measure.key)) : []
    const known = values.filter((value) => value !== null)
    return known.length > 0 ? known.reduce((sum, value) => sum + value, 0) : null
  }
  const total = {
    row_count: columns.reduce((sum, column) => sum + column.total.row_count, 0),
    measures: Object.fromEntries(measures.map((measure) => [measure.key, sumOf(measure)])),
  }
  // The value is null here as it is for the empty group, so tell the two apart by "other".
  return { value: null, label, total, other: true, says }
}

function periodColumns(all: Columns, cap: number, measures: readonly DrillMeasure[]): Columns {
  // Rows without a date have no place in time: they stay out of the sorting and the folding, and
  // come last.
  const undated = all.filter(({ value }) => value === null)
  const dated = all
    .filter(({ value }) => value !== null)
    .sort((one, other) => compareBucketKeys(one.value ?? '', other.value ?? ''))
  // Undated columns use up room, but the folded one comes on top of the cap. With a cap of 24, 30
  // periods and one undated column, 23 periods stay, 7 are folded, and 25 columns are shown.
  const room = Math.max(0, cap - undated.length)
  if (dated.length <= room) return [...dated, ...undated]
  const earlier = dated.slice(0, dated.length - room)
  const [count, latest, periods] = [earlier.length, room, dated.length].map((number) => formatCount(number))
  const says = `Showing the latest ${latest} of ${periods} periods; the ${count} earlier ${
    earlier.length === 1 ? 'one is' : 'ones are'
  } added together in the first column. Ask by a coarser period or a shorter window to see them one by one.`
  return [folded(earlier, measures, `${count} earlier`, says), ...dated.slice(earlier.length), ...undated]
}

/**
 * Keeps the order of the answer, so the columns that come last in it are folded: 30 with a cap of
 * 24 give 24 and "6 more".
 */
function choiceColumns(all: Columns, cap: number, measures: readonly DrillMeasure[]): Columns {
  if (all.length <= cap) return all
  const more = all.slice(cap)
  const count = formatCount(more.length)
  const says = `Showing ${formatCount(cap)} of ${formatCount(all.length)} columns; the other ${count} are added together in the last column.`
  return [...all.slice(0, cap), folded(more, measures, `${count} more`, says)]
}

const isOfTime = (dimensions: readonly DrillDimension[], ref: DimensionRef) => {
  const { key, grain } = splitGrain(ref)
  return grain !== undefined || dimensions.some((dimension) => dimension.key === key && dimension.kind === 'time')
}

/** A column for each value across, as far as there is room; null while the answer is missing. */
export function pivotColumns(
  { by, across }: Pick<DrillQuestion, 'by' | 'across'>,
  answers: DrillAnswers,
  dimensions: readonly DrillDimension[],
  measures: readonly DrillMeasure[],
  givenCap = MOST_PIVOT_COLUMNS,
): Columns | null {
  // An empty list means that no columns were asked for, or that there are no levels to set against
  // them.
  if (!across || by.length === 0) return []
  const rows = ownValue(answers, groupingSetKey([across]))
  if (!rows) return null
  // At least one whole column: 2.7 becomes 2, while 0, a negative number and NaN become 1.
  const cap = Math.max(1, Math.floor(givenCap) || 1)
  const all = rows
    .filter(({ kind }) => kind === 'group')
    .map((total): PivotColumn => {
      const value = groupValue(total.groups, across)
      return { value, label: valueLabel(dimensions, across, value), total }
    })
  return (isOfTime(dimensions, across) ? periodColumns : choiceColumns)(all, cap, measures)
}

/** A measure of a group within one column; null where the two have nothing in common. */
export function pivotCell(
  question: DrillQuestion,
  answers: DrillAnswers,
  node: Pick<DrillNode, 'level' | 'groups' | 'row'>,
  column: PivotColumn,
  columns: Columns,
  measure: DrillMeasure,
): number | null {
  const { across } = question
  if (!across) return null
  // The levels down to the node's own, then the dimension across, in the order in which
  // groupingSets lists them.
  const refs = [...levelsOf(question).slice(0, node.level + 1), across]
  const valueIn = ({ value }: PivotColumn) =>
    measureValue(answerRow(answers, refs, { ...node.groups, [across]: value }), measure.key)
  if (!column.other) return valueIn(column)
  // The folded column has no row in the answers, so its cell comes from the group's whole and the
  // cells of the other columns. That works only for measures that add up.
  const whole = measure.additive ? measureValue(node.row, measure.key) : null
  if (whole === null) return null
  // Nothing left over becomes null, so a remainder of 0 reads as no value.
  return leftOver(whole, columns.filter(({ other }) => !other).map(valueIn)) || null
}
