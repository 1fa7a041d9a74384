/*
 * Lets a JSON math problem be edited through text fields, a list of solutions and the steps nested
 * in each, then writes the edits back into the source text. `readProblem` accepts or refuses the
 * whole document, `modelOf` gives each solution and step its index as `source`, and `fieldsOf`
 * offers the fields that hold text. On writing, `write` builds each solution's text with
 * `solutionText`, which hands the steps to `stepEdits`. Those indexes are looked up in the parsed
 * problem, so source, parsed problem and model must belong together.
 */
import { ownValue } from '@quendal/kit/own-value'
import { isRecord } from '@quendal/kit/unknown-value'
import {
  type ControlField,
  type ControlModel,
  type ControlRefusal,
  type ControlRow,
  controlThatReads,
  rowsAt,
  sourceOf,
  textAt,
} from './definition'
import {
  applySplices,
  applySplicesWithin,
  editJsonMembers,
  findJsonMember,
  itemSeparatorOf,
  type JsonArray,
  type JsonNode,
  type JsonObject,
  parsePositionedJson,
  type RewrittenText,
  rewriteTexts,
  shownMember,
} from './positioned-json'
import { cameFromOtherParent, formerParentOf } from './row-moves'

const NOT_PLAIN: ControlRefusal = { error: 'Only a plain JSON math problem can be edited with controls.' }

/**
 * `key` names the field in the model and `member` names it in the JSON, as with `course` and
 * `course_name`.
 */
interface ProblemField {
  readonly key: string
  readonly label: string
  readonly member: string
  /** Its text lies in the problem's `statement`, not in the problem itself. */
  readonly inStatement?: boolean
}

const PROBLEM_FIELDS: readonly ProblemField[] = [
  { key: 'title', label: 'Title', member: 'title' },
  { key: 'course', label: 'Course', member: 'course_name' },
  { key: 'topic', label: 'Topic', member: 'topic_name' },
  { key: 'module', label: 'Module', member: 'module_name' },
  { key: 'description', label: 'Description', member: 'description' },
  { key: 'intro', label: 'Intro', member: 'intro_text' },
  { key: 'statementText', label: 'Problem', member: 'text', inStatement: true },
  { key: 'statementEquation', label: 'Equation', member: 'equation', inStatement: true },
  { key: 'statementInstruction', label: 'Instruction', member: 'instruction', inStatement: true },
  { key: 'final', label: 'Closing', member: 'final_statement' },
]

/** What a solution's fields are called in the text. */
const SOLUTION_MEMBERS = { task: 'task', answer: 'solutionAnswer', transition: 'transitionText' } as const
/**
 * Steps use the same names in the model and in the JSON, so they need no mapping like the one for
 * solutions.
 */
const STEP_KEYS = ['title', 'equation', 'explanation'] as const

interface Solution {
  readonly object: JsonObject
  readonly steps: JsonArray
}

interface ReadProblem {
  readonly problem: JsonObject
  readonly statement: JsonObject | undefined
  readonly list: JsonArray
  readonly solutions: readonly Solution[]
}

/**
 * True for an empty list too, so a solution without steps is still accepted.
 */
const areObjects = (nodes: readonly JsonNode[]) => nodes.every(({ kind }) => kind === 'object')

function readProblem(source: string): ReadProblem | ControlRefusal {
  const problem = findJsonMember(parsePositionedJson(source) ?? undefined, 'math_problem')?.value
  const list = findJsonMember(problem, 'solutions')?.value
  if (problem?.kind !== 'object' || list?.kind !== 'array' || list.items.length === 0) return NOT_PLAIN
  const solutions = list.items.flatMap((object): Solution[] => {
    const steps = findJsonMember(object, 'steps')?.value
    return object.kind === 'object' && steps?.kind === 'array' && areObjects(steps.items) ? [{ object, steps }] : []
  })
  // One unsuitable solution refuses the whole document: of 3 items with one lacking `steps`, 2
  // remain and 2 is not 3. This keeps the indexes of `solutions` equal to those of `list.items`,
  // which `write` relies on when it uses one `source` for both.
  if (solutions.length !== list.items.length) return NOT_PLAIN
  const statement = findJsonMember(problem, 'problem_statement')?.value
  return { problem, statement: statement?.kind === 'object' ? statement : undefined, list, solutions }
}

