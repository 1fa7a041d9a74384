import { Button } from '@quendal/design-system/control-button'
import { BracesGlyph, SigmaGlyph } from '@quendal/icons/glyphs'
import { createNotifyingCopier } from '@quendal/kit/clipboard'
import { toast } from '@quendal/kit/notify'
import { type ReactNode, useRef } from 'react'
import { FRAME_CHROME } from './frame-chrome'

const copy = createNotifyingCopier((message, level) => void toast[level](message))

const COPIES = [
  {
    label: 'Copy LaTeX',
    Glyph: SigmaGlyph,
    textIn: (frame: Element) => frame.querySelector('annotation[encoding="application/x-tex"]')?.textContent,
  },
  { label: 'Copy MathML', Glyph: BracesGlyph, textIn: (frame: Element) => frame.querySelector('math')?.outerHTML },
]

/** Around a formula with a line of its own. It may stand in a paragraph, and so is made of spans. */
export function MathDisplayCopyFrame({ children }: { children?: ReactNode }) {
  const frame = useRef<HTMLSpanElement>(null)
  return (
    <span ref={frame} data-math-display="" className="relative block">
      {children}
      <span data-content-chrome="" className={FRAME_CHROME}>
        {COPIES.map(({ label, Glyph, textIn }) => (
          <Button
            key={label}
            variant="quiet"
            icon={<Glyph />}
            aria-label={label}
            title={label}
            onClick={async () => {
              const text = frame.current && textIn(frame.current)
              if (text) await copy(text, 'Text copied to clipboard!')
            }}
          />
        ))}
      </span>
    </span>
  )
}
