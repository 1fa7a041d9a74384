// Small, so that the print options open before the printer has loaded.
import type { BooleanSetting, Printer } from '../options/printer'

/**
 * These ids are written again as variant ids below and as the keys of the printer's table of
 * sheets. They are plain strings, so the compiler does not notice when one of them is changed
 * alone.
 */
const SHEETS = ['portrait-6up-duplex', 'portrait-6up-stacked', 'landscape-duplex', 'landscape-stacked']
/**
 * Avery cards take the labels, the numbers and the changes to back text, but not tick marks or cut
 * lines, which apply to SHEETS alone.
 */
const SHEETS_AND_INDEX_CARDS = [...SHEETS, 'avery-5388']
/**
 * The formats that can show pictures. The same ids are the keys of the layout table in
 * study-layouts, so a new layout needs an entry in both and a variant below.
 */
const STUDY_LAYOUTS = ['cut-cards', 'both-sides', 'study-sheet', 'front-only', 'back-only']

const variant = (id: string, label: string, description: string) => ({ id, label, description })

/**
 * The id has to be spelled as in FlashcardSettings, because flashcardSettings looks up both the
 * given value and the default by that name; with another spelling the option would read as off. A
 * choice is off by default unless the last argument says otherwise, as it does for showImages.
 */
const choice = (
  id: string,
  label: string,
  description: string,
  appliesTo: readonly string[],
  defaultValue = false,
): BooleanSetting => ({ type: 'boolean', id, label, description, appliesTo, defaultValue })

/**
 * Besides describing the options, this is where flashcardSettings gets its defaults, so changing a
 * defaultValue here also changes pages printed without any values. The range hands its ends over
 * as fromCard and toCard, the names that readDeck takes. Its defaults of 0 lie below the minimum
 * of 1, which readDeck treats as not set, so the whole deck is printed. Using satisfies checks the
 * shape but keeps the object's own type, in which all three parts are present when the printer
 * spreads it.
 */
export const FLASHCARDS_PRINT_META = {
  label: 'Print flashcards',
  variants: [
    variant(
      'portrait-6up-duplex',
      'Portrait 6-up — duplex (recommended)',
      '6 per page, fronts and backs on alternating pages',
    ),
    variant(
      'portrait-6up-stacked',
      'Portrait 6-up — all fronts then all backs',
      '6 per page, all fronts first, then all backs',
    ),
    variant(
      'landscape-duplex',
      'Landscape cut sheet — duplex (double-sided)',
      '4 per page, fronts and backs on alternating pages',
    ),
    variant(
      'landscape-stacked',
      'Landscape cut sheet — all fronts then all backs',
      '4 per page, all fronts first, then all backs',
    ),
    variant('avery-5388', 'Avery 5388 — 3×5" index cards (3 per page)', '3 per page on Avery 5388 card stock'),
    variant('cut-cards', 'Cut-out cards (portrait)', '4 per page with cut lines, both sides shown'),
    variant('both-sides', 'Both sides per card', 'Front and back shown together'),
    variant('study-sheet', 'Study sheet (table)', 'Compact two-column table of all cards'),
    variant('front-only', 'Questions only (self-test)', 'Fronts with blank space to write answers'),
    variant('back-only', 'Answers only', 'Answers without the questions'),
  ],
  settings: [
    {
      type: 'range',
      id: 'cardRange',
      label: 'Cards to print',
      description: 'Leave blank to print the whole deck',
      fromId: 'fromCard',
      toId: 'toCard',
      defaultFrom: 0,
      defaultTo: 0,
      min: 1,
      fromPlaceholder: '1',
      toPlaceholder: 'end',
    },
    choice(
      'showSideLabel',
      'Show side label',
      'Prints "Front" or "Back" in the corner of each card',
      SHEETS_AND_INDEX_CARDS,
    ),
    choice('showCardNumber', 'Show card number', 'Prints #1, #2 … in the corner of each card', SHEETS_AND_INDEX_CARDS),
    choice(
      'showTickMarks',
      'Show cut tick marks',
      'Small marks at each cut intersection — where to make each cut',
      SHEETS,
    ),
    choice(
      'showCutLines',
      'Show full cut lines',
      "Dashed lines all the way across the page — helps if you don't have a ruler",
      SHEETS,
    ),
    choice(
      'lightBackText',
      'Light back text (reduce show-through)',
      'Prints the back side in dark gray instead of black — ink is lighter and less visible through the paper',
      SHEETS_AND_INDEX_CARDS,
    ),
    choice(
      'mirrorBack',
      'Mirror back text (best show-through prevention)',
      'Flips back text horizontally — any ink that bleeds through reads backwards and is unrecognizable from the front',
      SHEETS_AND_INDEX_CARDS,
    ),
    choice(
      'showImages',
      'Print face images',
      "Includes each card's front/back image when it has one. The fixed-geometry formats (landscape, 6-up, Avery) are text-only by design",
      STUDY_LAYOUTS,
      true,
    ),
  ],
} satisfies Pick<Printer, 'label' | 'variants' | 'settings'>
