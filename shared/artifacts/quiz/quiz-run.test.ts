/*
 * Checks how a run changes from step to step, with questions whose choices are places in Norway.
 * The steps return a new run, or the very same object when nothing changed, which is why many
 * checks use toBe and not toEqual. Runs are built by newQuizState and answered through a helper
 * that finds a choice by its words, since the shuffle moves it. The later tests cover questions
 * that arrive piece by piece, runs shared between two windows, and stored runs with damage.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { mergeQuestions } from './merge-questions'
import type { QuizQuestion } from './quiz-data'
import {
  finishResultOf,
  joinedRun,
  missedRetake,
  newQuizState,
  type QuizState,
  randomizeQuestion,
  resultMessage,
  withAttempt,
  withCurrent,
  withResults,
  withSkip,
} from './quiz-run'
import { isRestorableQuizState } from './restorable-run'

// The clock stands still unless a test moves it, so times in the results can be written as exact
// numbers.
beforeEach(() => void vi.useFakeTimers({ now: 1_000_000 }))
afterEach(() => void vi.useRealTimers())

/**
 * The overrides come last, so passing correctAnswer as undefined really removes the default of 0.
 */
const question = (id: number, more: Partial<QuizQuestion> = {}): QuizQuestion => ({
  id,
  question: `Question ${id}`,
  options: ['Oslo', 'Bergen', 'Narvik', 'Bodø'],
  correctAnswer: 0,
  explanation: '',
  ...more,
})
const THREE = [question(1), question(2), question(3)]

/** Answers the question with the choice of these words. */
function answer(run: QuizState, id: number, words: string): QuizState {
  // Words that aren't among the choices give the place -1, and an unknown id leaves the run as it
  // was.
  const shown = run.randomizedQuestions.find((each) => each.id === id)
  return withAttempt(run, id, shown?.options.indexOf(words) ?? -1, 4)
}

test('choices are shuffled in the same way each time, and the right one stays right', () => {
  const shown = randomizeQuestion(question(1, { correctAnswer: 2 }))
  expect(randomizeQuestion(question(1, { correctAnswer: 2 }))).toEqual(shown)
  // Sorting removes the order, so this shows that no choice was lost or doubled.
  expect(shown.options.toSorted()).toEqual(['Bergen', 'Bodø', 'Narvik', 'Oslo'])
  expect(shown.options[shown.correctAnswerIndex]).toBe('Narvik')
  // The texts of the choices are the same in all forty, but the id and the wording differ and both
  // feed the seed. Four choices have 24 possible orders; more than ten different ones show that
  // the seed matters.
  const orders = Array.from({ length: 40 }, (_, id) => randomizeQuestion(question(id)).options.join())
  expect(new Set(orders).size).toBeGreaterThan(10)
})

test('a run with one right, one wrong and one skipped', () => {
  const begun = newQuizState(THREE)
  // The attempts below are recorded 9.5 seconds after the start. Whole seconds are kept, so the
  // results say 9, and completedAt is 1,000,000 + 9,500.
  vi.advanceTimersByTime(9500)
  const answered = answer(answer(withSkip(begun, 2), 1, 'Oslo'), 3, 'Bergen')
  // The first attempt counts, and what was answered can't be skipped.
  expect(withSkip(answer(answered, 3, 'Oslo'), 1)).toBe(answered)
  expect(withCurrent(answered, 3).progress.currentQuestionIndex).toBe(2)
  const done = withResults(answered)
  // One right of three judged questions gives 33.3, rounded to 33. The skipped count is 3 - 2,
  // from the answers and not from the list of skipped ids.
  expect(done.results).toEqual({
    totalQuestions: 3,
    answeredCount: 2,
    correctCount: 1,
    incorrectCount: 1,
    skippedCount: 1,
    scorePercentage: 33,
    completedAt: 1_009_500,
    totalTimeSpent: 9,
    incorrectQuestionIds: [3],
  })
  // The results are no older than the last change, as both bear the same time, so they are kept.
  expect(withResults(done)).toBe(done)
  // The time comes from whole seconds, so it is 9000 and not 9500. One skipped question is enough
  // to make completed false.
  expect(finishResultOf(done.results as never)).toMatchObject({
    score: 1,
    maxScore: 3,
    timeTakenMs: 9000,
    completed: false,
  })

  const retake = missedRetake(done)
  expect(retake).toMatchObject({
    mode: 'retake',
    retakeQuestionIds: [3],
    originalQuestions: [{ id: 3 }],
    results: null,
  })
  expect(missedRetake(withResults(withSkip(begun, 1)))).toBeUndefined()
  // Answering the skipped one takes the results back.
  expect(answer(done, 2, 'Oslo')).toMatchObject({ results: null, progress: { skippedQuestionIds: [] } })
})

// The open question counts in the total of 3 but isn't judged, so one right answer gives 1 of 2,
// or 50. When nothing can be judged the score is 0, which avoids dividing by zero.
test('what nobody can answer lowers no score', () => {
  const open = question(4, { options: [], correctAnswer: -1, answerText: 'Because' })
  const done = withResults(answer(answer(newQuizState([question(1), question(2), open]), 1, 'Oslo'), 2, 'Bergen'))
  expect(done.results).toMatchObject({ totalQuestions: 3, skippedCount: 1, scorePercentage: 50 })
  expect(withResults(newQuizState([open])).results?.scorePercentage).toBe(0)
})

