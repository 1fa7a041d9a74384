export { flashcardsPrinter } from './flashcards-printer'
export { FLASHCARDS_PRINT_META } from './print-meta'