const holderOf = ({ inStatement }: ProblemField, { problem, statement }: ReadProblem) =>
  inStatement ? statement : problem

/**
 * A null counts as text, so the field is offered and can be filled in. Numbers, booleans, lists
 * and objects don't, which keeps the text fields from overwriting them.
 */
function hasText(field: ProblemField, read: ReadProblem): boolean {
  const value = findJsonMember(holderOf(field, read), field.member)?.value
  return value?.kind === 'scalar' && (value.value === null || typeof value.value === 'string')
}

const stepRow = (source: string, step: JsonNode) =>
  Object.fromEntries(STEP_KEYS.map((key) => [key, shownMember(source, step, key)]))

function modelOf(source: string, read: ReadProblem): ControlModel {
  // The field keys share the model's top level with `has` and `solutions`, which are set after
  // them and would replace a field of the same key.
  return {
    ...Object.fromEntries(
      PROBLEM_FIELDS.map((field) => [field.key, shownMember(source, holderOf(field, read), field.member)]),
    ),
    has: Object.fromEntries(PROBLEM_FIELDS.map((field) => [field.key, hasText(field, read)])),
    solutions: read.solutions.map(({ object, steps }, index) => ({
      source: index,
      task: shownMember(source, object, SOLUTION_MEMBERS.task),
      answer: shownMember(source, object, SOLUTION_MEMBERS.answer),
      transition: shownMember(source, object, SOLUTION_MEMBERS.transition),
      steps: steps.items.map((step, place) => ({ source: place, ...stepRow(source, step) })),
    })),
  }
}

function fieldsOf(model: ControlModel): ControlField[] {
  const { has } = model
  // The title is offered even when the problem has none; `write` makes the same exception, and the
  // two must agree. If `has` is no record, the title is the only text field left.
  const isOffered = ({ key }: ProblemField) => key === 'title' || (isRecord(has) && ownValue(has, key) === true)
  return [
    ...PROBLEM_FIELDS.filter(isOffered).map(({ key, label }) => ({ kind: 'text', key, label }) as const),
    {
      kind: 'rows',
      key: 'solutions',
      label: 'Solutions',
      addLabel: 'Add solution',
      minRows: 1,
      columns: [
        { kind: 'text', key: 'task', label: 'Approach' },
        { kind: 'text', key: 'answer', label: 'Answer' },
        { kind: 'text', key: 'transition', label: 'Before next' },
      ],
      // After two solutions the next is "Solution 3". Its step list can start empty because
      // `solutionText` writes the first step itself.
      newRow: ({ length }) => ({ task: `Solution ${length + 1}`, answer: '', transition: '', steps: [] }),
      children: {
        key: 'steps',
        label: 'Steps',
        addLabel: 'Add step',
        minRows: 1,
        columns: [
          { kind: 'text', key: 'title', label: 'Step' },
          { kind: 'text', key: 'equation', label: 'Equation' },
          { kind: 'text', key: 'explanation', label: 'Why' },
        ],
        newRow: ({ length }) => ({ title: `Step ${length + 1}`, equation: '', explanation: '' }),
        parentLabel: (solution, position) => `Solution ${position + 1}: ${textAt(solution, 'task')}`,
      },
    },
  ]
}

