import { errorSentenceOf } from '@quendal/kit/error-sentences'
import { toast } from '@quendal/kit/notify'
import { openWindow } from '@quendal/kit/outbound'
import { useFlashcardDeckWriter } from '@quendal/rich-content/blocks/app-bindings/learning'
import { useState } from 'react'
import { type PreparedQuiz, quizContentHash } from './quiz-data'
import { type SavedDeck, saveQuizAsDeck } from './quiz-deck'
import type { QuizState } from './quiz-run'

/**
 * Makes a deck of flashcards from the quiz; once that is made, opens it. Nothing where the application keeps no decks.
 */
export function useQuizFlashcards({ title, questions }: PreparedQuiz, { quizId }: QuizState) {
  const writer = useFlashcardDeckWriter()
  const [href, setHref] = useState<string>()
  if (!writer) return undefined

  async function save(): Promise<SavedDeck> {
    if (!writer) return { ok: false, error: '' }
    // A page from an insecure origin can't compute the hash.
    const contentHash = await quizContentHash(questions).catch(() => quizId)
    return saveQuizAsDeck(
      { title: title || 'Quiz', contentHash, questions },
      { find: writer.findDeckBySource, create: (deck) => writer.createDeckWithCards({ ...deck }) },
    )
  }

  return {
    isMade: href !== undefined,
    /** The button shows that it is busy until this ends. */
    async makeOrOpen(): Promise<void> {
      if (href !== undefined) {
        openWindow(href, '_blank', 'noopener')
        return
      }
      const saved = await save().catch(
        (failure: unknown): SavedDeck => ({
          ok: false,
          error: errorSentenceOf(failure) ?? 'The flashcards could not be saved.',
        }),
      )
      if (!saved.ok) {
        toast.error(saved.error)
        return
      }
      setHref(writer.deckHref(saved.deckId))
      if (saved.created) {
        toast.success('Flashcards saved', {
          description: `${saved.cardCount} ${saved.cardCount === 1 ? 'card' : 'cards'}; click the deck button to open`,
        })
      } else toast.success('Already a flashcard deck', { description: 'Click the deck button to open it' })
    },
  }
}
