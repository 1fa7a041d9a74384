// How a question changes when a person goes into a group, out of it, or sideways.
import { stableJson } from '@quendal/kit/stable-json'
import { findDimension, isSameDimension, splitSource } from './dimensions'
import { groupValue } from './groups'
import type { DimensionRef, DrillDimension, DrillFilter, DrillQuestion, GroupValues } from './question'
import { DATE_GRAINS } from './time-grains'

type Dimensions = readonly DrillDimension[]

export const emptyQuestion = (show: readonly string[] = ['count']): DrillQuestion => ({
  by: [],
  across: null,
  show: [...show],
  where: [],
})

/** A breakout into another source. A dimension's own key may hold a colon too. */
export const isCrossRef = (dimensions: Dimensions, ref: DimensionRef): boolean =>
  splitSource(ref).source !== undefined && !findDimension(dimensions, ref)

/** In which order going into a group leads on to the next dimension. */
function drillPath(question: DrillQuestion, dimensions: Dimensions): readonly DimensionRef[] {
  if (question.path && question.path.length > 0) return question.path
  return dimensions.map(({ key, kind }) => (kind === 'time' ? `${key}:month` : key))
}

const filteredRefs = ({ where }: DrillQuestion) => where.map(({ dim }) => dim)

/** The next dimension for whoever goes into a group of the last level. */
export function nextDimension(
  question: DrillQuestion,
  dimensions: Dimensions,
  paths: readonly (readonly DimensionRef[])[] = [],
): DimensionRef | null {
  const { by, across } = question
  const current = by.at(-1)
  const used = [...by, ...filteredRefs(question)]
  const exists = (ref: DimensionRef) => findDimension(dimensions, ref) !== undefined
  const taken = across ? [...used, across] : used
  const isFree = (ref: DimensionRef) => exists(ref) && !taken.some((other) => isSameDimension(ref, other))

  if (current !== undefined) {
    for (const path of paths) {
      const at = path.indexOf(current)
      const next = at === -1 ? undefined : path.slice(at + 1).find((ref) => exists(ref) && !used.includes(ref))
      if (next !== undefined) return next
    }
    const declared = findDimension(dimensions, current)?.level?.breakouts ?? []
    const next = declared.find(isFree)
    if (next !== undefined) return next
  }
  const path = drillPath(question, dimensions)
  const after = current === undefined ? 0 : path.indexOf(current) + 1
  return [...path.slice(after), ...path.slice(0, after)].find(isFree) ?? null
}

export function levelShow(dimensions: Dimensions, ref: DimensionRef, show: readonly string[]): readonly string[] {
  const declared = findDimension(dimensions, ref)?.level?.show ?? []
  return [...(declared.length > 0 ? declared : show)]
}

/** Shows the measures that the outermost level declares. */
export function applyLevelShow(question: DrillQuestion, dimensions: Dimensions, keep = false): DrillQuestion {
  const [outer] = question.by
  if (keep || outer === undefined) return question
  const show = levelShow(dimensions, outer, question.show)
  return stableJson(show) === stableJson(question.show) ? question : { ...question, show }
}

/** The filters with the group's own values, one for each level. */
const filtersInto = ({ by, where }: DrillQuestion, groups: GroupValues): readonly DrillFilter[] => [
  ...where,
  ...by.filter((ref) => Object.hasOwn(groups, ref)).map((dim) => ({ dim, value: groupValue(groups, dim) })),
]

/** Opens a group by the given dimension, else by the next one; null shows its records. The question ends at its level. */
export function drillInto(
  question: DrillQuestion,
  groups: GroupValues,
  dimensions: Dimensions,
  given?: DimensionRef | null,
  paths?: readonly (readonly DimensionRef[])[],
): DrillQuestion {
  const next = given === undefined ? nextDimension(question, dimensions, paths) : given
  return {
    ...question,
    where: filtersInto(question, groups),
    by: next === null ? [] : [next],
    across: question.across === next ? null : question.across,
    show: next === null ? question.show : levelShow(dimensions, next, question.show),
  }
}

export const seeRecords = (question: DrillQuestion, groups: GroupValues): DrillQuestion => ({
  ...question,
  where: filtersInto(question, groups),
  by: [],
  across: null,
})

/** Groups the same rows by something else. */
export function breakOut(question: DrillQuestion, dimensions: Dimensions, ref: DimensionRef): DrillQuestion {
  const { sort } = question
  const show = levelShow(dimensions, ref, question.show)
  const isSortable = !sort || sort.key === 'label' || show.includes(sort.key.replace(/^delta:/, ''))
  return { ...question, by: [ref], across: null, show, sort: isSortable ? sort : null }
}

const WEIGHT_OF_CARDINALITY = { low: 1, medium: 2, high: 3 }

function breakoutWeight({ kind, cardinality }: DrillDimension): number {
  if (kind === 'boolean') return 0
  if (kind === 'time') return 9
  return cardinality ? WEIGHT_OF_CARDINALITY[cardinality] : 1.5
}

function breakoutRef({ key, kind, grains = DATE_GRAINS }: DrillDimension): DimensionRef {
  if (kind !== 'time') return key
  return `${key}:${grains.includes('day') ? 'day' : (grains[0] ?? 'month')}`
}

/** Answers the label of a breakout into another source, if that takes it. */
type CrossLabel = (source: string, ref: DimensionRef) => string | null | undefined

/** By what else the rows of a group could be told apart, the most telling first. */
export function offeredBreakouts(
  dimensions: Dimensions,
  question: DrillQuestion,
  ref: DimensionRef,
  cross?: { readonly label: CrossLabel },
): readonly DimensionRef[] {
  const taken = [ref, ...filteredRefs(question)]
  const isValid = (candidate: DimensionRef) => {
    if (findDimension(dimensions, candidate)) return !taken.some((other) => isSameDimension(candidate, other))
    const { source, ref: inSource } = splitSource(candidate)
    return source !== undefined && Boolean(cross?.label(source, inSource))
  }
  const declared = findDimension(dimensions, ref)?.level?.breakouts
  if (declared) return declared.filter(isValid)
  return [...dimensions]
    .sort((one, other) => breakoutWeight(one) - breakoutWeight(other))
    .map(breakoutRef)
    .filter(isValid)
}
