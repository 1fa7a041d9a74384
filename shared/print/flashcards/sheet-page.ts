import { fitTextScript } from '../page/fit-text'
import { wholePage } from '../page/print-page'
import type { Deck } from './deck'
import { SHARED_SHEET_STYLES } from './sheet-styles'

/** A print page, and how it goes to the printer. */
export interface PageParts {
  readonly html: string
  readonly printTitle: string
  readonly features?: string
}

interface Sheets {
  readonly deck: Deck
  readonly titleEnd?: string
  readonly styles: string
  /** What to set at the printer. */
  readonly hint: string
  readonly pages: string
  /** Texts that shrink until they fit their cards. */
  readonly fitted: string
  /** Follows the deck's title. */
  readonly printTitle: string
  readonly width: number
}

const BUTTONS = `<button onclick="window.print()">Print / Save PDF</button>
<button onclick="window.close()">Close</button>`

/** A page of sheets with fixed sizes. */
export const sheetPage = ({
  deck,
  titleEnd = '',
  styles,
  hint,
  pages,
  fitted,
  printTitle,
  width,
}: Sheets): PageParts => ({
  html: wholePage({
    title: deck.title + titleEnd,
    css: `${SHARED_SHEET_STYLES}\n${styles}`,
    body: `<div class="screen-only">${BUTTONS}\n${hint}</div>\n${pages}\n${fitTextScript([fitted])}`,
  }),
  printTitle: deck.title + printTitle,
  features: `width=${width},height=720,scrollbars=yes`,
})
