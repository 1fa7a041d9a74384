/*
 * Wraps menu rows in a scroll viewport and shows a button under them while content remains below
 * the visible edge. The scroll-fade hook and the button work on the same element, hence the merged
 * refs.
 */
import { useScrollFade } from '@quendal/design-system/menu-parts/use-scroll-fade'
import { prefersReducedMotion } from '@quendal/design-system/reduced-motion'
import { ChevronDownIcon15 } from '@quendal/icons/icons-15'
import { useMergedRefs } from '@quendal/kit/merge-refs'
import { type ReactNode, useRef } from 'react'

export function MenuLookMoreBelow({
  label,
  glyphOnly,
  children,
}: {
  label: string
  glyphOnly?: boolean
  children?: ReactNode
}) {
  const viewport = useRef<HTMLDivElement>(null)
  const { ref, edges } = useScrollFade()
  // The browser clamps the target: with 1000px of rows in a 300px viewport, asking for 1000 stops
  // at 700.
  const scrollToEnd = () =>
    viewport.current?.scrollTo({
      top: viewport.current.scrollHeight,
      behavior: prefersReducedMotion() ? 'auto' : 'smooth',
    })
  // The button is for the pointer alone: it is hidden from assistive technology and left out of
  // the tab order.
  return (
    <>
      <div ref={useMergedRefs<HTMLDivElement>(viewport, ref)} data-slot="menu-look-viewport" className="cm-viewport">
        {children}
      </div>
      {edges.bottom && (
        <button
          type="button"
          aria-hidden
          tabIndex={-1}
          data-slot="menu-look-more-below"
          className="cm-more-below"
          onPointerDown={(event) => event.preventDefault()}
          onClick={scrollToEnd}
        >
          <ChevronDownIcon15 />
          {!glyphOnly && label}
        </button>
      )}
    </>
  )
}
