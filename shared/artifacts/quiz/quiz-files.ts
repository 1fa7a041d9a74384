/*
 * Writes a quiz run or its results to a JSON file and reads a saved run back. Both exports go
 * through `written`, which adds the version and date; `importQuizState` accepts only that version
 * and a run that passes `isRestorableQuizState`. A results file lacks the question lists and can't
 * be loaded as a run.
 */
import { downloadFile } from '@quendal/kit/download'
import { messageOf } from '@quendal/kit/message-of'
import { isRecord } from '@quendal/kit/unknown-value'
import { pickTextFile } from '../pick-text-file'
import type { QuizState } from './quiz-run'
import { isRestorableQuizState } from './restorable-run'

/** The version of both files. A change of their form needs another one. */
const VERSION = '1.0.0'

/**
 * JSON leaves out undefined fields, so a run without `retakeQuestionIds` gets no such key and
 * reads back as undefined.
 */
const written = (file: object) => JSON.stringify({ exportVersion: VERSION, exportDate: Date.now(), ...file }, null, 2)

/** The whole run, which can be loaded again. */
export function exportQuizState(run: QuizState): string {
  const { quizId, originalQuestions, randomizedQuestions, progress, results, mode, retakeQuestionIds } = run
  const quizData = { originalQuestions, randomizedQuestions }
  return written({ quizId, quizData, progress, results, mode, retakeQuestionIds })
}

/** The results of a finished run, for people and their programs. */
export function exportQuizResults({ quizId, results, progress, randomizedQuestions }: QuizState): string {
  if (!results) throw new Error('Cannot export results - quiz not completed')
  // Answers are matched by place in the randomized order; unanswered questions are left out of the
  // review.
  const questionsReview = randomizedQuestions.flatMap((question, place) => {
    const answer = progress.answers[place]
    if (!answer) return []
    return {
      questionId: question.id,
      question: question.question,
      selectedAnswer: question.options[answer.selectedOptionIndex],
      correctAnswer: question.options[question.correctAnswerIndex],
      isCorrect: answer.isCorrect,
      explanation: question.explanation,
    }
  })
  return written({ quizId, results, answers: progress.answers, questionsReview })
}

export function importQuizState(text: string): QuizState {
  try {
    const file: unknown = JSON.parse(text)
    if (!isRecord(file) || file.exportVersion !== VERSION) throw new Error('Invalid or incompatible export version')
    // The defaults fill in only absent fields; a null in the file stays null and goes on to the
    // check.
    const { quizId, quizData, progress, results = null, mode = 'normal', retakeQuestionIds } = file
    // `quizData` is spread first, so the outer fields win over any of the same name in it.
    const run = { ...(isRecord(quizData) && quizData), quizId, progress, results, mode, retakeQuestionIds }
    if (!isRestorableQuizState(run)) throw new Error('The file holds no whole quiz')
    return run
  } catch (failure) {
    // Catches broken JSON as well as the two errors above, so callers see one form of message,
    // with the first error as `cause`.
    throw new Error(`Failed to import quiz state: ${messageOf(failure) || 'Unknown error'}`, { cause: failure })
  }
}

const download = (name: string, content: string) => downloadFile(name, content, 'application/json')

export const downloadQuizState = (run: QuizState, name = `quiz_state_${run.quizId}_${Date.now()}.json`): void =>
  download(name, exportQuizState(run))

/**
 * Throws before any download starts when the run has no results.
 */
export const downloadQuizResults = (run: QuizState, name = `quiz_results_${run.quizId}_${Date.now()}.json`): void =>
  download(name, exportQuizResults(run))

/** Nothing when the person chooses no file. */
export async function pickQuizStateFile(): Promise<QuizState | undefined> {
  const text = await pickTextFile('.json')
  // Compared with undefined because an empty file gives "", which must fail as an import and not
  // pass for a cancelled choice.
  return text === undefined ? undefined : importQuizState(text)
}
