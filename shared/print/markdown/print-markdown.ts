import { DEFAULT_PAGE_TITLE } from '../page/print-page'
import { openPrintWindow, type PrintOutcome, type PrintTarget, reservePrintWindow } from '../page/print-window'
import { type MarkdownPageOptions, renderMarkdownDocument } from './markdown-page'
import { resolvePrintBlocks } from './print-blocks'
import { type PrepareBlock, printBlockKey } from './print-form'

interface PrintOptions {
  /** A window that was reserved earlier. */
  readonly pending?: PrintTarget
  readonly windowFeatures?: string
}

type PrintMarkdownOptions = MarkdownPageOptions & PrintOptions

type PrintMarkdownWhenReadyOptions = Omit<MarkdownPageOptions, 'renderBlock'> &
  PrintOptions & {
    /** Makes the form of a block. It may take its time. */
    readonly renderBlock: PrepareBlock
  }

/** Prints the markdown at once. */
export function printMarkdown(markdown: string, options: PrintMarkdownOptions = {}): PrintOutcome {
  const { pending, windowFeatures, ...page } = options
  const title = page.title || DEFAULT_PAGE_TITLE
  const html = renderMarkdownDocument(markdown, { withPrintActions: true, ...page, title })
  return pending ? pending.write(html) : openPrintWindow(html, title, windowFeatures)
}

/** Prints the markdown once all of its drawings are made. */
export async function printMarkdownWhenReady(
  markdown: string,
  options: PrintMarkdownWhenReadyOptions,
): Promise<PrintOutcome> {
  const { renderBlock, windowFeatures, pending, ...page } = options
  const title = page.title || DEFAULT_PAGE_TITLE
  const { skin = 'document', css, extraCss = '' } = page
  // Before anything is awaited: later a browser would take the window for one that nobody asked for.
  const target = pending ?? reservePrintWindow(title, windowFeatures)
  const forms = await resolvePrintBlocks(markdown, skin, renderBlock)
  const sheets = new Set(Array.from(forms.values(), (form) => form.css).filter(Boolean))
  const withSheets = (given: string) => [given, ...sheets].join('\n')
  const html = renderMarkdownDocument(markdown, {
    withPrintActions: true,
    ...page,
    ...(css === undefined ? { extraCss: withSheets(extraCss) } : { css: withSheets(css) }),
    title,
    renderBlock: (request) => forms.get(printBlockKey(request)),
  })
  return target.write(html)
}
