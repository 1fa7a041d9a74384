import { type Flashcard, type FlashcardSetData, isGenericTitle, NO_ANSWER, readCards, writeSet } from './flashcard-set'

/** A set as its block shows it. */
interface FlashcardsModel {
  /** As they are drawn. */
  readonly cards: readonly Flashcard[]
  /** Only those whose back was written. */
  readonly answered: readonly Flashcard[]
  readonly isComplete: boolean
  readonly title: string
  /** The text by which the set is handed on. */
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
    cards: isArriving ? written : written.map((card) => ({ ...card, back: card.back ?? NO_ANSWER })),
    answered,
    isComplete: !isArriving || set?.isComplete === true,
    title: isGenericTitle(set?.title) ? 'Flashcards' : String(set?.title),
    payload: content.trim() || (written.length > 0 ? writeSet(answered, set?.title) : ''),
  }
}
