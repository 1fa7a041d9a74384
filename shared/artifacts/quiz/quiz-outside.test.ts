// What a quiz produces outside of its card: files, decks and paper.
import { expect, test, vi } from 'vitest'
import type { QuizQuestion } from './quiz-data'
import { deckNameOf, quizFlashcards, saveQuizAsDeck } from './quiz-deck'
import { exportQuizResults, exportQuizState, importQuizState } from './quiz-files'
import { quizBody } from './quiz-page'
import { newQuizState, withAttempt, withResults } from './quiz-run'

/**
 * These cover three cases that behave differently below: a choice known to be right, an open
 * question with an answer in words, and choices with no known right one, marked by -1. The spaces
 * around the texts of the first check that a card trims them, and its bare fraction checks the
 * typesetting.
 */
const QUESTIONS: readonly QuizQuestion[] = [
  { id: 1, question: ' Half of \\frac{1}{2}? ', options: ['¼', '1'], correctAnswer: 0, explanation: ' Halved. ' },
  { id: 2, question: 'Why <b>?', options: [], correctAnswer: -1, explanation: '', answerText: 'Because' },
  { id: 3, question: 'Which?', options: ['a', 'b'], correctAnswer: -1, explanation: 'None.' },
]

test('a run goes into a file and comes back', () => {
  const run = newQuizState(QUESTIONS)
  // The choices of a run are shuffled, so the right place is read from the run and not from the 0
  // written above.
  const done = withResults(withAttempt(run, 1, run.randomizedQuestions[0]?.correctAnswerIndex ?? -1, 3))
  expect(importQuizState(exportQuizState(done))).toEqual(JSON.parse(JSON.stringify(done)))
  // The score is 100 after one answer, since the two questions with -1 aren't judged: 1 of 1. The
  // review must hold exactly one entry, because toMatchObject compares the length of arrays too.
  expect(JSON.parse(exportQuizResults(done))).toMatchObject({
    exportVersion: '1.0.0',
    quizId: run.quizId,
    results: { scorePercentage: 100 },
    questionsReview: [{ questionId: 1, selectedAnswer: '¼', correctAnswer: '¼', isCorrect: true }],
  })
  expect(() => exportQuizResults(run)).toThrow('Cannot export results - quiz not completed')
})

// In order: another version, JSON without a version, the right version with nothing else in it,
// and text that isn't JSON. The dot ending the pattern demands that some reason follows the colon.
test.for([
  ['{"exportVersion": "2.0.0"}', 'Invalid or incompatible export version'],
  ['[]', 'Invalid or incompatible export version'],
  ['{"exportVersion": "1.0.0"}', 'The file holds no whole quiz'],
  ['{', /^Failed to import quiz state: ./],
] as const)('the file %s is refused', ([text, message]) => {
  expect(() => importQuizState(text)).toThrow(message)
})

test('a deck is made once', async () => {
  const decks = new Map<string, string>()
  const store = {
    find: async (system: string, id: string) => ({ data: decks.has(system + id) ? { id: 'deck' } : null }),
    create: vi.fn(async ({ metadata }: { metadata: { source_system: string; source_id: string } }) => {
      // Remembering the pair here lets find answer the second save with a deck.
      decks.set(metadata.source_system + metadata.source_id, 'deck')
      return { data: { set: { id: 'deck' } } }
    }),
  }
  const quiz = { title: '# **Halves** and more', contentHash: 'abc', questions: QUESTIONS }
  // Of the three questions just the first becomes a card.
  expect(await saveQuizAsDeck(quiz, store)).toEqual({ ok: true, deckId: 'deck', created: true, cardCount: 1 })
  expect(await saveQuizAsDeck(quiz, store)).toEqual({ ok: true, deckId: 'deck', created: false, cardCount: 0 })
  // The list holds a single call, which proves that the second save created nothing.
  expect(store.create.mock.calls).toEqual([
    [
      {
        name: 'Halves and more',
        metadata: { source_system: 'quiz', source_id: 'abc' },
        cards: [{ front: 'Half of \\frac{1}{2}?', back: '¼\n\nHalved.' }],
      },
    ],
  ])
  // Another hash, so the deck made above isn't found for this quiz.
  expect(await saveQuizAsDeck({ ...quiz, contentHash: 'def', questions: QUESTIONS.slice(1) }, store)).toEqual({
    ok: false,
    error: 'This quiz has no question with a readable answer to turn into cards.',
  })
  const refusing = { ...store, create: async () => ({ error: { message: 'The decks are full.' } }) }
  expect(await saveQuizAsDeck({ ...quiz, contentHash: 'def' }, refusing)).toEqual({
    ok: false,
    error: 'The decks are full.',
  })
  expect(quizFlashcards([])).toEqual([])
})

// Front matter, rules, quote and list marks, code blocks and tags go, while escaped stars stay as
// plain ones. A title made of marks alone, such as the last, is kept as written.
test.for([
  ['Tides', 'Tides'],
  ['---\ntitle: x\n---\n\n***\n> - [x] `code` and [a link](https://orvek.test) ##', 'code and a link'],
  ['```\ncode\n```\n<i>Words</i> \\*after\\*', 'Words *after*'],
  ['{"__kind": "quiz_set", "title": "Tides"}', /Tides/],
  ['***', '***'],
] as const)('a deck made of a quiz called %j', ([title, name]) => {
  expect(deckNameOf(title)).toEqual(name instanceof RegExp ? expect.stringMatching(name) : name)
})

/**
 * A tag becomes a space, so words of neighbouring elements don't run together; the second step
 * then folds the surplus spaces into one.
 */
const textOf = (html: string) =>
  html
    .replace(/<[^>]*>/g, ' ')
    .replace(/\s+/g, ' ')
    .trim()

test('on paper', () => {
  // Eight choices are two more than there are letters, so the last two are numbered 7 and 8.
  const options = Array.from({ length: 8 }, (_, index) => `choice ${index + 1}`)
  const quiz = { quizTitle: 'Halves', category: 'Sums', multipleChoice: [{ id: 1, question: 'Which?', options }] }
  expect(textOf(quizBody(quiz, 'blank'))).toBe(
    `Halves 1 questions • Sums • Name: ${'_'.repeat(25)} Score: _____/1 Question 1 Which? A. choice 1 B. choice 2 C. choice 3 D. choice 4 E. choice 5 F. choice 6 7. choice 7 8. choice 8`,
  )
  const whole = { quizTitle: 'Halves', multipleChoice: QUESTIONS }
  const answered = quizBody(whole, 'with-answers')
  expect(answered).toContain('class="katex"')
  expect(answered).toContain('Why &lt;b&gt;?')
  // Two pieces mean one occurrence: question 1 alone has a choice marked as right.
  expect(answered.split('orvek-quiz-option-correct')).toHaveLength(2)
  expect(textOf(answered)).toMatch(/Answer: Because Question 3 .* Explanation: None\.$/)
  // The third row has neither a right choice nor an answer in words, so its dash follows the
  // number directly.
  expect(textOf(quizBody(whole, 'answer-key'))).toBe(
    'Halves — Answer Key 3 questions 1. A. ¼ — Halved. 2. Because 3. — None.',
  )
})
