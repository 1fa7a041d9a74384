/*
 * Mounts the host for print views and hangs an object on `window` through which a browser test can
 * start printing or a PDF export. The two setup calls run before the first render. `printing` is
 * assigned last, so a test that finds it knows that the render has been asked for.
 */
import '@quendal/design-system/styles.css'
import { newTabsOpenOutside } from '@quendal/kit/outbound'
import { runOwnScriptsOnly } from '@quendal/kit/own-scripts'
import { exportDocument } from '@quendal/print/document/export/export-document'
import { flashcardsPrinter } from '@quendal/print/flashcards'
import { openPrintWindow, printPageHtml } from '@quendal/print/page'
import { createRoot } from 'react-dom/client'
import { PrintViewHost } from '../..'

/** What the test asks of the page. */
export interface PrintingPage {
  printText(content: string, title: string): void
  printCards(data: unknown, format: string): void
  /** Answers what could not be written, and the last word of the worker. */
  writePdf(text: string): Promise<{ readonly notices: readonly string[]; readonly lastWord: string }>
}

runOwnScriptsOnly()
newTabsOpenOutside()
createRoot(document.getElementById('root') as HTMLElement).render(<PrintViewHost />)
const printing: PrintingPage = {
  printText: (content, title) => void openPrintWindow(printPageHtml(content, title), title),
  printCards: (data, format) => void flashcardsPrinter.print(data, format),
  async writePdf(text) {
    let lastWord = ''
    // The swap must come before `exportDocument`, because only workers made through the global
    // after it are listened to. Each message overwrites `lastWord` with its `at`, so the last one
    // stays.
    window.Worker = class extends Worker {
      constructor(address: string | URL, options?: WorkerOptions) {
        super(address, options)
        this.addEventListener('message', ({ data }) => {
          lastWord = data.at
        })
      }
    }
    const { notices } = await exportDocument(text, 'pdf')
    return { notices: notices.map(({ message }) => message), lastWord }
  },
}
Object.assign(window, { printing })
