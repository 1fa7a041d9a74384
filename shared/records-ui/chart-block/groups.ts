/*
 * Puts the values that rows are grouped by into words, and reshapes rows of two groups into
 * stacked bars or a table of stages. Both reshapings gather amounts in maps under text ids in one
 * pass, then sort the ids and read each cell back, with 0 where no row gave an amount. Ids decide
 * which rows belong together; labels are only shown. Empty values share the id `''`, so null and
 * blank text fall into one group.
 */
import { numberOr } from '@quendal/data/stored-values'
import { displayId } from '@quendal/kit/format'
import { ownValue } from '@quendal/kit/own-value'
import { isRecord, jsonOf, textOf } from '@quendal/kit/unknown-value'
import { isRowId, relationIdsOf } from '@quendal/records'
import type { BlockRow } from './block'
import type { FieldLabel } from './measures'

/**
 * Three wordings for emptiness: the first for a field with a label and for the stage table, the
 * second for a group whose key has no label, the dash for stacked bars.
 */
const EMPTY = 'Not set'
const NO_VALUE = 'No value'
const NO_CATEGORY = '—'

/**
 * 0 and `false` are real values here, so a plain falsy check would not do.
 */
export const isEmptyGroup = (value: unknown): boolean => value == null || value === ''

/** The words of one group's value; nothing while they are unknown. */
export type GroupWords = (key: string, value: unknown) => string | undefined

export function valueWords(key: string, value: unknown, wordsOf?: GroupWords): string {
  // Looked-up words win, even over the plain forms below. List items are worded without the
  // lookup, so `[true, false]` becomes "Yes, No".
  const known = wordsOf?.(key, value)
  if (known !== undefined) return known
  if (typeof value === 'boolean') return value ? 'Yes' : 'No'
  if (Array.isArray(value)) return value.map((item) => valueWords(key, item)).join(', ')
  // A link shows the first id it holds, and any other object its JSON. Row ids are then shortened,
  // other text stays whole.
  const shown = isRecord(value) ? (relationIdsOf(value)[0] ?? jsonOf(value)) : value
  return displayId(textOf(shown), isRowId(shown) ? 'short' : 'full')
}

/** Puts the values of a row's groups into words. */
export function groupLabel(
  groups: Readonly<Record<string, unknown>>,
  wordsOf: GroupWords | undefined,
  labelOf: FieldLabel,
): string {
  const entries = Object.entries(groups)
  const emptyWords = (key: string) => (labelOf(key) ? EMPTY : NO_VALUE)
  // `every` also holds for no groups at all, which is why the key can fall back to `''`.
  if (entries.every(([, value]) => isEmptyGroup(value))) {
    const [key = ''] = entries[0] ?? []
    const label = entries.length === 1 ? labelOf(key) : undefined
    // Only a label of one or two words without a question mark reads well after "No": "Due date"
    // gives "No due date", while "Date of signing" gives "Not set".
    const isShort = label && label.trim().split(/\s+/).length <= 2 && !label.includes('?')
    return isShort ? `No ${label.toLowerCase()}` : emptyWords(key)
  }
  return entries
    .map(([key, value]) => (isEmptyGroup(value) ? emptyWords(key) : valueWords(key, value, wordsOf)))
    .join(' · ')
}

type LabelOfValue = (key: string, value: unknown) => string

interface Group {
  readonly label: string
  readonly value: unknown
}

/** Tells values apart; a link to a record is an object. */
const idOf = (value: unknown) => (isEmptyGroup(value) ? '' : (jsonOf(value) ?? textOf(value)))

const numberIn = (row: BlockRow, measure: string) => numberOr(ownValue(row.measures, measure), 0)

interface StackedSeries {
  readonly categories: readonly (Group & { readonly count: number })[]
  /** The largest first, keyed `s0`, `s1` … */
  readonly series: readonly (Group & { readonly key: string })[]
  readonly data: readonly { readonly label: string; readonly values: Readonly<Record<string, number>> }[]
}

/** Rows of two groups as bars, each cut by the second group. */
export function stackedSeries(
  rows: readonly BlockRow[],
  [first, second]: readonly [string, string],
  measure: string,
  labelOf: LabelOfValue,
): StackedSeries {
  // Maps keep the order of insertion, so the bars stand in the order in which the rows first name
  // them.
  const categories = new Map<string, Group & { count: number }>()
  const parts = new Map<string, Group & { sum: number }>()
  const cells = new Map<string, Map<string, number>>()
  const groupOf = (key: string, value: unknown): Group =>
    isEmptyGroup(value) ? { label: NO_CATEGORY, value: undefined } : { label: labelOf(key, value), value }

  for (const row of rows) {
    const [bar, part] = [ownValue(row.groups, first), ownValue(row.groups, second)]
    const [barId, partId, amount] = [idOf(bar), idOf(part), numberIn(row, measure)]
    const category = categories.get(barId) ?? { ...groupOf(first, bar), count: 0 }
    // The count adds up records, whatever the measure is; the amounts go to `parts` and `cells`.
    categories.set(barId, { ...category, count: category.count + row.count })
    const known = parts.get(partId) ?? { ...groupOf(second, part), sum: 0 }
    parts.set(partId, { ...known, sum: known.sum + amount })
    const inBar = cells.get(barId) ?? new Map<string, number>()
    cells.set(barId, inBar.set(partId, (inBar.get(partId) ?? 0) + amount))
  }

  // Sums of 3 and 8 make the second part `s0` and the first `s1`. Series and data both number the
  // parts from this one list, so their keys agree.
  const ordered = [...parts].sort(([, one], [, other]) => other.sum - one.sum)
  return {
    categories: [...categories.values()],
    series: ordered.map(([, { label, value }], index) => ({ key: `s${index}`, label, value })),
    data: [...categories].map(([id, { label }]) => ({
      label,
      values: Object.fromEntries(ordered.map(([part], index) => [`s${index}`, cells.get(id)?.get(part) ?? 0])),
    })),
  }
}

