import { type Flashcard, type FlashcardSetData, isGenericTitle, NO_ANSWER, readCards, writeSet } from './flashcard-set'

interface FlashcardsModel {
  /** All cards, also those without a back. */
  readonly cards: readonly Flashcard[]
  /** Only those whose back was written. */
  readonly answered: readonly Flashcard[]
  readonly isComplete: boolean
  readonly title: string
  /** The set as text, for the canvas and other places that open it. */
  readonly payload: string
}

export function flashcardsModel(
  content: string,
  set: FlashcardSetData | undefined,
  isArriving: boolean,
): FlashcardsModel {
  const written = readCards(set)
  const answered = written.filter(({ back }) => back !== undefined)
  return {
    cards: isArriving ? written : written.map((card) => ({ ...card, back: card.back ?? card.also ?? NO_ANSWER })),
    answered,
    isComplete: !isArriving || set?.isComplete === true,
    title: isGenericTitle(set?.title) ? 'Flashcards' : String(set?.title),
    payload: content.trim() || (written.length > 0 ? writeSet(answered, set?.title) : ''),
  }
}
