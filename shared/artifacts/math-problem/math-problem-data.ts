import { fieldOf, isRecord, textFieldOf } from '@quendal/kit/unknown-value'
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

/** The problem that a value or a file holds, in a record of its own or under `math_problem`. */
export function mathProblemIn(value: unknown): MathProblemRecord | undefined {
  const held = fieldOf(value, 'math_problem')
  if (isRecord(held) && Object.keys(held).length > 0) return held
  const isBare = isRecord(value) && [value.title, value.problem_statement, value.solutions].every(isFilled)
  return isBare ? value : undefined
}

/** A statement may be a plain text, which then is the statement's text. */
function withStatementRecord(record: MathProblemRecord): MathProblemRecord {
  const { problem_statement: statement } = record
  const isText = typeof statement === 'string' && statement.trim() !== ''
  return isText ? { ...record, problem_statement: { text: statement } } : record
}

const recordsIn = (list: unknown) => (Array.isArray(list) ? list.filter(isRecord) : [])

/** The problem with all its texts mended. Its block, the canvas and paper show the same. */
export function shownMathProblem(record: MathProblemRecord): MathProblem {
  const problem = normalizeMathProblem(withStatementRecord(record))
  const text = (holder: unknown, name: string) => shownText(fieldOf(holder, name))
  const statement = fieldOf(problem, 'problem_statement')
  return {
    title: text(problem, 'title'),
    name: text(record, 'title'),
    course: text(problem, 'course_name'),
    topic: text(problem, 'topic_name'),
    module: text(problem, 'module_name'),
    description: text(problem, 'description'),
    intro: text(problem, 'intro_text'),
    difficulty: text(problem, 'difficulty_level'),
    closing: text(problem, 'final_statement'),
    statement: {
      text: text(statement, 'text'),
      equation: text(statement, 'equation'),
      instruction: text(statement, 'instruction'),
    },
    solutions: recordsIn(fieldOf(problem, 'solutions')).map((solution) => ({
      task: text(solution, 'task'),
      steps: recordsIn(solution.steps).map((step) => ({
        title: text(step, 'title'),
        equation: text(step, 'equation'),
        explanation: text(step, 'explanation'),
        simplified: text(step, 'simplified'),
      })),
      answer: text(solution, 'solutionAnswer'),
      transition: text(solution, 'transitionText'),
    })),
  }
}

/** Some records say "undefined" where they have no topic. */
export const mathSubtitle = (record: unknown): string =>
  ['topic_name', 'module_name']
    .map((name) => textFieldOf(record, name))
    .filter((text) => text.trim() !== '' && text !== 'undefined')
    .join(' • ')
