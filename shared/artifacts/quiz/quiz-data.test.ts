/*
 * Checks how quizzes written in many shapes become one form: which choice an answer means, which
 * ids questions get, which words are kept, and what is refused as no quiz. Most cases are rows of
 * a table handed to `quizDataOf` or to the helpers for choices. The second argument of
 * `quizDataOf` matters only for a value with `multipleChoice` that isn't marked as a "quiz_set",
 * so the tests of that shape try both settings.
 */
import { expect, test } from 'vitest'
import { answerIndexOf, hasOwnOrder, withoutLetters } from './choices'
import { categoryOf, quizContentHash, quizDataOf } from './quiz-data'

const CITIES = ['Oslo', 'Bergen', 'Narvik', 'Bodø']

// Outer spaces don't count, but the case of a text does. A single letter names a place in either
// case, up to the number of choices, so "e" fails among four. The text of a choice comes before
// the letter: "b" is place 0 of "b", "c". The last row makes sure that a name every object
// inherits isn't found as a choice.
test.for([
  [CITIES, ' Bergen ', 1],
  [CITIES, 'bergen', -1],
  [CITIES, 'C', 2],
  [CITIES, 'd', 3],
  [CITIES, 'e', -1],
  [CITIES, 'q', -1],
  [['b', 'c'], 'b', 0],
  [['toString'], '__proto__', -1],
] as const)('among %j the answer %j is choice %i', ([choices, written, index]) => {
  expect(answerIndexOf(choices, written)).toBe(index)
})

// The null between the questions is dropped but still counts as a place, so the question after it
// gets id 3.
test('a quiz of its kind', () => {
  const value = {
    __kind: 'quiz_set',
    title: 'Norway',
    additionalDetails: { category: 'Travel' },
    questions: [
      { question: 'The capital?', options: CITIES, correct_answer: ' A ', type: 'multiple_choice' },
      null,
      { question: 'Since when?', correct_answer: '1814', explanation: 'As a kingdom.' },
    ],
  }
  expect(quizDataOf(value, false)).toEqual({
    quizTitle: 'Norway',
    category: 'Travel',
    multipleChoice: [
      {
        id: 1,
        question: 'The capital?',
        options: CITIES,
        correctAnswer: 0,
        explanation: '',
        answerText: 'A',
        questionType: 'multiple_choice',
      },
      {
        id: 3,
        question: 'Since when?',
        options: [],
        correctAnswer: -1,
        explanation: 'As a kingdom.',
        answerText: '1814',
      },
    ],
  })
})

// A text match comes before a place: 8 among "6", "8", "9" is place 1, and 1 among 1, 2, 3 is
// place 0. Among the cities, 1 matches no text and so counts as a place from zero, while 9 lies
// outside and gives -1.
test.for([
  [{ options: CITIES, correctAnswer: 1 }, CITIES, 1],
  [{ options: CITIES, correctAnswer: '2' }, CITIES, 2],
  [{ options: ['6', '8', '9'], correct_answer: 8 }, ['6', '8', '9'], 1],
  [{ options: [1, 2, 3], answer: 1 }, ['1', '2', '3'], 0],
  [{ choices: ['A) Oslo', 'B) Bergen'], answer: 'B' }, ['A) Oslo', 'B) Bergen'], 1],
  [{ choices: ['A) Oslo', 'B) Bergen'], answer: 'Bergen' }, ['A) Oslo', 'B) Bergen'], 1],
  [{ options: CITIES, correct: 'C) Narvik' }, CITIES, 2],
  [{ options: { A: 'Oslo', B: 'Bergen' }, correct_answer: 'B' }, ['Oslo', 'Bergen'], 1],
  [
    {
      options: [
        { value: 'o', label: 'Oslo' },
        { value: 'b', label: 'Bergen' },
      ],
      answer: 'b',
    },
    ['Oslo', 'Bergen'],
    1,
  ],
  [{ options: [{ text: 'Oslo' }, { text: 'Bergen', isCorrect: true }] }, ['Oslo', 'Bergen'], 1],
  [{ type: 'true_false', correct_answer: false }, ['True', 'False'], 1],
  [{ options: CITIES, correct_answer: 9 }, CITIES, -1],
] as const)('the choices and the answer of %j', ([item, options, correctAnswer]) => {
  // The question stands under `text` here, so each row also checks that this other name is
  // understood.
  const quiz = quizDataOf({ __kind: 'quiz_set', title: 'Norway', questions: [{ text: 'Where?', ...item }] }, false)
  expect(quiz?.multipleChoice[0]).toMatchObject({ question: 'Where?', options, correctAnswer })
})