/**
 * Matches whole words only, so "avoid" is no exit though it contains "void". Without a `g` flag,
 * `test` keeps no position between calls.
 */
const EXIT_WORDS = /\b(?:lost|cancel\w*|declined|rejected|refused|withdrawn|dropped|abandoned|archived|void|expired)\b/i

interface PivotLine {
  readonly label: string
  readonly cells: readonly number[]
  readonly total: number
  /** The amount in the last stage before the exits. */
  readonly reached: number
}

export interface StagePivot {
  readonly stages: readonly (Group & { readonly isExit: boolean })[]
  readonly lines: readonly PivotLine[]
  readonly all: PivotLine
  /** For each stage, the share of what reached the stage before that came on to this one. */
  readonly step: readonly (number | undefined)[]
  /** The place of the last stage before the exits, such as "lost"; nothing when all stages are exits. */
  readonly final?: number
}

/**
 * Lets spellings meet: "In Progress" and "in_progress" both become "inprogress".
 */
const plain = (text: string) => text.toLowerCase().replace(/[^\p{L}\p{N}]/gu, '')

/** Rows as a table of stages, with how much comes on from each to the next. */
export function stagePivot(
  rows: readonly BlockRow[],
  [stageKey, lineKey]: readonly [string, string],
  measure: string,
  order: readonly string[],
  labelOf: LabelOfValue,
): StagePivot {
  const stages = new Map<string, Group & { isExit: boolean }>()
  const lines = new Map<string, { label: string; isEmpty: boolean; amounts: Map<string, number> }>()
  const words = (key: string, value: unknown) => (isEmptyGroup(value) ? EMPTY : labelOf(key, value))
  for (const row of rows) {
    const [stage, line] = [ownValue(row.groups, stageKey), ownValue(row.groups, lineKey)]
    const [stageId, lineId] = [isEmptyGroup(stage) ? '' : textOf(stage), idOf(line)]
    if (!stages.has(stageId)) {
      const label = words(stageKey, stage)
      // Label and id are both searched, as either may carry the telling word. An empty stage
      // counts as an exit too.
      stages.set(stageId, { label, value: stage, isExit: !stageId || EXIT_WORDS.test(`${label} ${stageId}`) })
    }
    const known = lines.get(lineId) ?? { label: words(lineKey, line), isEmpty: isEmptyGroup(line), amounts: new Map() }
    known.amounts.set(stageId, (known.amounts.get(stageId) ?? 0) + numberIn(row, measure))
    lines.set(lineId, known)
  }

  const places = new Map(order.map((stage, place) => [plain(stage), place]))
  // The id is tried before the label; a stage missing from `order` goes behind the listed ones.
  const placeOf = (id: string, label: string) => places.get(plain(id)) ?? places.get(plain(label)) ?? order.length
  // Exits must come last, since `onward` and the slices below treat the stages before them as one
  // unbroken run. The empty stage ends the exits, and ties keep the order of the rows.
  const ordered = [...stages].sort(
    ([one, a], [other, b]) =>
      Number(a.isExit) - Number(b.isExit) ||
      Number(!one) - Number(!other) ||
      placeOf(one, a.label) - placeOf(other, b.label),
  )
  // Both the number of stages that aren't exits and the place of the first exit.
  const onward = ordered.filter(([, { isExit }]) => !isExit).length
  const lineOf = (label: string, amounts: ReadonlyMap<string, number>): PivotLine => {
    const cells = ordered.map(([id]) => amounts.get(id) ?? 0)
    return { label, cells, total: cells.reduce((sum, cell) => sum + cell, 0), reached: cells[onward - 1] ?? 0 }
  }
  const sums = new Map(
    ordered.map(([id]) => [id, [...lines.values()].reduce((sum, { amounts }) => sum + (amounts.get(id) ?? 0), 0)]),
  )
  const all = lineOf('All', sums)
  // Rows tell only where records stand now, so whatever stands in a later stage counts as having
  // reached the earlier ones. Exits don't tell how far they came and count at the first place
  // alone. With New 5, Offer 3, Won 2 and Lost 10, the places reach 20, 5 and 2.
  const reachedAt = (place: number) =>
    place === 0 ? all.total : all.cells.slice(place, onward).reduce((sum, cell) => sum + cell, 0)
  return {
    stages: ordered.map(([, stage]) => stage),
    lines: [...lines.values()]
      .map(({ label, isEmpty, amounts }) => ({ isEmpty, line: lineOf(label, amounts) }))
      .sort((one, other) => Number(one.isEmpty) - Number(other.isEmpty) || other.line.total - one.line.total)
      .map(({ line }) => line),
    all,
    step: ordered.map((_, place) => {
      // The same numbers give steps of 5 / 20 = 0.25 and 2 / 5 = 0.4. The first stage, the exits
      // and a stage after nothing have no step, which also avoids dividing by 0.
      const before = place > 0 && place < onward ? reachedAt(place - 1) : 0
      return before > 0 ? reachedAt(place) / before : undefined
    }),
    ...(onward > 0 && { final: onward - 1 }),
  }
}
