import { cn } from '@quendal/design-system/cn'
import { scrollEdgesOf } from '@quendal/design-system/scroll-fade/scroll-edges'
import { useScrollMaskFade } from '@quendal/design-system/scroll-fade/use-scroll-mask-fade'
import { useMergedRefs } from '@quendal/kit/merge-refs'
import { type ComponentProps, useLayoutEffect, useRef, useState } from 'react'

const FADE_PX = 16

/** Fades where it hides more, and is then a tab stop: WebKit gives the keyboard no other way to scroll it. */
export function ScrollBox({ className, ...props }: Omit<ComponentProps<'div'>, 'ref' | 'style'>) {
  const box = useRef<HTMLDivElement>(null)
  const { ref, style, edges } = useScrollMaskFade('vertical', FADE_PX)
  const fades = edges.start || edges.end
  // The fade is first measured a frame later, and a card's tab stops must be known when it opens.
  const [scrolls, setScrolls] = useState(false)
  useLayoutEffect(
    () => setScrolls(fades || (box.current !== null && scrollEdgesOf(box.current, 'vertical').end)),
    [fades],
  )
  return (
    <div
      ref={useMergedRefs<HTMLDivElement>(box, ref)}
      style={style}
      tabIndex={scrolls ? 0 : undefined}
      className={cn('orvek-peek-scroll', className)}
      {...props}
    />
  )
}
