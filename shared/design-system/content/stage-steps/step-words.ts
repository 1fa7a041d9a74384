/**
 * Works out the states, words and percent of steps in plain functions, which the components share.
 */
export type StageState = 'done' | 'current' | 'open'

export const stageStates = (count: number, current: number, complete = false): StageState[] =>
  Array.from({ length: count }, (_, index) =>
    complete || index < current ? 'done' : index === current ? 'current' : 'open',
  )

export const stepsCountWords = (done: number, total: number): string => `${done} of ${total}`

/**
 * A total of 0 would divide by zero, so it gives 0; 9 of 3 is held at 100.
 */
export const stepsBarPercent = (done: number, total: number): number =>
  total > 0 && done > 0 ? Math.round(100 * Math.min(1, done / total)) : 0

/** Where the stages stand, in one line. */
export function stageCaption(labels: readonly string[], current: number, complete = false): string {
  // Negative numbers and NaN fail the comparison and count as the first stage.
  const place = current > 0 ? Math.trunc(current) : 0
  if (complete || place >= labels.length) return `All ${labels.length} steps done`
  return `Step ${place + 1} of ${labels.length}: ${labels[place]}`
}
