/*
 * Turns a deck into the HTML content of the study formats, which flow over pages instead of
 * filling sheets of fixed size. Each layout is a pure function of deck and settings that joins a
 * header with cells or table rows, and the table at the end finds it by format. Text of a card
 * passes through linesHtml and pictures through pictureHtml, while captions and headings are
 * constants put in as they stand. The caller wraps the result in the print-flashcards element, on
 * which the styles depend.
 */
import { mathTextHtml } from '../math/math-text'
import { type Card, type Deck, type Face, type FlashcardSettings, inGroups } from './deck'
import { linesHtml, pictureHtml } from './face-html'

/** The content of a print page. */
type StudyLayout = (deck: Deck, settings: FlashcardSettings) => string

/**
 * Cells of cut cards are half the width, so four make two rows. Each half of a card is at least
 * 1.8 inches high, so the cells take 7.2 inches or more.
 */
const CUT_PER_PAGE = 4
const INSTRUCTIONS =
  '✂ Print this page, then cut along the dashed lines. Each cell is one card — front (blue) on top, answer on the bottom. Fold in half for a double-sided card, or cut each half separately for separate front/back cards.'
const FOLD_HINT = '✂ cut along dashed borders · fold on the center line for double-sided cards'

/**
 * The count is that of the chosen cards, not of the whole deck. The title may hold formulas, so it
 * goes through mathTextHtml.
 */
const header = ({ title, cards }: Deck, words: string) =>
  `<div class="deck-header"><h1 class="deck-title">${mathTextHtml(title)}</h1><p class="deck-meta">${cards.length} ${cards.length === 1 ? 'card' : 'cards'}\u00a0·\u00a0${words}</p></div>`

const grid = (cells: readonly string[]) => `<div class="cards-grid">${cells.join('')}</div>`

const cell = (content: string) => `<div class="card-cell">${content}</div>`

const faceHtml = (face: Face, { showImages }: FlashcardSettings) =>
  (showImages ? pictureHtml(face) : '') + linesHtml(face.text)

const frontPart = ({ number, front }: Card, settings: FlashcardSettings) =>
  `<div class="card-front"><div class="card-number">Card ${number}</div>${faceHtml(front, settings)}</div>`

/**
 * Measured on the text as written, before formulas become markup. The larger limit has to be
 * tested first: 201 characters give xlong, 101 give long and 100 give nothing. The leading space
 * lets the result follow another class directly.
 */
const lengthClass = ({ length }: string) => (length > 200 ? ' xlong' : length > 100 ? ' long' : '')

/**
 * The side is part of the class names, which the styles use to tint the front. The text has an
 * element of its own, unlike in faceHtml, so that a smaller size for long text leaves the caption
 * alone.
 */
function cutHalf(face: Face, side: 'front' | 'back', { showImages }: FlashcardSettings): string {
  const caption = side === 'front' ? 'Question / Term' : 'Answer / Definition'
  const picture = showImages ? pictureHtml(face) : ''
  const text = `<div class="${side}-text${lengthClass(face.text)}">${linesHtml(face.text)}</div>`
  return `<div class="card-face card-${side}-face"><div class="card-side-label">${caption}</div>${picture}${text}</div>`
}

const cutCards: StudyLayout = (deck, settings) => {
  const blocks = inGroups(deck.cards, CUT_PER_PAGE).map((cards, index) => {
    // Only the first block carries the title and instructions. Later ones name their cards, so a
    // deck of six has "Cards 5–6" on its second page.
    const opening =
      index === 0
        ? `${header(deck, 'Cut along dashed lines')}<div class="instructions">${INSTRUCTIONS}</div>`
        : `<p class="deck-meta" style="margin-bottom: 10px">Cards ${cards[0]?.number}–${cards.at(-1)?.number}</p>`
    const cells = cards.map((card) =>
      cell(
        `<span class="card-number-badge">#${card.number}</span><div class="card-inner">${cutHalf(card.front, 'front', settings)}${cutHalf(card.back, 'back', settings)}</div>`,
      ),
    )
    // The first block has no page break, so it can begin right where the content is placed.
    return `<div${index === 0 ? '' : ' class="page-break"'}>${opening}${grid(cells)}<p class="fold-hint">${FOLD_HINT}</p></div>`
  })
  return `<div class="cut-cards">${blocks.join('')}</div>`
}

const bothSides: StudyLayout = (deck, settings) =>
  header(deck, 'Front and back') +
  grid(
    deck.cards.map((card) =>
      cell(`${frontPart(card, settings)}<div class="card-back">${faceHtml(card.back, settings)}</div>`),
    ),
  )

const studySheet: StudyLayout = (deck, settings) => {
  const rows = deck.cards.map(
    ({ number, front, back }) =>
      `<tr><td><span class="study-number">${number}.</span> ${faceHtml(front, settings)}</td><td>${faceHtml(back, settings)}</td></tr>`,
  )
  return `${header(deck, 'Study sheet')}<table class="study-table"><thead><tr><th>Question / Term</th><th>Answer / Definition</th></tr></thead><tbody>${rows.join('')}</tbody></table>`
}

/**
 * The back is left out of the markup altogether, not just hidden.
 */
const frontsOnly: StudyLayout = (deck, settings) =>
  header(deck, 'Self-test — write your answers in the blank space') +
  grid(deck.cards.map((card) => cell(`${frontPart(card, settings)}<div class="answer-blank"></div>`)))

/**
 * There is no front to carry the number, so a header does; it is the same number as on the
 * questions, and the two prints can be matched.
 */
const backsOnly: StudyLayout = (deck, settings) =>
  header(deck, 'Answers and definitions only') +
  grid(
    deck.cards.map((card) =>
      cell(
        `<div class="card-back-header">Card ${card.number}</div><div class="card-back-content">${faceHtml(card.back, settings)}</div>`,
      ),
    ),
  )

/** By their formats. */
export const STUDY_LAYOUTS: Readonly<Record<string, StudyLayout>> = {
  'cut-cards': cutCards,
  'both-sides': bothSides,
  'study-sheet': studySheet,
  'front-only': frontsOnly,
  'back-only': backsOnly,
}
