// The quiz on paper. It brings the typesetter of formulas along, and so loads when a quiz is printed.
import { mathTextHtml } from '@quendal/print/math/math-text'
import { openPrintWindow, type PrintOutcome, printPageHtml } from '@quendal/print/page'
import { wrapBareTex } from '@quendal/rich-content/bare-tex'
import { withoutLetters } from './choices'
import type { QuizData, QuizQuestion } from './quiz-data'

/** Every text of a quiz goes through here, which also makes it safe. */
const html = (text: string | undefined) => mathTextHtml(wrapBareTex(text ?? ''))

/**
 * Each word of the name gets the prefix, so 'option-item option-correct' gives two classes. The
 * content goes in as it is: texts of the quiz must have passed through html before they get here.
 */
const classed = (name: string, content: string, tag = 'div') =>
  `<${tag} class="${name
    .split(' ')
    .map((word) => `orvek-quiz-${word}`)
    .join(' ')}">${content}</${tag}>`

const LETTERS = 'ABCDEF'
/**
 * Place 0 gives A and place 5 gives F. Place 6 has no letter and gives the number 7, counted from
 * one.
 */
const letterOf = (place: number) => LETTERS[place] ?? String(place + 1)

/**
 * The parts in which the papers differ. quizBody builds the frame around them and calls question
 * once for each question, so a new kind of paper needs one more object of this type and an entry
 * in VERSIONS.
 */
interface Version {
  /**
   * Added after the title has been through html, so it is inserted as markup.
   */
  readonly titleEnd: string
  /** What the line under the title says after the number of questions. */
  meta(quiz: QuizData): string
  /**
   * The number is the place in the quiz counted from one, not the id of the question.
   */
  question(question: QuizQuestion, number: number): string
}

/**
 * The separator belongs to the part, so a quiz without a category leaves no stray dot in the line.
 */
const categoryPart = ({ category }: QuizData) => (category ? ` • ${html(category)}` : '')

/**
 * Text that is missing or blank gives no box at all, and callers can join the result without
 * checking.
 */
const explanationBox = (label: string, text: string | undefined) =>
  text?.trim() ? classed('explanation', `<strong>${label}:</strong> ${html(text)}`) : ''

/**
 * The choices arrive as finished list items and after as finished markup, because nothing is
 * escaped here. An open question passes no choices and gets an empty list.
 */
function questionBlock(question: QuizQuestion, number: number, choices: readonly string[], after: string): string {
  return classed(
    'question-block',
    classed('question-number', `Question ${number}`) +
      classed('question-text', html(question.question)) +
      classed('options-list', choices.join(''), 'ul') +
      after,
  )
}

const choiceWords = (option: string, place: number) =>
  `${classed('option-letter', `${letterOf(place)}.`, 'span')} <span>${html(option)}</span>`

/**
 * This is also what quizBody takes for a variant that isn't in VERSIONS.
 */
const STUDENT: Version = {
  titleEnd: '',
  meta: (quiz) =>
    `${categoryPart(quiz)} • Name: ${'_'.repeat(25)} Score: ${'_'.repeat(5)}/${quiz.multipleChoice.length}`,
  question(question, number) {
    const choices = withoutLetters(question.options).map((option, place) =>
      classed('option-item', classed('option-bubble', '', 'span') + choiceWords(option, place), 'li'),
    )
    // Ruled space to write on appears just where there is nothing to tick.
    return questionBlock(question, number, choices, choices.length === 0 ? classed('answer-lines', '') : '')
  },
}

const WITH_ANSWERS: Version = {
  titleEnd: '',
  meta: (quiz) => `${categoryPart(quiz)} • Answers shown`,
  question(question, number) {
    const { options, correctAnswer, answerText, explanation } = question
    // Both the place and correctAnswer count in the written order. A correctAnswer of -1 or
    // undefined equals no place, so nothing is highlighted.
    const choices = withoutLetters(options).map((option, place) =>
      classed(place === correctAnswer ? 'option-item option-correct' : 'option-item', choiceWords(option, place), 'li'),
    )
    // The answer in words is shown for open questions alone; with choices, the highlighted one is
    // the answer.
    const answer = options.length === 0 ? explanationBox('Answer', answerText) : ''
    return questionBlock(question, number, choices, answer + explanationBox('Explanation', explanation))
  },
}

