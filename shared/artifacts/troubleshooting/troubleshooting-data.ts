import { codeAsItRuns } from '@quendal/kit/code-as-it-runs'
import { foldAccents } from '@quendal/kit/fold-accents'
import { isRecord } from '@quendal/kit/unknown-value'
import { type Fields, readFields, valueInWords, withRestInLine } from '@quendal/rich-content/written-fields'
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

const GUIDE_NAMES = {
  title: ['name', 'topic'],
  description: ['summary'],
  issues: ['problems', 'symptoms'],
  looseLines: [],
}
const ISSUE_NAMES = {
  symptom: ['problem', 'issue', 'title', 'name', 'question'],
  description: ['details', 'summary'],
  severity: [],
  causes: ['cause', 'possible causes', 'reasons'],
  solutions: ['solution', 'fixes', 'fix', 'steps'],
  relatedIssues: ['related'],
}
const SOLUTION_NAMES = {
  title: ['solution', 'name', 'fix', 'step', 'action', 'text'],
  description: ['details', 'explanation'],
  priority: [],
  steps: ['actions', 'instructions'],
}
const STEP_NAMES = {
  title: ['step', 'action', 'instruction', 'name', 'text'],
  description: ['details', 'explanation', 'note'],
  difficulty: [],
  estimatedTime: ['time', 'duration'],
  commands: ['command'],
  links: ['link', 'references'],
}

/** A field that should be a list may hold its only item. */
const listOf = (value: unknown): unknown => (typeof value === 'string' && value.trim() !== '' ? [value] : value)
const linesOf = (value: unknown): readonly string[] => {
  const list = listOf(value)
  return Array.isArray(list) ? list.map((line) => valueInWords(line)).filter(Boolean) : []
}

function readStep(step: Fields, id: string): TroubleshootingStep {
  const { fields, rest } = readFields(step, STEP_NAMES)
  return {
    id,
    title: valueInWords(fields.title),
    description: withRestInLine(valueInWords(fields.description), rest),
    difficulty: valueInWords(fields.difficulty),
    estimatedTime: valueInWords(fields.estimatedTime),
    commands: textsOf(listOf(fields.commands)).map(codeAsItRuns),
    links: rowsOf(listOf(fields.links), 'url').map(({ url, title }) => ({
      url: shownText(url),
      title: shownText(title) || shownText(url),
    })),
  }
}

export function readTroubleshootingGuide(value: unknown): TroubleshootingGuide | undefined {
  if (!isRecord(value)) return undefined
  const { fields: guide, rest: more } = readFields(value, GUIDE_NAMES)
  if (!Array.isArray(guide.issues)) return undefined
  const [issueId, solutionId, stepId] = [createIdGiver(), createIdGiver(), createIdGiver()]
  const readSolution = (solution: Fields, place: string): Solution => {
    const { fields, rest } = readFields(solution, SOLUTION_NAMES)
    return {
      id: solutionId(solution.id, `solution-${place}`),
      title: valueInWords(fields.title),
      description: withRestInLine(valueInWords(fields.description), rest),
      priority: valueInWords(fields.priority),
      steps: rowsOf(listOf(fields.steps), 'title').map((step, stepPlace) =>
        readStep(step, stepId(step.id, `step-${place}-${stepPlace + 1}`)),
      ),
    }
  }
  return {
    title: valueInWords(guide.title),
    description: withRestInLine(valueInWords(guide.description), more),
    looseLines: textsOf(guide.looseLines),
    issues: rowsOf(guide.issues, 'symptom').map((issue, place) => {
      const { fields, rest } = readFields(issue, ISSUE_NAMES)
      return {
        id: issueId(issue.id, `issue-${place + 1}`),
        symptom: valueInWords(fields.symptom),
        description: withRestInLine(valueInWords(fields.description), rest),
        severity: valueInWords(fields.severity),
        causes: linesOf(fields.causes),
        relatedIssues: linesOf(fields.relatedIssues),
        solutions: rowsOf(listOf(fields.solutions), 'title').map((solution, solutionPlace) =>
          readSolution(solution, `${place + 1}-${solutionPlace + 1}`),
        ),
      }
    }),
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
  const wanted = foldAccents(searchText).trim()
  const holds = (text: string) => foldAccents(text).includes(wanted)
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
