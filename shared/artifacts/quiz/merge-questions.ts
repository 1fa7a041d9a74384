import type { QuizQuestion } from './quiz-data'
import {
  arranged,
  computeResults,
  type QuizProgress,
  type QuizState,
  type RandomizedQuestion,
  randomizeQuestion,
} from './quiz-run'

const hasSameChoices = (one: QuizQuestion, other: QuizQuestion) =>
  one.options.length === other.options.length && one.options.every((option, index) => option === other.options[index])

/** The question of the run, with what the newer one says of its answer. */
function withAnswerOf(known: QuizQuestion, newer: QuizQuestion): QuizQuestion {
  const { correctAnswer: place = -1, answerText, explanation } = newer
  // Choices may have come after somebody had answered, and the run keeps those that it had.
  const right = newer.options[place]
  const correctAnswer =
    right === undefined || hasSameChoices(known, newer) ? newer.correctAnswer : known.options.indexOf(right)
  const isSame =
    known.correctAnswer === correctAnswer && known.answerText === answerText && known.explanation === explanation
  return isSame ? known : { ...known, correctAnswer, answerText, explanation }
}

/**
 * The run after its quiz has changed, as it does while the quiz arrives. Given answers stay, and are judged again: the
 * choices of a question arrive before the word which of them is right.
 */
export function mergeQuestions(run: QuizState, questions: readonly QuizQuestion[]): QuizState {
  const { originalQuestions, randomizedQuestions, progress, results } = run
  const newer = new Map(questions.map((question) => [question.id, question]))
  const isRetake = run.mode === 'retake'

  const merged = originalQuestions.map((known, place) => {
    const next = newer.get(known.id)
    if (!next) return known
    const isOpen = !isRetake && progress.answers[place] === undefined
    const isChanged = known.question !== next.question || !hasSameChoices(known, next)
    return isOpen && isChanged ? next : withAnswerOf(known, next)
  })
  const knownIds = new Set(originalQuestions.map(({ id }) => id))
  const added = isRetake ? [] : questions.filter(({ id }) => !knownIds.has(id))
  if (added.length === 0 && merged.every((question, place) => question === originalQuestions[place])) return run

  const shown = merged.map((question, place) => {
    const before = randomizedQuestions[place]
    const known = originalQuestions[place]
    if (before && question === known) return before
    return before && known && hasSameChoices(known, question)
      ? arranged(question, before.shuffleMap)
      : randomizeQuestion(question)
  })
  const nextShown = [...shown, ...added.map(randomizeQuestion)]
  const nextProgress = { ...progress, answers: judged(progress.answers, nextShown) }
  return {
    ...run,
    originalQuestions: [...merged, ...added],
    randomizedQuestions: nextShown,
    progress: nextProgress,
    results:
      results && added.length === 0
        ? { ...computeResults(nextShown, nextProgress), completedAt: results.completedAt }
        : null,
  }
}

const judged = (answers: QuizProgress['answers'], questions: readonly RandomizedQuestion[]) =>
  Object.fromEntries(
    Object.entries(answers).map(([place, answer]) => {
      const isCorrect = answer.selectedOptionIndex === questions[Number(place)]?.correctAnswerIndex
      return [place, isCorrect === answer.isCorrect ? answer : { ...answer, isCorrect }]
    }),
  )