test('a quiz that arrives: the right answer comes last, and judges what was answered before', () => {
  const early = question(1, { options: ['Oslo', 'Bergen'], correctAnswer: undefined })
  // With no right answer known yet the index is -1, so even Oslo is judged wrong for now. The
  // second question stands for one whose text was cut off while arriving.
  const answered = answer(newQuizState([early, question(2, { question: 'Que' })]), 1, 'Oslo')
  expect(answered.progress.answers[0]?.isCorrect).toBe(false)

  const whole = [question(1, { explanation: 'The capital.' }), question(2), question(3)]
  const merged = mergeQuestions(answered, whole)
  expect(merged.progress.answers[0]?.isCorrect).toBe(true)
  expect(merged.randomizedQuestions.map((shown) => [shown.question, shown.options.length, shown.explanation])).toEqual([
    // The person answered when there were only two choices, so the question keeps them.
    ['Question 1', 2, 'The capital.'],
    ['Question 2', 4, ''],
    ['Question 3', 4, ''],
  ])
  // A merge that brings nothing new returns the same object, and an empty list takes no questions
  // away.
  expect(mergeQuestions(merged, whole)).toBe(merged)
  expect(mergeQuestions(merged, [])).toBe(merged)
})

test('results follow a corrected answer, and go when questions are added', () => {
  const done = withResults(answer(newQuizState([question(1)]), 1, 'Bergen'))
  // Bergen is at place 1, so the correction turns the wrong answer into a right one and the score
  // goes from 0 to 100.
  const corrected = mergeQuestions(done, [question(1, { correctAnswer: 1 })])
  expect(corrected.results).toMatchObject({ scorePercentage: 100, completedAt: done.results?.completedAt })
  expect(mergeQuestions(corrected, THREE).results).toBeNull()
  // A retake holds a chosen part of the quiz, so questions from the whole quiz mustn't be added to
  // it.
  const retake = missedRetake(done)
  expect(retake && mergeQuestions(retake, THREE)).toBe(retake)
})

test('two windows: answers to one run are joined, and another run counts while nothing was answered here', () => {
  const here = answer(newQuizState(THREE), 1, 'Oslo')
  // The same quizId with the answers emptied and another question answered, as if a second window
  // had stored its own step.
  const there = answer({ ...here, progress: { ...here.progress, answers: {} } }, 2, 'Bergen')
  // The stored run has just the answer at place 1. Applying the step of this window to the joined
  // run adds place 0, so neither answer is lost.
  expect(Object.keys(answer(joinedRun(here, there), 1, 'Oslo').progress.answers)).toEqual(['0', '1'])
  const other = newQuizState(THREE)
  expect(joinedRun(here, other)).toBe(here)
  // The other run has its own id but no answers, so the stored one takes its place.
  expect(joinedRun(other, here)).toBe(here)
  expect(joinedRun(here, undefined)).toBe(here)
})

test('only a whole run is restored', () => {
  const run = withResults(answer(newQuizState(THREE), 1, 'Oslo'))
  const stored = JSON.parse(JSON.stringify(run))
  expect(isRestorableQuizState(stored)).toBe(true)
  // Each entry breaks one rule of a whole run. Among them are an answer at place 7 where there are
  // three questions, a chosen place 4 where the choices end at 3, and a shuffle map pointing to 9.
  const damaged: readonly ((copy: typeof stored) => unknown)[] = [
    (copy) => delete copy.progress,
    (copy) => delete copy.progress.currentQuestionIndex,
    (copy) => copy.randomizedQuestions.splice(0),
    (copy) => copy.randomizedQuestions.pop(),
    (copy) => delete copy.randomizedQuestions[1].options,
    (copy) => Object.assign(copy.randomizedQuestions[1], { question: { text: 'Where?' } }),
    (copy) => Object.assign(copy.randomizedQuestions[1], { shuffleMap: [0, 1, 2, 9] }),
    (copy) => Object.assign(copy.originalQuestions, { 0: null }),
    (copy) => Object.assign(copy.progress.answers, { 7: copy.progress.answers[0] }),
    (copy) => Object.assign(copy.progress.answers[0], { selectedOptionIndex: 4 }),
    (copy) => Object.assign(copy.results, { scorePercentage: 'all' }),
  ]
  for (const damage of damaged) {
    // A fresh copy for each damage; otherwise the first one would make all later copies fail and
    // hide what they test.
    const copy = structuredClone(stored)
    damage(copy)
    // The source of the damage is in both arrays, so a failing check names the one that got
    // through.
    expect([damage.toString(), isRestorableQuizState(copy)]).toEqual([damage.toString(), false])
  }
})

// The pairs sit on both sides of a limit: 80 is still an award and 79 already falls to the next
// step.
test.for([
  [100, 'target'],
  [99, 'star'],
  [80, 'award'],
  [79, 'thumbs-up'],
  [60, 'flame'],
  [59, 'book-open'],
] as const)('%i percent: %s', ([score, icon]) => {
  expect(resultMessage(score).icon).toBe(icon)
})
