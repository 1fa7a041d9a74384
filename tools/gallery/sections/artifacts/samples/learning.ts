/*
 * A quiz and a set of flashcards, each an object with a `__kind` that `written` wraps as a `code`
 * block in JSON. Both mix plain text, Markdown, formulas and Arabic, so that a change in how text
 * is drawn shows up here.
 */
import type { ArtifactSample } from '../sample'

/**
 * The right answer is given in three ways: as a letter, where `B` is the second option, as the
 * full text of an option, and as free text where there are no options. Reordering the first
 * question's options would change what `B` means, while the second and third questions would keep
 * their answers.
 */
const TIDES = {
  __kind: 'quiz_set',
  title: 'Tides and the moon',
  category: 'The sea',
  description: 'Four questions for whoever sails out of a harbour with a **bar**.',
  questions: [
    {
      question: 'How long does it take from one high water to the next?',
      type: 'multiple_choice',
      options: ['About six hours', 'About twelve and a half hours', 'A day', 'It depends on the wind'],
      correct_answer: 'B',
      explanation: 'The moon has moved on meanwhile, so it takes a little more than *half a day*.',
    },
    {
      question: 'What share of the tide rises in its third hour, if \\frac{1}{12} rises in the first?',
      type: 'multiple_choice',
      options: ['$\\frac{1}{12}$', '$\\frac{2}{12}$', '$\\frac{3}{12}$'],
      correct_answer: '$\\frac{3}{12}$',
      explanation: 'It rises by the *rule of twelfths*: 1, 2, 3, 3, 2, 1.',
    },
    {
      question: 'ما الذي يسبب المد والجزر؟',
      options: ['القمر والشمس', 'الرياح', 'الأسماك'],
      correct_answer: 'القمر والشمس',
    },
    {
      question: 'Why do neap tides rise less?',
      correct_answer: 'The sun pulls across the moon',
      explanation: 'At the half moon.',
    },
  ],
}

/**
 * `back` is `unknown` because one card passes a list of lines instead of a string. `more` is
 * spread last, so a `front` or `back` in it would replace the argument.
 */
const card = (front: string, back: unknown, more: object = {}) => ({ front, back, ...more })

/**
 * `subcards` holds cards of the same shape, made by the same helper. In `\\sqrt` the source needs
 * two backslashes for the one that the formula holds.
 */
const SHIPS = {
  __kind: 'flashcard_set',
  title: 'Words of the harbour',
  cards: [
    card('Bow', 'The front of a ship', {
      topic: 'Parts of a ship',
      difficulty: 'easy',
      tags: ['ship', 'front'],
      detailed_explanation: 'It is pronounced like *cow*, and not like the knot.',
      subcards: [card('Bowsprit', 'The spar that stands out over the bow')],
    }),
    card('What do the flags of the **harbour master** say?', [
      'Red: nobody leaves',
      'Green: all may leave',
      'None: ask',
    ]),
    card('Hull speed', '$v = 1.34 \\sqrt{l}$'),
    card('ما هو الميناء؟', 'مكان ترسو فيه السفن'),
    card(
      'Say in your own words what a master must have seen to before a ship may leave the harbour at night, with all that belongs on the deck, in the log and on the chart table.',
      'The lights are lit.\n\n- the log is begun\n- the chart is corrected\n\n```\nVHF 12\n```',
      { card_kind: 'free_answer' },
    ),
  ],
}

/**
 * `JSON.stringify` escapes backslashes once more, so `\frac` is `\\frac` in the content, and
 * parsing gives the single one back.
 */
const written = (title: string, canvasType: string, value: object): ArtifactSample => ({
  ...{ title, canvasType },
  type: 'code',
  language: 'json',
  content: JSON.stringify(value, null, 2),
})

const samples: readonly ArtifactSample[] = [written('Quiz', 'quiz', TIDES), written('Flashcards', 'flashcards', SHIPS)]

export default samples
