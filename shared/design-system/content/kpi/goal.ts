export interface KpiGoal {
  readonly label: string
  readonly current: number
  readonly target?: number | null
}

/** How much of the goal is reached, as a whole percent. */
export function goalPercent({ current, target }: Pick<KpiGoal, 'current' | 'target'>): number {
  if (target == null || !(target > 0)) return current > 0 ? 100 : 0
  return Math.min(100, Math.max(0, Math.round((current / target) * 100) || 0))
}
