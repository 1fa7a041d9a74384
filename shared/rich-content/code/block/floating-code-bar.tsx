import { Button, ControlRow } from '@quendal/design-system/control-button'
import { CheckGlyph, CopyGlyph } from '@quendal/icons/glyphs'
import { type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { GlyphSlot } from '../languages/glyph-slot'
import type { BlockView } from './use-block-view'

export function useIsInView(element: RefObject<Element | null>): boolean {
  const [isInView, setInView] = useState(false)
  useEffect(() => {
    if (!element.current) return
    const observer = new IntersectionObserver((entries) => setInView(entries.at(-1)?.isIntersecting === true))
    observer.observe(element.current)
    return () => observer.disconnect()
  }, [element])
  return isInView
}

const heightOf = (element: Element) => Math.max(0, element.getBoundingClientRect().height)

function scrollerAround(element: Element): Element | null {
  for (let around = element.parentElement; around; around = around.parentElement) {
    if (['auto', 'scroll'].includes(getComputedStyle(around).overflowY)) return around
  }
  return null
}

/** How far below its scroller's top the bar has to stay, so that no header covers it. */
function stickyBarTop(bar: Element): number {
  const scroller = scrollerAround(bar)
  const style = scroller && getComputedStyle(scroller)
  const restingTop = style
    ? scroller.getBoundingClientRect().top +
      Number.parseFloat(style.borderTopWidth) +
      Number.parseFloat(style.paddingTop)
    : 0
  const headerBottom = document.querySelector('.shell-header')?.getBoundingClientRect().bottom ?? 0
  const chrome = [...(scroller ?? document).querySelectorAll('[data-sticky-chrome]')].map(heightOf)
  return (
    Math.max(0, Math.round(headerBottom - restingTop)) + Math.round(chrome.reduce((sum, height) => sum + height, 0))
  )
}

interface FloatingCodeBarProps {
  view: BlockView
  copied: boolean
  onCopy(): void
}

/** Fold and copy, while the header of a long block is out of view. */
export function FloatingCodeBar({ view, copied, onCopy }: FloatingCodeBarProps) {
  const { canFold, isFolded, toggleFold } = view
  const bar = useRef<HTMLDivElement>(null)
  const [top, setTop] = useState(0)
  useLayoutEffect(() => {
    if (bar.current) setTop(stickyBarTop(bar.current))
  }, [])
  return (
    <div ref={bar} data-code-floating-bar="" className="sticky z-20 h-0" style={{ top }}>
      <ControlRow className="absolute top-2 right-2" nowrap>
        {canFold && (
          <Button
            variant="outline"
            icon={<GlyphSlot name={isFolded ? 'expand' : 'contract'} />}
            title={isFolded ? 'Expand code' : 'Collapse code'}
            onClick={toggleFold}
          >
            {isFolded ? 'Expand' : 'Collapse'}
          </Button>
        )}
        <Button
          variant="outline"
          icon={copied ? <CheckGlyph /> : <CopyGlyph />}
          title={copied ? 'Copied!' : 'Copy code'}
          onClick={onCopy}
        >
          Copy
        </Button>
      </ControlRow>
    </div>
  )
}
