import { dimensionLabel, isSameDimension, valueLabel } from './dimensions'
import type { DrillDimension, DrillQuestion } from './question'
import { isCustomWindow } from './windows'

export interface DrillCrumb {
  /** Of the filter. The root has -1. */
  readonly index: number
  readonly label: string
  readonly dimLabel?: string
  readonly valueLabel?: string
}

const ROOT_LABEL = 'All records'

/** The way from all records into the group that is shown. */
export function crumbs(
  question: DrillQuestion,
  dimensions: readonly DrillDimension[],
  rootLabel = ROOT_LABEL,
  emptyLabel?: string,
): readonly DrillCrumb[] {
  const filters = question.where.map(({ dim, value }, index) => {
    const label = valueLabel(dimensions, dim, value, emptyLabel)
    return { index, label, dimLabel: dimensionLabel(dimensions, dim), valueLabel: label }
  })
  return [{ index: -1, label: rootLabel }, ...filters]
}

/** Keeps the filters up to that one, and shows again the groups of which the next one was chosen. */
export function backToCrumb(question: DrillQuestion, index: number): DrillQuestion {
  const { where, across } = question
  const left = where[index + 1]
  if (!left) return question
  const isTaken = across && isSameDimension(across, left.dim)
  return { ...question, where: where.slice(0, index + 1), by: [left.dim], across: isTaken ? null : across }
}

export const backToRoot = (question: DrillQuestion): DrillQuestion => ({
  ...backToCrumb(question, -1),
  ...(isCustomWindow(question.window) && { window: null, compare: null }),
})
