/*
 * Turns a math problem into markdown text. It finds the problem in the value, takes the same
 * mended form that the views draw, and joins headings, statement, worked solutions and closing as
 * paragraphs. A value that holds no problem gives undefined.
 */
import { heading, inOneLine, paragraphs } from '@quendal/rich-content/artifacts/markdown-parts'
import type { Fields } from '@quendal/rich-content/written-fields'
import { mathProblemIn, shownMathProblem } from './math-problem-data'

/** Agents write them with their signs and without. */
const formula = (tex: string) => (tex === '' || tex.includes('$') ? tex : `$$\n${tex}\n$$`)

export function mathProblemInWords(value: Fields): string | undefined {
  const written = mathProblemIn(value)
  if (!written) return undefined
  const { title, description, difficulty, intro, statement, solutions, closing } = shownMathProblem(written)
  const solved = solutions.map(({ task, steps, answer, transition }) =>
    paragraphs([
      heading(2, task),
      ...steps.flatMap((step) => [
        step.title && `**${inOneLine(step.title)}**`,
        formula(step.equation),
        formula(step.simplified),
        step.explanation,
      ]),
      answer && `**Answer:** ${answer}`,
      transition,
    ]),
  )
  // Only the equation goes through `formula`: `x+1` becomes a block between `$$` signs, while
  // `$x+1$` stays as written. Text and instruction are prose.
  const asked = [statement.text, formula(statement.equation), statement.instruction]
  const level = difficulty && `Difficulty: ${difficulty}`
  return paragraphs([heading(1, title), description, level, intro, ...asked, ...solved, closing])
}
