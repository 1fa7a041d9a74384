import { loadChunk } from '@quendal/kit/chunk-loading'
import { FLASHCARDS_PRINT_META } from '@quendal/print/flashcards/print-meta'
import type { Printer } from '@quendal/print/options/printer'
import type { PrintOutcome } from '@quendal/print/page'

const loadPrinting = () => loadChunk(() => import('./printed-set'))

/** The choices before a print show at once. The code that prints loads with the first print. */
export const FLASHCARDS_PRINTER: Printer<unknown, PrintOutcome> = {
  ...FLASHCARDS_PRINT_META,
  async print(data, variant, settings) {
    const { flashcardsPrinter, printedSet } = await loadPrinting()
    return flashcardsPrinter.print(printedSet(data), variant, settings)
  },
  async toPrintHtml(data, variant) {
    const { flashcardsPrinter, printedSet } = await loadPrinting()
    return flashcardsPrinter.toPrintHtml(printedSet(data), variant)
  },
}
