import { copyWithBody } from '@quendal/rich-content/copy/copy-body'
import type { CopyFlavor } from '@quendal/rich-content/copy/copy-flavor'
import { CopyMenuButton } from '@quendal/rich-content/copy/copy-menu-button'
import { type ReactNode, useRef } from 'react'
import { FRAME_CHROME } from './frame-chrome'

const asQuote = (text: string) => text.replace(/^.*$/gm, (line) => (line === '' ? '>' : `> ${line}`))

/** The quote without controls, and with its formulas as they are written: drawn ones would be copied twice. */
function toCopy(quote: Element): HTMLElement {
  const copy = quote.cloneNode(true) as HTMLElement
  for (const chrome of copy.querySelectorAll('[data-content-chrome], audio, video, iframe')) chrome.remove()
  for (const formula of copy.querySelectorAll('.katex')) {
    const source = formula.querySelector('annotation[encoding="application/x-tex"]')?.textContent
    const sign = formula.closest('.katex-display') ? '$$' : '$'
    if (source) formula.replaceWith(`${sign}${source}${sign}`)
  }
  return copy
}

/** The words as they are read, with their lines. Only what is in the page has any. */
function wordsOf(quote: Element | null | undefined): string {
  if (!quote) return ''
  const copy = toCopy(quote)
  copy.style.cssText = 'position: absolute; opacity: 0'
  quote.after(copy)
  // biome-ignore lint/performance/useDomNodeTextContent: it has no lines.
  const words = copy.innerText.trim()
  copy.remove()
  return words
}

/** Around a quote or a callout, which can be copied by itself. */
export function QuoteCopyFrame({ children }: { children: ReactNode }) {
  const frame = useRef<HTMLDivElement>(null)
  const quote = () => frame.current?.firstElementChild
  const words = () => wordsOf(quote())

  const copy = (flavor: CopyFlavor) =>
    copyWithBody(({ writeClipboardFlavors }) => {
      if (flavor === 'markdown') return writeClipboardFlavors(asQuote(words()))
      const original = flavor === 'formatted' && quote()
      return writeClipboardFlavors(words(), original ? toCopy(original).outerHTML : undefined)
    })

  return (
    <div ref={frame} data-quote-frame="" className="relative [&:last-child>:first-child]:mb-0">
      {children}
      <div data-content-chrome="" className={FRAME_CHROME}>
        <CopyMenuButton size="xs" label="quote" content={() => asQuote(words())} copy={copy} />
      </div>
    </div>
  )
}