const ANSWER_KEY: Version = {
  titleEnd: ' — Answer Key',
  meta: () => '',
  // A missing correctAnswer becomes -1, and reading an array at -1 gives undefined. Both ways of
  // saying that nothing is known to be right therefore end in the same branch below.
  question({ options, correctAnswer = -1, answerText, explanation }, number) {
    const right = withoutLetters(options)[correctAnswer]
    // With the choices ¼ and 1 and a correctAnswer of 0 this gives "A. ¼". Without a right choice
    // the answer in words stands alone, and it may be empty.
    const answer = right === undefined ? html(answerText) : `${letterOf(correctAnswer)}. ${html(right)}`
    const reason = explanation?.trim() ? ` — ${html(explanation)}` : ''
    return classed(
      'answer-key-row',
      `${classed('answer-key-num', `${number}.`)}<div>${classed('answer-key-correct', answer, 'span')}${reason}</div>`,
    )
  },
}

/**
 * The id 'blank' has no entry, since the fallback in quizBody covers it. The keys must match the
 * variant ids that QUIZ_PRINTER offers, or a choice there would print the student version.
 */
const VERSIONS = new Map([
  ['with-answers', WITH_ANSWERS],
  ['answer-key', ANSWER_KEY],
])

/** The choices stand in their written order, as the letters of the key need it. */
export function quizBody(quiz: QuizData, variant: string): string {
  const version = VERSIONS.get(variant) ?? STUDENT
  const questions = quiz.multipleChoice.map((question, index) => version.question(question, index + 1)).join('')
  const header = classed(
    'quiz-header',
    classed('quiz-title', html(quiz.quizTitle) + version.titleEnd) +
      classed('quiz-meta', `${quiz.multipleChoice.length} questions${version.meta(quiz)}`),
  )
  // The rows of the key have no header of their own to set them off, so they get a margin as a
  // group.
  return header + (version === ANSWER_KEY ? `<div style="margin-top: 12px">${questions}</div>` : questions)
}

/**
 * Without a quiz the window still opens and shows a short message, so the caller gets a
 * PrintOutcome in both cases.
 */
export function printQuiz(quiz: QuizData | undefined, variant: string): PrintOutcome {
  const body = quiz ? quizBody(quiz, variant) : '<p>No quiz data available to print.</p>'
  return openPrintWindow(printPageHtml(body, quiz?.quizTitle ?? 'Quiz', QUIZ_STYLES), 'quiz')
}

/**
 * The selectors carry the prefix that classed adds, which is why 'quiz-header' appears with quiz
 * twice. The rule for a right choice must stay below the one for a choice: both are equally
 * specific, and the later border colour wins. Browsers may drop backgrounds on paper, so the print
 * rule asks to keep those that carry meaning.
 */
export const QUIZ_STYLES = `.orvek-quiz-quiz-header { margin-bottom: 18px; padding-bottom: 10px; border-bottom: 2px solid #1e293b; }
.orvek-quiz-quiz-title { font-size: 20pt; font-weight: 700; line-height: 1.25; }
.orvek-quiz-quiz-meta { margin-top: 4px; color: #64748b; font-size: 9.5pt; }
.orvek-quiz-question-block { margin-bottom: 20px; break-inside: avoid; }
.orvek-quiz-question-number { color: #64748b; font-size: 8.5pt; font-weight: 600; letter-spacing: 0.04em; text-transform: uppercase; }
.orvek-quiz-question-text { margin: 2px 0 8px; font-size: 11pt; font-weight: 600; }
.orvek-quiz-options-list { margin: 0; padding: 0; list-style: none; }
.orvek-quiz-option-item { display: flex; gap: 8px; align-items: baseline; margin-bottom: 5px; padding: 6px 10px; border: 1px solid #cbd5e1; border-radius: 6px; }
.orvek-quiz-option-letter { font-weight: 700; }
.orvek-quiz-option-bubble { flex: none; align-self: center; width: 16px; height: 16px; border: 1.5px solid #64748b; border-radius: 50%; }
.orvek-quiz-option-correct { border-color: #16a34a; background: #dcfce7; }
.orvek-quiz-option-correct .orvek-quiz-option-letter { color: #15803d; }
.orvek-quiz-explanation { margin-top: 8px; padding: 8px 12px; border-inline-start: 3px solid #3b82f6; background: #f1f5f9; font-size: 10pt; }
.orvek-quiz-answer-lines { height: 72px; background: repeating-linear-gradient(transparent 0 23px, #cbd5e1 23px 24px); }
.orvek-quiz-answer-key-row { display: grid; grid-template-columns: 40px 1fr; padding: 6px 0; border-bottom: 1px solid #e2e8f0; break-inside: avoid; }
.orvek-quiz-answer-key-num { color: #64748b; font-weight: 600; }
.orvek-quiz-answer-key-correct { color: #15803d; font-weight: 600; }
@media print {
  .orvek-quiz-option-correct, .orvek-quiz-explanation, .orvek-quiz-answer-lines { -webkit-print-color-adjust: exact; print-color-adjust: exact; }
}`
