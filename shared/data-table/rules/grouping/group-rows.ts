/*
 * Gathers rows into groups by their values, on up to three levels, and returns the deepest groups,
 * each with its ancestors. One level collects its rows in a map by value key, then sorts, labels
 * and summarizes the groups; the next level does the same with the rows of each group. All of it
 * runs in generators that yield now and then, so a caller can spread the work over slices or run
 * it through at once.
 */
import { type Aggregate, summarizeColumn } from '@quendal/data-table/rules/sums/summarize-column'
import { isEmptyValue } from '@quendal/data-table/rules/values/empty-value'
import { groupValueKey } from '@quendal/data-table/rules/values/value-key'
import { cellText } from '@quendal/design-system/rows/cell-text'
import { compareSortKeys, type SortKey, sortKeyOf } from '@quendal/design-system/rows/sort-rows'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { ROWS_PER_STEP, runAtOnce, type Steps } from '@quendal/kit/run-in-slices'
import type { RowGroup } from './row-group'

/** Any other word keeps the groups in the order in which their values came. */
type GroupOrder = 'value-asc' | 'value-desc' | 'count-desc' | (string & {})

export interface GroupLevel<Row> {
  readonly columnId: string
  readCell(row: Row): unknown
  /** What the groups are ordered by, where it isn't the value: people look for a name where its first letter stands. */
  readSortValue?(row: Row): unknown
  readonly order?: GroupOrder
  /** The text of a value, where the value's own isn't meant for people. */
  labelOf?(value: unknown): string | null | undefined
}

export interface GroupingOptions<Row> extends GroupLevel<Row> {
  readonly rows: readonly Row[]
  readonly emptyLabel?: string
  /** By the name of the summary. */
  readonly aggregates?: Readonly<Record<string, Aggregate<Row>>>
  /** Of further levels, the first two count. */
  readonly then?: readonly GroupLevel<Row>[]
}

const EMPTY_LABEL = 'No value'
const MOST_FURTHER_LEVELS = 2

/**
 * Only for booleans do the words differ from what a cell shows.
 */
const ownLabel = (value: unknown) => (typeof value === 'boolean' ? (value ? 'Yes' : 'No') : cellText(value))

function groupLabel<Row>({ labelOf, emptyLabel = EMPTY_LABEL }: GroupingOptions<Row>, value: unknown): string {
  // A label reader that throws counts as one that gave nothing, so a single odd value can't stop
  // the grouping.
  const given = labelOf && nullIfThrown(() => labelOf(value))
  // An empty label gives way here, because the empty group would have no text at all; for other
  // values, an empty text that was given is kept.
  if (value === null) return given || emptyLabel
  return typeof given === 'string' ? given : ownLabel(value)
}

/**
 * `rows` grows while the rows are read; the sort key is read once, from the first row of the
 * group.
 */
interface Gathered<Row> {
  readonly key: string
  readonly value: unknown
  readonly sortKey: SortKey
  readonly rows: Row[]
}

function compareGroups<Row>(order: GroupOrder, one: Gathered<Row>, other: Gathered<Row>): number {
  // This comes before any order is looked at, so the empty group stays last in descending order
  // too.
  if (one.value === null || other.value === null) return Number(one.value === null) - Number(other.value === null)
  if (order === 'count-desc') return other.rows.length - one.rows.length
  // Sorting is stable, so 0 leaves groups as their values first came. Equal counts keep that order
  // as well.
  if (order !== 'value-asc' && order !== 'value-desc') return 0
  return compareSortKeys(one.sortKey, other.sortKey, order === 'value-desc' ? 'desc' : 'asc')
}

function summarize<Row>(rows: readonly Row[], aggregates: GroupingOptions<Row>['aggregates'] = {}) {
  // A summary without its spec or its reader is left out, and the others still count.
  const usable = Object.entries(aggregates).filter(([, { spec, readCell }]) => spec && typeof readCell === 'function')
  return Object.fromEntries(usable.map(([name, aggregate]) => [name, summarizeColumn(rows, aggregate)]))
}

function* oneLevel<Row>(options: GroupingOptions<Row>): Steps<RowGroup<Row>[]> {
  const gathered = new Map<string, Gathered<Row>>()
  const rows = Array.isArray(options.rows) ? options.rows : []
  const { order = 'value-asc', readSortValue } = options
  for (const [at, row] of rows.entries()) {
    // Pauses at the last row of each step: with steps of 3, at rows 2, 5 and 8.
    if (at % ROWS_PER_STEP === ROWS_PER_STEP - 1) yield
    const read = options.readCell(row)
    // All empty values become null and so share one group.
    const value = isEmptyValue(read) ? null : read
    const key = groupValueKey(value)
    const group = gathered.get(key)
    if (group) group.rows.push(row)
    else gathered.set(key, { key, value, sortKey: sortKeyOf(readSortValue ? readSortValue(row) : value), rows: [row] })
  }
  const sorted = [...gathered.values()].sort((one, other) => compareGroups(order, one, other))
  const groups: RowGroup<Row>[] = []
  for (const [index, group] of sorted.entries()) {
    if (index % ROWS_PER_STEP === ROWS_PER_STEP - 1) yield
    const { key, value, rows: own } = group
    groups.push({
      key,
      value,
      label: groupLabel(options, value),
      rows: own,
      aggregates: summarize(own, options.aggregates),
      index,
    })
  }
  return groups
}

function* deeper<Row>(
  options: GroupingOptions<Row>,
  levels: readonly GroupLevel<Row>[],
  above: readonly RowGroup<Row>[],
): Steps<RowGroup<Row>[]> {
  const groups = yield* oneLevel(options)
  const parent = above.at(-1)
  // The key of the parent goes in front, since the same value may occur under several:
  // "s:open>s:Ann" and "s:shut>s:Ann" can be collapsed apart.
  const placed = parent
    ? groups.map((group) => ({ ...group, key: `${parent.key}>${group.key}`, ancestors: above }))
    : groups
  const [next, ...further] = levels
  if (!next) return placed
  const leaves: RowGroup<Row>[] = []
  for (const group of placed) {
    // A level without an order takes the one above. `readSortValue` is set even if undefined, or
    // the spread below would keep the reader of the outer level and sort by the wrong column.
    const { order = options.order, labelOf = options.labelOf, readSortValue } = next
    const own = { ...options, ...next, order, labelOf, readSortValue }
    // Pushed one at a time, as spreading a very long list into one call can exceed the stack.
    for (const leaf of yield* deeper({ ...own, rows: group.rows }, further, [...above, group])) leaves.push(leaf)
  }
  return leaves
}

/** The same as `groupRowsByLevels`, with pauses. */
export function* groupingSteps<Row>(options: GroupingOptions<Row>): Steps<readonly RowGroup<Row>[]> {
  const leaves = yield* deeper(options, (options.then ?? []).slice(0, MOST_FURTHER_LEVELS), [])
  // Until here, an index counts within one parent only, so the leaves are numbered anew
  // throughout.
  return leaves.map((group, index) => ({ ...group, index }))
}

/** The groups of the deepest level, in order; each knows the groups around it. */
export const groupRowsByLevels = <Row>(options: GroupingOptions<Row>): readonly RowGroup<Row>[] =>
  runAtOnce(groupingSteps(options))

/** The groups of the first level alone. */
export const groupRowsByValue = <Row>({ then: _, ...options }: GroupingOptions<Row>): readonly RowGroup<Row>[] =>
  groupRowsByLevels(options)
