import { isFiniteNumber, isRecord } from '@quendal/kit/unknown-value'
import { readWrittenTracker } from '@quendal/rich-content/artifacts/editors/progress-tracker'
import { type Fields, readFields, valueInWords, withRestInLine } from '@quendal/rich-content/written-fields'
import { percentOf, withTick } from '../guide/ticks'
import { createIdGiver, rowsOf, textsOf } from '../guide/values'

export interface ProgressStep {
  readonly id: string
  readonly text: string
  /** Done already when the tracker was written. */
  readonly completed: boolean
  readonly priority: string
  readonly optional: boolean
  readonly estimated_hours: number
}

export interface ProgressPhase {
  readonly id: string
  readonly name: string
  readonly description: string
  /** The utility classes of a gradient. */
  readonly color: string
  readonly steps: readonly ProgressStep[]
}

export interface ProgressTracker {
  readonly title: string
  readonly description: string
  readonly phases: readonly ProgressPhase[]
}

const TRACKER_NAMES = {
  title: ['name', 'plan', 'goal'],
  description: ['summary'],
  phases: ['categories', 'sections', 'stages', 'milestones', 'weeks'],
}
const PHASE_NAMES = {
  name: ['title', 'phase', 'label', 'category', 'section', 'stage', 'week'],
  description: ['summary'],
  steps: ['tasks', 'items', 'todos', 'actions', 'activities', 'checklist', 'milestones'],
  color: [],
}
const STEP_NAMES = {
  text: ['title', 'task', 'name', 'step', 'label', 'item', 'action'],
  completed: ['done', 'checked', 'is completed', 'is done'],
  priority: [],
  optional: [],
  estimated_hours: ['hours'],
}

function stepOf(step: Fields, id: string): ProgressStep {
  const { fields, rest } = readFields(step, STEP_NAMES)
  const { status, ...others } = rest
  const isDone = typeof status === 'string' && /^(?:completed?|done|finished)$/i.test(status.trim())
  return {
    id,
    text: withRestInLine(valueInWords(fields.text), isDone ? others : rest),
    completed: Boolean(fields.completed) || isDone,
    priority: valueInWords(fields.priority),
    optional: Boolean(fields.optional),
    estimated_hours: isFiniteNumber(fields.estimated_hours) ? fields.estimated_hours : 0,
  }
}

export function readProgressTracker(value: unknown): ProgressTracker | undefined {
  if (!isRecord(value)) return undefined
  const { fields: tracker, rest: more } = readFields(value, TRACKER_NAMES)
  if (!Array.isArray(tracker.phases)) return undefined
  const [phaseId, stepId] = [createIdGiver(), createIdGiver()]
  return {
    title: valueInWords(tracker.title),
    description: withRestInLine(valueInWords(tracker.description), more),
    phases: rowsOf(tracker.phases, 'name').map((phase, place) => {
      const { fields, rest } = readFields(phase, PHASE_NAMES)
      return {
        id: phaseId(phase.id, `phase-${place + 1}`),
        name: valueInWords(fields.name),
        description: withRestInLine(valueInWords(fields.description), rest),
        color: valueInWords(fields.color),
        steps: rowsOf(fields.steps, 'text').map((step, stepPlace) =>
          stepOf(step, stepId(step.id, `phase-${place + 1}-step-${stepPlace + 1}`)),
        ),
      }
    }),
  }
}

/**
 * Reads a tracker's text: a value, or a list with a heading over each phase. Its steps are known by their words, so that
 * ticks follow them when the list is changed.
 */
export function parseProgressTracker(text: string): unknown {
  if (/^\s*[[{]/.test(text)) return JSON.parse(text)
  const written = readWrittenTracker(text)
  return (
    written && {
      ...written,
      phases: written.phases.map(({ name, steps }, place) => ({
        id: `category-${place + 1}`,
        name: name || 'Steps',
        steps: steps.map((step) => ({ ...step, id: step.text })),
      })),
    }
  )
}

const stepsOf = ({ phases }: ProgressTracker) => phases.flatMap(({ steps }) => steps)

/** The ids of the steps that are done. Until a person has ticked something, the tracker itself says which. */
export const readProgressState = ({ completed }: Readonly<Record<string, unknown>>): readonly string[] | undefined =>
  Array.isArray(completed) ? textsOf(completed) : undefined

export const doneSteps = (tracker: ProgressTracker, ticked: readonly string[] | undefined): readonly string[] =>
  ticked ?? stepsOf(tracker).flatMap(({ id, completed }) => (completed ? [id] : []))

/** The phases with these steps done. Tasks and files are made of them, and not of the tracker as it was written. */
export const markedPhases = ({ phases }: ProgressTracker, done: readonly string[]): readonly ProgressPhase[] =>
  phases.map((phase) => ({
    ...phase,
    steps: phase.steps.map((step) => ({ ...step, completed: done.includes(step.id) })),
  }))

export const markedTracker = (tracker: ProgressTracker, done: readonly string[]): string =>
  JSON.stringify({ __kind: 'progress_tracker', ...tracker, phases: markedPhases(tracker, done) })

/** The ticks once the boxes in the text were changed, which then count more than an earlier press. */
export function withChangedBoxes(
  done: readonly string[],
  before: ProgressTracker,
  after: ProgressTracker,
): readonly string[] {
  const was = new Map(stepsOf(before).map(({ id, completed }) => [id, completed]))
  return stepsOf(after)
    .filter(({ id, completed }) => (was.get(id) ?? completed) !== completed)
    .reduce((ticked, { id, completed }) => withTick(ticked, id, completed), done)
}

export interface Progress {
  readonly done: number
  readonly total: number
  readonly percent: number
}

/** Ticks of steps that the tracker has no more don't count. */
export function progressOf(steps: readonly ProgressStep[], done: readonly string[]): Progress {
  const count = steps.filter(({ id }) => done.includes(id)).length
  return { done: count, total: steps.length, percent: percentOf(count, steps.length) }
}

export const overallProgress = (tracker: ProgressTracker, done: readonly string[]): Progress =>
  progressOf(stepsOf(tracker), done)

interface StepFilter {
  /** "all", or the priority that the steps must have. */
  readonly priority: string
  readonly completedOnly: boolean
}

/** The phases with a step that the filter lets through, each with those steps. Without a filter, all of them. */
export function shownPhases({ phases }: ProgressTracker, done: readonly string[], filter: StepFilter) {
  const isShown = ({ id, priority }: ProgressStep) =>
    (filter.priority === 'all' || priority === filter.priority) && (!filter.completedOnly || done.includes(id))
  const isFiltered = filter.priority !== 'all' || filter.completedOnly
  return phases
    .map((phase) => ({ phase, steps: phase.steps.filter(isShown) }))
    .filter(({ steps }) => !isFiltered || steps.length > 0)
}

/** Ticks all steps of the phase, or unticks them. */
export function withPhase(done: readonly string[], { steps }: ProgressPhase, isDone: boolean): readonly string[] {
  const others = done.filter((id) => !steps.some((step) => step.id === id))
  return isDone ? [...others, ...steps.map(({ id }) => id)] : others
}