/** The steps of one solution. One that came from another solution brings its own text. */
function stepEdits(source: string, solutions: readonly Solution[], { steps }: Solution, row: ControlRow) {
  let separator: string | undefined
  const entries = rowsAt(row, 'steps').map((step): RewrittenText => {
    const place = sourceOf(step)
    // A moved step's `source` counts within the solution it came from. Looking it up in this
    // solution's steps would fetch another step's text.
    const isMoved = cameFromOtherParent(step, row)
    const origin = isMoved ? solutions[Number(formerParentOf(step))]?.steps : steps
    // The first moved step whose former solution is found decides the separator for the list; with
    // no such step it stays undefined.
    if (isMoved && origin) separator ??= itemSeparatorOf(source, origin)
    const own = place === undefined ? undefined : origin?.items[place]
    // Without a step of its own in the text, the row takes this solution's last step as a pattern.
    // If there is none either, it is written as plain JSON below.
    const item = own ?? steps.items.at(-1)
    const values = STEP_KEYS.map((key) => ({ key, value: textAt(step, key) }))
    if (item?.kind !== 'object') {
      return {
        source: undefined,
        text: JSON.stringify(Object.fromEntries(values.map(({ key, value }) => [key, value]))),
      }
    }
    // A step of its own gets only what differs from the shown text. A copied one gets all three
    // values, or it would keep words of the step it was copied from.
    const changes = values.filter(({ key, value }) => !own || value !== shownMember(source, item, key))
    const text = applySplicesWithin(source, item, editJsonMembers(source, item, changes))
    // Only a step that stays in its solution names its old place. A moved one goes in as new text,
    // since the same number here would mean a different step.
    return { source: isMoved || !own ? undefined : place, text }
  })
  return rewriteTexts(source, steps, entries, separator)
}

const FIRST_STEP = JSON.stringify([{ title: 'Step 1', equation: '', explanation: '' }])

function solutionText(source: string, solutions: readonly Solution[], row: ControlRow): string {
  const place = sourceOf(row)
  const own = place === undefined ? undefined : solutions[place]
  // A new solution is a copy of the last one, with one fresh step.
  const solution = own ?? solutions.at(-1)
  if (!solution) return '{}'
  const { object } = solution
  // For an existing solution only the edited members are touched; a new one sets all three,
  // replacing what it copied.
  const changes = (['task', 'answer', 'transition'] as const)
    .filter((key) => !own || textAt(row, key) !== shownMember(source, object, SOLUTION_MEMBERS[key]))
    .map((key) => {
      const text = textAt(row, key)
      // An emptied transition is written as null, while an emptied task or answer stays an empty
      // string.
      return { key: SOLUTION_MEMBERS[key], value: key === 'transition' && text === '' ? null : text }
    })
  // The member edits never name `steps`, so they can be combined with the splices that `stepEdits`
  // makes inside that list. For a new solution the copied list is replaced as a whole, because its
  // steps belong to the last solution.
  const splices = own
    ? [...editJsonMembers(source, object, changes), ...stepEdits(source, solutions, own, row)]
    : editJsonMembers(source, object, [...changes, { key: 'steps', raw: FIRST_STEP }])
  return applySplicesWithin(source, object, splices)
}

function write(model: ControlModel, source: string, read: ReadProblem): string {
  const { problem, statement, list, solutions } = read
  // Called once for each of the two objects, as every field lives in just one of them. Fields that
  // hold no text are left out as in `fieldsOf`, and unchanged values drop out, so their text stays
  // as written.
  const changesIn = (isStatement: boolean) =>
    PROBLEM_FIELDS.filter((field) => Boolean(field.inStatement) === isStatement)
      .filter((field) => field.key === 'title' || hasText(field, read))
      .map((field) => ({ key: field.member, value: textAt(model, field.key) }))
      .filter(({ key, value }) => value !== shownMember(source, isStatement ? statement : problem, key))
  const rows = rowsAt(model, 'solutions').map((row) => ({
    source: sourceOf(row),
    text: solutionText(source, solutions, row),
  }))
  // The three groups of splices are all made from the same unedited source and go in together;
  // applying one group first would shift the text under the others.
  return applySplices(source, [
    ...editJsonMembers(source, problem, changesIn(false)),
    ...(statement ? editJsonMembers(source, statement, changesIn(true)) : []),
    ...rewriteTexts(source, list, rows),
  ])
}

export const mathProblemControl = controlThatReads({
  type: 'math_problem',
  read: readProblem,
  modelOf,
  fields: fieldsOf,
  write,
})
