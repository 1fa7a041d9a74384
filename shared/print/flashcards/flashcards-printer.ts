// Loaded when a print starts; `print-meta` is all that the print options need before.
import { ownValue } from '@quendal/kit/own-value'
import type { Printer, PrintHtml, SettingValues } from '../options/printer'
import { printPageHtml } from '../page/print-page'
import { openPrintWindow, type PrintOutcome } from '../page/print-window'
import { averySheets } from './avery-sheet'
import { landscapeSheets, sixUpSheets } from './cut-sheets'
import { type Deck, type FlashcardSettings, flashcardSettings, readDeck } from './deck'
import { FLASHCARDS_PRINT_META } from './print-meta'
import type { PageParts } from './sheet-page'
import { STUDY_LAYOUTS } from './study-layouts'
import { STUDY_STYLES } from './study-styles'

/**
 * Used only when flashcardsPage is given no format; toPrintHtml starts from both-sides instead.
 */
const DEFAULT_FORMAT = 'portrait-6up-duplex'
const BOTH_SIDES = 'both-sides'

/**
 * flashcardsPage looks here before it tries a study layout. The boolean picks the order: false
 * alternates fronts and backs, true puts all backs after all fronts. Each entry returns the
 * PageParts itself, so these pages do not get STUDY_STYLES.
 */
const SHEETS: Readonly<Record<string, (deck: Deck, settings: FlashcardSettings) => PageParts>> = {
  'portrait-6up-duplex': (deck, settings) => sixUpSheets(deck, false, settings),
  'portrait-6up-stacked': (deck, settings) => sixUpSheets(deck, true, settings),
  'landscape-duplex': (deck, settings) => landscapeSheets(deck, false, settings),
  'landscape-stacked': (deck, settings) => landscapeSheets(deck, true, settings),
  'avery-5388': averySheets,
}

/** The layout for study of this format. Sheets of fixed size have none, and show both sides. */
function studyHtml(deck: Deck, format: string, settings: FlashcardSettings): string {
  const layout = ownValue(STUDY_LAYOUTS, format) ?? STUDY_LAYOUTS[BOTH_SIDES]
  return `<div class="print-flashcards">${layout?.(deck, settings)}</div>`
}

/** The print page of a flashcard set. A set without cards has one too, which says so. */
export function flashcardsPage(data: unknown, format: string = DEFAULT_FORMAT, values?: SettingValues): PageParts {
  const deck = readDeck(data, values)
  const printTitle = 'flashcards'
  // A card range cannot empty a deck that has cards, because readDeck clamps both ends to places
  // that exist. This branch is therefore reached only when no card could be read at all.
  if (deck.cards.length === 0) {
    return { html: printPageHtml('<p>No flashcard data available to print.</p>', deck.title), printTitle }
  }
  const settings = flashcardSettings(values)
  const sheets = ownValue(SHEETS, format)
  if (sheets) return sheets(deck, settings)
  return { html: printPageHtml(studyHtml(deck, format, settings), deck.title, STUDY_STYLES), printTitle }
}

export const flashcardsPrinter: Required<Printer<unknown, PrintOutcome>> = {
  ...FLASHCARDS_PRINT_META,
  async print(data, format, values) {
    const { html, printTitle, features } = flashcardsPage(data, format, values)
    return openPrintWindow(html, printTitle, features)
  },
  // Gives a fragment for a larger page, with its styles beside it, where print opens a window of
  // its own. It takes no setting values, so the whole deck is used with the default settings.
  // Without cards it returns undefined, not the message that flashcardsPage shows.
  toPrintHtml(data, format = BOTH_SIDES): PrintHtml | undefined {
    const deck = readDeck(data)
    if (deck.cards.length === 0) return undefined
    return { html: studyHtml(deck, format, flashcardSettings()), css: STUDY_STYLES }
  },
}
