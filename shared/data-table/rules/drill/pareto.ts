import { type DrillNode, measureValue } from './answer-tree'
import type { DrillAnswerRow } from './drill-state'
import type { DrillMeasure } from './question'

/** The few groups that make most of a measure. */
export interface ParetoCut {
  readonly measure: string
  /** Of the groups that belong to it. */
  readonly keys: ReadonlySet<string>
  readonly count: number
  /** How many there are in all. */
  readonly groups: number
  readonly share: number
  readonly target: number
  readonly reached: boolean
}

export const MOST_OF_IT = 0.8
/** Sums of shares such as 0.1 and 0.7 miss the target in their last digits. */
const NOISE = 1e-9

export function paretoCut(
  nodes: readonly Pick<DrillNode, 'key' | 'row'>[],
  total: Pick<DrillAnswerRow, 'measures'>,
  measure: DrillMeasure | undefined,
  share = MOST_OF_IT,
): ParetoCut | null {
  const whole = measure?.additive ? measureValue(total, measure.key) : null
  if (!measure || nodes.length === 0 || whole === null || whole <= 0) return null
  const target = Math.min(1, Math.max(0.01, share))
  const sorted = nodes
    .map(({ key, row }) => ({ key, value: measureValue(row, measure.key) ?? 0 }))
    .filter(({ value }) => value > 0)
    .sort((one, other) => other.value - one.value)
  const keys = new Set<string>()
  let sum = 0
  for (const { key, value } of sorted) {
    if (sum / whole >= target - NOISE) break
    keys.add(key)
    sum += value
  }
  const reached = sum / whole >= target - NOISE
  return { measure: measure.key, keys, count: keys.size, groups: nodes.length, share: sum / whole, target, reached }
}