// A run takes one choice for each question, so these lose their options: the choices move into the
// question and the right ones are joined as the answer. "A, C" is turned from letters into "Oslo,
// Narvik".
test.for([
  [{ options: CITIES, correct_answers: ['Oslo', 'Narvik'] }, 'Oslo, Narvik'],
  [{ options: CITIES, correct_answer: 'A, C' }, 'Oslo, Narvik'],
  [{ options: CITIES.map((text) => ({ text, correct: text !== 'Oslo' })) }, 'Bergen, Narvik, Bodø'],
] as const)('with several right choices, %j is an open question', ([item, answerText]) => {
  expect(quizDataOf([{ text: 'Which?', ...item }], false)?.multipleChoice[0]).toMatchObject({
    question: 'Which? – Oslo · Bergen · Narvik · Bodø',
    options: [],
    answerText,
  })
})

// `reason` is read as the explanation and comes first. `hint` and `Points` match no known name, so
// each follows on a line with its label.
test('what else a question says stands with its explanation', () => {
  const question = { id: 7, question: 'Where?', hint: 'In the north', reason: 'The port.', Points: 2 }
  expect(quizDataOf([question], false)).toMatchObject({
    quizTitle: 'Quiz',
    multipleChoice: [{ explanation: 'The port.\nHint: In the north\nPoints: 2' }],
  })
})

// Lists that hold questions are joined in the order they are written, each giving its key as the
// type. `sources` has a text but neither choices nor an answer, so it goes into the description.
test('a quiz with a list for each type of question loses none of its words', () => {
  const quiz = quizDataOf(
    {
      quiz_title: 'Norway',
      level: 'Grade 8',
      multiple_choice: [{ question: 'The capital?', options: CITIES, answer: 'A' }],
      true_false: [{ question: 'Narvik is a port.', answer: true }],
      open: [{ prompt: 'Its king?', answer: 'Harald' }],
      sources: [{ text: 'An atlas' }],
    },
    true,
  )
  expect(quiz).toMatchObject({
    quizTitle: 'Norway',
    description: 'Level: Grade 8 · Sources: An atlas',
    multipleChoice: [
      { question: 'The capital?', correctAnswer: 0, questionType: 'multiple_choice' },
      { question: 'Narvik is a port.', options: ['True', 'False'], correctAnswer: 0 },
      { question: 'Its king?', answerText: 'Harald' },
    ],
  })
})

// Letters are taken off only when every choice has one and together they run from A without a gap;
// "A", "E" are initials and stay. Bare letters stay too, as nothing would be left to show. The
// last column tells whether the choices must keep their order, which "None of the above" also
// demands.
test.for([
  [['A) Oslo', 'B) Bergen'], ['Oslo', 'Bergen'], true],
  [['b. Bergen', 'a. Oslo'], ['Bergen', 'Oslo'], true],
  [['A) Oslo', 'Bergen'], ['A) Oslo', 'Bergen'], false],
  [['A. Munch', 'E. Grieg'], ['A. Munch', 'E. Grieg'], false],
  [['A)', 'B)'], ['A)', 'B)'], true],
  [['Oslo', 'None of the above'], ['Oslo', 'None of the above'], true],
] as const)('the choices %j are shown as %j', ([choices, shown, isOrdered]) => {
  expect([withoutLetters(choices), hasOwnOrder(choices)]).toEqual([shown, isOrdered])
})

