/*
 * Writes a quiz as markdown: numbered questions with lettered choices, then a list of answers
 * under the same numbers. Both parts come from the same prepared questions, so a letter in the
 * answers fits the choice shown above.
 */
import { heading, inOneLine, paragraphs } from '@quendal/rich-content/artifacts/markdown-parts'
import type { Fields } from '@quendal/rich-content/written-fields'
import { withoutLetters } from './choices'
import { prepareQuiz, type QuizQuestion, quizDataOf } from './quiz-data'

const letterOf = (place: number) => String.fromCharCode(65 + place)

function answerInWords({ correctAnswer = -1, answerText = '', explanation = '' }: QuizQuestion): string {
  // A place of -1 means that no choice is known to be right, and the answer's own words stand in.
  // Place 1 gives "B".
  const answer = correctAnswer === -1 ? answerText : letterOf(correctAnswer)
  return [answer, explanation].map(inOneLine).filter(Boolean).join(' – ')
}

/** The answers stand at the end, for whoever wants to try first. */
export function quizInWords(value: Fields): string | undefined {
  const quiz = quizDataOf(value, true)
  if (!quiz) return undefined
  const { title, description = '', questions } = prepareQuiz(quiz)
  // The two spaces at the line ends are markdown's hard line breaks. Letters that the choices
  // bring along are removed first, or "B) Canberra" would read "B. B) Canberra".
  const asked = questions.map(({ question, options }, index) =>
    [
      `${index + 1}. ${inOneLine(question)}  `,
      ...withoutLetters(options).map((option, place) => `   ${letterOf(place)}. ${inOneLine(option)}  `),
    ].join('\n'),
  )
  const answers = questions.map((question, index) => `${index + 1}. ${answerInWords(question)}`)
  return paragraphs([heading(1, title), description, ...asked, heading(2, 'Answers'), answers.join('\n')])
}
