import { isRecord, textFieldOf } from '@quendal/kit/unknown-value'
import { createIdGiver, rowsOf, textsOf } from '../guide/values'
import { shownText } from '../shown-text'

export interface TroubleshootingStep {
  readonly id: string
  readonly title: string
  readonly description: string
  readonly difficulty: string
  readonly estimatedTime: string
  readonly commands: readonly string[]
  readonly links: readonly { readonly url: string; readonly title: string }[]
}

export interface Solution {
  readonly id: string
  readonly title: string
  readonly description: string
  readonly priority: string
  readonly steps: readonly TroubleshootingStep[]
}

export interface Issue {
  readonly id: string
  readonly symptom: string
  readonly description: string
  /** "critical", "high", "medium" or "low"; other words are shown as they are. */
  readonly severity: string
  readonly causes: readonly string[]
  readonly solutions: readonly Solution[]
  readonly relatedIssues: readonly string[]
}

/** What it lacks is an empty text or an empty list. */
export interface TroubleshootingGuide {
  readonly title: string
  readonly description: string
  readonly issues: readonly Issue[]
  /** Lines of text that are shown when the guide has no issues. */
  readonly looseLines: readonly string[]
}

const isTroubleshootingGuide = (value: unknown): value is Readonly<Record<string, unknown>> =>
  isRecord(value) && typeof value.title === 'string' && Array.isArray(value.issues)

export function readTroubleshootingGuide(value: unknown): TroubleshootingGuide | undefined {
  if (!isTroubleshootingGuide(value)) return undefined
  const [issueId, solutionId, stepId] = [createIdGiver(), createIdGiver(), createIdGiver()]
  const readStep = (step: Readonly<Record<string, unknown>>, place: string): TroubleshootingStep => ({
    id: stepId(step.id, place),
    title: shownText(step.title),
    description: shownText(step.description),
    difficulty: shownText(step.difficulty),
    estimatedTime: shownText(step.estimatedTime),
    commands: textsOf(step.commands),
    links: rowsOf(step.links, 'url').map((link) => ({
      url: textFieldOf(link, 'url'),
      title: shownText(link.title) || textFieldOf(link, 'url'),
    })),
  })
  return {
    title: textFieldOf(value, 'title'),
    description: shownText(value.description),
    looseLines: textsOf(value.looseLines),
    issues: rowsOf(value.issues, 'symptom').map((issue, place) => ({
      id: issueId(issue.id, `issue-${place + 1}`),
      symptom: shownText(issue.symptom),
      description: shownText(issue.description),
      severity: shownText(issue.severity),
      causes: textsOf(issue.causes),
      relatedIssues: textsOf(issue.relatedIssues),
      solutions: rowsOf(issue.solutions, 'title').map((solution, solutionPlace) => ({
        id: solutionId(solution.id, `solution-${place + 1}-${solutionPlace + 1}`),
        title: shownText(solution.title),
        description: shownText(solution.description),
        priority: shownText(solution.priority),
        steps: rowsOf(solution.steps, 'title').map((step, stepPlace) =>
          readStep(step, `step-${place + 1}-${solutionPlace + 1}-${stepPlace + 1}`),
        ),
      })),
    })),
  }
}

/** What the person has done, and what they have unfolded. */
export interface TroubleshootingState {
  readonly completedSteps: readonly string[]
  readonly expandedIssues: readonly string[]
  readonly expandedSolutions: readonly string[]
}

/** Nothing until a person has pressed something. */
export function readTroubleshootingState(stored: Readonly<Record<string, unknown>>): TroubleshootingState | undefined {
  const { completedSteps, expandedIssues, expandedSolutions } = stored
  if (!(completedSteps || expandedIssues || expandedSolutions)) return undefined
  return {
    completedSteps: textsOf(completedSteps),
    expandedIssues: textsOf(expandedIssues),
    expandedSolutions: textsOf(expandedSolutions),
  }
}

export const firstTroubleshootingState = ({ issues }: TroubleshootingGuide): TroubleshootingState => ({
  completedSteps: [],
  expandedIssues: issues.slice(0, 1).map(({ id }) => id),
  expandedSolutions: [],
})

export function shownIssues({ issues }: TroubleshootingGuide, searchText: string, severity: string): readonly Issue[] {
  const wanted = searchText.trim().toLowerCase()
  const holds = (text: string) => text.toLowerCase().includes(wanted)
  return issues.filter(
    (issue) =>
      (severity === 'all' || issue.severity === severity) &&
      [
        issue.symptom,
        issue.description,
        ...issue.causes,
        ...issue.solutions.flatMap(({ title, description }) => [title, description]),
      ].some(holds),
  )
}

export function troubleshootingTotals({ issues }: TroubleshootingGuide, done: readonly string[]) {
  const solutions = issues.flatMap((issue) => issue.solutions)
  const steps = solutions.flatMap((solution) => solution.steps)
  return {
    issues: issues.length,
    solutions: solutions.length,
    steps: steps.length,
    // Ticks of steps that the guide has no more don't count.
    stepsDone: steps.filter(({ id }) => done.includes(id)).length,
  }
}
