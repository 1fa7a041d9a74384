/*
 * Checks the logic of math problems without drawing the interactive view: mending TeX, finding a
 * problem in records of different shapes, splitting answers, walking forward and back, reading
 * files and building print HTML. Most text rules are tables of input and expected result, where
 * many rows hold cases that must stay unchanged. The walking tests share two helpers, one that
 * builds solutions with a given number of steps and one that records the place after each press.
 */
import { expect, test } from 'vitest'
import { type MathProblemRecord, mathProblemIn, mathSubtitle, shownMathProblem } from './math-problem-data'
import { mathProblemFileName, readMathProblemFile } from './math-problem-files'
import { MATH_PROBLEM_PRINTER } from './math-problem-printer'
import { normalizeLaTeX, normalizeMathProblem } from './normalize-latex'
import { answerLines, bareFormula, proseWithMath } from './tex-texts'
import { backOf, canGoOn, nextOf, START, type Walk } from './walk'

// In these strings `\f`, `\n`, `\r` and `\t` are real control characters, as JSON leaves them,
// while a doubled backslash is one backslash. In the first row the form feed between dollar signs
// becomes `\frac` again, and the one outside stays. In the second, `\nequal` keeps its line break,
// because `eq` followed by another letter is no command.
test.for([
  // Commands whose beginning JSON has read as an escape.
  ['$\frac{1}{2}$ \frac', '$\\frac{1}{2}$ \frac'],
  ['$x \neq y \negthinspace \nequal$', '$x \\neq y \\negthinspace \nequal$'],
  ['$$\text{m}\tEXT \rho$$', '$$\\text{m}\\tEXT \\rho$$'],
  // Fractions.
  ['3/4 and -3/4', '\\frac{3}{4} and -\\frac{3}{4}'],
  ['\\sqrt{3/4} \\frac{1/2}{3} 5/6', '\\sqrt{3/4} \\frac{1/2}{3} \\frac{5}{6}'],
  [
    'on 3/15/2024, see https://a.test/1/2?x=1 or a.test/3/4?b=2',
    'on 3/15/2024, see https://a.test/1/2?x=1 or a.test/3/4?b=2',
  ],
  ['page?x=1', 'page?x=1'],
  ['x^2/4 + y_1/2 - x^-1/2 + 1.5/3 - 1/2.5 + 1/2^3', 'x^2/4 + y_1/2 - x^-1/2 + 1.5/3 - 1/2.5 + 1/2^3'],
  ['(1/2)x^2, y-1/22.', '(\\frac{1}{2})x^2, y-\\frac{1}{22}.'],
  ['open 24/7, or 24/7 in June: x = 24/7 days', 'open 24/7, or 24/7 in June: x = \\frac{24}{7} days'],
  // Signs.
  ['x=1=2, a==b, a = b, a\\=b', 'x = 1=2, a==b, a = b, a\\=b'],
  ['a<=b>=c!=d:=e', 'a<=b>=c!=d:=e'],
  ['x**2 + 3 * 4', 'x^{2} + 3 * 4'],
  ['* \\pi * r\n* two', '* \\pi \\cdot r\n* two'],
  [5, 5],
  ['', ''],
])('%j becomes %j', ([text, mended]) => {
  expect(normalizeLaTeX(text)).toBe(mended)
})

// The steps and the answer lie on the record itself, with no `solutions` list, and are expected as
// one solution. A step that is a bare string becomes an explanation, and the number 1.5 becomes
// text.
test('a problem under other names, whose solution stands with it', () => {
  const record = mathProblemIn({
    title: 'Halves',
    question: 'What is half of 3?',
    steps: ['Divide by two.', { step: 'Write it', formula: '3/2', why: 'by hand' }],
    final_answer: 1.5,
  })
  // `toMatchObject` passes over further fields of the problem. If no record is found, undefined
  // fails to match.
  expect(record && shownMathProblem(record)).toMatchObject({
    statement: { text: 'What is half of 3?' },
    solutions: [
      {
        steps: [
          { explanation: 'Divide by two.' },
          { title: 'Write it', equation: '\\frac{3}{2}', explanation: 'Why: by hand' },
        ],
        answer: '1.5',
      },
    ],
  })
})

