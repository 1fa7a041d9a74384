/*
 * Lays out a deck on sheets of three cards, with each page of fronts followed by the page of its
 * backs. Both pages keep the same order of cards, and sheetPage puts the finished pages together
 * with styles, hint and title.
 */
import { cardFace, type Side } from './card-face'
import { type Card, type Deck, type FlashcardSettings, inGroups } from './deck'
import { type PageParts, sheetPage } from './sheet-page'
import { AVERY_STYLES } from './sheet-styles'

const PER_PAGE = 3
const FACE_CLASSES = { number: 'avery-card-num', side: 'avery-side-label', box: 'avery-text-wrap', text: 'avery-text' }

const HINT = `<p>Avery 5388 · 3×5" index cards · 3 per page · set printer to <b>Portrait, no margins</b></p>`

function facesPage(group: readonly Card[], side: Side, settings: FlashcardSettings): string {
  // Empty places still get their box: with 4 cards, the second sheet has one filled box and two
  // blank ones.
  const cards = Array.from({ length: PER_PAGE }, (_, index) => {
    const card = group[index]
    return `<div class="avery-card">${card ? cardFace(card, side, settings, FACE_CLASSES) : ''}</div>`
  })
  return `<div class="avery-page">${cards.join('')}</div>`
}

/** Ready-made index cards, three on a sheet. */
export const averySheets = (deck: Deck, settings: FlashcardSettings): PageParts =>
  sheetPage({
    deck,
    titleEnd: ' — Avery 5388',
    styles: AVERY_STYLES,
    hint: HINT,
    pages: inGroups(deck.cards, PER_PAGE)
      .flatMap((group) => [facesPage(group, 'front', settings), facesPage(group, 'back', settings)])
      .join('\n'),
    fitted: '.avery-text',
    printTitle: '-avery5388',
    width: 900,
  })
