// Where a person is in a worked problem, and where "Next" and "Back" lead from there.
import type { MathProblem } from './math-problem-data'

export interface Walk {
  readonly stage: 'overview' | 'intro' | 'solution'
  /**
   * Matters only in the `solution` stage; `START` holds `steps` as well.
   */
  readonly subStage: 'steps' | 'solutionAnswer' | 'transition' | 'finalStatement'
  /** From 0. */
  readonly solutionIndex: number
  /** From 0; -1 before any step. */
  readonly stepIndex: number
  /** The next "Next" only brings what has opened into view. */
  readonly hasJustOpened: boolean
  /**
   * Stage and sub-stage stay as they were when this is set, so readers must look at it first.
   */
  readonly completed: boolean
}

export const START: Walk = {
  stage: 'overview',
  subStage: 'steps',
  solutionIndex: 0,
  stepIndex: -1,
  hasJustOpened: true,
  completed: false,
}

type Solutions = MathProblem['solutions']

/**
 * Step 0 is open at once, even if the solution has no steps. `hasJustOpened` comes from `START` as
 * true.
 */
const opened = (solutionIndex: number): Walk => ({ ...START, stage: 'solution', solutionIndex, stepIndex: 0 })

/**
 * -1 for a solution that is empty or not there.
 */
const lastStepOf = (solutions: Solutions, { solutionIndex }: Walk) => (solutions[solutionIndex]?.steps.length ?? 0) - 1

/**
 * Only the intro can hold a reader up, when there is no solution to open.
 */
export const canGoOn = ({ stage }: Walk, solutions: Solutions): boolean => stage !== 'intro' || solutions.length > 0

export function nextOf(walk: Walk, solutions: Solutions): Walk {
  const { stage, subStage, solutionIndex, stepIndex, hasJustOpened } = walk
  if (!canGoOn(walk, solutions)) return walk
  if (stage === 'overview') return { ...walk, stage: 'intro' }
  if (stage === 'intro') return opened(0)
  // Must come before the switch, or the first press in a solution would pass over step 0.
  if (hasJustOpened) return { ...walk, hasJustOpened: false }
  switch (subStage) {
    case 'steps':
      return stepIndex >= lastStepOf(solutions, walk)
        ? { ...walk, subStage: 'solutionAnswer' }
        : { ...walk, stepIndex: stepIndex + 1 }
    case 'solutionAnswer':
      if (solutions[solutionIndex]?.transition) return { ...walk, subStage: 'transition' }
      return afterSolution(walk, solutions)
    case 'transition':
      return afterSolution(walk, solutions)
    case 'finalStatement':
      return { ...walk, completed: true }
  }
}

/**
 * Of two solutions, index 0 opens index 1, and index 1 goes on to the final statement.
 */
const afterSolution = (walk: Walk, solutions: Solutions): Walk =>
  walk.solutionIndex >= solutions.length - 1 ? { ...walk, subStage: 'finalStatement' } : opened(walk.solutionIndex + 1)

export function backOf(walk: Walk, solutions: Solutions): Walk {
  const { stage, subStage, solutionIndex, stepIndex } = walk
  if (stage !== 'solution') return START
  switch (subStage) {
    case 'steps':
      // From step 0 of any solution the way leads to the intro, and Next from there opens solution
      // 0.
      return stepIndex > 0 ? { ...walk, stepIndex: stepIndex - 1 } : { ...START, stage: 'intro' }
    case 'solutionAnswer':
      // Without steps the last index is -1; 0 is the index with which a solution opens.
      return { ...walk, subStage: 'steps', stepIndex: Math.max(0, lastStepOf(solutions, walk)) }
    case 'transition':
      return { ...walk, subStage: 'solutionAnswer' }
    case 'finalStatement':
      return { ...walk, subStage: solutions[solutionIndex]?.transition ? 'transition' : 'solutionAnswer' }
  }
}