/**
 * Without a kind, a value with `multipleChoice` is read by its exact field names.
 */
const legacy = (...multipleChoice: unknown[]) => ({ quizTitle: 'Norway', multipleChoice })
const idsOf = (value: unknown) => quizDataOf(value, false)?.multipleChoice.map(({ id }) => id)

test('a missing or repeated id gives way to the place, and unusable questions are left out', () => {
  // The second item wants its place, 2, which is taken, and gets 3; the repeated 2 then moves on
  // to 4 and "x" to 5. The first 9 has a choice that can't be shown, so it is left out before its
  // id is taken, and the second keeps 9.
  const items = [{ id: 2 }, {}, { id: 2 }, { id: 'x' }, { id: 9, options: [{}] }, { id: 9, options: [1, 2] }]
  expect(idsOf(legacy(...items.map((item) => ({ question: 'Where?', ...item })), 'no question', { id: 4 }))).toEqual([
    2, 3, 4, 5, 9,
  ])
})

// A `correctAnswer` outranks `correct_answer`, whose text is still kept. A text that matches no
// choice gives -1, not undefined.
test.for([
  [
    { correctAnswer: 1, correct_answer: 'Oslo' },
    { correctAnswer: 1, answerText: 'Oslo' },
  ],
  [{ correct_answer: 2 }, { correctAnswer: 2 }],
  [{ correct_answer: ' Narvik ' }, { correctAnswer: 2, answerText: 'Narvik' }],
  [{ correct_answer: 'Rome' }, { correctAnswer: -1, answerText: 'Rome' }],
] as const)('with unified blocks the answer comes from %j', ([item, expected]) => {
  const value = legacy({ id: 1, question: 'Where?', options: CITIES, ...item })
  expect(quizDataOf(value, true)?.multipleChoice[0]).toMatchObject(expected)
  // Without unified blocks `correct_answer` isn't read, so rows lacking `correctAnswer` must give
  // undefined.
  const { correctAnswer } = { correctAnswer: undefined, ...item }
  expect(quizDataOf(value, false)?.multipleChoice[0]?.correctAnswer).toBe(correctAnswer)
})

// In the last row `multipleChoice` is present, so the good list under `questions` isn't tried
// instead.
test.for([
  null,
  [],
  'text',
  legacy(),
  legacy('no question'),
  legacy({ question: ' ' }),
  { quizTitle: 'Norway', questions: [{ question: 'Where?' }], multipleChoice: 'none' },
])('%j is no quiz', (value) => {
  expect(quizDataOf(value, true)).toBeUndefined()
})

test('a category stands in two places, and a getter named like one in neither', () => {
  expect(categoryOf({ category: '', additionalDetails: { category: 'Sea' } })).toBe('Sea')
  expect(categoryOf({ additionalDetails: ['Sea'] })).toBeUndefined()
})

test('the hash of a quiz is kept: decks are stored under it', async () => {
  const question = { id: 1, question: ' Where? ', options: ['Oslo', 'Rome'], correctAnswer: 0, explanation: '' }
  const hash = await quizContentHash([question])
  // Written out in full so that any change to the hashed content fails here; stored decks would no
  // longer be found under a new hash.
  expect(hash).toBe('8dd70d74d664ca6c5e00a5e8694116a5507c8431ea1ff2d5f3933afef0b727d8')
  expect(await quizContentHash([{ ...question, question: 'WHERE?', explanation: 'North.' }])).toBe(hash)
  // Options are sorted before hashing, but `correctAnswer` goes in as given, so 0 and 1 lead to
  // different names.
  expect(await quizContentHash([{ ...question, options: ['Rome', 'Oslo'], correctAnswer: 1 }])).not.toBe(hash)
})