test('all texts of a record are mended, and the record stays as it was', () => {
  const record = { id: 'a', steps: [['1/2', { deep: 'x=1' }], 3], none: null }
  // The number 3 and the null come through unchanged, since only strings are mended.
  expect(normalizeMathProblem(record)).toEqual({ id: 'a', steps: [['\\frac{1}{2}', { deep: 'x = 1' }], 3], none: null })
  expect(record.steps[0]).toEqual(['1/2', { deep: 'x=1' }])
})

// The last row stays as it is: its first formula is already marked, `set{a}` is no formula, and
// the last brace is never closed.
test.for([
  ['so x^{2} and a_{1} hold', 'so \\(x^{2}\\) and \\(a_{1}\\) hold'],
  ['x \\leq 3, \\left( x \\right)', 'x \\(\\leq 3\\), \\(\\left( x \\right)\\)'],
  ['$x^{2}$ set{a} x^{2', '$x^{2}$ set{a} x^{2'],
])('%j with its formulas marked: %j', ([text = '', marked]) => {
  expect(proseWithMath(text)).toBe(marked)
})

// Undefined means that the answer is drawn as one formula. `\neq` is a command, but `\ny` is a
// written line break, so `x = 2\ny = 3` gives two lines. Lines that are bare TeX get signs around
// them, and blank ones are dropped. A brace or environment left open at a line's end keeps the
// whole answer in one piece.
test.for<[string, readonly string[] | undefined]>([
  ['x \\neq 0', undefined],
  ['x = 2\\ny = 3', ['x = 2', 'y = 3']],
  ['\\(x\\) \\not= 0', ['\\(x\\) \\not= 0']],
  ['It arrives at 5', ['It arrives at 5']],
  // Lines as JSON has read them.
  ['x = 2\ny = 3', ['x = 2', 'y = 3']],
  ['x^2 = 4\r\n\r\ny = \\frac{1}{2}\n', ['\\(x^2 = 4\\)', '\\(y = \\frac{1}{2}\\)']],
  ['\\begin{aligned}\nx &= 2\n\\end{aligned}', undefined],
  ['\\frac{1}{\n2}', undefined],
  // Words among bare formulas.
  ['The solution is \\frac{1}{2}', ['The solution is \\frac{1}{2}']],
  ['x = \\sqrt{2} or x = 0', ['x = \\sqrt{2} or x = 0']],
  ['x = 2 \\text{ or } bx + c = \\text{its sum}', undefined],
  ['x^{2} + 1', undefined],
])('the answer %j', ([answer, lines]) => {
  expect(answerLines(answer)).toEqual(lines)
})

test('a formula loses the signs around it, and its line breaks', () => {
  expect(['$$x\n= 1$$', '\\[ x \\]', ' x '].map(bareFormula)).toEqual(['x = 1', 'x', 'x'])
})

/**
 * `more` comes last and can replace any of the defaults. With 0 steps the list is empty.
 */
const solution = (steps: number, more: object = {}) => ({
  task: 'Try',
  steps: Array.from({ length: steps }, (_, index) => ({ title: `Step ${index}` })),
  solutionAnswer: '5',
  ...more,
})

/**
 * Presses Next from `START` and notes the place after each press. `completed` is looked at first,
 * because the stage is still `solution` by then. `hasJustOpened` is not noted, so the press that
 * clears it repeats a place.
 */
function walked(problem: MathProblemRecord, presses: number): string[] {
  const { solutions } = shownMathProblem(problem)
  const places: string[] = []
  let walk: Walk = START
  for (let press = 0; press < presses; press++) {
    walk = nextOf(walk, solutions)
    const { stage, subStage, solutionIndex, stepIndex, completed } = walk
    places.push(completed ? 'completed' : stage === 'solution' ? `${solutionIndex} ${subStage} ${stepIndex}` : stage)
  }
  return places
}

