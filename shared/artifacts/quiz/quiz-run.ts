// One run through a quiz: what the person answered, and what came of it. A run is stored, exported and imported whole.
import { hasOwnOrder } from './choices'
import { fixedShuffle } from './fixed-shuffle'
import type { QuizQuestion } from './quiz-data'

export interface RandomizedQuestion extends Omit<QuizQuestion, 'correctAnswer'> {
  /** -1 when no choice is known to be right. */
  readonly correctAnswerIndex: number
  readonly originalCorrectAnswer?: number
  /** For each choice its place in the question as it was written. */
  readonly shuffleMap: readonly number[]
}

interface QuizAnswer {
  readonly questionId: number
  /** The place among the shuffled choices. */
  readonly selectedOptionIndex: number
  readonly isCorrect: boolean
  readonly timestamp: number
  readonly timeSpent: number
}

/** Times are in milliseconds since the epoch, lengths in whole seconds. */
export interface QuizProgress {
  readonly currentQuestionIndex: number
  /** By the places of the questions in the run. */
  readonly answers: Readonly<Record<string, QuizAnswer>>
  readonly startTime: number
  readonly lastUpdated: number
  readonly totalTimeSpent: number
  readonly skippedQuestionIds?: readonly number[]
}

export interface QuizResults {
  readonly totalQuestions: number
  readonly answeredCount: number
  readonly correctCount: number
  readonly incorrectCount: number
  readonly skippedCount: number
  readonly scorePercentage: number
  readonly completedAt: number
  readonly totalTimeSpent: number
  readonly incorrectQuestionIds: readonly number[]
}

export interface QuizState {
  readonly quizId: string
  readonly originalQuestions: readonly QuizQuestion[]
  /** The original questions in their order, each with its choices shuffled. */
  readonly randomizedQuestions: readonly RandomizedQuestion[]
  readonly progress: QuizProgress
  /** Null until the run was finished. */
  readonly results: QuizResults | null
  /** A retake holds only what was missed in an earlier run. */
  readonly mode: 'normal' | 'retake'
  readonly retakeQuestionIds?: readonly number[]
}

/** The question with its choices in the order of the map. */
export function arranged(question: QuizQuestion, shuffleMap: readonly number[]): RandomizedQuestion {
  const { id, options, correctAnswer, explanation, answerText, questionType } = question
  return {
    id,
    question: question.question,
    options: shuffleMap.map((index) => options[index] ?? ''),
    correctAnswerIndex: correctAnswer === undefined ? -1 : shuffleMap.indexOf(correctAnswer),
    originalCorrectAnswer: correctAnswer,
    shuffleMap,
    explanation,
    ...(answerText && { answerText }),
    ...(questionType && { questionType }),
  }
}

const SEPARATOR = '\u241f'

export function randomizeQuestion(question: QuizQuestion): RandomizedQuestion {
  const { id, options } = question
  const places = [...options.keys()]
  const seed = [id, question.question, ...options].join(SEPARATOR)
  return arranged(question, hasOwnOrder(options) ? places : fixedShuffle(places, seed))
}

const newId = () => `quiz_${Date.now()}_${Math.random().toString(36).slice(2, 11)}`

export function newQuizState(
  questions: readonly QuizQuestion[],
  mode: QuizState['mode'] = 'normal',
  retakeIds?: readonly number[],
): QuizState {
  const originalQuestions =
    mode === 'retake' && retakeIds ? questions.filter(({ id }) => retakeIds.includes(id)) : questions
  const now = Date.now()
  return {
    quizId: newId(),
    originalQuestions,
    randomizedQuestions: originalQuestions.map(randomizeQuestion),
    progress: { currentQuestionIndex: 0, answers: {}, startTime: now, lastUpdated: now, totalTimeSpent: 0 },
    results: null,
    mode,
    ...(retakeIds && { retakeQuestionIds: retakeIds }),
  }
}

const secondsSince = (time: number, now: number) => Math.max(0, Math.floor((now - time) / 1000))

function recordAnswer(
  progress: QuizProgress,
  place: number,
  answer: Pick<QuizAnswer, 'questionId' | 'selectedOptionIndex' | 'isCorrect' | 'timeSpent'>,
): QuizProgress {
  const now = Date.now()
  return {
    ...progress,
    answers: { ...progress.answers, [place]: { ...answer, timestamp: now } },
    lastUpdated: now,
    totalTimeSpent: secondsSince(progress.startTime, now),
  }
}

