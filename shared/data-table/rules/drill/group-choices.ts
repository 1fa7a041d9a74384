// What the group menu offers at each level.
import { levelShow } from './change-question'
import { dimensionRefs, findDimension, isSameDimension, isTimeRef } from './dimensions'
import { levelsOf } from './groups'
import type { DimensionRef, DrillDimension, DrillQuestion } from './question'

type Dimensions = readonly DrillDimension[]

/** Time is offered until something else uses it: months within weeks say nothing. */
function freeRefs(dimensions: Dimensions, taken: readonly DimensionRef[]): readonly DimensionRef[] {
  const usesTime = taken.some((ref) => isTimeRef(dimensions, ref))
  return dimensionRefs(dimensions).filter(
    (ref) => !taken.some((other) => isSameDimension(ref, other)) && !(usesTime && isTimeRef(dimensions, ref)),
  )
}

export function levelChoices(dimensions: Dimensions, question: DrillQuestion, level: number): readonly DimensionRef[] {
  const others = levelsOf(question).filter((_, at) => at !== level)
  return freeRefs(dimensions, question.across ? [...others, question.across] : others)
}

/** A dimension with very many values can't become columns. */
export const acrossChoices = (dimensions: Dimensions, question: DrillQuestion): readonly DimensionRef[] =>
  freeRefs(dimensions, levelsOf(question)).filter((ref) => findDimension(dimensions, ref)?.cardinality !== 'high')

/** Groups a level by something else. None also takes away every level below. */
export function withLevel(
  dimensions: Dimensions,
  question: DrillQuestion,
  level: number,
  ref: DimensionRef | null,
): DrillQuestion {
  const levels = levelsOf(question)
  const by = ref === null ? levels.slice(0, level) : levels.toSpliced(level, 1, ref)
  const { across, show } = question
  const keepsAcross = across && by.length > 0 && !by.some((other) => isSameDimension(other, across))
  return {
    ...question,
    by,
    across: keepsAcross ? across : null,
    show: level === 0 && ref !== null ? levelShow(dimensions, ref, show) : show,
  }
}
