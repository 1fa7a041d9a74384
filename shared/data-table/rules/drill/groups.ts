import { ownValue } from '@quendal/kit/own-value'
import type { DrillAnswerRow } from './drill-state'
import type { DimensionRef, DrillQuestion, GroupValue, GroupValues } from './question'

const EMPTY = '∅'

export const valueKey = (value: GroupValue | undefined): string => (value == null ? EMPTY : `v:${value}`)

/** One more level down from the group with that key. The outermost groups have no parent. */
export const nodeKey = (parentKey: string, value: GroupValue | undefined): string => `${parentKey}/${valueKey(value)}`

export const groupingSetKey = (refs: readonly DimensionRef[]): string => refs.join('|') || EMPTY

const MOST_LEVELS = 3

/** The levels that count. */
export const levelsOf = ({ by }: Pick<DrillQuestion, 'by'>): readonly DimensionRef[] => by.slice(0, MOST_LEVELS)

interface GroupingSet {
  readonly key: string
  readonly refs: readonly DimensionRef[]
}

/** All lists of groups that an answer needs: of each level, and of each level by the columns across. */
export function groupingSets(question: Pick<DrillQuestion, 'by' | 'across'>): readonly GroupingSet[] {
  const by = levelsOf(question)
  const prefixes = by.map((_, at) => by.slice(0, at + 1))
  const { across } = question
  const pivoted = across && by.length > 0 ? [[across], ...prefixes.map((refs) => [...refs, across])] : []
  const sets = [[], ...prefixes, ...pivoted].map((refs) => ({ key: groupingSetKey(refs), refs }))
  return sets.filter(({ key }, at) => sets.findIndex((set) => set.key === key) === at)
}

export const groupValue = (groups: GroupValues, ref: DimensionRef): GroupValue => ownValue(groups, ref) ?? null

export const matchesGroups = (row: Pick<DrillAnswerRow, 'groups'>, groups: GroupValues): boolean =>
  Object.entries(groups).every(([ref, value]) => groupValue(row.groups, ref) === value)
