/*
 * One solved problem as a JSON value, with its statement, two ways to the answer and a closing
 * line.
 */
import type { ArtifactSample } from '../sample'

/**
 * Put into the second equation, the first gives 3x + 1 = 7, so x = 2 and y = 2 × 2 + 1 = 5. Both
 * solutions and `final_statement` repeat that result as text, so new equations mean new answers in
 * all three. The four backslashes in `equation` leave two in the string, which is how LaTeX ends a
 * row.
 */
const PROBLEM = {
  __kind: 'math_problem',
  title: 'Where two lines meet',
  course_name: 'Algebra',
  topic_name: 'Linear equations',
  module_name: 'Two unknowns',
  description: 'Two ships sail straight on. Do they meet?',
  difficulty_level: 'medium',
  intro_text: 'Write down what each ship does, and set both equal.',
  problem_statement: {
    text: 'One ship follows y=2x+1, the other x + y = 7.',
    equation: '\\begin{cases} y = 2x + 1 \\\\ x + y = 7 \\end{cases}',
    instruction: 'Find x and y.',
  },
  solutions: [
    {
      task: 'Put the first equation into the second.',
      steps: [
        { title: 'Replace y', equation: 'x + (2x + 1) = 7', explanation: 'Only x is left.' },
        { title: 'Solve for x', equation: 'x = \\frac{7 - 1}{3} = 2', explanation: 'Take 1 away, then divide by 3.' },
      ],
      solutionAnswer: 'x = 2\\ny = 5',
      transitionText: 'A drawing shows the same.',
    },
    {
      task: 'Draw both lines.',
      steps: [{ title: 'Read off where they cross', equation: '(2, 5)' }],
      solutionAnswer: '(2, 5)',
    },
  ],
  final_statement: 'They meet at \\left(2, 5\\right), if they are there at the same time.',
}

const mathProblem: ArtifactSample = {
  title: 'Math problem',
  canvasType: 'math_problem',
  type: 'code',
  language: 'json',
  content: JSON.stringify(PROBLEM, null, 2),
}

export default mathProblem
