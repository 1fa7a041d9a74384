import type { Measure } from '@quendal/data/types'

const DERIVED_OPS = ['ratio', 'running_total', 'active', 'goal']

export const COUNT: Measure = { op: 'count' }

/** The name of a plain measure, made of its op and its field. */
export const baseNameOf = ({ op, key = '' }: Measure = COUNT) => (op === 'count' ? 'count' : `${op}_${key}`)

/** The name under which an answer row carries the measure. */
export function metricNameOf(measure: Measure): string {
  if (measure.as) return measure.as
  switch (measure.op) {
    case 'ratio':
      return `ratio_${baseNameOf(measure.of)}_per_${baseNameOf(measure.per)}`
    case 'running_total':
      return `running_total_${baseNameOf(measure.of)}`
    case 'active':
      return `active_${measure.start ?? ''}`
    case 'goal':
      return measure.target?.field ? `goal_${measure.target.field}` : 'goal'
    default:
      return baseNameOf(measure)
  }
}

/** Whether the measure is worked out from others, and so is none of the store's plain ones. */
export const isDerivedMeasure = ({ op }: Pick<Measure, 'op'>) => DERIVED_OPS.includes(op)

/** Why a built-in table cannot answer these measures; nothing when it can. */
export function builtInMeasureProblem(measures: readonly Measure[] | undefined): string | undefined {
  for (const measure of measures ?? []) {
    const words = measure.op.replaceAll('_', ' ')
    if (isDerivedMeasure(measure))
      return `A built-in table cannot work out the measure "${words}". Choose a count or a total.`
    if (measure.op !== 'count' && !measure.key) return `The measure "${words}" needs a column to work on.`
  }
  return undefined
}
