// The problem on paper. It brings the typesetter of formulas along, and so loads when a problem is printed.
import { escapeHtml } from '@quendal/kit/escape-html'
import { mathTextHtml, typesetTex } from '@quendal/print/math/math-text'
import { openPrintWindow, type PrintOutcome, printPageHtml } from '@quendal/print/page'
import type { MathProblem, MathSolution, MathStep } from './math-problem-data'
import { answerLines, bareFormula, isSentence, proseWithMath } from './tex-texts'

/**
 * Gives markup that is joined into the page as it is, so its result must not be escaped again.
 */
const prose = (text: string) => mathTextHtml(proseWithMath(text))

/**
 * An equation field may hold a sentence, which is set as prose and not as a formula. When nothing
 * is left of a bared formula, the empty result makes `part` leave out its element.
 */
function formula(tex: string): string {
  if (isSentence(tex)) return prose(tex)
  const bare = bareFormula(tex)
  return bare && typesetTex(bare, true)
}

/**
 * Where `answerLines` finds lines, each is set as prose with a break between them; where it gives
 * nothing, the whole answer is treated as one formula.
 */
const answerHtml = (answer: string) => answerLines(answer)?.map(prose).join('<br>') ?? formula(answer)

/** An element of this class; nothing without content. */
const part = (name: string, content: string, tag = 'div') => content && `<${tag} class="${name}">${content}</${tag}>`

/**
 * Builds the title, the line of difficulty, topic and module, the intro and the boxed statement.
 * It is the whole page when solutions are not printed.
 */
function header({ title, difficulty, topic, module, intro, statement }: MathProblem): string {
  // Escaped once for two uses, as the badge's words and as part of its class name. "easy" gives
  // `badge-easy`, which the styles below colour; a level without such a rule keeps the plain
  // badge, and an empty one gets no badge.
  const level = escapeHtml(difficulty)
  const meta = `${part(`math-badge badge-${level}`, level, 'span')}${prose(topic)} • ${prose(module)}`
  const problem =
    part('problem-text', prose(statement.text)) +
    part('problem-equation', formula(statement.equation)) +
    part('problem-instruction', prose(statement.instruction))
  return [
    part('math-header', part('math-title', prose(title)) + part('math-meta', meta)),
    intro && `<p style="margin-bottom: 12px; color: #374151">${prose(intro)}</p>`,
    part('section-label', 'Problem'),
    `<div class="problem-box">${problem}</div>`,
  ].join('')
}

/**
 * Steps are numbered by their place, so index 0 prints as "Step 1: ", and that line stays even
 * without a title. Other empty fields leave no element. `simplified` is tested before its label is
 * added, because the label alone would count as content and be printed.
 */
const stepHtml = ({ title, equation, explanation, simplified }: MathStep, index: number) =>
  part(
    'step-block',
    part('step-number', `Step ${index + 1}: ${prose(title)}`) +
      part('step-equation', formula(equation)) +
      part('step-explanation', prose(explanation)) +
      part('step-simplified', simplified && `Simplified: ${formula(simplified)}`),
  )

/**
 * `map` passes the whole list as the third argument, which decides on numbering: two solutions
 * print as "Solution 1: " and "Solution 2: ", while a lone one shows just its task.
 */
function solutionHtml({ task, steps, answer, transition }: MathSolution, index: number, all: readonly MathSolution[]) {
  return [
    part('solution-title', (all.length > 1 ? `Solution ${index + 1}: ` : '') + prose(task)),
    ...steps.map(stepHtml),
    part('final-answer', part('answer-label', 'Answer') + answerHtml(answer)),
    transition && `<p style="margin-top: 12px; color: #475569; font-style: italic">${prose(transition)}</p>`,
  ].join('\n')
}

export function mathProblemBody(problem: MathProblem, withSolutions: boolean): string {
  const { solutions } = problem
  // Ends here both when solutions are not wanted and when there are none, so that no empty section
  // with its label and dashed line is printed.
  if (!withSolutions || solutions.length === 0) return header(problem)
  const worked = solutions.map(solutionHtml).join('\n\n')
  return header(problem) + part('solution-section', part('section-label', 'Solution') + worked)
}

/**
 * Without a problem a page is still opened, and says that there is nothing to print. The styles
 * are declared further down, which works because they are read only when this is called, after the
 * module has loaded.
 */
export function printMathProblem(problem: MathProblem | undefined, withSolutions: boolean): PrintOutcome {
  const body = problem ? mathProblemBody(problem, withSolutions) : '<p>No math problem data available to print.</p>'
  return openPrintWindow(printPageHtml(body, problem?.name ?? 'Math Problem', MATH_PRINT_STYLES), 'math-problem')
}

/**
 * The class names must match those that the functions above write into the markup. `break-inside:
 * avoid` keeps a step or the answer from being split between two sheets. `print-color-adjust:
 * exact` asks the browser to keep backgrounds it may otherwise drop on paper, which matters for
 * the answer, as its text is light on a dark ground.
 */
export const MATH_PRINT_STYLES = `.math-header { margin-bottom: 20px; padding-bottom: 12px; border-bottom: 2px solid #1e293b; }
.math-title { font-size: 18pt; font-weight: 700; }
.math-meta { color: #64748b; font-size: 9.5pt; }
.math-badge { display: inline-block; margin-right: 6px; padding: 2px 8px; border-radius: 12px; font-size: 8.5pt; font-weight: 600; }
.badge-easy { background: #dcfce7; color: #15803d; }
.badge-medium { background: #fef9c3; color: #a16207; }
.badge-hard { background: #fee2e2; color: #b91c1c; }
.section-label { margin: 16px 0 6px; color: #64748b; font-size: 8.5pt; font-weight: 700; letter-spacing: 0.07em; text-transform: uppercase; }
.problem-box { margin-bottom: 16px; padding: 14px 16px; border: 1.5px solid #e2e8f0; border-radius: 8px; background: #f8fafc; }
.problem-text { font-size: 11pt; line-height: 1.5; }
.problem-equation { color: #1d4ed8; font-family: monospace; font-size: 13pt; font-weight: 600; text-align: center; }
.problem-instruction { color: #475569; font-size: 10pt; font-style: italic; }
.solution-section { margin-top: 20px; border-top: 2px dashed #cbd5e1; }
.solution-title { margin-bottom: 8px; color: #1e293b; font-size: 13pt; font-weight: 700; }
.step-block { margin-bottom: 8px; padding: 8px 12px; border: 1px solid #e2e8f0; border-radius: 6px; break-inside: avoid; }
.step-number { color: #4f46e5; font-size: 8.5pt; font-weight: 700; text-transform: uppercase; }
.step-equation { font-family: monospace; font-size: 12pt; font-weight: 600; }
.step-explanation { font-size: 10pt; line-height: 1.5; }
.step-simplified { color: #6b7280; font-size: 10pt; font-style: italic; }
.final-answer { margin: 12px 0; padding: 12px 16px; border-radius: 8px; background: #1e293b; color: #f8fafc; font-size: 13pt; font-weight: 700; text-align: center; break-inside: avoid; }
.answer-label { color: #94a3b8; font-size: 9pt; }
@media print {
  .problem-box, .final-answer { -webkit-print-color-adjust: exact; print-color-adjust: exact; }
}`
