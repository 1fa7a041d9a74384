import {
  type Flashcard,
  type FlashcardSetData,
  isGenericTitle,
  NO_ANSWER,
  readCards,
  setWords,
  writeSet,
} from './flashcard-set'

interface FlashcardsModel {
  /** All cards, also those without a back. */
  readonly cards: readonly Flashcard[]
  /** Only those whose back was written. */
  readonly answered: readonly Flashcard[]
  readonly isComplete: boolean
  readonly title: string
  /** Whether the title says more than that these are flashcards. */
  readonly isNamed: boolean
  readonly description: string
  /** The set as text, for the canvas and other places that open it. */
  readonly payload: string
}

export function flashcardsModel(
  content: string,
  set: FlashcardSetData | undefined,
  isArriving: boolean,
): FlashcardsModel {
  const written = readCards(set)
  const { title, description } = setWords(set)
  const isNamed = !isGenericTitle(title)
  const answered = written.filter(({ back }) => back !== undefined)
  return {
    cards: isArriving ? written : written.map((card) => ({ ...card, back: card.back ?? card.also ?? NO_ANSWER })),
    answered,
    isComplete: !isArriving || set?.isComplete === true,
    title: isNamed ? title : 'Flashcards',
    ...{ isNamed, description },
    payload: content.trim() || (written.length > 0 ? writeSet(answered, title) : ''),
  }
}
