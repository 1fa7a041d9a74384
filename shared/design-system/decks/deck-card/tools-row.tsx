/*
 * Lays out a strip of tools that adapts to its width and can be paged with two step buttons. Each
 * resize or scroll measures anew: the tools are fitted first, and what is still hidden then sets
 * the attributes that tell whether there is more at the start or the end. These marks are written
 * straight to the element, so measuring causes no React render.
 */
import { ChevronLeftGlyph, ChevronRightGlyph } from '@quendal/icons/glyphs'
import { type ReactNode, useLayoutEffect, useRef } from 'react'

const STEP_BUTTON = 52

/** Tools that do not fit lose their words, and wrap where the strip cannot scroll. */
function fitTools(strip: HTMLElement, scrolls: boolean): void {
  // The earlier fit has to go first, or the strip would be judged by its shortened tools and never
  // get its words back.
  strip.removeAttribute('data-sd-fit')
  const overflows = () => strip.scrollWidth > strip.clientWidth + 1
  if (!overflows()) return
  const marks = strip.querySelector('[data-glyph]') ? ['icons'] : []
  strip.setAttribute('data-sd-fit', marks.join(' '))
  if (!scrolls && overflows()) strip.setAttribute('data-sd-fit', [...marks, 'wrap'].join(' '))
}

/**
 * How far to scroll so that the first control cut off at the end lands 4 px from the start. A
 * control within 5 px of the start is passed over, since scrolling to it would move nothing.
 */
function controlCutOff(strip: HTMLElement, isRtl: boolean): number | undefined {
  const box = strip.getBoundingClientRect()
  const near = ({ left, right }: DOMRect) => (isRtl ? box.right - right : left - box.left)
  for (const control of strip.querySelectorAll('button, a')) {
    const rect = control.getBoundingClientRect()
    if (near(rect) > 5 && near(rect) + rect.width > strip.clientWidth + 1) return near(rect) - 4
  }
  return undefined
}

interface ToolsRowProps {
  moreLabel: string
  backLabel: string
  children: ReactNode
}

export function ToolsRow({ moreLabel, backLabel, children }: ToolsRowProps) {
  const strip = useRef<HTMLDivElement>(null)

  useLayoutEffect(() => {
    const element = strip.current
    if (!element) return
    const measure = () => {
      fitTools(element, /auto|scroll/.test(getComputedStyle(element).overflowX))
      const hidden = element.scrollWidth - element.clientWidth
      // In right-to-left text scrollLeft runs from 0 into the negative.
      const scrolled = Math.abs(element.scrollLeft)
      element.toggleAttribute('data-sd-more-start', hidden > 1 && scrolled > 1)
      element.toggleAttribute('data-sd-more-end', hidden > 1 && scrolled < hidden - 1)
    }
    measure()
    const observer = new ResizeObserver(measure)
    observer.observe(element)
    // The strip can keep its size while its content grows, so the row inside is observed too.
    if (element.firstElementChild) observer.observe(element.firstElementChild)
    element.addEventListener('scroll', measure, { passive: true })
    return () => {
      observer.disconnect()
      element.removeEventListener('scroll', measure)
    }
  }, [])

  const toStart = () => strip.current?.scrollTo({ left: 0, behavior: 'smooth' })
  function toEnd() {
    const element = strip.current
    if (!element) return
    const isRtl = getComputedStyle(element).direction === 'rtl'
    // With a strip 300 px wide and a cut control 280 px in, this is max(44, 248, 276) = 276. With
    // none cut off it is max(44, 248, 240) = 248.
    const far = Math.max(
      44,
      element.clientWidth - STEP_BUTTON,
      controlCutOff(element, isRtl) ?? 0.8 * element.clientWidth,
    )
    element.scrollBy({ left: isRtl ? -far : far, behavior: 'smooth' })
  }

  return (
    <div className="orvek-sd-tools-frame">
      <div ref={strip} className="orvek-sd-tools" data-sd-pan-x="">
        <div className="orvek-sd-tools-row">{children}</div>
      </div>
      <button
        type="button"
        className="orvek-sd-tools-step"
        data-dir="start"
        tabIndex={-1}
        aria-label={backLabel}
        onClick={toStart}
      >
        <ChevronLeftGlyph aria-hidden />
      </button>
      <button
        type="button"
        className="orvek-sd-tools-step"
        data-dir="end"
        tabIndex={-1}
        aria-label={moreLabel}
        onClick={toEnd}
      >
        <ChevronRightGlyph aria-hidden />
      </button>
    </div>
  )
}
