// Loaded with the first print.
import { isRecord } from '@quendal/kit/unknown-value'
import { markdownToReadableText } from '@quendal/rich-content/copy/readable-text'
import { faceText } from './flashcard-set'

export { flashcardsPrinter } from '@quendal/print/flashcards'

function printedSide(card: Readonly<Record<string, unknown>>, side: 'front' | 'back') {
  const text = faceText(card[side])
  return text ? { [side]: markdownToReadableText(text) } : {}
}

/** The set with its sides as plain words: cards of paper draw neither markdown nor the lists that a side may be. */
export function printedSet(set: unknown): unknown {
  const cards = isRecord(set) ? set.cards : set
  if (!Array.isArray(cards)) return set
  const printed = cards.map((card) =>
    isRecord(card) ? { ...card, ...printedSide(card, 'front'), ...printedSide(card, 'back') } : card,
  )
  return isRecord(set) ? { ...set, cards: printed } : printed
}
