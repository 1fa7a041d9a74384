import { escapeHtml } from '@quendal/kit/escape-html'
import { parseJson } from '@quendal/kit/parse-json'
import { isRecord } from '@quendal/kit/unknown-value'
import type { ConversionState } from './conversion-state'
import { element, openingTag } from './elements'
import type { OnNotice } from './markdown-notice'
import type { SkinClasses } from './skins'

/** Both sides are HTML. */
interface PrintedCard {
  readonly front: string
  readonly back: string
}

const sideOf = (card: unknown, side: 'front' | 'back') => {
  const text = isRecord(card) ? card[side] : undefined
  return typeof text === 'string' ? escapeHtml(text.trim()) : ''
}

/** The cards of a set that have two sides; nothing when the text is no set. */
export function readFlashcardSet(body: string, onNotice?: OnNotice): PrintedCard[] | undefined {
  const text = body.trim()
  const set = text.startsWith('{') ? parseJson(text) : undefined
  if (!isRecord(set) || set.__kind !== 'flashcard_set') return undefined
  const cards = Array.isArray(set.cards) ? set.cards : []
  return cards.flatMap((card) => {
    const sides = { front: sideOf(card, 'front'), back: sideOf(card, 'back') }
    if (sides.front !== '' && sides.back !== '') return [sides]
    onNotice?.({
      code: 'flashcard-malformed',
      message: `A flashcard was skipped: it has no ${sides.front === '' ? 'front' : 'back'}.`,
      remedy: 'Give every card in the flashcard set both a front and a back.',
    })
    return []
  })
}

const INDICATOR = element('span', 'orvek-flashcard-indicator', 'CLICK TO FLIP')

const face = (side: 'front' | 'back', content: string) =>
  element('div', `orvek-flashcard-${side}`, element('div', 'orvek-flashcard-content', content) + INDICATOR)

/** On a page cards can be turned; in an article both sides stand next to each other. */
export function renderFlashcards(
  { skin }: SkinClasses,
  cards: readonly PrintedCard[],
  { counters }: ConversionState,
): string {
  if (skin === 'article') {
    const rows = cards.map(({ front, back }, index) => {
      const number = element('span', 'orvek-fc-num', String(index + 1))
      return element(
        'div',
        'orvek-fc',
        element('div', 'orvek-fc-front', number + front) + element('div', 'orvek-fc-back', back),
      )
    })
    return element('div', 'orvek-flashcards-print', rows.join(''))
  }
  const flipCards = cards.map(({ front, back }) => {
    const id = `card${++counters.cardIndex}`
    const inner = face('front', element('strong', '', front)) + face('back', back)
    return element(
      'div',
      'orvek-flashcard',
      openingTag('input', 'orvek-flashcard-input', {
        type: 'checkbox',
        id,
        'aria-label': `Turn card ${counters.cardIndex}`,
      }) +
        element('label', 'orvek-flashcard-label', '', { for: id }) +
        element('div', 'orvek-flashcard-inner', inner),
    )
  })
  return element('div', 'orvek-flashcards-container', flipCards.join(''))
}
