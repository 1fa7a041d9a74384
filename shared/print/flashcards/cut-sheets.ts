/*
 * Lays out a deck on sheets of two columns, with four or six cards to a page, and marks where to
 * cut. The two formats differ in their CutSheet and page settings but share the way pages are
 * built. Groups of cards are filled up to a whole sheet, turned into pages of fronts and backs,
 * and put in order for printing.
 */
import { escapeHtml } from '@quendal/kit/escape-html'
import { cardFace, type Side } from './card-face'
import { type Card, type Deck, type FlashcardSettings, inGroups } from './deck'
import { type PageParts, sheetPage } from './sheet-page'
import { LANDSCAPE_STYLES, SIX_UP_STYLES } from './sheet-styles'

/** Sheets of two columns whose cards are cut along the lines between them. */
interface CutSheet {
  /**
   * Has to be even, since the backs are exchanged in pairs.
   */
  readonly perPage: number
  readonly page: string
  readonly cell: string
  /**
   * Class names, one for each mark. Ticks and lines are switched on separately in the settings.
   */
  readonly ticks: readonly string[]
  readonly lines: readonly string[]
}

const LANDSCAPE: CutSheet = {
  perPage: 4,
  page: 'page',
  cell: 'cell',
  ticks: ['tick-h-left', 'tick-h-right', 'tick-v-top', 'tick-v-bottom'],
  lines: ['cut-line-h', 'cut-line-v'],
}

const SIX_UP: CutSheet = {
  perPage: 6,
  page: 'page-6up',
  cell: 'cell-6',
  ticks: ['tick-v-top', 'tick-v-bottom', 'tick-h-1-left', 'tick-h-1-right', 'tick-h-2-left', 'tick-h-2-right'],
  lines: ['cut-line-v', 'cut-line-h-1', 'cut-line-h-2'],
}

/**
 * The text class is also the one that both formats pass to sheetPage as fitted, so the two have to
 * change together.
 */
const FACE_CLASSES = { number: 'card-num', side: 'side-label', box: 'card-text', text: 'card-text-inner' }

/**
 * Without a card, the place is empty but still takes up its cell.
 */
type Place = Card | undefined

/** Printed on both sides and turned over its long edge, a sheet has left and right exchanged. */
const turned = (cards: readonly Place[]): Place[] => inGroups(cards, 2).flatMap((row) => row.toReversed())

function facesPage(cards: readonly Place[], side: Side, sheet: CutSheet, settings: FlashcardSettings): string {
  const marks = [...(settings.showTickMarks ? sheet.ticks : []), ...(settings.showCutLines ? sheet.lines : [])]
  // A side without text stays blank altogether, without its number or label.
  const face = (card: Place) => (card?.[side].text ? cardFace(card, side, settings, FACE_CLASSES) : '')
  const cells = cards.map((card) => `<div class="${sheet.cell}"><div class="card-face">${face(card)}</div></div>`)
  return `<div class="${sheet.page}">${marks.map((mark) => `<div class="${mark}"></div>`).join('')}${cells.join('')}</div>`
}

/** Either each page of fronts is followed by that of its backs, or all fronts come first. */
function cutPages({ cards }: Deck, sheet: CutSheet, stacked: boolean, settings: FlashcardSettings): string {
  // Filling up matters for the backs: a lone card 5 on a sheet of four must move to the right, and
  // it has nothing to change places with unless its row has two places.
  const groups = inGroups(cards, sheet.perPage).map((group) =>
    Array.from({ length: sheet.perPage }, (_, index) => group[index]),
  )
  const fronts = groups.map((group) => facesPage(group, 'front', sheet, settings))
  // Cards 1, 2, 3, 4 become 2, 1, 4, 3 on the back, so each lies behind its front. Stacked pages
  // keep the order of the fronts.
  const backs = groups.map((group) => facesPage(stacked ? group : turned(group), 'back', sheet, settings))
  // For two sheets, stacked gives front 1, front 2, back 1, back 2; otherwise it is front 1, back
  // 1, front 2, back 2.
  return (stacked ? [...fronts, ...backs] : fronts.flatMap((front, index) => [front, backs[index]])).join('\n')
}

const LANDSCAPE_HINT = `<p data-print-window-only>Tip: set your printer to <b>Landscape</b> with no additional margins</p>`

/**
 * The long edge in this list is what the exchange of left and right relies on. Flipped on the
 * short edge, the backs would not match their fronts.
 */
const SIX_UP_HINT = `<p style="font-weight: 600">6 flashcards per page · cut into 6</p>
<div class="printer-settings"><p>⚠ Printer settings for duplex alignment</p><ul>${[
  ['Page Size', 'Letter (8.5" × 11")'],
  ['Orientation', 'Portrait'],
  ['Two-sided (Duplex)', 'On'],
  ['Flip on', 'Long edge'],
  ['Pages per sheet', '1'],
  ['Scale', '100% / Actual size'],
  ['Margins', 'None'],
]
  .map(([name = '', value]) => `<li><b>- ${name}:</b> ${escapeHtml(value)}</li>`)
  .join('')}</ul></div>`

export const landscapeSheets = (deck: Deck, stacked: boolean, settings: FlashcardSettings): PageParts =>
  sheetPage({
    deck,
    styles: LANDSCAPE_STYLES,
    hint: LANDSCAPE_HINT,
    pages: cutPages(deck, LANDSCAPE, stacked, settings),
    fitted: '.card-text-inner',
    printTitle: '-flashcards',
    width: 1100,
  })

export const sixUpSheets = (deck: Deck, stacked: boolean, settings: FlashcardSettings): PageParts =>
  sheetPage({
    deck,
    titleEnd: ' — 6 per page',
    styles: SIX_UP_STYLES,
    hint: SIX_UP_HINT,
    pages: cutPages(deck, SIX_UP, stacked, settings),
    fitted: '.card-text-inner',
    printTitle: '-flashcards-6up',
    width: 900,
  })
