import '@quendal/design-system/styles.css'
import { newTabsOpenOutside } from '@quendal/kit/outbound'
import { flashcardsPrinter } from '@quendal/print/flashcards'
import { openPrintWindow, printPageHtml } from '@quendal/print/page'
import { createRoot } from 'react-dom/client'
import { PrintViewHost } from '../..'

/** What the test asks of the page. */
export interface PrintingPage {
  printText(content: string, title: string): void
  printCards(data: unknown, format: string): void
}

newTabsOpenOutside()
createRoot(document.getElementById('root') as HTMLElement).render(<PrintViewHost />)
const printing: PrintingPage = {
  printText: (content, title) => void openPrintWindow(printPageHtml(content, title), title),
  printCards: (data, format) => void flashcardsPrinter.print(data, format),
}
Object.assign(window, { printing })