const placeOf = (run: QuizState, questionId: number) => run.randomizedQuestions.findIndex(({ id }) => id === questionId)

/** The run in which this question was answered. The first attempt counts. */
export function withAttempt(run: QuizState, questionId: number, chosen: number, timeSpent: number): QuizState {
  const place = placeOf(run, questionId)
  const question = run.randomizedQuestions[place]
  if (!question || run.progress.answers[place]) return run
  const isCorrect = chosen === question.correctAnswerIndex
  const progress = recordAnswer(run.progress, place, {
    questionId,
    selectedOptionIndex: chosen,
    isCorrect,
    timeSpent,
  })
  const skipped = progress.skippedQuestionIds?.filter((id) => id !== questionId)
  return { ...run, progress: { ...progress, ...(skipped && { skippedQuestionIds: skipped }) }, results: null }
}

export function withSkip(run: QuizState, questionId: number): QuizState {
  const place = placeOf(run, questionId)
  const { answers, skippedQuestionIds = [] } = run.progress
  if (place === -1 || answers[place] || skippedQuestionIds.includes(questionId)) return run
  return { ...run, progress: { ...run.progress, skippedQuestionIds: [...skippedQuestionIds, questionId] } }
}

/** The run with this question in view. */
export function withCurrent(run: QuizState, questionId: number): QuizState {
  const place = placeOf(run, questionId)
  if (place === -1 || place === run.progress.currentQuestionIndex) return run
  return { ...run, progress: { ...run.progress, currentQuestionIndex: place } }
}

const hasAnswers = ({ progress }: QuizState) => Object.keys(progress.answers).length > 0

/**
 * The run that a step changes when another window has stored one meanwhile. If that is the same run, or nothing was
 * answered in this one, the stored one counts.
 */
export const joinedRun = (own: QuizState, stored: QuizState | undefined): QuizState =>
  stored && (stored.quizId === own.quizId || !hasAnswers(own)) ? stored : own

export function computeResults(questions: readonly RandomizedQuestion[], progress: QuizProgress): QuizResults {
  const answers = Object.entries(progress.answers)
    .toSorted(([one], [other]) => Number(one) - Number(other))
    .map(([, answer]) => answer)
  const wrong = answers.filter(({ isCorrect }) => !isCorrect)
  const correctCount = answers.length - wrong.length
  // Nobody can be right where no choice is known to be, as in open questions.
  const judged = questions.filter(({ correctAnswerIndex }) => correctAnswerIndex >= 0).length
  return {
    totalQuestions: questions.length,
    answeredCount: answers.length,
    correctCount,
    incorrectCount: wrong.length,
    skippedCount: questions.length - answers.length,
    scorePercentage: judged === 0 ? 0 : Math.round((correctCount / judged) * 100),
    completedAt: Date.now(),
    totalTimeSpent: progress.totalTimeSpent,
    incorrectQuestionIds: wrong.map(({ questionId }) => questionId),
  }
}

/** The run at its end. Results that still hold stay as they are. */
export function withResults(run: QuizState): QuizState {
  const { results, progress } = run
  if (results && results.completedAt >= progress.lastUpdated) return run
  return { ...run, results: computeResults(run.randomizedQuestions, progress) }
}

/** A run of what was answered wrong; nothing when there is none. */
export function missedRetake({ originalQuestions, results }: QuizState): QuizState | undefined {
  if (!results || results.incorrectQuestionIds.length === 0) return undefined
  return newQuizState(originalQuestions, 'retake', results.incorrectQuestionIds)
}

/** What an artifact tells the application around when it is finished. */
export const finishResultOf = (results: QuizResults) => ({
  score: results.correctCount,
  maxScore: results.totalQuestions,
  timeTakenMs: results.totalTimeSpent * 1000,
  completed: results.skippedCount === 0,
  data: { ...results },
})

const MESSAGES = [
  { from: 100, message: 'Perfect Score! Outstanding!', icon: 'target' },
  { from: 90, message: 'Excellent Work!', icon: 'star' },
  { from: 80, message: 'Great Job!', icon: 'award' },
  { from: 70, message: 'Good Effort!', icon: 'thumbs-up' },
  { from: 60, message: 'Not Bad! Keep Practicing', icon: 'flame' },
] as const
const LOWEST = { message: "Keep Trying! You'll Improve", icon: 'book-open' } as const

export function resultMessage(scorePercentage: number) {
  const { message, icon } = MESSAGES.find(({ from }) => scorePercentage >= from) ?? LOWEST
  return { message, icon }
}
