import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { tabStopsIn } from '@quendal/design-system/focusable'
import { prefersReducedMotion } from '@quendal/design-system/reduced-motion'
import { ChevronDownGlyph } from '@quendal/icons/glyphs'
import { mergeRefs } from '@quendal/kit/merge-refs'
import { type ComponentProps, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { type ScrollAxis, scrollEdgesOf } from './scroll-edges'
import { useScrollMaskFade } from './use-scroll-mask-fade'

/** When the button scrolls on by a page, so much of the old page stays in sight. No step is smaller than this. */
const OVERLAP_PX = 48

export interface ScrollFadeProps extends ComponentProps<'div'> {
  orientation?: ScrollAxis
  /** The fade's length in pixels. */
  fade?: number
  /** The label of a button that shows while more lies below. */
  moreBelow?: string
  scrollbar?: 'visible'
  wrapperClassName?: string
}

/** A scrolling box whose edges fade while more lies beyond them. */
export function ScrollFade({
  orientation = 'vertical',
  fade,
  moreBelow,
  scrollbar,
  className,
  wrapperClassName,
  style,
  ref,
  ...props
}: ScrollFadeProps) {
  const { ref: measuredRef, style: mask, edges } = useScrollMaskFade(orientation, fade)
  const box = useRef<HTMLDivElement>(null)
  const allRefs = useMemo(() => mergeRefs<HTMLDivElement>(box, measuredRef, ref), [measuredRef, ref])

  // WebKit does not give the keyboard to a scrolling box, so with nothing inside to focus it could not be scrolled.
  const [takesKeyboard, setTakesKeyboard] = useState(false)
  useLayoutEffect(() => {
    if (!box.current) return
    const { start, end } = scrollEdgesOf(box.current, orientation)
    setTakesKeyboard((start || end) && tabStopsIn(box.current).length === 0)
  })

  const scroller = (
    <div
      ref={allRefs}
      data-slot="scroll-fade"
      tabIndex={takesKeyboard ? 0 : undefined}
      className={cn(
        'overscroll-x-contain outline-ring -outline-offset-2 focus-visible:outline-2',
        orientation === 'horizontal' ? 'overflow-x-auto' : 'overflow-y-auto',
        scrollbar === 'visible' && 'orvek-scrollbar-visible',
        className,
      )}
      style={{ ...mask, ...style }}
      {...props}
    />
  )
  if (!moreBelow || orientation === 'horizontal') return scroller

  function scrollOn(): void {
    if (!box.current) return
    const { scrollTop, scrollHeight, clientHeight } = box.current
    const step = Math.max(OVERLAP_PX, clientHeight - OVERLAP_PX)
    // At the end the button goes, and would take the keyboard with it.
    if (scrollTop + step + clientHeight >= scrollHeight - 1) {
      const heir = tabStopsIn(box.current).at(-1) ?? box.current
      heir.focus({ preventScroll: true })
    }
    box.current.scrollBy({ top: step, behavior: prefersReducedMotion() ? 'instant' : 'smooth' })
  }

  return (
    <div className={cn('relative min-h-0', wrapperClassName)}>
      {scroller}
      {edges.end && (
        <Button
          data-slot="scroll-fade-more"
          variant="outline"
          size="sm"
          capsule
          className="absolute bottom-1 left-1/2 -translate-x-1/2"
          icon={<ChevronDownGlyph className="size-3" />}
          onClick={scrollOn}
        >
          {moreBelow}
        </Button>
      )}
    </div>
  )
}
ScrollFade.displayName = 'ScrollFade'