// Each solution shows its step 0 twice, once on opening and once when `hasJustOpened` is cleared.
// The second has no steps, so its last step is -1 and the walk goes from index 0 straight to the
// answer. Pressing on after the end stays at `completed`.
test('a solution is opened, walked through and followed by the next', () => {
  const problem = { solutions: [solution(2, { transitionText: 'Or else' }), solution(0)] }
  expect(walked(problem, 12)).toEqual([
    'intro',
    '0 steps 0',
    '0 steps 0',
    '0 steps 1',
    '0 solutionAnswer 1',
    '0 transition 1',
    '1 steps 0',
    '1 steps 0',
    '1 solutionAnswer 0',
    '1 finalStatement 0',
    'completed',
    'completed',
  ])
})

test('the way back, and a problem without solutions', () => {
  const { solutions } = shownMathProblem({ solutions: [solution(2), solution(1)] })
  const at = (place: Partial<Walk>): Walk => ({ ...START, stage: 'solution', stepIndex: 0, ...place })
  expect(backOf(at({ subStage: 'finalStatement', solutionIndex: 1 }), solutions).subStage).toBe('solutionAnswer')
  expect(backOf(at({ subStage: 'solutionAnswer' }), solutions)).toMatchObject({ subStage: 'steps', stepIndex: 1 })
  // Back from the first step of the second solution leads to the intro, not to the first solution.
  expect(backOf(at({ solutionIndex: 1 }), solutions)).toEqual({ ...START, stage: 'intro' })
  expect(backOf({ ...START, stage: 'intro' }, solutions)).toEqual(START)
  expect(canGoOn({ ...START, stage: 'intro' }, [])).toBe(false)
})

test('a problem is found in its own record or in a wrapping one, and a file without one is refused', () => {
  const bare = { title: 'T', problem_statement: 'Solve', solutions: [solution(1)] }
  // `toBe` asks for the same object, so a bare problem is found without being copied.
  expect(mathProblemIn(bare)).toBe(bare)
  expect(readMathProblemFile(JSON.stringify({ math_problem: bare }))).toEqual(bare)
  expect(shownMathProblem(bare).statement).toEqual({ text: 'Solve', equation: '', instruction: '' })
  expect(() => readMathProblemFile('{"title": "T", "problem_statement": "Solve"}')).toThrow(
    'Invalid math problem format',
  )
  // A title with nothing usable for a file name falls back to a fixed one.
  expect(['Two Ways!', '数学'].map(mathProblemFileName)).toEqual(['two_ways_.json', 'math_problem.json'])
  expect(mathSubtitle({ topic_name: 'undefined', module_name: 'Lines' })).toBe('Lines')
})

test('paper shows the problem as the block does', async () => {
  const problem = {
    title: 'Halves <b>',
    difficulty_level: '"hard',
    problem_statement: 'Take 1/2',
    solutions: [solution(1, { solutionAnswer: '$x$ \\neq 0' }), solution(0)],
  }
  // The fallbacks turn a missing result into an empty string, so the checks below fail instead of
  // the destructuring.
  const { html = '' } = (await MATH_PROBLEM_PRINTER.toPrintHtml({ math_problem: problem })) ?? {}
  expect(html).toContain('Halves &lt;b&gt;')
  expect(html).toContain('badge-&quot;hard')
  expect(html).toMatch(/problem-text">Take <span class="katex"/)
  // Solutions are counted from 1 on paper, from 0 in the walk.
  expect(html).toContain('Solution 2: Try')
  expect(html).not.toContain('katex-error')
  expect(await MATH_PROBLEM_PRINTER.toPrintHtml({ problem_statement: 'Solve' })).toBeUndefined()
})
