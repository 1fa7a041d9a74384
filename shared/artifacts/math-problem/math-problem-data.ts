import { fieldOf, isRecord, textFieldOf } from '@quendal/kit/unknown-value'
import { type Fields, readFields, valueInWords, withRestInLine } from '@quendal/rich-content/written-fields'
import { rowsOf } from '../guide/values'
import { shownText } from '../shown-text'
import { normalizeMathProblem } from './normalize-latex'

/** A problem as it was written, which files and canvases are given. */
export type MathProblemRecord = Readonly<Record<string, unknown>>

/** A problem as it is shown and printed. What is missing is the empty text. */
export interface MathProblem {
  readonly title: string
  /** The title as it was written, for places that draw no formulas: there "1/2" stays "1/2". */
  readonly name: string
  readonly course: string
  readonly topic: string
  readonly module: string
  readonly description: string
  readonly intro: string
  readonly difficulty: string
  readonly closing: string
  readonly statement: { readonly text: string; readonly equation: string; readonly instruction: string }
  readonly solutions: readonly MathSolution[]
}

export interface MathSolution {
  /** How the solution goes about the problem. */
  readonly task: string
  readonly steps: readonly MathStep[]
  readonly answer: string
  /** The words that lead to the next solution. */
  readonly transition: string
}

export interface MathStep {
  readonly title: string
  readonly equation: string
  readonly explanation: string
  readonly simplified: string
}

const isFilled = (value: unknown): boolean => Boolean(value)

const PROBLEM_NAMES = {
  title: ['name', 'topic'],
  problem_statement: ['problem', 'question', 'statement', 'exercise'],
  solutions: ['solution'],
  steps: ['solution steps'],
  answer: ['final answer', 'result'],
  course_name: ['course'],
  topic_name: [],
  module_name: [],
  description: [],
  intro_text: ['introduction', 'intro'],
  difficulty_level: ['difficulty'],
  final_statement: ['conclusion', 'closing'],
}
const STATEMENT_NAMES = { text: ['question', 'problem'], equation: ['formula', 'latex'], instruction: ['task'] }
const SOLUTION_NAMES = {
  task: ['title', 'method', 'name'],
  steps: [],
  solutionAnswer: ['answer', 'final answer', 'result'],
  transitionText: ['transition'],
}
const STEP_NAMES = {
  title: ['step', 'name'],
  equation: ['formula', 'latex', 'expression', 'math'],
  explanation: ['description', 'text', 'reason', 'details'],
  simplified: ['result'],
}

/** The problem that a value or a file holds, in a record of its own or under `math_problem`. It may lack a title. */
export function mathProblemIn(value: unknown): MathProblemRecord | undefined {
  const held = fieldOf(value, 'math_problem')
  if (isRecord(held) && Object.keys(held).length > 0) return held
  if (!isRecord(value)) return undefined
  const { title, problem_statement: statement, solutions, steps } = readFields(value, PROBLEM_NAMES).fields
  return [title ?? statement, solutions ?? steps].every(isFilled) ? value : undefined
}

/** A solution may be a text alone, or stand with its problem. */
function solutionsOf({ solutions, steps, answer }: Fields): readonly Fields[] {
  const written = rowsOf(Array.isArray(solutions) ? solutions : [solutions], 'solutionAnswer')
  return steps === undefined ? written : [{ steps, answer }, ...written]
}

/** The problem with all its texts mended. Its block, the canvas and paper show the same. */
export function shownMathProblem(record: MathProblemRecord): MathProblem {
  const mended = normalizeMathProblem(record)
  const { fields: problem, rest } = readFields(isRecord(mended) ? mended : {}, PROBLEM_NAMES)
  const { problem_statement: written } = problem
  const statement = readFields(isRecord(written) ? written : { text: written }, STATEMENT_NAMES)
  return {
    title: shownText(problem.title),
    name: shownText(readFields(record, PROBLEM_NAMES).fields.title),
    course: shownText(problem.course_name),
    topic: shownText(problem.topic_name),
    module: shownText(problem.module_name),
    description: withRestInLine(shownText(problem.description), rest),
    intro: shownText(problem.intro_text),
    difficulty: shownText(problem.difficulty_level),
    closing: shownText(problem.final_statement),
    statement: {
      text: withRestInLine(shownText(statement.fields.text), statement.rest),
      equation: shownText(statement.fields.equation),
      instruction: shownText(statement.fields.instruction),
    },
    solutions: solutionsOf(problem).map((solution) => {
      const { fields, rest: more } = readFields(solution, SOLUTION_NAMES)
      return {
        task: withRestInLine(shownText(fields.task), more),
        steps: rowsOf(fields.steps, 'explanation').map(stepOf),
        answer: valueInWords(fields.solutionAnswer),
        transition: shownText(fields.transitionText),
      }
    }),
  }
}

function stepOf(step: Fields): MathStep {
  const { fields, rest } = readFields(step, STEP_NAMES)
  const title = shownText(fields.title)
  return {
    // A step that is called by its place alone needs no heading.
    title: /^\d+$/.test(title) ? '' : title,
    equation: shownText(fields.equation),
    explanation: withRestInLine(shownText(fields.explanation), rest),
    simplified: shownText(fields.simplified),
  }
}

/** Some records say "undefined" where they have no topic. */
export const mathSubtitle = (record: unknown): string =>
  ['topic_name', 'module_name']
    .map((name) => textFieldOf(record, name))
    .filter((text) => text.trim() !== '' && text !== 'undefined')
    .join(' • ')
