// A run may come from anywhere: a file, or what an earlier version has stored.
import { isFiniteNumber, isRecord } from '@quendal/kit/unknown-value'
import type { QuizQuestion } from './quiz-data'
import type { QuizState } from './quiz-run'

const isText = (value: unknown) => typeof value === 'string'
/**
 * Loose equality lets both null and undefined through, so an optional field may be absent or
 * stored as null.
 */
const isTextIfAny = (value: unknown) => value == null || isText(value)
/**
 * An empty list passes, which lets questions without options through.
 */
const isListOf = (value: unknown, isItem: (item: unknown) => boolean) => Array.isArray(value) && value.every(isItem)

const isQuestion = (value: unknown): value is QuizQuestion =>
  isRecord(value) &&
  isFiniteNumber(value.id) &&
  isText(value.question) &&
  isListOf(value.options, isText) &&
  isTextIfAny(value.explanation) &&
  isTextIfAny(value.answerText) &&
  isTextIfAny(value.questionType)

/**
 * Compares a shown question with the original at the same place. `Reflect.get` reads the two
 * fields that the type `QuizQuestion` doesn't declare. Each entry of `shuffleMap` must be a place
 * in the original options: with two options 0 and 1 pass, while 2, -1 and 0.5 fail.
 */
const isShownQuestion = (value: unknown, original: unknown) =>
  isQuestion(value) &&
  isQuestion(original) &&
  value.id === original.id &&
  value.options.length === original.options.length &&
  isFiniteNumber(Reflect.get(value, 'correctAnswerIndex')) &&
  isListOf(Reflect.get(value, 'shuffleMap'), (index) => isFiniteNumber(index) && index in original.options)

/**
 * An answer whose place has no question gets undefined here and is refused.
 */
const isAnswerTo = (question: unknown, answer: unknown) =>
  isQuestion(question) &&
  isRecord(answer) &&
  answer.questionId === question.id &&
  isFiniteNumber(answer.selectedOptionIndex) &&
  answer.selectedOptionIndex in question.options

const areResults = (value: unknown) =>
  isRecord(value) &&
  [value.totalQuestions, value.correctCount, value.incorrectCount, value.scorePercentage].every(isFiniteNumber) &&
  isListOf(value.incorrectQuestionIds, isFiniteNumber)

/** Whether the value is a run that can go on. A single damaged question would break the quiz at every visit. */
export function isRestorableQuizState(value: unknown): value is QuizState {
  // Both must be records before their fields are taken out below, or null would throw.
  if (!isRecord(value) || !isRecord(value.progress)) return false
  const { quizId, originalQuestions: originals, randomizedQuestions: shown, progress, results } = value
  const { answers, currentQuestionIndex, startTime, skippedQuestionIds } = progress
  // The order matters: both lists are known to be arrays of equal length before `originals[place]`
  // is read. Keys of `answers` are texts, so "0" becomes 0, and a key that is no number finds no
  // question and fails the run.
  return (
    isText(quizId) &&
    Array.isArray(originals) &&
    Array.isArray(shown) &&
    shown.length > 0 &&
    shown.length === originals.length &&
    shown.every((question, place) => isShownQuestion(question, originals[place])) &&
    isFiniteNumber(currentQuestionIndex) &&
    isFiniteNumber(startTime) &&
    isRecord(answers) &&
    Object.entries(answers).every(([place, answer]) => isAnswerTo(shown[Number(place)], answer)) &&
    (skippedQuestionIds == null || isListOf(skippedQuestionIds, isFiniteNumber)) &&
    (results == null || areResults(results))
  )
}
