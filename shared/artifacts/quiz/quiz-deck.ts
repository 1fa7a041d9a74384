/*
 * Saves a quiz as a deck of flashcards, at most once for each content hash that the store can
 * find. `saveQuizAsDeck` looks for a deck under the hash first and makes cards only when there is
 * none. Failures the store reports come back as a `SavedDeck` with a sentence to show.
 */
import { errorSentenceOf } from '@quendal/kit/error-sentences'
import { oneLineTitle } from './one-line-title'
import type { QuizQuestion } from './quiz-data'

/** Decks that were made of quizzes are found by it. */
const QUIZ_SOURCE_SYSTEM = 'quiz'

interface QuizFlashcard {
  readonly front: string
  readonly back: string
}

interface DeckRecord {
  readonly name: string
  readonly metadata: { readonly source_system: string; readonly source_id: string }
  readonly cards: readonly QuizFlashcard[]
}

interface Answered<Data> {
  readonly data?: Data | null
  readonly error?: unknown
}

interface DeckStore {
  find(sourceSystem: string, sourceId: string): Promise<Answered<{ readonly id: string }>>
  create(deck: DeckRecord): Promise<Answered<{ readonly set: { readonly id: string } }>>
}

export type SavedDeck =
  | { readonly ok: true; readonly deckId: string; readonly created: boolean; readonly cardCount: number }
  | { readonly ok: false; readonly error: string }

/** A card for each question whose right answer is known. */
export function quizFlashcards(questions: readonly QuizQuestion[]): QuizFlashcard[] {
  // Without a right answer the place is -1, which finds no option, so open questions make no card.
  return questions.flatMap(({ question, options, correctAnswer = -1, explanation = '' }) => {
    const front = question.trim()
    const answer = options[correctAnswer]?.trim()
    if (!front || !answer) return []
    // An empty explanation is filtered out, so the back doesn't end in blank lines.
    return { front, back: [answer, explanation.trim()].filter(Boolean).join('\n\n') }
  })
}

export const deckNameOf = (title: string): string => oneLineTitle(title) || title.trim()

interface QuizToKeep {
  readonly title: string
  /** Names the deck, so that the same quiz always leads to the same one. */
  readonly contentHash: string
  readonly questions: readonly QuizQuestion[]
}

const refused = (error: unknown): SavedDeck => ({
  ok: false,
  error: errorSentenceOf(error) ?? 'The flashcards could not be saved.',
})

export async function saveQuizAsDeck(quiz: QuizToKeep, store: DeckStore): Promise<SavedDeck> {
  const { title, contentHash, questions } = quiz
  const found = await store.find(QUIZ_SOURCE_SYSTEM, contentHash)
  // Must come before the look at `data`: a failed search also has none, and going on could create
  // a second deck for the same quiz.
  if (found.error) return refused(found.error)
  // `cardCount` counts new cards, hence 0 for a deck that was already there.
  if (found.data) return { ok: true, deckId: found.data.id, created: false, cardCount: 0 }

  const cards = quizFlashcards(questions)
  if (cards.length === 0) {
    return { ok: false, error: 'This quiz has no question with a readable answer to turn into cards.' }
  }
  const made = await store.create({
    name: deckNameOf(title || 'Quiz'),
    metadata: { source_system: QUIZ_SOURCE_SYSTEM, source_id: contentHash },
    cards,
  })
  // Missing data counts as a failure even when the store names no error.
  if (!made.data) return refused(made.error)
  return { ok: true, deckId: made.data.set.id, created: true, cardCount: cards.length }
}
