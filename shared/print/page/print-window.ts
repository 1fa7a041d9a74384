import { downloadFile, smallFileBase } from '@quendal/kit/download'
import { openWindow } from '@quendal/kit/outbound'
import { callPrint } from './call-print'
import { fitTexts, fittedSelectors } from './fit-text'
import { describeLostPictures } from './lost-pictures'
import { withMathStylesheet } from './math-stylesheet'
import { pageAction } from './page-buttons'
import { hasPrintHost, printViaHost } from './print-host'
import { wholePage } from './print-page'
import { withShownImages } from './shown-images'
import { elementsIn, isComplete, writeDocument } from './unclobbered'

/** Whether a host or a window took the page, or it was saved as a file. */
export type PrintOutcome = 'opened' | 'downloaded'

const DEFAULT_PRINT_TITLE = 'print'
const DEFAULT_WINDOW_FEATURES = 'width=920,height=720,scrollbars=yes'

const AFTER_LOAD_MS = 250
const LONGEST_LOAD_MS = 5000

const SELF_PRINTING = /<script\b[^<>]*>[^<]*window\.print\(\)[^<]*<\/script\s*>/gi

function printNow(shown: Window): void {
  if (isComplete(shown.document)) describeLostPictures(shown.document)
  shown.focus()
  callPrint(shown)
}

function printOnceLoaded(shown: Window): void {
  let printed = false
  const print = () => {
    if (printed || shown.closed) return
    printed = true
    try {
      printNow(shown)
    } catch (error) {
      console.error(
        "[@quendal/print] the print dialog could not open; the window's own Print button still works",
        error,
      )
    }
  }
  const printSoon = () => void setTimeout(print, AFTER_LOAD_MS)
  if (isComplete(shown.document)) printSoon()
  else shown.addEventListener('load', printSoon, { once: true })
  setTimeout(print, LONGEST_LOAD_MS)
}

function wireButtons(shown: Window): void {
  for (const button of elementsIn(shown.document, '[onclick]')) {
    const action = pageAction(button)
    if (!action) continue
    button.removeAttribute('onclick')
    button.addEventListener('click', (event) => {
      event.preventDefault()
      if (action === 'close') shown.close()
      else printNow(shown)
    })
  }
}

/** Shows the page in the window, which prints it when asked to, or when the page would print itself. */
function writeAndPrint(shown: Window, html: string, { autoPrint = false } = {}): void {
  const written = html.replaceAll(SELF_PRINTING, '')
  writeDocument(shown.document, written)
  wireButtons(shown)
  const selectors = fittedSelectors(written)
  if (selectors.length > 0) {
    const fit = () => fitTexts(shown.document, selectors)
    setTimeout(fit)
    if (!isComplete(shown.document)) shown.addEventListener('load', fit, { once: true })
  }
  if (autoPrint || written !== html) printOnceLoaded(shown)
}

function downloadHtml(html: string, title: string): 'downloaded' {
  downloadFile(`${smallFileBase(title, DEFAULT_PRINT_TITLE)}.html`, html, 'text/html;charset=utf-8')
  return 'downloaded'
}

/** Brings a whole page to paper: through the page's print host, else in a window, else as a file to be opened. */
export function openPrintWindow(
  html: string,
  title: string = DEFAULT_PRINT_TITLE,
  features: string = DEFAULT_WINDOW_FEATURES,
): PrintOutcome {
  const page = withShownImages(withMathStylesheet(html))
  if (printViaHost(page, title)) return 'opened'
  const opened = openWindow('', '_blank', features)
  if (!opened) return downloadHtml(page, title)
  writeAndPrint(opened, page)
  return 'opened'
}

/** A place to print to that is taken before the page exists: a browser opens no window once a press is long past. */
export interface PrintTarget {
  /** Whether there is neither a host nor a window, so that the page will be saved as a file. */
  readonly blocked: boolean
  /** The window prints by itself unless `autoPrint` is false. */
  write(html: string, options?: { readonly autoPrint?: boolean }): PrintOutcome
  close(): void
}

const WAITING_PAGE = wholePage({
  title: 'Preparing…',
  css: 'body { margin: 0; padding: 2rem; background: #fff; color: #6b7280; font: 14px system-ui, sans-serif }',
  body: 'Preparing the document for print…',
})

export function reservePrintWindow(
  title: string = DEFAULT_PRINT_TITLE,
  features: string = DEFAULT_WINDOW_FEATURES,
): PrintTarget {
  const hosted = hasPrintHost()
  const reserved = hosted ? null : openWindow('', '_blank', features)
  if (reserved) writeDocument(reserved.document, WAITING_PAGE)
  return {
    blocked: !hosted && !reserved,
    write(html, { autoPrint = true } = {}) {
      const page = withShownImages(withMathStylesheet(html))
      if (!reserved && printViaHost(page, title)) return 'opened'
      if (!reserved || reserved.closed) return downloadHtml(page, title)
      writeAndPrint(reserved, page, { autoPrint })
      return 'opened'
    },
    close() {
      if (reserved && !reserved.closed) reserved.close()
    },
  }
}
