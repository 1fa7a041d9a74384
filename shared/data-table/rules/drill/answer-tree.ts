import { cachedCollator } from '@quendal/kit/format'
import { displayLocale } from '@quendal/kit/format-time'
import { ownValue } from '@quendal/kit/own-value'
import { change, leftOver } from './change-and-share'
import { splitGrain } from './dimensions'
import type { DrillAnswerRow, DrillAnswers } from './drill-state'
import { groupingSetKey, groupValue, levelsOf, matchesGroups, nodeKey } from './groups'
import type { DimensionRef, DrillMeasure, DrillQuestion, DrillSort, GroupValue, GroupValues } from './question'

/** What is in a group, but in none of the groups below it that are shown. */
export interface Remainder {
  readonly row_count: number
  readonly measures: DrillAnswerRow['measures']
}

export interface DrillNode {
  readonly key: string
  /** The outermost groups have 0. */
  readonly level: number
  /** Of all levels down to this one. */
  readonly groups: GroupValues
  readonly row: DrillAnswerRow
  readonly children: readonly DrillNode[]
  readonly other: Remainder | null
}

export interface DrillTree {
  readonly nodes: readonly DrillNode[]
  readonly total: DrillAnswerRow
  readonly other: Remainder | null
}

export const measureValue = (row: Pick<DrillAnswerRow, 'measures'> | null | undefined, key: string): number | null =>
  (row && ownValue(row.measures, key)) ?? null

const priorValue = (row: DrillAnswerRow, key: string) => ownValue(row.prior_measures ?? {}, key) ?? null

export function remainder(
  parent: DrillAnswerRow | null | undefined,
  children: readonly DrillAnswerRow[],
  measures: readonly DrillMeasure[],
): Remainder | null {
  if (!parent) return null
  const count = children.reduce((rest, child) => rest - child.row_count, parent.row_count)
  if (count <= 0) return null
  const leftOf = ({ key, additive }: DrillMeasure) => {
    const whole = additive ? measureValue(parent, key) : null
    return whole === null
      ? null
      : leftOver(
          whole,
          children.map((child) => measureValue(child, key)),
        )
  }
  return { row_count: count, measures: Object.fromEntries(measures.map((measure) => [measure.key, leftOf(measure)])) }
}

const ACROSS = 'across:'
const DELTA = 'delta:'
/** The word for the group without a value in the keys of sorts. */
const NO_VALUE = '(none)'

/** Sorts by the column of a pivot. */
export const acrossSortKey = (measure: string, value: GroupValue): string => `${ACROSS}${measure}:${value ?? NO_VALUE}`

/** Answers a measure of the row within one column. */
type PivotValue = (row: DrillAnswerRow, value: GroupValue, measure: string) => number | null

function sortValueReader(key: string, pivotValue?: PivotValue): (row: DrillAnswerRow) => number | null {
  if (key.startsWith(ACROSS)) {
    return (row) => {
      // The key of a measure may hold a colon itself.
      const measure = Object.keys(row.measures).find((one) => key.startsWith(`${ACROSS}${one}:`))
      if (measure === undefined) return null
      const column = key.slice(`${ACROSS}${measure}:`.length)
      return pivotValue?.(row, column === NO_VALUE ? null : column, measure) ?? null
    }
  }
  if (key.startsWith(DELTA)) {
    const changed = key.slice(DELTA.length)
    return (row) => change(measureValue(row, changed), priorValue(row, changed)).change
  }
  return (row) => (key === 'count' && !Object.hasOwn(row.measures, key) ? row.row_count : measureValue(row, key))
}

/** In the order of the sort. What has no value comes last, whichever way the others go. */
function sortGroups(
  rows: readonly DrillAnswerRow[],
  ref: DimensionRef,
  sort: DrillSort | null | undefined,
  pivotValue?: PivotValue,
): readonly DrillAnswerRow[] {
  if (!sort) return rows
  const direction = sort.direction === 'asc' ? 1 : -1
  const sorted = <Value>(read: (row: DrillAnswerRow) => Value | null, compare: (one: Value, other: Value) => number) =>
    rows
      .map((row) => ({ row, value: read(row) }))
      .sort((one, other) => {
        if (one.value === null || other.value === null) return Number(one.value === null) - Number(other.value === null)
        return compare(one.value, other.value) * direction
      })
      .map(({ row }) => row)
  if (sort.key !== 'label') return sorted(sortValueReader(sort.key, pivotValue), (one, other) => one - other)
  const { compare } = cachedCollator(displayLocale(), { numeric: true })
  return sorted((row) => groupValue(row.groups, ref), compare)
}

/** Finds the answer's row of a group within a column, also among very many. */
const rowsByGroups = new WeakMap<readonly DrillAnswerRow[], ReadonlyMap<string, DrillAnswerRow>>()

const keyOfGroups = (refs: readonly DimensionRef[], groups: GroupValues) =>
  refs.reduce((key, ref) => nodeKey(key, groupValue(groups, ref)), '')

/** The answer's row of those groups; nothing when it has none. */
export function answerRow(
  answers: DrillAnswers,
  refs: readonly DimensionRef[],
  groups: GroupValues,
): DrillAnswerRow | undefined {
  const rows = ownValue(answers, groupingSetKey(refs))
  if (!rows) return undefined
  const known =
    rowsByGroups.get(rows) ??
    new Map(rows.filter(({ kind }) => kind === 'group').map((row) => [keyOfGroups(refs, row.groups), row]))
  rowsByGroups.set(rows, known)
  return known.get(keyOfGroups(refs, groups))
}

const NOTHING: DrillAnswerRow = { kind: 'total', groups: {}, measures: {}, row_count: 0, distinct_groups: 0 }

/** The answer as groups within groups; null while a part of it is missing. */
export function answerTree(
  question: DrillQuestion,
  answers: DrillAnswers,
  measures: readonly DrillMeasure[],
): DrillTree | null {
  const refs = levelsOf(question)
  const { across, sort } = question
  const totals = ownValue(answers, groupingSetKey([]))
  const levels = refs.map((_, at) => ownValue(answers, groupingSetKey(refs.slice(0, at + 1))))
  if (!totals || levels.includes(undefined)) return null

  const nodesBelow = (level: number, groups: GroupValues, parentKey: string): readonly DrillNode[] => {
    const ref = refs[level]
    if (ref === undefined) return []
    const path = refs.slice(0, level + 1)
    const rows = (levels[level] ?? []).filter((row) => row.kind === 'group' && matchesGroups(row, groups))
    const byTime = splitGrain(ref).grain ? ({ key: 'label', direction: 'asc' } as const) : null
    const sorted = sortGroups(rows, ref, sort ?? byTime, (row, value, measure) =>
      across ? measureValue(answerRow(answers, [...path, across], { ...row.groups, [across]: value }), measure) : null,
    )
    return sorted.map((row) => {
      const value = groupValue(row.groups, ref)
      const own = { ...groups, [ref]: value }
      const key = nodeKey(parentKey, value)
      const children = nodesBelow(level + 1, own, key)
      const isLast = level === refs.length - 1
      const other = isLast
        ? null
        : remainder(
            row,
            children.map((child) => child.row),
            measures,
          )
      return { key, level, groups: own, row, children, other }
    })
  }
  const nodes = nodesBelow(0, {}, '')
  const total = totals[0] ?? NOTHING
  return {
    nodes,
    total,
    other: remainder(
      total,
      nodes.map(({ row }) => row),
      measures,
    ),
  }
}
