import { loadChunk } from '@quendal/kit/chunk-loading'
import { FLASHCARDS_PRINT_META } from '@quendal/print/flashcards/print-meta'
import type { Printer } from '@quendal/print/options/printer'
import type { PrintOutcome } from '@quendal/print/page'

const loadPrinter = async () => (await loadChunk(() => import('@quendal/print/flashcards'))).flashcardsPrinter

/** Its options open at once. The printer itself comes with the first print. */
export const FLASHCARDS_PRINTER: Printer<unknown, PrintOutcome> = {
  ...FLASHCARDS_PRINT_META,
  print: async (data, variant, settings) => (await loadPrinter()).print(data, variant, settings),
  toPrintHtml: async (data, variant) => (await loadPrinter()).toPrintHtml(data, variant),
}
