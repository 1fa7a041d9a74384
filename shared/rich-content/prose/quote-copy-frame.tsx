import { type ReactNode, useRef } from 'react'
import { copyWithBody } from '../copy/copy-body'
import type { CopyFlavor } from '../copy/copy-flavor'
import { CopyMenuButton } from '../copy/copy-menu-button'
import { FRAME_CHROME } from './frame-chrome'

const asQuote = (text: string) => text.replace(/^.*$/gm, (line) => (line === '' ? '>' : `> ${line}`))

/** Around a quote or a callout, which can be copied by itself. */
export function QuoteCopyFrame({ children }: { children: ReactNode }) {
  const frame = useRef<HTMLDivElement>(null)
  const quote = () => frame.current?.firstElementChild as HTMLElement | null | undefined
  // biome-ignore lint/performance/useDomNodeTextContent: as it is read, with its lines.
  const words = () => quote()?.innerText.trim() ?? ''

  const copy = (flavor: CopyFlavor) =>
    copyWithBody(({ writeClipboardFlavors }) => {
      if (flavor === 'markdown') return writeClipboardFlavors(asQuote(words()))
      return writeClipboardFlavors(words(), flavor === 'formatted' ? quote()?.outerHTML : undefined)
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
