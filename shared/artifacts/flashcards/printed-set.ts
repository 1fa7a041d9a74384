// Loaded with the first print.
import { isRecord } from '@quendal/kit/unknown-value'
import { markdownToReadableText } from '@quendal/rich-content/copy/readable-text'
import { faceText, setWords, sidesOf, writtenCards } from './flashcard-set'

export { flashcardsPrinter } from '@quendal/print/flashcards'

function printedSides(card: Readonly<Record<string, unknown>>) {
  const { front, back } = sidesOf(card)
  const sides = Object.entries({ front, back }).map(([side, value]) => [side, faceText(value)] as const)
  return Object.fromEntries(sides.flatMap(([side, text]) => (text ? [[side, markdownToReadableText(text)]] : [])))
}

/** The set with its sides as plain words: cards of paper draw neither markdown nor the lists that a side may be. */
export function printedSet(set: unknown): unknown {
  const cards = writtenCards(set)
  if (!cards) return set
  const printed = cards.map((card) => (isRecord(card) ? { ...card, ...printedSides(card) } : card))
  return isRecord(set) ? { ...set, title: setWords(set).title, cards: printed } : printed
}
