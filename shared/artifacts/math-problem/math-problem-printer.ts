/*
 * Turns a math problem into print, either through the print call of the page module or as an HTML
 * string with its styles. Both ways put the incoming value through the same title check. The page
 * module is loaded only when one of them runs.
 */
import { loadChunk } from '@quendal/kit/chunk-loading'
import { isRecord } from '@quendal/kit/unknown-value'
import type { Printer, PrintHtml } from '@quendal/print/options/printer'
import type { PrintOutcome } from '@quendal/print/page'
import { type MathProblem, mathProblemIn, shownMathProblem } from './math-problem-data'

const loadPage = () => loadChunk(() => import('./math-problem-page'))

/** A problem without a title has nothing to print. */
function printedProblem(value: unknown): MathProblem | undefined {
  // A record in which `mathProblemIn` finds nothing still goes on to the title check. A value that
  // is no record ends as undefined.
  const record = mathProblemIn(value) ?? (isRecord(value) ? value : undefined)
  const problem = record && shownMathProblem(record)
  return problem?.title ? problem : undefined
}

/** It takes a problem, in a record of its own or under `math_problem`. */
export const MATH_PROBLEM_PRINTER: Required<Omit<Printer<unknown, PrintOutcome>, 'settings'>> = {
  label: 'Print math problem',
  variants: [
    {
      id: 'problem-only',
      label: 'Problem only',
      description: 'Problem statement without the solution — good for practice',
    },
    {
      id: 'with-solution',
      label: 'Problem with solution',
      description: 'Full problem and step-by-step solution',
    },
  ],
  // Any variant but `with-solution` passes false for the solution. An untitled problem is handed
  // on as undefined.
  async print(data, variant = 'with-solution') {
    const { printMathProblem } = await loadPage()
    return printMathProblem(printedProblem(data), variant === 'with-solution')
  },
  async toPrintHtml(data): Promise<PrintHtml | undefined> {
    const problem = printedProblem(data)
    if (!problem) return undefined
    const { MATH_PRINT_STYLES, mathProblemBody } = await loadPage()
    return { html: `<style>${MATH_PRINT_STYLES}</style>${mathProblemBody(problem, true)}`, css: MATH_PRINT_STYLES }
  },
}
